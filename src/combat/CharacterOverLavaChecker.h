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

/// Regularly checks if its robot is above lava that its body's colliders do not reach, and sets it on fire if so. It
/// sits on the robot, and only works on the server.
class CharacterOverLavaChecker : public Component
{
public:
    /// Seconds.
    MinMaxRange TimeBetweenChecks;
    /// Sets fire to the first of these parts that the robot still has.
    std::vector<MechBodyPartType> BodyPartToSetOnFireOrder;
    /// How far down it searches, or -1 to search down to the robot's feet. A walker is only checked if its head is
    /// lower than this, and therefore never with -1.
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
    /// Either the robot or the walker above.
    Ref<Character> _character;
    bool _wasVelocityYPositive = false;
};

} // namespace tarnwick
