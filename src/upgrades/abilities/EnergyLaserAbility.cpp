#include "upgrades/abilities/EnergyLaserAbility.h"
#include "combat/weapons/MovingLaserImpactArea.h"
#include "core/audio/AudioLibrary.h"
#include "robot/model/CharacterModel.h"
#include "upgrades/abilities/EnergyLaser.h"

namespace tarnwick
{

namespace
{
constexpr float fastestRiseToStart = 0.1f;
} // namespace

void EnergyLaserAbility::Describe(TypeOf<EnergyLaserAbility>& type)
{
    type.Base<Ability>();
    type.Field("LaserWarmupTime", &EnergyLaserAbility::LaserWarmupTime).AtLeast(0.01);
    type.Field("TimeBeforeWarmupBlink", &EnergyLaserAbility::TimeBeforeWarmupBlink);
    type.Field("TotalLaserTime", &EnergyLaserAbility::TotalLaserTime).AtLeast(0.01);
    type.Field("LaserTemplate", &EnergyLaserAbility::LaserTemplate);
    type.Field("CursorHorizontalSpeedDuring", &EnergyLaserAbility::CursorHorizontalSpeedDuring);
    type.Field("VerticalStartAngle", &EnergyLaserAbility::VerticalStartAngle);
    type.Field("VerticalEndAngle", &EnergyLaserAbility::VerticalEndAngle);
    type.Field("TimeToStayFlat", &EnergyLaserAbility::TimeToStayFlat).AtLeast(0);
    type.Field("RadiusMultiplier", &EnergyLaserAbility::RadiusMultiplier);
    type.Field("RequiresRightArm", &EnergyLaserAbility::RequiresRightArm);
    type.AfterReading(&EnergyLaserAbility::checkRead);
}

void EnergyLaserAbility::checkRead()
{
    if (TotalLaserTime <= TimeToStayFlat)
        throw std::runtime_error("TotalLaserTime must be longer than TimeToStayFlat");
}

void EnergyLaserAbility::Initialize(const AbilityUpgrade& abilityUpgrade, FirstPersonMover& owner)
{
    Ability::Initialize(abilityUpgrade, owner);
    _laserUpgrade = dynamic_cast<const EnergyLaserUpgrade*>(&abilityUpgrade);
}

// --- Start and end ---

bool EnergyLaserAbility::isOwnerReady() const
{
    return IsAuthorizedToStartAbility() && isOwnerFree() && !_owner->IsJetpackEngaged() && !_owner->IsJumping() &&
           _owner->GetVelocity().Y <= fastestRiseToStart &&
           !(RequiresRightArm && _owner->IsDamaged(MechBodyPartType::RightArm));
}

void EnergyLaserAbility::TryActivateAbility(int serverFrame)
{
    if (!isOwnerReady() || !canPay(_laserUpgrade->EnergyCost))
        return;
    pay(_laserUpgrade->EnergyCost);
    SetIsUsingAbility(true, serverFrame);
}

void EnergyLaserAbility::OnStartedUsingAbility(int serverFrame)
{
    if (!_owner || !_owner->IsAttachedAndAlive())
        return;
    CharacterModel& model = *_owner->GetCharacterModel();
    _owner->PlayCameraAnimation("UsingLaser", 0.35f);
    model.PlayUpper("Fire_Laser_Intro");
    model.SetUpperBool("IsFiringLaser", true);
    model.SetLegsBool("IsFiringLaser", true);
    _originalCursorSpeed = _owner->CursorRotationSpeedHorizontal;
    _originalStartAngle = _owner->GetVerticalCameraTilt();
    _startLaserWarmupTime = Time().Step * static_cast<float>(serverFrame);
    _startLaserTime = _startLaserWarmupTime + LaserWarmupTime;
    _endLaserTime = _startLaserTime + TotalLaserTime;
    _hasStartedPostWarmup = _hasStartedBlinking = false;
    createBeam();
}

void EnergyLaserAbility::createBeam()
{
    _currentLaserEffect =
        App::Current().World.Instantiate(*LaserTemplate, Placement(*_owner->GetCharacterModel()->ChestSpawnPoint));
    Object& beam = _currentLaserEffect->Self();
    const Vector3 scale = beam.LocalScale();
    beam.SetLocalPosition({});
    beam.SetLocalScale({scale.X * RadiusMultiplier, 1, scale.Z * RadiusMultiplier});
    beam.SetActive(false);
    _currentLaserEffect->MeleeImpactArea->SetOwner(*_owner);
    if (auto* area = dynamic_cast<MovingLaserImpactArea*>(_currentLaserEffect->MeleeImpactArea.Get()))
        area->IsBeingFired = true;
}

void EnergyLaserAbility::OnStoppedUsingAbility()
{
    if (_currentLaserEffect)
    {
        if (auto* area = dynamic_cast<MovingLaserImpactArea*>(_currentLaserEffect->MeleeImpactArea.Get()))
            area->IsBeingFired = false;
        _currentLaserEffect->Self().Destroy();
        _currentLaserEffect = nullptr;
    }
    if (!_owner || !_owner->IsAttachedAndAlive())
        return;
    _owner->ClearVerticalAngleTarget();
    _owner->CursorRotationSpeedHorizontal = _originalCursorSpeed;
    if (CharacterModel* model = _owner->GetCharacterModel())
    {
        model->SetUpperBool("IsFiringLaser", false);
        model->SetLegsBool("IsFiringLaser", false);
    }
    _owner->ForceTorsoTiltXRefresh();
}

bool EnergyLaserAbility::IsBeingFiredAfterWarmup() const
{
    const float now = Time().ServerTime();
    if (!IsUsingAbility() || !_owner->IsAttachedAndAlive() || now < _startLaserTime || now >= _endLaserTime)
        return false;
    const auto* area = dynamic_cast<const MovingLaserImpactArea*>(
        _currentLaserEffect ? _currentLaserEffect->MeleeImpactArea.Get() : nullptr);
    return !area || area->IsBeingFired;
}

// --- In use ---

void EnergyLaserAbility::OnFrame()
{
    if (!IsUsingAbility())
        return;
    const float now = Time().ServerTime();
    if (!_owner->IsAlive() || now >= _endLaserTime)
        return stop();
    if (now < _startLaserTime)
        warmUp(now);
    else
        fire(now);
}

void EnergyLaserAbility::warmUp(float now)
{
    if (!_hasStartedBlinking && now > _startLaserWarmupTime + TimeBeforeWarmupBlink && _currentLaserEffect)
    {
        _hasStartedBlinking = true;
        _currentLaserEffect->Self().SetActive(true);
        _currentLaserEffect->SetWarmupBlinking();
    }
    UpdateWarmupAngle(now);
}

void EnergyLaserAbility::UpdateWarmupAngle(float now)
{
    const float part = (now - _startLaserWarmupTime) / (_startLaserTime - _startLaserWarmupTime);
    _owner->SetVerticalAngleTarget(LerpAngle(_originalStartAngle, VerticalStartAngle, part));
}

void EnergyLaserAbility::fire(float now)
{
    if (!_hasStartedPostWarmup && _currentLaserEffect)
    {
        _hasStartedPostWarmup = true;
        playWhileInUse(AudioLibrary::Instance()->FireFlameBreath, *_owner->GetCharacterModel()->ChestSpawnPoint);
        _currentLaserEffect->Self().SetActive(true);
        _currentLaserEffect->SetActive();
    }
    const float part = (now - _startLaserTime) / (TotalLaserTime - TimeToStayFlat);
    _owner->SetVerticalAngleTarget(TimeToStayFlat > _endLaserTime - now
                                       ? VerticalEndAngle
                                       : LerpAngle(VerticalStartAngle, VerticalEndAngle, part));
    _owner->CursorRotationSpeedHorizontal = CursorHorizontalSpeedDuring;
}

} // namespace tarnwick
