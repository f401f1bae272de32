#pragma once
#include "ai/humanoid/AIHabit.h"

namespace tarnwick
{

/// A charge at a point beside the opponent and on past him, for a rider's stroke or a flying kick.
class AIDriveBy : public AIHabit
{
public:
    using AIHabit::AIHabit;

    void OnEnabled();
    bool IsCharging() const { return _isDoingDriveByCharge; }
    bool IsChargingWithKick() const;
    /// Begins one when it is time. The way to where it charges, or the given one.
    Vector3 TryCharge(const Vector3& positionDiff);
    /// Ends one when it is time. How far the robot is to turn: not at all while it runs past.
    float TryDisengage(const AIBearing& bearing);

private:
    bool ShouldStartDriveByCharge() const;

    double _timeToStartNextDriveByCharge = 0;
    bool _isDoingDriveByCharge = false;
    /// On which side: 1 or -1.
    int _driveByOffsetMultiplier = 1;
    float _timeLeftToDriveByAfterPassingPlayer = 0;
};

} // namespace tarnwick
