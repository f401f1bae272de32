#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// A view that the arena camera can take: the pose of its object, and a field of view.
class ArenaCameraTarget : public Component
{
public:
    float TargetFieldOfView = 60;

    static void Describe(TypeOf<ArenaCameraTarget>& type)
    {
        type.Field("TargetFieldOfView", &ArenaCameraTarget::TargetFieldOfView);
    }
};

} // namespace tarnwick
