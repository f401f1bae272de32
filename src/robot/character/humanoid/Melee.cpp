#include "robot/character/humanoid/Melee.h"
#include "combat/effects/AttackManager.h"
#include "combat/effects/FireSoundManager.h"
#include "combat/weapons/WeaponModel.h"
#include "core/audio/AudioManager.h"
#include "flow/GameModeManager.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

namespace
{
float framesPerSecond() { return std::round(1 / Time().Step); }
} // namespace

// --- Commands ---

bool Melee::IsArmed() const { return _its.Arsenal.Kind().Use == WeaponUse::Melee; }

void Melee::Execute(const CommandStep& step)
{
    if (!step.Input.AttackKeyDown || !step.IsFirstExecution || _its.Kick.IsKicking() || _its.Blocking.IsUnbalanced() ||
        _its.Abilities.IsUsingSpecialAttack() || !_its.Arsenal.InHand() || isCutting() ||
        isWaitingForMeleeStrikeToFinish(step.ServerFrame))
        return;
    const AttackDirection direction = chooseAttackDirection(Push(step.Input));
    if (CantAttackInDirection(direction))
        return;
    if (FirstPersonMoverState* shared = ownState())
    {
        shared->LatestAttackServerFrame = step.ServerFrame;
        shared->AttackDirection = static_cast<int>(direction);
        shared->IsAirCleaving = direction == AttackDirection::AirCleave;
    }
    tryRenderAttack(step.ServerFrame, direction);
}

AttackDirection Melee::chooseAttackDirection(const Push& push)
{
    const bool isRiding = _its.Riding.IsRiding();
    if (_its.Arsenal.Kind().StrikesOnlyForward)
        return AttackDirection::Forward;
    if (push.Right)
    {
        if (isRiding)
            _ridingTorsoRotationOffset = -_robot.RidingTorsoAttackOffset;
        return AttackDirection::Left;
    }
    if (push.Left || isRiding)
    {
        if (isRiding)
            _ridingTorsoRotationOffset = _robot.RidingTorsoAttackOffset;
        return AttackDirection::Right;
    }
    if (push.Back && _its.Arsenal.Equipped() == WeaponType::DualSword && _its.Arsenal.Has(WeaponType::DualHammer))
        return AttackDirection::Back;
    return _its.Locomotion.IsJumping() && !_its.Flight.IsEngaged() ? AttackDirection::AirCleave
                                                                   : AttackDirection::Forward;
}

bool Melee::CantAttackInDirection(AttackDirection attackDirection) const
{
    const bool needsBoth = attackDirection == AttackDirection::Back;
    return _its.Arsenal.IsDualWielding() &&
           (((needsBoth || attackDirection == AttackDirection::Left) && _robot.IsDamaged(MechBodyPartType::LeftArm)) ||
            ((needsBoth || attackDirection == AttackDirection::Right) && _robot.IsDamaged(MechBodyPartType::RightArm)));
}

// --- Showing a swing, on every peer ---

void Melee::tryRenderAttack(int attackServerFrame, AttackDirection attackDirection)
{
    if (attackServerFrame <= _latestAttackServerFrameRendered)
        return;
    _latestAttackServerFrameRendered = attackServerFrame;
    if (!IsArmed() || !model())
        return;
    ++_numAttacksRendered;
    const bool isLeft = attackDirection == AttackDirection::Left, isRight = attackDirection == AttackDirection::Right;
    const bool isCleave = attackDirection == AttackDirection::AirCleave;
    const bool charges = _its.Flight.IsEngaged() && _its.Arsenal.Kind().ChargesInFlight;
    std::string state = charges && !isCleave ? "StrikeCharge" : "Strike";
    state += isCleave                                               ? "AirCleave"
             : isRight                                              ? "Right"
             : isLeft                                               ? "Left"
             : attackDirection == AttackDirection::Back && !charges ? "Back"
                                                                    : "Forward";
    CharacterModel& body = *model();
    body.SetUpperBool("BounceSword", false); // the previous stroke may have bounced a moment ago
    body.PlayUpperWithTimeSkipped(state, GetAttackSkipDuration(attackServerFrame), true);
    body.SetUpperBool("StrikeLeft", isLeft);
    body.SetUpperBool("StrikeRight", isRight);
    body.SetUpperBool("StrikeAirCleave", isCleave);
    body.SetUpperBool("IsJetpackSwingEnabled", _its.Flight.IsEngaged() && _its.Arsenal.Equipped() == WeaponType::Sword);
    if (const WeaponModel* weapon = _its.Arsenal.InHand())
    {
        AudioManager& sounds = *AudioManager::Instance();
        if (_robot.HasUpgrade(UpgradeType::FireSword) && _its.Arsenal.Has(WeaponType::Sword))
            sounds.PlayOn("BeginFireSwordSwing", weapon->Self());
        sounds.PlayOn("BeginSwordSwings", weapon->Self());
    }
    _isAirCleaving = isCleave;
}

float Melee::GetAttackSkipDuration(int attackServerFrame)
{
    const AttackManager* attacks = AttackManager::Instance();
    if (!GameModeManager::ShouldCompensateForLagInAttacks() || !attacks)
        return 0;
    const float late = static_cast<float>(Time().ServerFrame - attackServerFrame) / framesPerSecond();
    return std::clamp(late, 0.0f, attacks->MaxAnimationTimeToSkipInMultiplayer);
}

void Melee::Listen(FirstPersonMoverState& state)
{
    listen(state.LatestAttackServerFrame, &Melee::onLatestAttackServerFrameChanged);
    listen(state.IsAirCleaving, &Melee::onIsAirCleavingChanged);
    listen(state.HammerIdleRight, &Melee::onHammerIdleRightChanged);
}

void Melee::onLatestAttackServerFrameChanged()
{
    if (const FirstPersonMoverState* shared = state())
        tryRenderAttack(shared->LatestAttackServerFrame, static_cast<AttackDirection>(shared->AttackDirection.Get()));
    onIsAirCleavingChanged(); // on a bad line, the robot's landing can arrive together with the stroke
}

void Melee::onIsAirCleavingChanged()
{
    if (const FirstPersonMoverState* shared = observedState(); shared && !shared->IsAirCleaving)
        StopAirCleaving();
}

// --- Speed ---

float Melee::GetAttackSpeed() const
{
    const AttackManager* attacks = AttackManager::Instance();
    return attacks && GameModeManager::UsesMultiplayerSpeedMultiplier()
               ? _robot.AttackSpeed * attacks->MultiplayerAttackSpeedMultiplier
               : _robot.AttackSpeed;
}

float Melee::GetWeaponDisabledTimeAfterCut() const
{
    const WeaponKind& kind = _its.Arsenal.Kind();
    if (kind.Use != WeaponUse::Melee)
        return 0;
    const bool isAmongPlayers = kind.StrokeTimeAmongPlayers > 0 && GameModeManager::IsNonCoopMultiplayer();
    return (isAmongPlayers ? kind.StrokeTimeAmongPlayers : kind.StrokeTime) / GetAttackSpeed();
}

bool Melee::isWaitingForMeleeStrikeToFinish(int serverFrame) const
{
    if (_robot.IsDetached() || _latestAttackServerFrameRendered == 0)
        return false;
    const int frame = serverFrame < 0 ? Time().ServerFrame : serverFrame;
    return GetWeaponDisabledTimeAfterCut() * framesPerSecond() >=
           static_cast<float>(frame - _latestAttackServerFrameRendered);
}

bool Melee::isCutting() const
{
    const WeaponModel* weapon = _its.Arsenal.InHand();
    return weapon && weapon->IsWeaponDamageActive();
}

bool Melee::IsSwinging(int serverFrame) const
{
    return _its.Arsenal.InHand() && (isCutting() || isWaitingForMeleeStrikeToFinish(serverFrame));
}

bool Melee::IsWeaponDamageActive() const
{
    const WeaponModel* second = _its.Arsenal.Secondary();
    return isCutting() || (second && second->IsWeaponDamageActive());
}

bool Melee::isUpperBodyIn(std::string_view state) const
{
    return model() && model()->UpperAnimator && model()->UpperAnimator->State() == state;
}

bool Melee::IsSwingingHorizontally() const
{
    return isCutting() && (isUpperBodyIn("Base Layer.StrikeRight") || isUpperBodyIn("Base Layer.StrikeLeft"));
}

// --- Damage ---

bool Melee::startDamage(WeaponModel* weapon)
{
    if (_its.Knockdown.IsDown() || !weapon)
        return false;
    weapon->SetWeaponDamageActive(true);
    return true;
}

void Melee::OnSwordSwingStarted()
{
    if (startDamage(_its.Arsenal.InHand()))
        playSwordSwingSound(*_its.Arsenal.InHand());
}

void Melee::OnDualWieldingSwingStarted()
{
    OnSwordSwingStarted();
    startDamage(_its.Arsenal.Secondary());
}

void Melee::OnSecondaryWeaponSwingStarted()
{
    if (startDamage(_its.Arsenal.Secondary()))
        playSwordSwingSound(*_its.Arsenal.Secondary());
}

void Melee::OnAirCleaveIntroFinished()
{
    if (!_isAirCleaving)
        TurnDamageOff();
}

void Melee::TurnDamageOff()
{
    for (WeaponModel* weapon : {_its.Arsenal.InHand(), _its.Arsenal.Secondary()})
        if (weapon)
            weapon->SetWeaponDamageActive(false);
}

void Melee::ForceDamageActive(bool value)
{
    _isDamageForced = value;
    for (WeaponModel* weapon : {_its.Arsenal.InHand(), _its.Arsenal.Secondary()})
        if (weapon && weapon->IsWeaponDamageActive() != value && !(value && _its.Blocking.HasJustBounced()))
            weapon->SetWeaponDamageActive(value);
}

void Melee::StopAirCleaving()
{
    if (!std::exchange(_isAirCleaving, false))
        return;
    if (model())
        model()->SetUpperBool("StrikeAirCleave", false);
    // The clip turns off the damage when the blade is down, unless something else moves the arms by now.
    if (!isUpperBodyIn("Base Layer.StrikeAirCleave") || model()->IsManualUpperAnimationEnabled())
        TurnDamageOff();
}

void Melee::RestoreUpperBodyAfterAttack()
{
    const bool isOpen = IsWeaponDamageActive() || _its.Kick.IsKicking() || _its.Blocking.IsUnbalanced();
    if (!isOpen || !model()->UpperAnimator || model()->IsManualUpperAnimationEnabled())
        return;
    const std::string& playing = model()->UpperAnimator->State();
    const bool isForced = std::exchange(_isDamageForced, false); // an animation forces it again in each frame
    if (!isForced && !playing.starts_with("Base Layer.Strike"))
        TurnDamageOff();
    const bool isAtRest = playing.starts_with("Base Layer.Idle.") || playing.starts_with("Base Layer.Running.");
    // In the air, the arms do not come to rest when they stop staggering. During a long frame, the robot may also land.
    constexpr std::string_view inAir[] = {"Base Layer.Jump_Sword", "Base Layer.InAir_Sword", "Base Layer.Jetpack",
                                          "Base Layer.Land_Sword"};
    const bool isInAir = std::ranges::count(inAir, playing) > 0;
    if (isAtRest || isInAir)
        _its.Blocking.RegainBalance();
    if (isAtRest)
        model()->DisableAllKickProbes();
}

void Melee::playSwordSwingSound(WeaponModel& weapon)
{
    const bool burns = (weapon.WeaponType == WeaponType::Sword || weapon.WeaponType == WeaponType::DualSword) &&
                       _robot.HasUpgrade(UpgradeType::FireSword);
    const bool isCleave = isUpperBodyIn("Base Layer.StrikeAirCleave");
    FireSoundManager* fire = FireSoundManager::Instance();
    AudioManager& sounds = *AudioManager::Instance();
    if (fire && burns != isCleave)
        burns ? fire->PlayFireSwordSwing(weapon.Self()) : fire->PlayFireSwordSwingCleave(weapon.Self());
    else if (isCleave)
        sounds.PlayOn("FireSwordSwingCleave", weapon.Self());
    else if (isUpperBodyIn("Base Layer.StrikeRight") || isUpperBodyIn("Base Layer.StrikeLeft"))
        sounds.PlayOn("SwordSwingHorizontal", weapon.Self());
    else
        sounds.PlayOn("SwordSwingsVertical", weapon.Self());
}

// --- The hammer at rest ---

void Melee::SetIdleHammerRight(float value)
{
    if (!model())
        return;
    _hammerIdleRight = value;
    model()->SetUpperFloat("HammerIdleRight", value);
    if (FirstPersonMoverState* shared = ownState())
        shared->HammerIdleRight = value;
}

void Melee::UpdateHammerIdleRight(const CommandStep& step)
{
    if (!step.IsFirstExecution || !_its.Arsenal.Kind().IsHeavy)
        return;
    const Push push(step.Input);
    if (push.Right || push.Left)
        IncreaseIdleHammerRight(_robot.HammerIdleRightFractionPerMoveRight * (push.Right ? Time().Step : -Time().Step));
    else if (push.Forward)
        IncreaseIdleHammerRight((0.5f - _hammerIdleRight) * Time().Step);
}

void Melee::onHammerIdleRightChanged()
{
    if (const FirstPersonMoverState* shared = observedState())
        SetIdleHammerRight(shared->HammerIdleRight);
}

} // namespace tarnwick
