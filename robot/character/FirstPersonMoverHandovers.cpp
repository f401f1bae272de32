/*
 * Passes calls made on a robot to the faculty that does the work, so that outside code needs to
 * know only the robot itself. No answer is cached here: a query returns what its faculty says at
 * that moment, and a change made through one method shows up in another only by way of the faculty
 * they share. Velocity is the exception, since it is also written to the rigid body. The faculties
 * are reached through _its without a check, so they must exist whenever one of these methods is
 * called.
 */
#include "combat/weapons/WeaponModel.h"
#include "engine/physics/RigidBody.h"
#include "robot/body/BaseBodyPart.h"
#include "robot/character/humanoid/Faculties.h"

namespace tarnwick
{

// --- Locomotion ---

bool FirstPersonMover::WasOnGroundLastMove() const { return _its->Locomotion.WasOnGroundLastMove(); }
void FirstPersonMover::SetMovingPlatformCollidedWithThisFrame(MovingPlatform& movingPlatform)
{
    _its->Locomotion.SetMovingPlatformCollidedWithThisFrame(movingPlatform);
}
void FirstPersonMover::PushUpIfUnderGround() { _its->Locomotion.PushUpIfUnderGround(); }
// This is Locomotion's velocity, not the rigid body's; the two can differ once physics has acted
// on the body. Being const protects little here: it covers the pointer _its, not the faculties
// behind it, so the compiler would not object to a getter that changes one.
Vector3 FirstPersonMover::GetVelocity() const { return _its->Locomotion.GetVelocity(); }
bool FirstPersonMover::IsJumping() const { return _its->Locomotion.IsJumping(); }
void FirstPersonMover::SetIsJumpingBools(bool isJumping) { _its->Locomotion.SetIsJumpingBools(isJumping); }
void FirstPersonMover::TriggerJump(const Vector3& jumpVelocity) { _its->Locomotion.TriggerJump(jumpVelocity); }
void FirstPersonMover::TriggerJumpTargetPoint(const Vector3& worldTargetPoint, float jumpAngleOverride)
{
    // An angle of 0, the default, is handed on unchanged, so the choice of the robot's own angle
    // falls to Locomotion.
    _its->Locomotion.TriggerJumpTargetPoint(worldTargetPoint, jumpAngleOverride);
}
void FirstPersonMover::SetIsUsingMagBoots(bool value) { _its->Locomotion.SetIsUsingMagBoots(value); }
bool FirstPersonMover::IsUsingMagBoots() const { return _its->Locomotion.IsUsingMagBoots(); }
bool FirstPersonMover::HasActivatedJumpPadRecently(int jumpPadSceneID) const
{
    return _its->Locomotion.HasActivatedJumpPadRecently(jumpPadSceneID);
}
void FirstPersonMover::SetJumpPadTriggeredData(int serverFrame, int jumpPadSceneID)
{
    _its->Locomotion.SetJumpPadTriggeredData(serverFrame, jumpPadSceneID);
}
void FirstPersonMover::OnCapsuleTouch(const CapsuleTouch& touch) { _its->Locomotion.OnCapsuleTouch(touch); }
// Unlike PushUpIfUnderGround this only starts a routine that waits first, so a caller must not
// count on the robot standing on the ground when the call returns.
void FirstPersonMover::PushDownIfAboveGround() { Start(_its->Locomotion.WaitThenPushDown()); }

// Locomotion is told in every case, because GetVelocity reads from there; the rigid body follows
// only where it can take a velocity.
void FirstPersonMover::SetVelocity(const Vector3& value)
{
    _its->Locomotion.SetVelocity(value);
    // A robot may have no body, and a kinematic one is moved by code rather than by its velocity,
    // so in both cases Locomotion alone keeps the value.
    if (_rigidBody && !_rigidBody->IsKinematic())
        _rigidBody->SetVelocity(value);
}

// Adds to two velocities that need not be equal, each from its own starting value. With Locomotion
// at (0, 0, 5) and a push of (0, 3, 0), Locomotion is set to (0, 3, 5).
void FirstPersonMover::AddVelocity(const Vector3& velocityToAdd)
{
    _its->Locomotion.SetVelocity(GetVelocity() + velocityToAdd);
    // The body gets the increment, not Locomotion's sum: writing the sum would wipe out whatever
    // speed physics had given it.
    if (_rigidBody && !_rigidBody->IsKinematic())
        _rigidBody->AddVelocity(velocityToAdd);
}

// --- Turning ---

void FirstPersonMover::PauseRotationSmoothing() { _its->Turning.PauseRotationSmoothing(); }
void FirstPersonMover::ResumeRotationSmoothing() { _its->Turning.ResumeRotationSmoothing(); }
void FirstPersonMover::InstantlyOrientTowards(const Vector3& targetPosition)
{
    _its->Turning.InstantlyOrientTowards(targetPosition);
}
void FirstPersonMover::InstantlySetTorsoTiltX(float value) { _its->Turning.InstantlySetTorsoTiltX(value); }
float FirstPersonMover::GetVerticalCameraTilt() const { return _its->Turning.GetVerticalCameraTilt(); }
float FirstPersonMover::GetTorsoRotationY() const { return _its->Turning.GetTorsoRotationY(); }
float FirstPersonMover::GetTotalTilt() const { return _its->Turning.GetTotalTilt(); }
void FirstPersonMover::SetVerticalAngleTarget(float target) { _its->Turning.SetVerticalAngleTarget(target); }
void FirstPersonMover::ForceTorsoTiltXRefresh() { _its->Turning.ForceTorsoTiltXRefresh(); }
// Both axes get the same number, so a change to Turning's multiplier slows or quickens looking up
// and down as much as looking sideways.
float FirstPersonMover::GetLookMultiplierVertical() const { return _its->Turning.GetLookMultiplier(); }
float FirstPersonMover::GetLookMultiplierHorizontal() const { return _its->Turning.GetLookMultiplier(); }

// --- Flight ---

bool FirstPersonMover::IsJetpackEngaged() const { return _its->Flight.IsEngaged(); }

// --- Knockdown ---

void FirstPersonMover::SendFalling(const Vector3& direction, float powerMultiplier, float stayDownMultiplier,
                                   float verticalForceAddition, Character* characterWhoKickedUs)
{
    _its->Knockdown.SendFalling(direction, powerMultiplier, stayDownMultiplier, verticalForceAddition,
                                characterWhoKickedUs);
}
void FirstPersonMover::SetStunned(float stunDuration) { _its->Knockdown.Stun(stunDuration); }
// Answers for the fall alone. One that already lies on the floor is reported by IsOnFloorFromKick,
// so whoever asks whether it is down at all needs both, as HasFallenDown gives.
bool FirstPersonMover::IsFalling() const { return _its->Knockdown.IsFalling(); }
bool FirstPersonMover::IsOnFloorFromKick() const { return _its->Knockdown.IsOnFloor(); }

// --- Arsenal ---

WeaponType FirstPersonMover::GetEquippedWeaponType() const { return _its->Arsenal.Equipped(); }
bool FirstPersonMover::HasWeapon(WeaponType weaponType) const { return _its->Arsenal.Has(weaponType); }
void FirstPersonMover::SetEquippedWeaponType(WeaponType weaponType, bool checkForWeaponAttackCooldown)
{
    _its->Arsenal.Equip(weaponType, checkForWeaponAttackCooldown);
}
bool FirstPersonMover::IsWaitingToSwitchWeapon() const { return _its->Arsenal.IsWaitingToSwitch(); }
void FirstPersonMover::RefreshWeaponAnimatorProperties() { _its->Arsenal.RefreshAnimator(); }

// --- Melee ---

bool FirstPersonMover::IsSwingingMeleeWeapon(int serverFrame) const { return _its->Melee.IsSwinging(serverFrame); }
bool FirstPersonMover::IsSwingingMeleeWeaponHorizontally() const { return _its->Melee.IsSwingingHorizontally(); }
bool FirstPersonMover::IsWeaponDamageActive() const { return _its->Melee.IsWeaponDamageActive(); }
float FirstPersonMover::GetAttackSpeed() const { return _its->Melee.GetAttackSpeed(); }
int FirstPersonMover::GetAttackCount() const { return _its->Melee.GetAttackCount(); }
// OnStruckOpponent ends here too, so attacks that it landed and attacks that it suffered go into
// Melee by the same call.
void FirstPersonMover::TrackAttackIDLanded(int attackID) { _its->Melee.TrackAttackIDLanded(attackID); }
// For the robot whose own armour breaks. OnWeaponCollidedWithArmor is the other side, where its
// weapon has met armour.
void FirstPersonMover::PlayArmorShatteredAnimation(const Vector3& impactDirection)
{
    _its->Melee.OnOwnArmorShattered(impactDirection);
}
void FirstPersonMover::OnWeaponCollidedWithArmor(const Vector3& impactDirection)
{
    _its->Melee.OnWeaponCollidedWithArmor(impactDirection);
}
bool FirstPersonMover::WasAttackIDJustDeflected(int attackID) const
{
    return _its->Melee.WasAttackIDJustDeflected(attackID);
}
void FirstPersonMover::OnSwordSwingStarted() { _its->Melee.OnSwordSwingStarted(); }
// The end of the cut closes the stretch in which the blade damages; IsWeaponDamageActive asks the
// same faculty.
void FirstPersonMover::OnSwordCutFinished() { _its->Melee.TurnDamageOff(); }
void FirstPersonMover::OnDualWieldingSwingStarted() { _its->Melee.OnDualWieldingSwingStarted(); }
void FirstPersonMover::OnSecondaryWeaponSwingStarted() { _its->Melee.OnSecondaryWeaponSwingStarted(); }
void FirstPersonMover::OnAirCleaveIntroFinished() { _its->Melee.OnAirCleaveIntroFinished(); }

// False has two meanings: the hand holds no weapon, or the weapon refused because it has sounded
// for that attack.
bool FirstPersonMover::TryPlayImpactSoundForCurrentWeapon(int attackID, BaseBodyPart& bodyPartHit)
{
    WeaponModel* weapon = _its->Arsenal.InHand();
    // The weapon is tested first, since an empty hand gives null. The owner of the part that was
    // hit goes along with the part.
    return weapon && weapon->TryPlayImpactSound(attackID, bodyPartHit, bodyPartHit.GetOwner());
}

// --- Ranged ---

bool FirstPersonMover::IsAimingBow() const { return _its->Ranged.IsAimingBow(); }

// --- Abilities ---

const std::vector<Ref<Ability>>& FirstPersonMover::abilities() const { return _its->Abilities.All(); }
// Having an ability, having it as the current one and using it are separate questions to the
// faculty; none is worked out from another here.
bool FirstPersonMover::HasAbility(UpgradeType upgradeType) const { return _its->Abilities.Has(upgradeType); }
bool FirstPersonMover::CurrentAbilityIs(UpgradeType upgradeType) const
{
    return _its->Abilities.CurrentIs(upgradeType);
}
bool FirstPersonMover::IsUsingAbility(UpgradeType upgradeType) const { return _its->Abilities.IsUsing(upgradeType); }
bool FirstPersonMover::IsUsingAnyAbility() const { return _its->Abilities.IsUsingAny(); }
bool FirstPersonMover::IsUsingSpecialAttackAbility() const { return _its->Abilities.IsUsingSpecialAttack(); }
void FirstPersonMover::SetCharacterBeingSummoned(FirstPersonMover& summonedCharacter)
{
    _its->Abilities.SetCharacterBeingSummoned(summonedCharacter);
}

// --- LimbLoss ---

void FirstPersonMover::SetBodyPartDamaged(MechBodyPartType partType) { _its->LimbLoss.SetBodyPartDamaged(partType); }

// --- Riding ---

bool FirstPersonMover::IsGrabbedByGarbageBot() const { return _its->Riding.IsGrabbed(); }
bool FirstPersonMover::IsRidingOtherCharacter() const { return _its->Riding.IsRiding(); }
// Hanging from a garbage robot's grip belongs to Riding, just as sitting on a mount does.
// IsImmuneToDamage also rests on that faculty, through IsGrabbedByGarbageBot, so a change to how a
// grip is kept changes when the robot can be hurt.
void FirstPersonMover::renderDanglingRotation(float danglingRotationX, float danglingRotationZ)
{
    _its->Riding.RenderDanglingRotation(danglingRotationX, danglingRotationZ);
}
float FirstPersonMover::GetDanglingRotationX() const { return _its->Riding.GetDanglingRotationX(); }
float FirstPersonMover::GetDanglingRotationZ() const { return _its->Riding.GetDanglingRotationZ(); }

// --- Emotes ---

void FirstPersonMover::OnPlayUpperAnimationCalled(const std::string& animationName)
{
    // News of clips goes to Emotes, while news of swings, such as OnSwordSwingStarted, goes to
    // Melee: a clip that starts does not by itself tell Melee of a stroke.
    _its->Emotes.OnPlayUpperAnimationCalled(animationName);
}
void FirstPersonMover::OnPlayLegsAnimationCalled(const std::string& animationName)
{
    _its->Emotes.OnPlayLegsAnimationCalled(animationName);
}

} // namespace tarnwick
