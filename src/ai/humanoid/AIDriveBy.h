#pragma once
#include "ai/humanoid/AIHabit.h"

namespace tarnwick
{

/// A charge at a point next to the opponent and on past it, for a rider's stroke or a flying kick.
class AIDriveBy : public AIHabit
{
public:
    using AIHabit::AIHabit;

    void OnEnabled();
    bool IsCharging() const { return _isDoingDriveByCharge; }
    bool IsChargingWithKick() const;
    /// Begins a charge when one is due. Returns the vector to its target or, without a charge, the given vector.
    Vector3 TryCharge(const Vector3& positionDiff);
    /// Ends the charge when it is time. Returns how far the robot should turn: 0 while it runs past its opponent.
    float TryDisengage(const AIBearing& bearing);

private:
    bool ShouldStartDriveByCharge() const;
    bool isHeldUp();
    void noteProgress();
    void endCharge();

    double _timeToStartNextDriveByCharge = 0;
    bool _isDoingDriveByCharge = false;
    /// The side on which it passes: 1 for right, -1 for left.
    int _driveByOffsetMultiplier = 1;
    float _timeLeftToDriveByAfterPassingPlayer = 0;
    /// Where and when the charge last got any further.
    Vector3 _placeReached;
    double _timeReached = 0;
};

} // namespace tarnwick
