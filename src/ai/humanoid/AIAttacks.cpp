#include "ai/humanoid/AIAttacks.h"
#include "ai/AISwordsmanController.h"
#include "ai/CharacterTracker.h"
#include "combat/ProjectileManager.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void AIAttacks::OnEnabled()
{
    _nextAttack = after(_ai.WaitBetweenAttacks);
    ScheduleNextKick();
    onBowEnable();
}

void AIAttacks::UpdateWeaponBasedOnDistanceAndTimer(float distanceToTarget)
{
    if (!_ai.AllowSwitchingWeapons || _ai.IsMovingTowardsNonEnemy())
        return;
    FirstPersonMover& self = robot();
    const WeaponType inHand = self.GetEquippedWeaponType();
    if ((distanceToTarget < _ai.RangeToSwitchToSwords || _ai.RangeToSwitchToSwords <= 0) && !self.IsArrowNocked())
    {
        if (inHand != WeaponType::Hammer && self.HasWeapon(WeaponType::Hammer))
        {
            self.SetEquippedWeaponType(WeaponType::Hammer, true);
            footwork().SetTargetDistance(_ai.RunForwardUntilHammerDistance);
        }
        else if (inHand != WeaponType::Hammer && inHand != WeaponType::Sword && self.HasWeapon(WeaponType::Sword))
        {
            self.SetEquippedWeaponType(WeaponType::Sword, true);
            footwork().SetTargetDistance(_ai.RunForwardUntilSwordDistance);
        }
    }
    else if (_ai.RangeToSwitchToBow > 0 && distanceToTarget > _ai.RangeToSwitchToBow && inHand != WeaponType::Bow)
    {
        if (_timeToSwitchBackToBow < 0)
            _timeToSwitchBackToBow = now() + 0.5;
        if (now() < _timeToSwitchBackToBow)
            return;
        self.SetEquippedWeaponType(WeaponType::Bow, true);
        _timeToSwitchBackToBow = -1;
    }
}

// --- Strokes ---

void AIAttacks::MeleeUpdateAttack(float distanceToTarget)
{
    if (ShouldUseMainAttack(distanceToTarget))
        StartAttacking(distanceToTarget);
    else
        robot().SetAttackKeyDown(false);
}

bool AIAttacks::CanUseMainAttack() const
{
    return !driveBy().IsCharging() && !robot().IsKicking() && !specialMoves().IsUsingSpecialAbility();
}

bool AIAttacks::ShouldUseMainAttack(float distanceToTarget) const
{
    constexpr float room = 7; // more than a sword reaches, because both move on during the stroke
    const float range = robot().IsRidingOtherCharacter() ? _ai.MaxRangeToAttackRiding : _ai.MaxRangeToAttack;
    return distanceToTarget < range && (now() > _nextAttack || (_ai.AttackOnJetpack && robot().IsJetpackEngaged())) &&
           CanUseMainAttack() && !isPlayerInTheWay(room, room);
}

bool AIAttacks::isPlayerInTheWay(float reach, float width) const
{
    return std::ranges::any_of(CharacterTracker::Instance()->GetAllPlayers(),
                               [&](const FirstPersonMover* player)
                               {
                                   const Vector3 way = player->Position() - _ai.Position();
                                   return player->IsOnSameTeam(robot()) && way.Length() < reach &&
                                          Dot(way, _ai.Forward()) > 0 && std::abs(Dot(way, _ai.Right())) < width;
                               });
}

void AIAttacks::StartAttacking(float distanceToTarget)
{
    robot().SetAttackKeyDown(true);
    _nextAttack = after(_ai.WaitBetweenAttacks);
    footwork().CommitToAttack();
    if (_ai.DashForEachAttack && distanceToTarget >= _ai.MinDistanceToDashAttack)
        footwork().UseJetpackFor(0.5f);
}

// --- The bow ---

void AIAttacks::onBowEnable()
{
    _nextAttackKeyUp = -1;
    pickAim();
    _estimatedPlayerVelocity = {};
    _lastPlayerPosition.reset();
    _lastAimTime = now();
    _timeToRefreshScrollSpeed = after(_ai.TimeBetweenScrollSpeedSelections);
    _scrollSpeed = _ai.ScrollSpeedRange.GetRandomValue();
}

void AIAttacks::pickAim()
{
    _aimOffset = {0, _ai.AimHeightRange.GetRandomValue(), 0};
    _randomAimErrorAppliedToThisAim = Chance().Vector(-_ai.RandomAimError, _ai.RandomAimError);
}

void AIAttacks::TryMeasureTargetVelocity()
{
    if (!_ai.UsePredictiveAiming || _ai.IsMovingTowardsNonEnemy() ||
        now() <= _lastAimTime + _ai.WaitBetweenAimMeasurements)
        return;
    const Vector3 position = opponent()->Position();
    if (_lastPlayerPosition)
        _estimatedPlayerVelocity = (position - *_lastPlayerPosition + _randomAimErrorAppliedToThisAim).Flat() /
                                   static_cast<float>(now() - _lastAimTime);
    _lastPlayerPosition = position;
    _lastAimTime = now();
}

Vector3 AIAttacks::AddPredictiveLead(const Vector3& positionDiff) const
{
    const float arrowSpeed = _ai.UsePredictiveAiming ? ProjectileManager::Instance()->GetArrowVelocity() : 0;
    return arrowSpeed > 0 ? positionDiff + _estimatedPlayerVelocity * (positionDiff.Length() / arrowSpeed)
                          : positionDiff;
}

void AIAttacks::BowUpdateAttack(float distanceToTarget, float relativeRotation)
{
    if (distanceToTarget < _ai.MaxRangeToAttackBow && !specialMoves().IsUsingSpecialAbility())
    {
        FirstPersonMover& self = robot();
        const bool draws = now() > _nextAttack && !isPlayerInLineOfFire();
        self.SetAttackKeyDown(draws);
        if (draws)
            startDrawingBow();
        else
        {
            const bool shoots = _nextAttackKeyUp > 0 && now() > _nextAttackKeyUp &&
                                (_ai.MaxAngleToFire < 0 || _ai.MaxAngleToFire > std::abs(relativeRotation));
            if (shoots)
                _nextAttackKeyUp = -1;
            self.SetAttackKeyUp(shoots);
            self.SetAttackKeyHeld(_nextAttackKeyUp > 0);
        }
    }
    if (_ai.TimeBetweenScrollSpeedSelections.Max > 0)
        rollArrow();
}

bool AIAttacks::isPlayerInLineOfFire() const
{
    constexpr float room = 3; // more than an arrow is wide, because the player moves on while it flies
    return isPlayerInTheWay(_ai.MaxRangeToAttackBow, room);
}

void AIAttacks::LowerBowForPlayer()
{
    if (!robot().IsArrowNocked() || !isPlayerInLineOfFire())
        return;
    _nextAttackKeyUp = -1;
    robot().CancelArrowDrawn();
}

void AIAttacks::startDrawingBow()
{
    _nextAttack = after(_ai.WaitBetweenAttacks);
    _nextKickAttempt = after(_ai.WaitBetweenAttacks);
    _nextAttackKeyUp = after(_ai.AttackDuration);
    _nextAttack = std::max(_nextAttack, _nextAttackKeyUp + 0.2);
    pickAim();
}

void AIAttacks::rollArrow()
{
    if (now() > _timeToRefreshScrollSpeed)
    {
        _scrollSpeed = Chance().Int(0, 2) == 0 ? _ai.ScrollSpeedRange.Max : _ai.ScrollSpeedRange.Min;
        _timeToRefreshScrollSpeed = after(_ai.TimeBetweenScrollSpeedSelections);
    }
    robot().SetScrollWheelDelta(_scrollSpeed * Time().Step);
}

// --- Kicks ---

void AIAttacks::UpdateKick(float distanceToTarget, float relativeRotation)
{
    robot().SetSecondAttackKeyDown(opponent() && ShouldKickPlayer(distanceToTarget) && TryKickPlayer(relativeRotation));
}

void AIAttacks::KickForDriveBy()
{
    _nextKickAttempt = now() + 0.1;
    robot().SetSecondAttackKeyDown(true);
}

void AIAttacks::ScheduleNextKick()
{
    _nextKickAttempt = _ai.WaitBetweenKicks.Max > 0 ? after(_ai.WaitBetweenKicks) : -1;
}

bool AIAttacks::IsTimeToKick() const
{
    return (_ai.KickOnJetpack && robot().IsJetpackEngaged()) || (_nextKickAttempt > 0 && now() > _nextKickAttempt);
}

bool AIAttacks::ShouldKickPlayer(float distanceToTarget) const
{
    if (driveBy().IsCharging())
        return _ai.DriveByUsesKick;
    return distanceToTarget < _ai.MaxRangeToKick && !specialMoves().IsUsingSpecialAbility();
}

bool AIAttacks::TryKickPlayer(float relativeRotation)
{
    // Lets the opponent get up first.
    if (opponent()->IsOnFloorFromKick() && _ai.WaitBetweenKicks.Max > 0)
        ScheduleNextKick();
    if (!IsTimeToKick() || std::abs(relativeRotation) >= 70)
        return false;
    ScheduleNextKick();
    specialMoves().DelayFlameBreath(2.25f);
    return true;
}

} // namespace tarnwick
