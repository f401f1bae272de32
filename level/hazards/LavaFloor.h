#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class BaseBodyPart;

/// Sets fire to whatever touches it.
class LavaFloor : public Component
{
public:
    void SetBodyPartOnFire(const Vector3& /*collisionPoint*/, BaseBodyPart& /*bodyPart*/) { NotYet(); }
};

} // namespace tarnwick
