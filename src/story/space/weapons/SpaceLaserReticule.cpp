#include "story/space/weapons/SpaceLaserReticule.h"
#include "ai/CharacterTracker.h"
#include "combat/ProjectileManager.h"
#include "engine/render/Camera.h"
#include "engine/ui/Image.h"
#include "story/space/BattleCruiserController.h"
#include "story/space/weapons/BattleCruiserProjectileWeapon.h"
#include "ui/UIManager.h"

namespace tarnwick
{

namespace
{
Vector2 onRoot(const Camera& camera, const Vector3& worldPosition)
{
    return UIManager::Instance()->GetUIRootAnchoredPositionFromViewportPosition(camera.ToViewport(worldPosition),
                                                                                false);
}
} // namespace

void SpaceLaserReticule::Describe(TypeOf<SpaceLaserReticule>& type)
{
    type.Field("IdleColor", &SpaceLaserReticule::IdleColor);
    type.Field("TargetLockColor", &SpaceLaserReticule::TargetLockColor);
    type.Field("IdleAimDistance", &SpaceLaserReticule::IdleAimDistance);
    type.Field("IdleAimDistanceAutoAiming", &SpaceLaserReticule::IdleAimDistanceAutoAiming);
}

void SpaceLaserReticule::OnCreated()
{
    _rectTransform = Find<Rectangle>();
    _image = Find<Image>();
}

void SpaceLaserReticule::Initialize(BattleCruiserMountedWeapon& ownerLaser)
{
    _ownerLaser = ownerLaser;
    updatePosition();
}

void SpaceLaserReticule::OnLateFrame()
{
    if (!_ownerLaser)
        return;
    const BattleCruiserController* owner = _ownerLaser->GetOwner();
    _image->SetEnabled(!owner || !owner->HasLentCamera());
    updatePosition();
}

void SpaceLaserReticule::updatePosition()
{
    SetPositionFromLaserOrientation(_ownerLaser->Position(), _ownerLaser->GetCharacterModelForwardDirection());
}

void SpaceLaserReticule::SetPositionFromLaserOrientation(const Vector3& position, const Vector3& forward)
{
    SetPositionFromWorldPosition(
        position + forward * (_ownerLaser->IsOwnerAimAssistOn() ? IdleAimDistanceAutoAiming : IdleAimDistance));
}

void SpaceLaserReticule::SetPositionFromWorldPosition(const Vector3& worldPosition)
{
    if (const Camera* camera = Camera::Main())
        _rectTransform->SetAnchoredPosition(onRoot(*camera, worldPosition));
}

Vector2 SpaceLaserReticule::GetAnchoredPosition() const { return _rectTransform->AnchoredPosition(); }

void SpaceLaserReticule::SetTargetInSights(bool value) { _image->Tint = value ? TargetLockColor : IdleColor; }

// --- For bullets ---

void BattleCruiserGatlingGunReticule::Describe(TypeOf<BattleCruiserGatlingGunReticule>& type)
{
    type.Base<SpaceLaserReticule>();
    type.Field("AimPredictorTransform", &BattleCruiserGatlingGunReticule::AimPredictorTransform);
}

void BattleCruiserGatlingGunReticule::Initialize(BattleCruiserMountedWeapon& ownerLaser)
{
    _gatlingGun = ownerLaser.As<BattleCruiserGatlingGun>();
    _projectileTravelSpeed = ProjectileManager::Instance()->GetBattleCrusierGatlingProjectileVelocity();
    SpaceLaserReticule::Initialize(ownerLaser);
}

void BattleCruiserGatlingGunReticule::updatePosition()
{
    SpaceLaserReticule::updatePosition();
    constexpr float seenWithin = 30;
    const BattleCruiserController* owner = _ownerLaser->GetOwner();
    Character* enemy =
        CharacterTracker::Instance()->GetEnemyAtClosestAngleInDirection(*owner, _ownerLaser->Self(), seenWithin);
    _closestEnemy = enemy ? enemy->As<BattleCruiserController>() : nullptr;
    AimPredictorTransform->Self().SetActive(_closestEnemy && !owner->HasLentCamera());
    const Camera* camera = Camera::Main();
    if (!_closestEnemy || !camera)
        return;
    const float flightTime = Distance(_ownerLaser->Position(), _closestEnemy->Position()) / _projectileTravelSpeed;
    const Vector3 meeting = _closestEnemy->GetPositionForAIToAimAt(true) + _closestEnemy->GetVelocity() * flightTime;
    AimPredictorTransform->SetAnchoredPosition(onRoot(*camera, meeting) - GetAnchoredPosition());
}

} // namespace tarnwick
