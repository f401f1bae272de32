#include "ai/humanoid/AIDriveBy.h"
#include "ai/AISwordsmanController.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void AIDriveBy::OnEnabled() { _timeToStartNextDriveByCharge = after(_mind.WaitBetweenDriveBys); }

bool AIDriveBy::IsChargingWithKick() const { return _isDoingDriveByCharge && _mind.DriveByUsesKick; }

bool AIDriveBy::ShouldStartDriveByCharge() const
{
    return _mind.EnableMountedDriveBys && !_isDoingDriveByCharge && now() > _timeToStartNextDriveByCharge &&
           !route().IsSeekingJumpPad() && (_mind.DriveByWithoutRider || robot().HasMountedMeleeCharacter()) &&
           !specialMoves().IsUsingSpecialAbility();
}

/// An obstacle would hold it for as long as its opponent stays where he is.
bool AIDriveBy::isHeldUp()
{
    constexpr float way = 2;
    constexpr double patience = 1;
    if ((_mind.Position() - _placeReached).Flat().Length() > way) // a low obstacle makes it bob up and down
        noteProgress();
    return now() - _timeReached > patience;
}

void AIDriveBy::noteProgress()
{
    _placeReached = _mind.Position();
    _timeReached = now();
}

void AIDriveBy::endCharge()
{
    _isDoingDriveByCharge = false;
    _timeToStartNextDriveByCharge = after(_mind.WaitBetweenDriveBys);
    if (_mind.DriveByUsesJetpack)
        footwork().UseJetpackFor(0);
}

Vector3 AIDriveBy::TryCharge(const Vector3& positionDiff)
{
    if (!opponent() || footwork().IsWaitingForPlayerToComeNear())
    {
        // Otherwise, it would never stop flying.
        if (std::exchange(_isDoingDriveByCharge, false) && _mind.DriveByUsesJetpack)
            footwork().UseJetpackFor(0);
        return positionDiff;
    }
    if (ShouldStartDriveByCharge())
    {
        _isDoingDriveByCharge = true;
        noteProgress();
        _driveByOffsetMultiplier = Chance().Value() > 0.5f ? 1 : -1;
        _timeLeftToDriveByAfterPassingPlayer = _mind.DriveByTimeToRunAfterPassingPlayer;
        if (_mind.DriveByUsesJetpack)
            footwork().UseJetpackFor(10000);
        if (_mind.DriveByUsesKick)
            attacks().KickForDriveBy();
    }
    if (_isDoingDriveByCharge && isHeldUp())
        endCharge();
    if (!_isDoingDriveByCharge)
        return positionDiff;
    const float aside = static_cast<float>(_driveByOffsetMultiplier) * _mind.DriveByDistanceFromPlayer;
    return opponent()->Position() + _mind.Right() * aside - _mind.Position();
}

float AIDriveBy::TryDisengage(const AIBearing& bearing)
{
    const bool hasPassed = std::abs(bearing.RelativeRotation) > _mind.DriveByAngleToDisengage ||
                           bearing.DistanceToTarget < _mind.DriveByDistanceToDisengage;
    if (!_isDoingDriveByCharge || !hasPassed)
        return bearing.RelativeRotation;
    _timeLeftToDriveByAfterPassingPlayer -= Time().Step;
    if (_timeLeftToDriveByAfterPassingPlayer < 0)
        endCharge();
    return 0;
}

} // namespace tarnwick
