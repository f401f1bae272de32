#pragma once
#include "core/util/MinMaxRange.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "net/schema/MechBodyPartID.h"

namespace tarnwick
{

class Character;
class FirstPersonMover;
class LavaFloor;
class MortarWalker;

/// Looks now and again whether a robot stands over lava that the colliders of its body do not reach, and sets it on
/// fire there. It stands on the robot, and works on the server.
class CharacterOverLavaChecker : public Component
{
public:
    /// Seconds.
    MinMaxRange TimeBetweenChecks;
    /// The first of these that the robot still has catches fire.
    std::vector<MechBodyPartType> BodyPartToSetOnFireOrder;
    /// How far down it looks; -1 for down to the robot's feet. A walker whose head is higher than that is not tested,
    /// so with -1 none ever is.
    float OverrideRaycastDistance = -1;

    static void Describe(TypeOf<CharacterOverLavaChecker>& type);
    void OnCreated() override;
    void OnFrame() override;

private:
    bool beginsToRise();
    bool mayCheck() const;
    void check() const;
    bool burn(LavaFloor& lava) const;

    double _timeForNextCheck = 0;
    Ref<FirstPersonMover> _firstPersonMover;
    Ref<MortarWalker> _mortarWalker;
    /// One of the two.
    Ref<Character> _character;
    bool _wasVelocityYPositive = false;
};

} // namespace tarnwick
