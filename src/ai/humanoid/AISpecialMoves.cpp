/*
 * Presses the ability and jump buttons once a timer has run out and the robot is free to act. The
 * laser and the bombs share _timeToAllowNextSpecialAttack, so either one delays the other; flames
 * and summoning follow timers of their own. A high jump spans many updates: dropBombs marks the
 * robot as busy and passes on a callback, which can start the leap once the bombs are dropped.
 * NeedsToStand lets AIFootwork hold still meanwhile.
 */
#include "ai/humanoid/AISpecialMoves.h"
#include "ai/AISwordsmanController.h"
#include "ai/BombDropper.h"
#include "core/audio/AudioManager.h"
#include "engine/audio/SoundSource.h"
#include "flow/LevelManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "story/CutSceneManager.h"
#include "story/FleetOverseerJumpPoint.h"

namespace tarnwick
{

void AISpecialMoves::OnEnabled()
{
    _nextJump = after(_ai.WaitBetweenJumps);
    _nextHighJumpBombSequence = after(_ai.WaitBetweenHighJumps);
    _timeToStartNextEnergyLaser = now() + 2;
    _timeToStartNextFlameBreath = after(_ai.InitialWaitForFlameBreath);
}

// --- Current action ---

bool AISpecialMoves::IsBreathingFire() const { return robot().IsUsingAbility(UpgradeType::FlameBreath); }
bool AISpecialMoves::IsStillEnergyLasering() const { return robot().IsUsingAbility(UpgradeType::EnergyLaser); }
bool AISpecialMoves::isSummoning() const { return robot().IsUsingAbility(UpgradeType::SummonAlly); }
bool AISpecialMoves::IsUsingSpecialAbility() const
{
    return IsBreathingFire() || IsStillEnergyLasering() || isSummoning();
}

bool AISpecialMoves::isBusyWithHighJump() const
{
    // Ordinary hops do not count; this concerns only robots that make high jumps.
    return _ai.EnableTargetHighJump && (_isHighJumpPreparing || robot().IsJumping());
}

bool AISpecialMoves::NeedsToStand() const
{
    return (IsBreathingFire() && !_ai.AllowMovingWhileFlameBreathing) || isSummoning() || isBusyWithHighJump() ||
           IsStillEnergyLasering();
}

bool AISpecialMoves::CanUseSpecialAbility() const
{
    const FirstPersonMover& self = robot();
    return !self.IsKicking() && !self.IsSwingingMeleeWeapon() && !self.IsAimingBow() && !isBusyWithHighJump();
}

// --- Abilities ---

bool AISpecialMoves::tryUse(UpgradeType ability)
{
    // Each call presses one button: the ability's own if it is selected, otherwise the one that
    // moves the selection on. On false, callers leave their timers alone, so they try again in the
    // next update until the ability comes up.
    const bool isChosen = robot().CurrentAbilityIs(ability);
    isChosen ? robot().SetUseAbilityButtonDown(true) : robot().SetNextAbilityButtonDown(true);
    return isChosen;
}

void AISpecialMoves::UpdateAbilities()
{
    updateFlameBreath();
    // tryUse has to stay last in the condition, because it presses a button even when it returns
    // false.
    if (_ai.UseEnergyLaser && now() > _timeToStartNextEnergyLaser && now() > _timeToAllowNextSpecialAttack &&
        CanUseSpecialAbility() && tryUse(UpgradeType::EnergyLaser))
    {
        _timeToStartNextEnergyLaser = after(_ai.WaitBetweenEnergyLasers);
        _timeToAllowNextSpecialAttack = after(_ai.WaitBetweenSpecialAttacks);
    }
    // Summoning neither waits for the shared special attack timer nor sets it.
    if (_ai.UseSummonAlly && now() > _nextSummonAllyTime && CanUseSpecialAbility() && tryUse(UpgradeType::SummonAlly))
        _nextSummonAllyTime = after(_ai.WaitBetweenSummonAllies);
}

void AISpecialMoves::updateFlameBreath()
{
    if (now() > _timeToStartNextFlameBreath && CanUseSpecialAbility())
    {
        if (!tryUse(UpgradeType::FlameBreath))
            return;
        _timeToStopCurrentFlameBreath = after(_ai.MaxFlameBreathTime);
        // The wait counts from the latest end of the flames: started at 100 with 3 seconds of fire
        // and a wait of 10, they stop by 103 and may return after 113.
        _timeToStartNextFlameBreath = _timeToStopCurrentFlameBreath + _ai.WaitBetweenFlameBreaths.GetRandomValue();
    }
    // Runs in the updates after the start too, holding the button until the time is up and then
    // releasing it.
    robot().SetUseAbilityButtonHeld(IsBreathingFire() && now() < _timeToStopCurrentFlameBreath);
}

// --- Jumps ---

bool AISpecialMoves::CanJump() const
{
    return !_ai.EnableTargetHighJump && !robot().HasLegDamage() && !robot().IsJumping() &&
           !driveBy().IsChargingWithKick() && !isSummoning();
}

void AISpecialMoves::UpdateJumps()
{
    if (now() > _nextJump && CanJump())
    {
        const CutSceneManager& scenes = *CutSceneManager::Instance();
        if (!scenes.IsCapturingGameFootage && !scenes.IsJumpingDisabledForFootageCapture)
            robot().SetJumpKeyDown(true);
        // Set even if footage capture suppressed the jump, so the robot does not hop the moment
        // capturing ends.
        _nextJump = after(_ai.WaitBetweenJumps);
    }
    if (_ai.EnableTargetHighJump && robot().IsAlive() && !IsStillEnergyLasering() && !IsBreathingFire() &&
        now() > _nextHighJumpBombSequence && now() > _timeToAllowNextSpecialAttack)
        dropBombs();
}

void AISpecialMoves::dropBombs()
{
    // From here on the robot counts as busy, so it stands still and starts no ability while the
    // bombs drop.
    _isHighJumpPreparing = true;
    _nextHighJumpBombSequence = after(_ai.WaitBetweenHighJumps);
    _timeToAllowNextSpecialAttack = after(_ai.WaitBetweenSpecialAttacks);

    const Ref<SoundSource> humming = AudioManager::Instance()->PlayOn("OverseerJumpPrep", _ai.Self());
    const std::shared_ptr<Sound> hum = humming ? humming->Clip : nullptr;
    // Captures the sound by value, because the callback can run after this function has returned.
    const auto onDropped = [this, humming, hum]
    {
        if (!_ai.ShouldHighJumpAfterDroppingBombs)
            return;
        // After the humming has ended, its source plays other sounds.
        if (humming && humming->Clip == hum)
            humming->Stop();
        StartHighJump();
    };
    _ai.Find<BombDropper>()->DropBombsThen(robot().GetCharacterModel()->BombSpawnPoint, Callback<>(_ai, onDropped));
}

void AISpecialMoves::StartHighJump()
{
    FirstPersonMover& self = robot();
    if (!self.IsAttachedAndAlive())
        return;
    const Object* level = LevelManager::Instance()->GetCurrentLevelTransform();
    const auto points = level ? level->AllBelow<FleetOverseerJumpPoint>() : std::vector<FleetOverseerJumpPoint*>();
    // Leaping to the farthest point takes the robot well away from its bombs. Squared distances
    // give the same order as real ones. Without a level or points, the result is the end iterator,
    // and the robot leaps straight up instead.
    const auto farthest = std::ranges::max_element(points, {},
                                                   [&](const FleetOverseerJumpPoint* point)
                                                   { return SquaredDistance(point->Position(), self.Position()); });
    if (farthest != points.end())
        self.TriggerJumpTargetPoint((*farthest)->Position(), -1);
    else
        self.TriggerJump(Vector3::Up() * _ai.HighJumpFallbackVelocity);
    AudioManager::Instance()->PlayOn("OverseerHighJump", self.Self());
    // The preparation is over; from now on only IsJumping keeps the robot busy.
    _isHighJumpPreparing = false;
}

} // namespace tarnwick
