/*
 * Registers the fighter's tuning values under text names, pairing each text with a pointer to the
 * member that holds the value. The described type is AISwordsmanController, but the members belong
 * to AISwordsmanTuning, which declares their defaults and units. The calls follow the order of
 * that struct and cover each of its members, so the two lists can be compared side by side when a
 * field is added or removed. Nothing is checked here, so values that depend on one another have to
 * be consistent where they are set.
 */
#include "ai/AISwordsmanController.h"

namespace tarnwick
{

void AISwordsmanController::Describe(TypeOf<AISwordsmanController>& type)
{
    type.Base<AIController>();
    type.Field("AllowMovingTowardsPlayer", &AISwordsmanTuning::AllowMovingTowardsPlayer);
    type.Field("PlayerRangeToStartMove", &AISwordsmanTuning::PlayerRangeToStartMove);
    // With the defaults, 3 here and 2 for MoveBackDistance, a band one unit wide is left between
    // running forward and backing off. If MoveBackDistance were the larger of the two, the ranges
    // would overlap.
    type.Field("RunForwardUntilRange", &AISwordsmanTuning::RunForwardUntilRange);
    type.Field("MoveBackDistance", &AISwordsmanTuning::MoveBackDistance);
    type.Field("AllyFollowDistance", &AISwordsmanTuning::AllyFollowDistance);
    type.Field("DistanceForPerlinMovement", &AISwordsmanTuning::DistanceForPerlinMovement);
    type.Field("PerlinSpeedMultiplier", &AISwordsmanTuning::PerlinSpeedMultiplier);
    type.Field("PerlinBufferAroundKicks", &AISwordsmanTuning::PerlinBufferAroundKicks);
    type.Field("AllowStrafing", &AISwordsmanTuning::AllowStrafing);
    // The lower-case b in this text, and in WaitbetweenJetpacks below, is part of the name. The
    // compiler does not compare the text with the member, so a spelling changed on one side alone
    // still builds.
    type.Field("WaitbetweenStrafes", &AISwordsmanTuning::WaitbetweenStrafes);
    type.Field("StrafeDuration", &AISwordsmanTuning::StrafeDuration);
    type.Field("WaitbetweenJetpacks", &AISwordsmanTuning::WaitbetweenJetpacks);
    type.Field("JetpackDuration", &AISwordsmanTuning::JetpackDuration);
    type.Field("StopJetpackingOncePastTarget", &AISwordsmanTuning::StopJetpackingOncePastTarget);
    type.Field("KeepDistanceFromAllies", &AISwordsmanTuning::KeepDistanceFromAllies);
    type.Field("ClosestAllyRefreshInterval", &AISwordsmanTuning::ClosestAllyRefreshInterval);
    type.Field("ClosestAllyMoveAwayDuration", &AISwordsmanTuning::ClosestAllyMoveAwayDuration);
    type.Field("TimeToCommitToAttacks", &AISwordsmanTuning::TimeToCommitToAttacks);
    type.Field("GetUpForward", &AISwordsmanTuning::GetUpForward);
    type.Field("GetUpBack", &AISwordsmanTuning::GetUpBack);
    type.Field("GetUpLeft", &AISwordsmanTuning::GetUpLeft);
    type.Field("GetUpRight", &AISwordsmanTuning::GetUpRight);
    type.Field("TargetDistanceToPlayer", &AISwordsmanTuning::TargetDistanceToPlayer);
    type.Field("TimeToStayAtTargetDistance", &AISwordsmanTuning::TimeToStayAtTargetDistance);
    type.Field("TargetDistanceBuffer", &AISwordsmanTuning::TargetDistanceBuffer);
    type.Field("DontRequireBowForTargetDistance", &AISwordsmanTuning::DontRequireBowForTargetDistance);
    type.Field("UsePathfinding", &AISwordsmanTuning::UsePathfinding);
    type.Field("PathfindingNodeArrivalDistance", &AISwordsmanTuning::PathfindingNodeArrivalDistance);
    type.Field("PathfindingTargetArrivalDistance", &AISwordsmanTuning::PathfindingTargetArrivalDistance);
    // Needs SeekJumpPadWithinYDistance as well. If only this one is set, say to 4, the other keeps
    // its default of 0, and then only a pad lower than the robot qualifies.
    type.Field("SeekJumpPadIfPlayerAbove", &AISwordsmanTuning::SeekJumpPadIfPlayerAbove);
    type.Field("SeekJumpPadWithinYDistance", &AISwordsmanTuning::SeekJumpPadWithinYDistance);
    // Both cursor factors start at 0, so a robot that is to face its target needs them set. With a
    // factor of 0.5, a deviation of 30 degrees gives a cursor movement of 15.
    type.Field("HorzinotalCursorMovementPerRelativeRotation",
               &AISwordsmanTuning::HorzinotalCursorMovementPerRelativeRotation);
    type.Field("VerticalCursorMovementPerRelativeRotation",
               &AISwordsmanTuning::VerticalCursorMovementPerRelativeRotation);
    type.Field("TargetRotationYOffset", &AISwordsmanTuning::TargetRotationYOffset);
    type.Field("TiltTowardsTargetWhenNotUsingBow", &AISwordsmanTuning::TiltTowardsTargetWhenNotUsingBow);
    type.Field("EquippedWeapon", &AISwordsmanTuning::EquippedWeapon);
    type.Field("AllowSwitchingWeapons", &AISwordsmanTuning::AllowSwitchingWeapons);
    type.Field("RangeToSwitchToSwords", &AISwordsmanTuning::RangeToSwitchToSwords);
    type.Field("RangeToSwitchToBow", &AISwordsmanTuning::RangeToSwitchToBow);
    type.Field("RunForwardUntilSwordDistance", &AISwordsmanTuning::RunForwardUntilSwordDistance);
    type.Field("RunForwardUntilHammerDistance", &AISwordsmanTuning::RunForwardUntilHammerDistance);
    type.Field("WaitBetweenAttacks", &AISwordsmanTuning::WaitBetweenAttacks);
    type.Field("MaxRangeToAttack", &AISwordsmanTuning::MaxRangeToAttack);
    type.Field("MaxRangeToAttackRiding", &AISwordsmanTuning::MaxRangeToAttackRiding);
    type.Field("AttackOnJetpack", &AISwordsmanTuning::AttackOnJetpack);
    type.Field("DashForEachAttack", &AISwordsmanTuning::DashForEachAttack);
    // With the default of 0, each stroke qualifies once DashForEachAttack is on, because no
    // distance is below 0. With 3, a stroke begun at 2.5 gets no burst.
    type.Field("MinDistanceToDashAttack", &AISwordsmanTuning::MinDistanceToDashAttack);
    type.Field("MaxRangeToKick", &AISwordsmanTuning::MaxRangeToKick);
    type.Field("WaitBetweenKicks", &AISwordsmanTuning::WaitBetweenKicks);
    type.Field("KickOnJetpack", &AISwordsmanTuning::KickOnJetpack);
    type.Field("TryToKickIntoHazards", &AISwordsmanTuning::TryToKickIntoHazards);
    type.Field("MaxRangeToAttackBow", &AISwordsmanTuning::MaxRangeToAttackBow);
    type.Field("AttackDuration", &AISwordsmanTuning::AttackDuration);
    type.Field("AimHeightRange", &AISwordsmanTuning::AimHeightRange);
    type.Field("UsePredictiveAiming", &AISwordsmanTuning::UsePredictiveAiming);
    type.Field("WaitBetweenAimMeasurements", &AISwordsmanTuning::WaitBetweenAimMeasurements);
    type.Field("RandomAimError", &AISwordsmanTuning::RandomAimError);
    // Zero does not turn the check off: the aim would have to be wrong by less than 0 degrees,
    // which cannot happen. Only a negative value, such as the default of -1, does.
    type.Field("MaxAngleToFire", &AISwordsmanTuning::MaxAngleToFire);
    // Only the two ends of this range are used as speeds. A range of 2 to 6 gives 2 or 6, but not
    // 4.
    type.Field("ScrollSpeedRange", &AISwordsmanTuning::ScrollSpeedRange);
    type.Field("TimeBetweenScrollSpeedSelections", &AISwordsmanTuning::TimeBetweenScrollSpeedSelections);
    type.Field("EnableMountedDriveBys", &AISwordsmanTuning::EnableMountedDriveBys);
    type.Field("DriveByWithoutRider", &AISwordsmanTuning::DriveByWithoutRider);
    type.Field("DriveByUsesJetpack", &AISwordsmanTuning::DriveByUsesJetpack);
    type.Field("DriveByUsesKick", &AISwordsmanTuning::DriveByUsesKick);
    type.Field("DriveByDistanceFromPlayer", &AISwordsmanTuning::DriveByDistanceFromPlayer);
    type.Field("DriveByDistanceToDisengage", &AISwordsmanTuning::DriveByDistanceToDisengage);
    // Either this or DriveByDistanceToDisengage is enough to end the approach. With the default of
    // 70, being 80 degrees off ends it at any distance.
    type.Field("DriveByAngleToDisengage", &AISwordsmanTuning::DriveByAngleToDisengage);
    type.Field("DriveByTimeToRunAfterPassingPlayer", &AISwordsmanTuning::DriveByTimeToRunAfterPassingPlayer);
    type.Field("WaitBetweenDriveBys", &AISwordsmanTuning::WaitBetweenDriveBys);
    type.Field("WaitBetweenJumps", &AISwordsmanTuning::WaitBetweenJumps);
    type.Field("EnableTargetHighJump", &AISwordsmanTuning::EnableTargetHighJump);
    type.Field("ShouldHighJumpAfterDroppingBombs", &AISwordsmanTuning::ShouldHighJumpAfterDroppingBombs);
    type.Field("WaitBetweenHighJumps", &AISwordsmanTuning::WaitBetweenHighJumps);
    type.Field("HighJumpFallbackVelocity", &AISwordsmanTuning::HighJumpFallbackVelocity);
    type.Field("InitialWaitForFlameBreath", &AISwordsmanTuning::InitialWaitForFlameBreath);
    type.Field("WaitBetweenFlameBreaths", &AISwordsmanTuning::WaitBetweenFlameBreaths);
    type.Field("MaxFlameBreathTime", &AISwordsmanTuning::MaxFlameBreathTime);
    type.Field("AllowMovingWhileFlameBreathing", &AISwordsmanTuning::AllowMovingWhileFlameBreathing);
    type.Field("UseEnergyLaser", &AISwordsmanTuning::UseEnergyLaser);
    type.Field("WaitBetweenEnergyLasers", &AISwordsmanTuning::WaitBetweenEnergyLasers);
    // This wait spans both kinds of attack: with 4 seconds, a laser also holds back a bomb attack
    // for 4 seconds.
    type.Field("WaitBetweenSpecialAttacks", &AISwordsmanTuning::WaitBetweenSpecialAttacks);
    type.Field("UseSummonAlly", &AISwordsmanTuning::UseSummonAlly);
    type.Field("WaitBetweenSummonAllies", &AISwordsmanTuning::WaitBetweenSummonAllies);
    type.Field("VerticalCursorOffset", &AISwordsmanTuning::VerticalCursorOffset);
    type.Field("JumpKickFrequency", &AISwordsmanTuning::JumpKickFrequency);
}

} // namespace tarnwick
