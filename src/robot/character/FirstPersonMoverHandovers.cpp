/*
 * Connects the interface of the character with the parts behind _its, each of which holds the
 * state and rules for one field such as locomotion, melee or riding. Most methods pass their
 * arguments straight on and return the answer unchanged. The longer ones join several parts, or
 * keep a part in step with the rigid body, the model or the AI. _its is used without a check, so
 * it has to exist before these methods are called. _characterModel is checked, because a robot
 * loses its model when it dies.
 */
#include "ai/AISwordsmanController.h"
#include "combat/weapons/WeaponModel.h"
#include "engine/physics/RigidBody.h"
#include "net/schema/MeleeEvents.h"
#include "robot/body/BaseBodyPart.h"
#include "robot/character/RidableCharacter.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

// --- Locomotion ---

bool FirstPersonMover::WasOnGroundLastMove() const { return _its->Locomotion.WasOnGroundLastMove(); }
void FirstPersonMover::SetMovingPlatformCollidedWithThisFrame(MovingPlatform& movingPlatform)
{
    _its->Locomotion.SetMovingPlatformCollidedWithThisFrame(movingPlatform);
}
void FirstPersonMover::PushUpIfUnderGround() { _its->Locomotion.PushUpIfUnderGround(); }
// The velocity kept by Locomotion is the one that counts for callers, not that of the rigid body.
// AddVelocity builds on it, and a wreck inherits it.
Vector3 FirstPersonMover::GetVelocity() const { return _its->Locomotion.GetVelocity(); }
bool FirstPersonMover::IsJumping() const { return _its->Locomotion.IsJumping(); }
void FirstPersonMover::SetIsJumpingBools(bool isJumping) { _its->Locomotion.SetIsJumpingBools(isJumping); }
void FirstPersonMover::TriggerJump(const Vector3& jumpVelocity) { _its->Locomotion.TriggerJump(jumpVelocity); }
void FirstPersonMover::TriggerJumpTargetPoint(const Vector3& worldTargetPoint, float jumpAngleOverride)
{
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
// WaitThenPushDown is handed to Start as a routine that waits first, so callers can't count on the
// robot standing on the ground when this returns.
void FirstPersonMover::PushDownIfAboveGround() { Start(_its->Locomotion.WaitThenPushDown()); }

// The velocity lives in two places, and both have to be set or the robot and its body would drift
// apart. A kinematic body is left out because physics does not move it by its velocity. That is
// also the case after death, when onDeath has made the body kinematic.
void FirstPersonMover::SetVelocity(const Vector3& value)
{
    _its->Locomotion.SetVelocity(value);
    if (_rigidBody && !_rigidBody->IsKinematic())
        _rigidBody->SetVelocity(value);
}

// Locomotion gets the new sum, while the body gets just the increment and so keeps any difference
// it had. With Locomotion at (0, 0, 4), the body at (0, 0, 3) and (0, 2, 0) to add, they end at
// (0, 2, 4) and (0, 2, 3).
void FirstPersonMover::AddVelocity(const Vector3& velocityToAdd)
{
    _its->Locomotion.SetVelocity(GetVelocity() + velocityToAdd);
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
float FirstPersonMover::GetLookMultiplierVertical() const { return _its->Turning.GetLookMultiplier(); }
// Both axes read the same multiplier, so a change to it in Turning affects looking up and down as
// much as looking sideways.
float FirstPersonMover::GetLookMultiplierHorizontal() const { return _its->Turning.GetLookMultiplier(); }

// --- Flight ---

bool FirstPersonMover::IsJetpackEngaged() const { return _its->Flight.IsEngaged(); }
void FirstPersonMover::SetJetpackEngaged(bool engaged, const JetpackUpgrade* jetpackUpgrade)
{
    _its->Flight.SetEngaged(engaged, jetpackUpgrade);
}
void FirstPersonMover::OnProbeTouchedLavaFloor(LavaFloor& lavaFloor)
{
    _its->Flight.OnProbeTouchedLavaFloor(lavaFloor);
}
// Of the whole event, Flight is told only whether the dash is a shield bash.
void FirstPersonMover::OnEvent(DashEvent& event) { _its->Flight.OnDashEvent(event.IsShieldBash); }

void FirstPersonMover::StopJetpackingAndAimingBow()
{
    // Flight and Ranged are stopped together so that no caller forgets one of them. onDeath relies
    // on this: a dead robot must not go on flying, keep time slowed for its aim or hold an arrow
    // on the string.
    _its->Flight.Disengage();
    _its->Ranged.StopSlowMoAiming();
    _its->Ranged.UnEquipNockedArrow();
}

// --- Knockdown ---

void FirstPersonMover::SendFalling(const Vector3& direction, float powerMultiplier, float stayDownMultiplier,
                                   float verticalForceAddition, Character* characterWhoKickedUs)
{
    // characterWhoKickedUs may be null. throwOffRider passes null for a rider who falls because
    // its mount died, so that no one is named as the kicker.
    _its->Knockdown.SendFalling(direction, powerMultiplier, stayDownMultiplier, verticalForceAddition,
                                characterWhoKickedUs);
}
void FirstPersonMover::SetStunned(float stunDuration) { _its->Knockdown.Stun(stunDuration); }
bool FirstPersonMover::IsFalling() const { return _its->Knockdown.IsFalling(); }
bool FirstPersonMover::IsOnFloorFromKick() const { return _its->Knockdown.IsOnFloor(); }
// leaveWreck asks this to decide whether a wreck still has to be toppled. A change to what counts
// as down therefore also changes how robots collapse.
bool FirstPersonMover::HasFallenDown() const { return _its->Knockdown.IsDown(); }
bool FirstPersonMover::IsGettingUpFromKick() const { return _its->Knockdown.IsGettingUp(); }
// Getting up still counts as being down. A robot that dies in a hazard while rising from a kick is
// therefore still credited to the kicker, because onDeath asks this method. A fall without a
// kicker gives false.
bool FirstPersonMover::IsDownFromKickByOtherCharacter() const
{
    return (HasFallenDown() || IsGettingUpFromKick()) && WasKickedByCharacter();
}
bool FirstPersonMover::IsFreeFallingWithNoGroundInSight() const
{
    return _its->Knockdown.IsFreeFallingWithNoGroundInSight();
}
void FirstPersonMover::OnEvent(SendFallingEvent& event) { _its->Knockdown.OnThrown(event.NewVelocity); }
void FirstPersonMover::SetFallingBools(bool value) { _its->Knockdown.SetFallingBools(value); }
void FirstPersonMover::SetIsStunnedBools(bool value) { _its->Knockdown.SetIsStunnedBools(value); }
void FirstPersonMover::KnockBackCharacter(const Vector3& velocity, float distance)
{
    _its->Knockdown.KnockBack(velocity, distance);
}
void FirstPersonMover::RollbackAsIfKicked() { _its->Knockdown.RollBack(); }
void FirstPersonMover::RepairSendFlyingTowards(const Vector3& targetLocation)
{
    _its->Knockdown.SendFlyingTowards(targetLocation);
}
// Keeps the robot's own height and ignores that of newPosition: from (1, 5, 2), a call with (8, 0,
// 9) leads to (8, 5, 9). The position is set at once, and the velocity is not touched.
void FirstPersonMover::MoveXAndZToPosition(const Vector3& newPosition)
{
    Self().SetPosition({newPosition.X, Position().Y, newPosition.Z});
}
void FirstPersonMover::ResetKnockbackVelocity() { _its->Knockdown.Reset(); }

// --- Arsenal ---

WeaponType FirstPersonMover::GetEquippedWeaponType() const { return _its->Arsenal.Equipped(); }
bool FirstPersonMover::HasWeapon(WeaponType weaponType) const { return _its->Arsenal.Has(weaponType); }
void FirstPersonMover::SetEquippedWeaponType(WeaponType weaponType, bool checkForWeaponAttackCooldown)
{
    _its->Arsenal.Equip(weaponType, checkForWeaponAttackCooldown);
}
bool FirstPersonMover::IsWaitingToSwitchWeapon() const { return _its->Arsenal.IsWaitingToSwitch(); }
void FirstPersonMover::RefreshWeaponAnimatorProperties() { _its->Arsenal.RefreshAnimator(); }
WeaponType FirstPersonMover::GetLastNotNoneEquippedWeaponType() const { return _its->Arsenal.LastEquipped(); }
// Null when there is no weapon model in hand, so check the result as
// TryPlayImpactSoundForCurrentWeapon does.
WeaponModel* FirstPersonMover::GetEquippedWeaponModel() const { return _its->Arsenal.InHand(); }
// Does not restore what was visible before TemporarilyHideWeaponModels. Arsenal works out the
// visibility afresh, so a weapon switched or lost in the meantime need not be tracked by the
// caller.
void FirstPersonMover::ShowTemporarilyHiddenWeaponModels() { _its->Arsenal.RefreshVisibility(); }

// Hides the models directly and tells Arsenal nothing, so the equipped type stays as it is. A
// later refresh of the visibility by Arsenal can end the hiding.
void FirstPersonMover::TemporarilyHideWeaponModels()
{
    if (_characterModel)
        _characterModel->SetAllWeaponModelsInactive();
}

// --- Melee ---

bool FirstPersonMover::IsSwingingMeleeWeapon(int serverFrame) const { return _its->Melee.IsSwinging(serverFrame); }
bool FirstPersonMover::IsSwingingMeleeWeaponHorizontally() const { return _its->Melee.IsSwingingHorizontally(); }
bool FirstPersonMover::IsWeaponDamageActive() const { return _its->Melee.IsWeaponDamageActive(); }
float FirstPersonMover::GetAttackSpeed() const { return _its->Melee.GetAttackSpeed(); }
int FirstPersonMover::GetAttackCount() const { return _its->Melee.GetAttackCount(); }
void FirstPersonMover::TrackAttackIDLanded(int attackID) { _its->Melee.TrackAttackIDLanded(attackID); }
bool FirstPersonMover::AlreadyRecentlyHitLastByProjectile(int projectileAttackID) const
{
    // Asks Melee, the same part that TrackAttackIDLanded reports to. Deflected attacks are a
    // separate matter and belong to Blocking.
    return _its->Melee.HasJustLanded(projectileAttackID);
}
bool FirstPersonMover::CantAttackInDirectionDueToLimbDamage(AttackDirection attackDirection) const
{
    return _its->Melee.CantAttackInDirection(attackDirection);
}
void FirstPersonMover::SetMeleeWeaponDamageForcedActiveFromAnimation(bool value)
{
    _its->Melee.ForceDamageActive(value);
}
void FirstPersonMover::OnSwordSwingStarted() { _its->Melee.OnSwordSwingStarted(); }
// Ends the damage in the same way as onDeath and the start of manual upper animation do. Several
// callers may thus turn it off for the same swing.
void FirstPersonMover::OnSwordCutFinished() { _its->Melee.TurnDamageOff(); }
void FirstPersonMover::OnDualWieldingSwingStarted() { _its->Melee.OnDualWieldingSwingStarted(); }
void FirstPersonMover::OnSecondaryWeaponSwingStarted() { _its->Melee.OnSecondaryWeaponSwingStarted(); }
void FirstPersonMover::OnAirCleaveIntroFinished() { _its->Melee.OnAirCleaveIntroFinished(); }

// False with empty hands, and otherwise whatever the weapon answers. The owner is taken from the
// part that was hit, not from this robot.
bool FirstPersonMover::TryPlayImpactSoundForCurrentWeapon(int attackID, BaseBodyPart& bodyPartHit)
{
    WeaponModel* weapon = _its->Arsenal.InHand();
    return weapon && weapon->TryPlayImpactSound(attackID, bodyPartHit, bodyPartHit.GetOwner());
}

// Without a model or an upper animator the result is a default AnimatorStateInfo, so callers get a
// value even for a robot that has died. It describes the upper body and says nothing about the
// legs.
FirstPersonMover::AnimatorStateInfo FirstPersonMover::GetCurrentAnimatorStateInfo() const
{
    Animator* upperBody = _characterModel ? _characterModel->UpperAnimator.Get() : nullptr;
    return upperBody ? AnimatorStateInfo{upperBody->State(), upperBody->Progress()} : AnimatorStateInfo();
}

// --- Blocking ---

void FirstPersonMover::OnSwordHitSword(FirstPersonMover& opponent, BlockSwordEvent* blockSwordEvent,
                                       bool localIsPlayer1)
{
    _its->Blocking.OnSwordHitSword(opponent, blockSwordEvent, localIsPlayer1);
}
void FirstPersonMover::ProcessBlockEvent(const BlockSwordEvent& blockEvent, bool isPlayer1)
{
    _its->Blocking.ProcessBlockEvent(blockEvent, isPlayer1);
}
const UnbalanceOpponentUpgrade* FirstPersonMover::GetUnbalanceUpgradeForCurrentWeapon() const
{
    return _its->Blocking.GetUnbalanceUpgrade();
}
bool FirstPersonMover::IsUnbalanced() const { return _its->Blocking.IsUnbalanced(); }
void FirstPersonMover::FallFromOpponentSwordSwing(const FirstPersonMover& opponent)
{
    _its->Blocking.FallFromOpponentSwordSwing(opponent);
}
// Bounces without asking, unlike OnWeaponCollidedWithEnvironment, which first checks whether the
// current weapon bounces at all.
void FirstPersonMover::OnWeaponCollidedWithSwordBlockArea() { _its->Blocking.Bounce(); }
bool FirstPersonMover::ShouldCurrentWeaponBounceOffEnvironment() const
{
    return _its->Blocking.BouncesOffEnvironment();
}
void FirstPersonMover::OnWeaponCollidedWithArmor(const Vector3& impactDirection)
{
    _its->Blocking.OnWeaponCollidedWithArmor(impactDirection);
}
// Concerns the armour this robot wears. OnWeaponCollidedWithArmor is the other side of such a hit,
// where this robot's weapon struck armour.
void FirstPersonMover::PlayArmorShatteredAnimation(const Vector3& impactDirection)
{
    _its->Blocking.OnOwnArmorShattered(impactDirection);
}
void FirstPersonMover::PlayBlockProjectileAnimation() { _its->Blocking.PlayBlockProjectileAnimation(); }
void FirstPersonMover::TrackAttackIDDeflected(int attackID) { _its->Blocking.TrackAttackIDDeflected(attackID); }
bool FirstPersonMover::WasAttackIDJustDeflected(int attackID) const
{
    return _its->Blocking.WasAttackIDJustDeflected(attackID);
}

void FirstPersonMover::OnWeaponCollidedWithEnvironment()
{
    // A weapon that does not bounce ends the matter here, so the AI is not told of the contact
    // either.
    if (!ShouldCurrentWeaponBounceOffEnvironment())
        return;
    _its->Blocking.Bounce();
    // The AI hears of the bounce after Blocking has dealt with it. A robot without this
    // controller, or with the controller switched off, just bounces.
    if (AISwordsmanController* ai = Find<AISwordsmanController>(); ai && ai->IsActiveAndEnabled())
        ai->OnWeaponBouncedOffEnvironment();
}

// --- Kick ---

bool FirstPersonMover::IsKicking() const { return _its->Kick.IsKicking(); }
void FirstPersonMover::OnKickProbeCollidedWith(Collider& collider, bool sendFlyingRelativeProbePos,
                                               bool disableKickingGarbage)
{
    _its->Kick.OnProbeCollidedWith(collider, sendFlyingRelativeProbePos, disableKickingGarbage);
}
void FirstPersonMover::OnEvent(CreateKickVFXEvent& event) { _its->Kick.ShowHit(event.VFXPosition); }

// --- Ranged ---

bool FirstPersonMover::IsAimingBow() const { return _its->Ranged.IsAimingBow(); }
void FirstPersonMover::CreateArrowAndDrawBow(int newArrowID) { _its->Ranged.CreateArrowAndDrawBow(newArrowID); }
void FirstPersonMover::ReleaseNockedArrow(int serverFrame, const Vector3& startPosition,
                                          const Vector3& startFlyDirection, float rotationZ)
{
    _its->Ranged.ReleaseNockedArrow(serverFrame, startPosition, startFlyDirection, rotationZ);
}
void FirstPersonMover::ProcessFireArrowEvent(const FireArrowEvent& fireArrowEvent)
{
    _its->Ranged.ProcessFireArrowEvent(fireArrowEvent);
}
void FirstPersonMover::CancelArrowDrawn() { _its->Ranged.CancelArrowDrawn(); }
bool FirstPersonMover::IsAimingGrenade() const { return _its->Ranged.IsAimingGrenade(); }
Vector3 FirstPersonMover::GetGrenadeLaunchPosition() const { return _its->Ranged.GetGrenadeLaunchPosition(); }
Vector3 FirstPersonMover::GetGrenadeLaunchVelocity() const { return _its->Ranged.GetGrenadeLaunchVelocity(); }
float FirstPersonMover::GetNockedArrowRotation() const { return _its->Ranged.GetNockedArrowRotation(); }

// --- Abilities ---

const std::vector<Ref<Ability>>& FirstPersonMover::abilities() const { return _its->Abilities.All(); }
bool FirstPersonMover::HasAbility(UpgradeType upgradeType) const { return _its->Abilities.Has(upgradeType); }
const Ability* FirstPersonMover::GetCurrentAbility() const { return _its->Abilities.Current(); }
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
// One damaged leg is enough here, while HasLegDamageInBothLegs needs two. With only the left leg
// damaged, this is true and the other false.
bool FirstPersonMover::HasLegDamage() const
{
    return IsDamaged(MechBodyPartType::RightLeg) || IsDamaged(MechBodyPartType::LeftLeg);
}
bool FirstPersonMover::HasLegDamageInBothLegs() const
{
    return IsDamaged(MechBodyPartType::RightLeg) && IsDamaged(MechBodyPartType::LeftLeg);
}
// The shield counts as a limb. A robot whose only damage is to its shield has limb damage but no
// leg damage.
bool FirstPersonMover::HasLimbDamage() const
{
    return HasLegDamage() || IsDamaged(MechBodyPartType::LeftArm) || IsDamaged(MechBodyPartType::RightArm) ||
           IsDamaged(MechBodyPartType::Shield);
}
bool FirstPersonMover::HasDamageOnlyTo(MechBodyPartType bodyPartType) const
{
    return _its->LimbLoss.HasDamageOnlyTo(bodyPartType);
}
void FirstPersonMover::PlayImpactReactAnimation(const Vector3& impactDirection, const std::string& animationNameSuffix)
{
    _its->LimbLoss.PlayImpactReaction(impactDirection, animationNameSuffix);
}
void FirstPersonMover::SetRunAnimationSpeedMultiplier(float value)
{
    _its->LimbLoss.SetRunAnimationSpeedMultiplier(value);
}

// --- MindTransfer ---

void FirstPersonMover::TransferConsciousnessTo(FirstPersonMover& transferTarget)
{
    _its->MindTransfer.TransferTo(transferTarget);
}
void FirstPersonMover::OnMindTransferFinished() { _its->MindTransfer.OnArrived(); }
void FirstPersonMover::MindTransferSecondHumanIntoCharacter() { _its->MindTransfer.BecomeSecondHuman(); }
// Also runs with a delay, through WaitThenMatchSpeedAndUpgradesToPlayerTemplate. Calling it
// directly skips that wait.
void FirstPersonMover::MatchSpeedAndUpgradesToPlayerAfterTransfer() { _its->MindTransfer.MatchPlayer(); }

// --- Riding ---

bool FirstPersonMover::IsGrabbedByGarbageBot() const { return _its->Riding.IsGrabbed(); }
bool FirstPersonMover::IsRidingOtherCharacter() const { return _its->Riding.IsRiding(); }
void FirstPersonMover::renderDanglingRotation(float danglingRotationX, float danglingRotationZ)
{
    _its->Riding.RenderDanglingRotation(danglingRotationX, danglingRotationZ);
}
float FirstPersonMover::GetDanglingRotationX() const { return _its->Riding.GetDanglingRotationX(); }
float FirstPersonMover::GetDanglingRotationZ() const { return _its->Riding.GetDanglingRotationZ(); }
// Null when no one is riding. This is the opposite direction to IsRidingOtherCharacter, which asks
// whether this robot sits on another.
FirstPersonMover* FirstPersonMover::GetCharacterRidingUs() const { return _its->Riding.GetRider(); }
bool FirstPersonMover::IsLastCharacterWeRodeStillAlive() const { return _its->Riding.IsLastMountAlive(); }
// A robot that can itself be ridden may not ride, which prevents stacks of riders.
// DisableRidingOthers forbids it for a single robot.
bool FirstPersonMover::CanRideOthers() const { return !DisableRidingOthers && !Find<RidableCharacter>(); }
void FirstPersonMover::StartRiding(RidableCharacter& ridableCharacter) { _its->Riding.StartRiding(ridableCharacter); }
// Ends the ride of this robot on another, not that of someone on its back. To shake off a rider,
// call it on the rider, as throwOffRider does.
void FirstPersonMover::StopRiding() { _its->Riding.StopRiding(); }
void FirstPersonMover::DisengageFromRidingPartners() { _its->Riding.DisengageFromPartners(); }
void FirstPersonMover::DestroyRidingCharacter() { _its->Riding.DestroyRider(); }
void FirstPersonMover::ResetRidingCharacterInputs() { _its->Riding.LetGoOfMountsKeys(); }
void FirstPersonMover::SetGrabbedByGarbageBot() { _its->Riding.SetGrabbed(); }
void FirstPersonMover::UnSetGrabbedByGarbageBot() { _its->Riding.UnSetGrabbed(); }

// The weapon that matters is the rider's, not that of this robot, hence the look into the rider's
// own Arsenal. No rider, or one whose kind of weapon does not strike from mounts, gives false.
bool FirstPersonMover::HasMountedMeleeCharacter() const
{
    const FirstPersonMover* rider = GetCharacterRidingUs();
    return rider && rider->_its->Arsenal.Kind().StrikesFromMounts;
}

// --- Emotes ---

void FirstPersonMover::SetActiveEmoteIndex(int emoteIndex) { _its->Emotes.SetActiveEmoteIndex(emoteIndex); }
const EmoteDefinition* FirstPersonMover::GetEmotePlaying() const { return _its->Emotes.GetPlaying(); }
bool FirstPersonMover::IsEmoting() const { return _its->Emotes.IsEmoting(); }
void FirstPersonMover::PlayVictoryAnimation(const std::string& animationName)
{
    _its->Emotes.PlayVictoryAnimation(animationName);
}
void FirstPersonMover::PlayCloneActivationAnimation() { _its->Emotes.PlayCloneActivationAnimation(); }
// Sets a state that lasts until StopGrabbedForUpgradeAnimation clears it, so the two calls belong
// in pairs.
void FirstPersonMover::PlayGrabbedForUpgradeAnimation() { _its->Emotes.SetGrabbedForUpgrade(true); }
void FirstPersonMover::StopGrabbedForUpgradeAnimation() { _its->Emotes.SetGrabbedForUpgrade(false); }
// The detached check has to come first, because it keeps _state from being read on a detached
// robot. An attached robot counts as under construction while it waits for it or until it has
// finished.
bool FirstPersonMover::IsBeingConstructed() const
{
    return !IsDetached() && (_state->IsWaitingForConstruction || !_state->HasConstructionFinished);
}
// Not simply the opposite of IsBeingConstructed. Both are false for a detached robot, and both are
// true if the robot is finished but marked as waiting again.
bool FirstPersonMover::HasConstructionFinished() const { return !IsDetached() && _state->HasConstructionFinished; }
void FirstPersonMover::SetManualUpperAnimationEnabled(bool isEnabled)
{
    if (!IsAlive() || !_characterModel)
        return;
    // Has to be worked out before the model is switched, since the old setting is gone afterwards.
    // Going from on to off gives true, while a repeated off gives false and so causes no needless
    // refresh.
    const bool ends = _characterModel->IsManualUpperAnimationEnabled() && !isEnabled;
    if (isEnabled && !_characterModel->IsManualUpperAnimationEnabled())
        _its->Melee.TurnDamageOff(); // the clip that would have done this stops
    _characterModel->SetManualUpperAnimationEnabled(isEnabled);
    // The animator takes over again here, so it needs the weapon properties as they are now, not
    // as they were when manual animation began.
    if (ends)
        RefreshWeaponAnimatorProperties();
}
// Follows the same pattern as the upper body, but leaves melee damage alone, and its refresh
// concerns the legs.
void FirstPersonMover::SetManualLegsAnimationEnabled(bool isEnabled)
{
    if (!IsAlive() || !_characterModel)
        return;
    const bool ends = _characterModel->IsManualLegsAnimationEnabled() && !isEnabled;
    _characterModel->SetManualLegsAnimationEnabled(isEnabled);
    // A leg may have been lost during manual animation. LimbLoss therefore sets the one-legged
    // state again once the animator is back in charge.
    if (ends)
        _its->LimbLoss.RefreshOneLeggedness();
}
// Cuts to the idle clip at once, whatever weapon is equipped. CrossfadeUpperAnimationToIdle
// reaches the same clip with a blend of 0.5.
void FirstPersonMover::RestoreUpperAnimationToIdle()
{
    if (_characterModel)
        _characterModel->PlayUpper("Idle_Sword");
}
// The legs have an idle clip of their own, so bringing the whole robot to rest takes this call as
// well as one for the upper body.
void FirstPersonMover::RestoreLowerAnimationToIdle()
{
    if (_characterModel)
        _characterModel->PlayLegs("Idle");
}
void FirstPersonMover::CrossfadeUpperAnimationToIdle()
{
    if (_characterModel)
        _characterModel->CrossFadeUpper("Idle_Sword", 0.5f);
}
// Emotes learns only that a clip was requested, not which one, so it can't treat single clips
// differently.
void FirstPersonMover::OnPlayUpperAnimationCalled(const std::string& /*animationName*/)
{
    _its->Emotes.OnPlayUpperAnimationCalled();
}
// Kept apart from the upper body's notice so that Emotes can tell which half of the robot was
// given a new clip.
void FirstPersonMover::OnPlayLegsAnimationCalled(const std::string& /*animationName*/)
{
    _its->Emotes.OnPlayLegsAnimationCalled();
}

} // namespace tarnwick
