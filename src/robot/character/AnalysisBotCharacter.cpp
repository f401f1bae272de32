/*
 * Sets the gravity multiplier to 1 when the robot is kicked or jumps, and OnPhysicsStep puts the
 * template's value back in the first step in which it no longer moves upwards.
 */
#include "robot/character/AnalysisBotCharacter.h"

namespace tarnwick
{

void AnalysisBotCharacter::Describe(TypeOf<AnalysisBotCharacter>& type) { type.Base<FirstPersonMover>(); }

void AnalysisBotCharacter::OnCreated()
{
    FirstPersonMover::OnCreated();
    // Has to be read before the first rise(), which overwrites it with 1.
    _defaultGravityMultiplier = GravityMultiplier;
}

void AnalysisBotCharacter::SendFalling(const Vector3& direction, float powerMultiplier, float stayDownMultiplier,
                                       float verticalForceAddition, Character* characterWhoKickedUs)
{
    FirstPersonMover::SendFalling(direction, powerMultiplier, stayDownMultiplier, verticalForceAddition,
                                  characterWhoKickedUs);
    rise();
}

void AnalysisBotCharacter::TriggerJump(const Vector3& jumpVelocity)
{
    rise();
    FirstPersonMover::TriggerJump(jumpVelocity);
}

void AnalysisBotCharacter::rise()
{
    _hasModifiedGravity = true;
    GravityMultiplier = 1;
}

void AnalysisBotCharacter::OnPhysicsStep()
{
    FirstPersonMover::OnPhysicsStep();
    const bool isRising = GetVelocity().Y > 0;
    if (isRising && IsJumping())
        rise(); // also when it jumps by itself
    // Moving upwards without a jump or a kick leaves gravity as it is.
    if (isRising || !_hasModifiedGravity)
        return;
    GravityMultiplier = _defaultGravityMultiplier;
    _hasModifiedGravity = false;
}

} // namespace tarnwick
