#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// A view for the arena camera: the pose of this object, a field of view, and the visible layers.
class ArenaCameraTarget : public Component
{
public:
    float TargetFieldOfView = 60;
    /// Only these layers are visible, so that nothing else can block the view. Empty for all layers.
    std::vector<std::string> Layers;

    static void Describe(TypeOf<ArenaCameraTarget>& type)
    {
        type.Field("TargetFieldOfView", &ArenaCameraTarget::TargetFieldOfView);
        type.Field("Layers", &ArenaCameraTarget::Layers);
    }
};

} // namespace tarnwick
