#pragma once
#include "combat/WeaponType.h"
#include "core/util/MinMaxRange.h"

namespace tarnwick
{

/// All that makes one fighter differ from another in what it decides; see AISwordsmanController. Times are seconds of
/// game time, angles degrees. Ranges are measured from its feet to the chest of its target.
struct AISwordsmanTuning
{
    // Walking.
    /// Else it only turns, attacks, steps aside and flies.
    bool AllowMovingTowardsPlayer = true;
    /// Above zero it stands until its target has once come that near.
    float PlayerRangeToStartMove = -1;
    float RunForwardUntilRange = 3;
    /// It backs off from an opponent that near, but never from the main player.
    float MoveBackDistance = 2;
    float AllyFollowDistance = 4.7f;
    /// Nearer than that it weaves about, by noise that runs so fast, except for so many seconds round a kick.
    float DistanceForPerlinMovement = 0;
    float PerlinSpeedMultiplier = 0;
    float PerlinBufferAroundKicks = 0;
    /// Steps to the side. They also decide from which side it strikes.
    bool AllowStrafing = false;
    MinMaxRange WaitbetweenStrafes;
    MinMaxRange StrafeDuration;
    /// From the start of a burst to that of the next; none unless the duration is above zero.
    MinMaxRange WaitbetweenJetpacks;
    MinMaxRange JetpackDuration;
    /// A burst ends while the target is anywhere ahead.
    bool StopJetpackingOncePastTarget = false;
    /// Above zero it steps away from an ally that is nearer, but not for some seconds after an attack.
    float KeepDistanceFromAllies = -1;
    float ClosestAllyRefreshInterval = 0;
    float ClosestAllyMoveAwayDuration = 0;
    float TimeToCommitToAttacks = 0;
    /// The ways in which it may roll to its feet.
    bool GetUpForward = true;
    bool GetUpBack = true;
    bool GetUpLeft = true;
    bool GetUpRight = true;

    // Keeping away: with a bow, or with any weapon.
    MinMaxRange TargetDistanceToPlayer;
    MinMaxRange TimeToStayAtTargetDistance;
    float TargetDistanceBuffer = 1;
    bool DontRequireBowForTargetDistance = false;

    // Finding the way.
    bool UsePathfinding = false;
    float PathfindingNodeArrivalDistance = 2;
    /// Nearer than that it walks straight.
    float PathfindingTargetArrivalDistance = 5;
    /// Above zero it seeks a jump pad when its target is more than so much higher; one that is less than so much above
    /// it.
    float SeekJumpPadIfPlayerAbove = 0;
    float SeekJumpPadWithinYDistance = 0;

    // Looking.
    /// Units of looking for each degree that it is off. With 0 it never turns or tilts.
    float HorzinotalCursorMovementPerRelativeRotation = 0;
    float VerticalCursorMovementPerRelativeRotation = 0;
    /// It aims so many degrees to the right of its target.
    float TargetRotationYOffset = 0;
    bool TiltTowardsTargetWhenNotUsingBow = false;

    // Weapons.
    /// What it takes in hand when it is switched off.
    WeaponType EquippedWeapon = WeaponType::None;
    /// Between hammer or sword, when it is near, and the bow.
    bool AllowSwitchingWeapons = false;
    float RangeToSwitchToSwords = 0;
    float RangeToSwitchToBow = 0;
    float RunForwardUntilSwordDistance = 0;
    float RunForwardUntilHammerDistance = 0;

    // Strokes.
    MinMaxRange WaitBetweenAttacks;
    float MaxRangeToAttack = 5;
    float MaxRangeToAttackRiding = 0;
    /// In flight it does not wait.
    bool AttackOnJetpack = false;
    /// A short burst goes with each stroke that begins at least so far away.
    bool DashForEachAttack = false;
    float MinDistanceToDashAttack = 0;

    // Kicks.
    float MaxRangeToKick = 0;
    /// None unless it is above zero.
    MinMaxRange WaitBetweenKicks;
    bool KickOnJetpack = false;
    /// While its opponent is down it walks round him, so that the nearest hazard lies behind him.
    bool TryToKickIntoHazards = false;

    // The bow.
    float MaxRangeToAttackBow = 5;
    /// How long it draws.
    MinMaxRange AttackDuration;
    MinMaxRange AimHeightRange;
    /// It aims where its target will be; each measurement is off by up to RandomAimError.
    bool UsePredictiveAiming = false;
    float WaitBetweenAimMeasurements = 0;
    Vector3 RandomAimError;
    /// Unless it is below zero, it holds the arrow until it is off by fewer degrees.
    float MaxAngleToFire = -1;
    /// It rolls the arrow at one of the two speeds.
    MinMaxRange ScrollSpeedRange;
    MinMaxRange TimeBetweenScrollSpeedSelections;

    // Charges that run past the target.
    bool EnableMountedDriveBys = false;
    bool DriveByWithoutRider = false;
    bool DriveByUsesJetpack = false;
    bool DriveByUsesKick = false;
    /// How far beside the target it aims.
    float DriveByDistanceFromPlayer = 0;
    /// Nearer than that, or off by more degrees, it runs straight on for so many seconds.
    float DriveByDistanceToDisengage = 0;
    float DriveByAngleToDisengage = 70;
    float DriveByTimeToRunAfterPassingPlayer = 0;
    MinMaxRange WaitBetweenDriveBys;

    // Jumps.
    MinMaxRange WaitBetweenJumps;
    /// In place of those it drops bombs, and may leap away afterwards.
    bool EnableTargetHighJump = false;
    bool ShouldHighJumpAfterDroppingBombs = false;
    MinMaxRange WaitBetweenHighJumps;
    /// Straight up, where the level marks no place to leap to.
    float HighJumpFallbackVelocity = 0;

    // Abilities.
    MinMaxRange InitialWaitForFlameBreath;
    MinMaxRange WaitBetweenFlameBreaths;
    MinMaxRange MaxFlameBreathTime;
    bool AllowMovingWhileFlameBreathing = false;
    bool UseEnergyLaser = false;
    MinMaxRange WaitBetweenEnergyLasers;
    /// After a laser or bombs, before either.
    MinMaxRange WaitBetweenSpecialAttacks;
    bool UseSummonAlly = false;
    MinMaxRange WaitBetweenSummonAllies;

    // Templates may set these; nothing reads them.
    float VerticalCursorOffset = 0;
    float JumpKickFrequency = 0;
};

} // namespace tarnwick
