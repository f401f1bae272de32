/*
 * Turns an attack command into a melee swing and decides when the held weapons may cut. A command
 * has to pass executeMeleeAttacks, gets its direction from how the robot moves, and is drawn by
 * tryRenderAttack, where peers that learn of it from the shared state arrive too. The server frame
 * of the latest drawn swing ties this together: it keeps a swing from being drawn twice, and the
 * wait for the next one is counted from it. Damage is a separate switch on the weapons, opened by
 * the swing-started methods and closed here when a cleave ends or a clip is interrupted.
 */
#include "combat/effects/AttackManager.h"
#include "combat/effects/FireSoundManager.h"
#include "combat/weapons/HeldWeapon.h"
#include "core/audio/WorldSounds.h"
#include "flow/GameModeManager.h"
#include "robot/body/BaseBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

namespace
{
// Rounded because a float step has no exact inverse: a step of 0.02 gives 50, so seconds turn into
// the frame counts they are meant to be.
float framesPerSecond() { return std::round(1 / Time().Step); }

bool isMelee(WeaponType weapon)
{
    switch (weapon)
    {
    case WeaponType::Sword:
    case WeaponType::Hammer:
    case WeaponType::Spear:
    case WeaponType::DualSword:
    case WeaponType::DualHammer:
        return true;
    default:
        return false;
    }
}
} // namespace

// --- Commands ---

void FirstPersonMover::executeAttackCommands(const Step& step)
{
    if (step.IsImmobile || IsGrabbedByGarbageBot())
        return;
    // Kick and abilities have their turn before the weapon, because executeMeleeAttacks then tests
    // _isKicking and the special attack and gives way to them.
    tryKick(step);
    useAbilities(step);
    if (isMelee(_currentWeapon))
        executeMeleeAttacks(step);
    else if (_currentWeapon == WeaponType::Bow)
        tryExecuteBowCommands(step);
    else if (_currentWeapon == WeaponType::Grenade)
        tryExecuteGrenadeCommands(step);
}

void FirstPersonMover::executeMeleeAttacks(const Step& step)
{
    // A step can be executed again, and a repeated one must not start a second swing. Open damage
    // or an unfinished strike also refuses the key press; it is dropped, not kept for later.
    if (!step.Input.AttackKeyDown || !step.IsFirstExecution || _isKicking || IsUsingSpecialAttackAbility() ||
        !_currentWeaponModel || _currentWeaponModel->IsWeaponDamageActive() ||
        isWaitingForMeleeStrikeToFinish(step.ServerFrame))
        return;
    const AttackDirection direction = chooseAttackDirection();
    // The owner alone publishes the swing. Other peers draw it from these values in
    // onLatestAttackServerFrameChanged.
    if (step.IsOwner && !IsDetached())
    {
        _state->LatestAttackServerFrame = step.ServerFrame;
        _state->AttackDirection = static_cast<int>(direction);
        _state->IsAirCleaving = direction == AttackDirection::AirCleave;
    }
    // Drawn here at once, without waiting for the state. When the state later reports the same
    // frame, tryRenderAttack ignores it.
    tryRenderAttack(step.ServerFrame, direction);
}

// More than a query: a rider's torso is turned as well, so call it once for a swing that really
// happens. The order of the tests is the priority: a spear goes forward whatever the robot does,
// and moving right wins over moving left.
AttackDirection FirstPersonMover::chooseAttackDirection()
{
    const bool isRiding = IsRidingOtherCharacter();
    if (_currentWeapon == WeaponType::Spear)
        return AttackDirection::Forward;
    // The strike goes against the movement: who moves right strikes left. The torso offset for a
    // rider has the opposite sign to that of the other side.
    if (_isMovingRight)
    {
        if (isRiding)
            _ridingTorsoRotationOffset = -RidingTorsoAttackOffset;
        return AttackDirection::Left;
    }
    // A rider without sideways movement also ends here, so with anything but a spear it strikes to
    // the right or left, never forward.
    if (_isMovingLeft || isRiding)
    {
        if (isRiding)
            _ridingTorsoRotationOffset = RidingTorsoAttackOffset;
        return AttackDirection::Right;
    }
    if (_isMovingBack && _currentWeapon == WeaponType::DualSword && HasWeapon(WeaponType::DualHammer))
        return AttackDirection::Back;
    // With the jetpack engaged a jump gives no cleave, but a forward strike.
    return _isJumping && !_isJetpackEngaged ? AttackDirection::AirCleave : AttackDirection::Forward;
}

// --- A swing, on every peer ---

void FirstPersonMover::tryRenderAttack(int attackServerFrame, AttackDirection attackDirection)
{
    // Frames only count upwards. After frame 120 has been drawn, a second 120 or a late 118 is
    // dropped, and 121 is drawn.
    if (attackServerFrame <= _latestAttackServerFrameRendered)
        return;
    // Noted before the weapon and the model are tested, so a swing that cannot be drawn still
    // counts as seen and still starts the wait.
    _latestAttackServerFrameRendered = attackServerFrame;
    if (!isMelee(_currentWeapon) || !_characterModel)
        return;
    ++_numAttacksRendered;
    const bool isLeft = attackDirection == AttackDirection::Left, isRight = attackDirection == AttackDirection::Right;
    const bool isCleave = attackDirection == AttackDirection::AirCleave;
    const bool charges =
        _isJetpackEngaged && (_currentWeapon == WeaponType::Sword || _currentWeapon == WeaponType::Spear);
    // The parts make the name of the clip: a sword with the jetpack and a left strike gives
    // "StrikeChargeLeft". There is no charge for a cleave, and a charge to the back becomes
    // "StrikeChargeForward".
    std::string state = charges && !isCleave ? "StrikeCharge" : "Strike";
    state += isCleave                                               ? "AirCleave"
             : isRight                                              ? "Right"
             : isLeft                                               ? "Left"
             : attackDirection == AttackDirection::Back && !charges ? "Back"
                                                                    : "Forward";
    CharacterModel& model = *_characterModel;
    model.PlayUpperWithTimeSkipped(state, getAttackSkipDuration(attackServerFrame), true);
    model.SetUpperBool("StrikeLeft", isLeft);
    model.SetUpperBool("StrikeRight", isRight);
    model.SetUpperBool("StrikeAirCleave", isCleave);
    model.SetUpperBool("IsJetpackSwingEnabled", _isJetpackEngaged && _currentWeapon == WeaponType::Sword);
    if (_currentWeaponModel)
    {
        WorldSounds& sounds = Neighbour<WorldSounds>();
        if (HasUpgrade(UpgradeType::FireSword) && HasWeapon(WeaponType::Sword))
            sounds.PlayOn("BeginFireSwordSwing", _currentWeaponModel->Self());
        sounds.PlayOn("BeginSwordSwings", _currentWeaponModel->Self());
    }
    // Kept after the clip has started: OnAirCleaveIntroFinished asks for it, and
    // stopAirCleavingIfActive acts only while it is set.
    _isAirCleaving = isCleave;
}

// How far into the clip a late peer starts, in seconds. Six frames late at 60 frames per second
// skips 0.1, unless the maximum of AttackManager is smaller. Without lag compensation the clip
// plays from its beginning.
float FirstPersonMover::getAttackSkipDuration(int attackServerFrame)
{
    const AttackManager* attacks = AttackManager::Instance();
    if (!GameModeManager::ShouldCompensateForLagInAttacks() || !attacks)
        return 0;
    const float late = static_cast<float>(Time().ServerFrame - attackServerFrame) / framesPerSecond();
    return std::min(attacks->MaxAnimationTimeToSkipInMultiplayer, late);
}

void FirstPersonMover::onLatestAttackServerFrameChanged()
{
    if (!IsDetached())
        tryRenderAttack(_state->LatestAttackServerFrame, static_cast<AttackDirection>(_state->AttackDirection.Get()));
}

// Observers take only the end of a cleave from this flag. Its beginning comes with the direction
// of the swing, in tryRenderAttack.
void FirstPersonMover::onIsAirCleavingChanged()
{
    if (isObserver() && !_state->IsAirCleaving)
        stopAirCleavingIfActive();
}

// --- How fast ---

float FirstPersonMover::GetAttackSpeed() const
{
    const AttackManager* attacks = AttackManager::Instance();
    return attacks && GameModeManager::UsesMultiplayerSpeedMultiplier()
               ? AttackSpeed * attacks->MultiplayerAttackSpeedMultiplier
               : AttackSpeed;
}

// Needs a character model, which is not tested here. Both layers get the same value so that legs
// and upper body stay in step.
void FirstPersonMover::refreshAnimatorAttackSpeed()
{
    _characterModel->SetUpperFloat("AttackSpeed", GetAttackSpeed());
    _characterModel->SetLegsFloat("AttackSpeed", GetAttackSpeed());
}

// Seconds from the drawn swing until the next may begin, shorter the faster the attack: a hammer
// at speed 1.5 waits 1.2 / 1.5 = 0.8. What is not a melee weapon gives 0.
float FirstPersonMover::getWeaponDisabledTimeAfterCut() const
{
    switch (_currentWeapon)
    {
    case WeaponType::Sword:
        return (GameModeManager::IsNonCoopMultiplayer() ? 0.7f : 0.6f) / GetAttackSpeed();
    case WeaponType::Hammer:
        return 1.2f / GetAttackSpeed();
    case WeaponType::Spear:
        return 0.85f / GetAttackSpeed();
    case WeaponType::DualSword:
    case WeaponType::DualHammer:
        return 3 / GetAttackSpeed();
    default:
        return 0;
    }
}

bool FirstPersonMover::isWaitingForMeleeStrikeToFinish(int serverFrame) const
{
    if (IsDetached())
        return false;
    // A negative frame stands for the present one. With a wait of 0.6 seconds at 50 frames per
    // second, the 30th frame after the swing still waits and the 31st is free. The weapon now in
    // hand sets the wait, even if another one struck.
    const int frame = serverFrame < 0 ? Time().ServerFrame : serverFrame;
    return getWeaponDisabledTimeAfterCut() * framesPerSecond() >=
           static_cast<float>(frame - _latestAttackServerFrameRendered);
}

// Wider than IsWeaponDamageActive for the weapon in hand: the time before and after the cut counts
// too, as long as the wait lasts.
bool FirstPersonMover::IsSwingingMeleeWeapon(int serverFrame) const
{
    return _currentWeaponModel &&
           (_currentWeaponModel->IsWeaponDamageActive() || isWaitingForMeleeStrikeToFinish(serverFrame));
}

bool FirstPersonMover::IsWeaponDamageActive() const
{
    return (_currentWeaponModel && _currentWeaponModel->IsWeaponDamageActive()) ||
           (_secondaryWeaponModel && _secondaryWeaponModel->IsWeaponDamageActive());
}

bool FirstPersonMover::isUpperBodyIn(std::string_view state) const
{
    return _characterModel && _characterModel->UpperAnimator && _characterModel->UpperAnimator->State() == state;
}

bool FirstPersonMover::IsSwingingMeleeWeaponHorizontally() const
{
    return _currentWeaponModel && _currentWeaponModel->IsWeaponDamageActive() &&
           (isUpperBodyIn("Base Layer.StrikeRight") || isUpperBodyIn("Base Layer.StrikeLeft"));
}

// --- The time in which it cuts ---

bool FirstPersonMover::startDamage(HeldWeapon* weapon)
{
    // A robot that falls or lies on the floor opens no damage, even if its clip still reports a
    // swing. The result tells the caller whether a sound is due.
    if (_isOnFloorFromKick || _isFalling || !weapon)
        return false;
    weapon->SetWeaponDamageActive(true);
    return true;
}

void FirstPersonMover::OnSwordSwingStarted()
{
    if (startDamage(_currentWeaponModel))
        playSwordSwingSound(*_currentWeaponModel);
}

// Both weapons cut, but only the first is heard. The second is opened even where the first is
// missing.
void FirstPersonMover::OnDualWieldingSwingStarted()
{
    OnSwordSwingStarted();
    startDamage(_secondaryWeaponModel);
}

void FirstPersonMover::OnSecondaryWeaponSwingStarted()
{
    if (startDamage(_secondaryWeaponModel))
        playSwordSwingSound(*_secondaryWeaponModel);
}

// If the cleave was stopped during its intro, by a landing for instance, the damage opened
// meanwhile must not stay on.
void FirstPersonMover::OnAirCleaveIntroFinished()
{
    if (!_isAirCleaving)
        turnMeleeWeaponDamageOff();
}

void FirstPersonMover::turnMeleeWeaponDamageOff()
{
    for (HeldWeapon* weapon : {_currentWeaponModel.Get(), _secondaryWeaponModel.Get()})
        if (weapon)
            weapon->SetWeaponDamageActive(false);
}

void FirstPersonMover::disableWeaponDamageAndKickProbes()
{
    turnMeleeWeaponDamageOff();
    _characterModel->DisableAllKickProbes();
}

// Can be called at every landing: without a cleave it returns at once and leaves the damage of an
// ordinary swing alone. The exchange makes a second call do nothing.
void FirstPersonMover::stopAirCleavingIfActive()
{
    if (!std::exchange(_isAirCleaving, false))
        return;
    if (_characterModel)
        _characterModel->SetUpperBool("StrikeAirCleave", false);
    turnMeleeWeaponDamageOff();
}

/// Whatever has interrupted the clip: at rest nothing cuts.
void FirstPersonMover::restoreUpperBodyAfterAttack()
{
    const bool isOpen = (_currentWeaponModel && _currentWeaponModel->IsWeaponDamageActive()) || _isKicking;
    // A manual animation may show a resting state while the attack goes on, so its state proves
    // nothing here.
    if (!isOpen || !_characterModel->UpperAnimator || _characterModel->IsManualUpperAnimationEnabled())
        return;
    const std::string& state = _characterModel->UpperAnimator->State();
    if (state.starts_with("Base Layer.Idle.") || state.starts_with("Base Layer.Running."))
        disableWeaponDamageAndKickProbes();
}

// The clip now playing chooses the sound, so this has to be called while the strike state is
// active. Without a FireSoundManager the world sounds serve instead.
void FirstPersonMover::playSwordSwingSound(HeldWeapon& weapon)
{
    const bool burns = (weapon.WeaponType == WeaponType::Sword || weapon.WeaponType == WeaponType::DualSword) &&
                       HasUpgrade(UpgradeType::FireSword);
    const bool isCleave = isUpperBodyIn("Base Layer.StrikeAirCleave");
    FireSoundManager* fire = FireSoundManager::Instance();
    WorldSounds& sounds = Neighbour<WorldSounds>();
    if (fire && burns != isCleave)
        burns ? fire->PlayFireSwordSwing(weapon.Self()) : fire->PlayFireSwordSwingCleave(weapon.Self());
    else if (isCleave)
        sounds.PlayOn("FireSwordSwingCleave", weapon.Self());
    else if (isUpperBodyIn("Base Layer.StrikeRight") || isUpperBodyIn("Base Layer.StrikeLeft"))
        sounds.PlayOn("SwordSwingHorizontal", weapon.Self());
    else
        sounds.PlayOn("SwordSwingsVertical", weapon.Self());
}

// --- Hits ---

void FirstPersonMover::TrackAttackIDLanded(int attackID)
{
    constexpr double toForget = 0.2;
    const double now = Time().Now;
    // The IDs are forgotten after a pause, not by their own age. Landings at 1.0, 1.15 and 1.3 are
    // all kept, since no gap exceeds 0.2; one at 1.6 clears them first and stands alone.
    if (now - std::exchange(_lastLandedAttackTime, now) > toForget)
        _lastAttackIDsLanded.clear();
    _lastAttackIDsLanded[attackID] = now;
}

void FirstPersonMover::OnStruckOpponent(Robot& /*opponent*/, int attackID) { TrackAttackIDLanded(attackID); }

bool FirstPersonMover::TryPlayImpactSoundForCurrentWeapon(int attackID, BaseBodyPart& bodyPartHit)
{
    return _currentWeaponModel &&
           _currentWeaponModel->TryPlayImpactSound(attackID, bodyPartHit, bodyPartHit.GetOwner());
}

} // namespace tarnwick
