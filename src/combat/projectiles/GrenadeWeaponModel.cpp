#include "combat/projectiles/GrenadeWeaponModel.h"
#include "engine/physics/Physics.h"
#include "engine/render/Lines.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void GrenadeWeaponModel::Describe(TypeOf<GrenadeWeaponModel>& type)
{
    type.Base<WeaponModel>();
    type.Field("AimLineRenderer", &GrenadeWeaponModel::AimLineRenderer);
}

void GrenadeWeaponModel::SetOwner(FirstPersonMover& owner)
{
    WeaponModel::SetOwner(owner);
    _owner = owner;
}

void GrenadeWeaponModel::OnFrame()
{
    const bool isAiming = _owner && _owner->IsMainPlayer() && _owner->IsAimingGrenade();
    AimLineRenderer->Self().SetActive(isAiming);
    AimLineRenderer->Points.clear();
    if (isAiming)
        drawAimLine();
}

void GrenadeWeaponModel::drawAimLine()
{
    constexpr int points = 50;
    constexpr float step = 0.05f;
    Vector3 at = _owner->GetGrenadeLaunchPosition(), velocity = _owner->GetGrenadeLaunchVelocity();
    for (int i = 0; i < points; ++i)
    {
        AimLineRenderer->Points.push_back(at);
        at += velocity * step;
        velocity += App::Current().Get<Physics>().Gravity * step;
    }
}

} // namespace tarnwick
