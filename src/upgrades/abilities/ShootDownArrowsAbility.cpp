#include "upgrades/abilities/ShootDownArrowsAbility.h"
#include "combat/ProjectileManager.h"
#include "combat/effects/AttackManager.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "core/audio/AudioManager.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

void ShootDownArrowsLaserBeam::Describe(TypeOf<ShootDownArrowsLaserBeam>& type)
{
    type.Field("TargetPositonToAimAt", &ShootDownArrowsLaserBeam::TargetPositonToAimAt);
    type.Field("ScaleMultiplier", &ShootDownArrowsLaserBeam::ScaleMultiplier);
    type.Method("OnAnimationFinished", &ShootDownArrowsLaserBeam::OnAnimationFinished).ClipsMayCall();
}

void ShootDownArrowsLaserBeam::Aim()
{
    const Vector3 way = TargetPositonToAimAt - Position(), scale = Self().LocalScale();
    Self().SetForward(way);
    Self().SetLocalScale({scale.X, scale.Y, way.Length() * ScaleMultiplier});
}

void ShootDownArrowsAbility::Describe(TypeOf<ShootDownArrowsAbility>& type)
{
    type.Base<Ability>();
    type.Field("Range", &ShootDownArrowsAbility::Range);
    type.Field("LaserBeamLifetime", &ShootDownArrowsAbility::LaserBeamLifetime);
    type.Field("ShootDownArrowsLaserBeamTemplate", &ShootDownArrowsAbility::ShootDownArrowsLaserBeamTemplate);
}

void ShootDownArrowsAbility::TryActivateAbility(int serverFrame)
{
    ArrowProjectile* arrow =
        isOwnerFree() ? ProjectileManager::Instance()->GetClosestArrow(_owner->Position()) : nullptr;
    if (!arrow)
        return;
    Object& mouth = *_owner->GetCharacterModel()->MouthSpawnPoint;
    const Vector3 target = arrow->Position();
    const Character* shooter = arrow->GetOwner();
    if ((shooter && shooter->IsOnSameTeam(*_owner)) || Distance(mouth.Position(), target) > Range)
        return;
    showBeam(mouth, target);
    AttackManager::Instance()->CreateShootDownArrowVFX(target);
    AudioManager::Instance()->PlayOn("AntiArrowLaser", mouth);
    arrow->OnEnvironmentCollided(true);
    _startedAbilityTime = Time().ServerTime();
    SetIsUsingAbility(true, serverFrame);
}

void ShootDownArrowsAbility::showBeam(Object& mouth, const Vector3& target)
{
    if (!_laserBeam)
    {
        // Makes the beam as thick and as long as on a robot of normal size.
        const Vector3 size = _owner->Self().LocalScale();
        _laserBeam = App::Current().World.Instantiate(*ShootDownArrowsLaserBeamTemplate, Placement(mouth));
        _laserBeam->Self().SetLocalPosition({});
        _laserBeam->Self().SetLocalScale(_laserBeam->Self().LocalScale() * (1 / size.X));
        _laserBeam->ScaleMultiplier = 1 / size.Z;
    }
    _laserBeam->TargetPositonToAimAt = target;
    _laserBeam->Aim();
    _laserBeam->Self().SetActive(true);
}

void ShootDownArrowsAbility::OnStoppedUsingAbility()
{
    if (_laserBeam)
        _laserBeam->Self().SetActive(false);
}

void ShootDownArrowsAbility::OnFrame()
{
    if (IsUsingAbility() && (!_owner->IsAlive() || Time().ServerTime() > _startedAbilityTime + LaserBeamLifetime))
        stop();
}

} // namespace tarnwick
