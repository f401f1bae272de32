#pragma once
#include "combat/WeaponType.h"
#include "core/util/MinMaxRange.h"

namespace tarnwick
{

/// All parameters that distinguish the decisions of one fighter from those of another; see AISwordsmanController. Times
/// are in seconds of game time, angles in degrees. Distances are measured from the robot's feet to the chest of its
/// target.
struct AISwordsmanTuning
{
    // Walking.
    /// If false, it only turns, attacks, steps aside and flies.
    bool AllowMovingTowardsPlayer = true;
    /// If greater than zero, it stands still until its target has once come this near.
    float PlayerRangeToStartMove = -1;
    float RunForwardUntilRange = 3;
    /// It backs off from an opponent within this distance, but never from the main player.
    float MoveBackDistance = 2;
    float AllyFollowDistance = 4.7f;
    /// Within this distance it moves erratically, driven by noise that runs at PerlinSpeedMultiplier. It does not do so
    /// for PerlinBufferAroundKicks seconds before and after a kick.
    float DistanceForPerlinMovement = 0;
    float PerlinSpeedMultiplier = 0;
    float PerlinBufferAroundKicks = 0;
    /// Sidesteps. They also determine from which side it strikes.
    bool AllowStrafing = false;
    MinMaxRange WaitbetweenStrafes;
    MinMaxRange StrafeDuration;
    /// The time between the starts of two bursts. There are no bursts unless the duration is greater than zero.
    MinMaxRange WaitbetweenJetpacks;
    MinMaxRange JetpackDuration;
    /// Ends a burst as soon as the target is less than 90 degrees to the side, that is, anywhere in front of the robot.
    bool StopJetpackingOncePastTarget = false;
    /// If greater than zero, it steps away from an ally that is nearer than this, except for TimeToCommitToAttacks
    /// seconds after an attack.
    float KeepDistanceFromAllies = -1;
    float ClosestAllyRefreshInterval = 0;
    float ClosestAllyMoveAwayDuration = 0;
    float TimeToCommitToAttacks = 0;
    /// The directions in which it may roll to get up.
    bool GetUpForward = true;
    bool GetUpBack = true;
    bool GetUpLeft = true;
    bool GetUpRight = true;

    // Keeping its distance, either with a bow only or with any weapon.
    MinMaxRange TargetDistanceToPlayer;
    MinMaxRange TimeToStayAtTargetDistance;
    float TargetDistanceBuffer = 1;
    bool DontRequireBowForTargetDistance = false;

    // Pathfinding.
    bool UsePathfinding = false;
    float PathfindingNodeArrivalDistance = 2;
    /// Within this distance it walks straight to its target.
    float PathfindingTargetArrivalDistance = 5;
    /// If greater than zero, it looks for a jump pad when its target is more than this much higher. The pad must be
    /// less than SeekJumpPadWithinYDistance above the robot.
    float SeekJumpPadIfPlayerAbove = 0;
    float SeekJumpPadWithinYDistance = 0;

    // Looking.
    /// Cursor movement per degree that it has to turn or tilt. With 0 it never turns or tilts.
    float HorzinotalCursorMovementPerRelativeRotation = 0;
    float VerticalCursorMovementPerRelativeRotation = 0;
    /// It aims this many degrees to the right of its target.
    float TargetRotationYOffset = 0;
    bool TiltTowardsTargetWhenNotUsingBow = false;

    // Weapons.
    /// The weapon that it equips when the controller is disabled, for example while the robot sleeps.
    WeaponType EquippedWeapon = WeaponType::None;
    /// Switches between the hammer or sword at close range and the bow at long range.
    bool AllowSwitchingWeapons = false;
    float RangeToSwitchToSwords = 0;
    float RangeToSwitchToBow = 0;
    float RunForwardUntilSwordDistance = 0;
    float RunForwardUntilHammerDistance = 0;

    // Strokes.
    MinMaxRange WaitBetweenAttacks;
    float MaxRangeToAttack = 5;
    float MaxRangeToAttackRiding = 0;
    /// Attacks without waiting while it flies.
    bool AttackOnJetpack = false;
    /// Adds a short jetpack burst to each stroke that begins at least this far from the target.
    bool DashForEachAttack = false;
    float MinDistanceToDashAttack = 0;

    // Kicks.
    float MaxRangeToKick = 0;
    /// There are no timed kicks unless this is greater than zero.
    MinMaxRange WaitBetweenKicks;
    bool KickOnJetpack = false;
    /// While its opponent is on the ground, it walks around it until the nearest hazard is behind the opponent.
    bool TryToKickIntoHazards = false;

    // The bow.
    float MaxRangeToAttackBow = 5;
    /// How long it draws the bow.
    MinMaxRange AttackDuration;
    MinMaxRange AimHeightRange;
    /// Aims at where the target will be. Each measurement is wrong by up to RandomAimError.
    bool UsePredictiveAiming = false;
    float WaitBetweenAimMeasurements = 0;
    Vector3 RandomAimError;
    /// Unless negative, it holds the arrow until its aim is off by fewer degrees than this.
    float MaxAngleToFire = -1;
    /// It rotates the arrow at either the minimum or the maximum speed.
    MinMaxRange ScrollSpeedRange;
    MinMaxRange TimeBetweenScrollSpeedSelections;

    // Charges that run past the target.
    bool EnableMountedDriveBys = false;
    bool DriveByWithoutRider = false;
    bool DriveByUsesJetpack = false;
    bool DriveByUsesKick = false;
    /// The distance from the target at which it passes.
    float DriveByDistanceFromPlayer = 0;
    /// If it is within this distance of the target, or off by more than DriveByAngleToDisengage degrees, it runs
    /// straight on for DriveByTimeToRunAfterPassingPlayer seconds.
    float DriveByDistanceToDisengage = 0;
    float DriveByAngleToDisengage = 70;
    float DriveByTimeToRunAfterPassingPlayer = 0;
    MinMaxRange WaitBetweenDriveBys;

    // Jumps.
    MinMaxRange WaitBetweenJumps;
    /// Instead of normal jumps, it drops bombs, and may leap away afterwards.
    bool EnableTargetHighJump = false;
    bool ShouldHighJumpAfterDroppingBombs = false;
    MinMaxRange WaitBetweenHighJumps;
    /// The speed of a leap straight up, if the level has no jump targets.
    float HighJumpFallbackVelocity = 0;

    // Abilities.
    MinMaxRange InitialWaitForFlameBreath;
    MinMaxRange WaitBetweenFlameBreaths;
    MinMaxRange MaxFlameBreathTime;
    bool AllowMovingWhileFlameBreathing = false;
    bool UseEnergyLaser = false;
    MinMaxRange WaitBetweenEnergyLasers;
    /// The time after a laser or bomb attack before the next attack of either kind.
    MinMaxRange WaitBetweenSpecialAttacks;
    bool UseSummonAlly = false;
    MinMaxRange WaitBetweenSummonAllies;

    // Templates may set these, but nothing uses them.
    float VerticalCursorOffset = 0;
    float JumpKickFrequency = 0;
};

} // namespace tarnwick
