#include "ai/humanoid/AIDriveBy.h"
#include "ai/AISwordsmanController.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void AIDriveBy::OnEnabled() { _timeToStartNextDriveByCharge = after(_ai.WaitBetweenDriveBys); }

bool AIDriveBy::IsChargingWithKick() const { return _isDoingDriveByCharge && _ai.DriveByUsesKick; }

bool AIDriveBy::ShouldStartDriveByCharge() const
{
    return _ai.EnableMountedDriveBys && !_isDoingDriveByCharge && now() > _timeToStartNextDriveByCharge &&
           !route().IsSeekingJumpPad() && (_ai.DriveByWithoutRider || robot().HasMountedMeleeCharacter()) &&
           !specialMoves().IsUsingSpecialAbility();
}

/// An obstacle would hold it for as long as its opponent stays where he is.
bool AIDriveBy::isHeldUp()
{
    constexpr float way = 2;
    constexpr double patience = 1;
    if ((_ai.Position() - _placeReached).Flat().Length() > way) // a low obstacle makes it bob up and down
        noteProgress();
    return now() - _timeReached > patience;
}

void AIDriveBy::noteProgress()
{
    _placeReached = _ai.Position();
    _timeReached = now();
}

void AIDriveBy::endCharge()
{
    _isDoingDriveByCharge = false;
    _timeToStartNextDriveByCharge = after(_ai.WaitBetweenDriveBys);
    if (_ai.DriveByUsesJetpack)
        footwork().UseJetpackFor(0);
}

Vector3 AIDriveBy::TryCharge(const Vector3& positionDiff)
{
    if (!opponent() || footwork().IsWaitingForPlayerToComeNear())
    {
        // Otherwise, it would never stop flying.
        if (std::exchange(_isDoingDriveByCharge, false) && _ai.DriveByUsesJetpack)
            footwork().UseJetpackFor(0);
        return positionDiff;
    }
    if (ShouldStartDriveByCharge())
    {
        _isDoingDriveByCharge = true;
        noteProgress();
        _driveByOffsetMultiplier = Chance().Value() > 0.5f ? 1 : -1;
        _timeLeftToDriveByAfterPassingPlayer = _ai.DriveByTimeToRunAfterPassingPlayer;
        if (_ai.DriveByUsesJetpack)
            footwork().UseJetpackFor(10000);
        if (_ai.DriveByUsesKick)
            attacks().KickForDriveBy();
    }
    if (_isDoingDriveByCharge && isHeldUp())
        endCharge();
    if (!_isDoingDriveByCharge)
        return positionDiff;
    const float aside = static_cast<float>(_driveByOffsetMultiplier) * _ai.DriveByDistanceFromPlayer;
    return opponent()->Position() + _ai.Right() * aside - _ai.Position();
}

float AIDriveBy::TryDisengage(const AIBearing& bearing)
{
    const bool hasPassed = std::abs(bearing.RelativeRotation) > _ai.DriveByAngleToDisengage ||
                           bearing.DistanceToTarget < _ai.DriveByDistanceToDisengage;
    if (!_isDoingDriveByCharge || !hasPassed)
        return bearing.RelativeRotation;
    _timeLeftToDriveByAfterPassingPlayer -= Time().Step;
    if (_timeLeftToDriveByAfterPassingPlayer < 0)
        endCharge();
    return 0;
}

} // namespace tarnwick
