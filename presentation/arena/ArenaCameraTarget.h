#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// A view that the arena camera can take: the pose of its object, a field of view, and what it shows.
class ArenaCameraTarget : public Component
{
public:
    float TargetFieldOfView = 60;
    /// Nothing else can stand in its way. Empty for all.
    std::vector<std::string> Layers;

    static void Describe(TypeOf<ArenaCameraTarget>& type)
    {
        type.Field("TargetFieldOfView", &ArenaCameraTarget::TargetFieldOfView);
        type.Field("Layers", &ArenaCameraTarget::Layers);
    }
};

} // namespace tarnwick
