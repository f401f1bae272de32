#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class FirstPersonMover;

/// A volume around the player's robot. Loose pieces that touch it push the robot away, in game modes and settings that
/// allow it.
class GarbagePusher : public Component
{
public:
    float VelocityMagnitudeToAdd = 0;
    Ref<FirstPersonMover> Owner;

    static void Describe(TypeOf<GarbagePusher>& type);
    void OnContactStay(const Contact& contact) override;
};

} // namespace tarnwick
