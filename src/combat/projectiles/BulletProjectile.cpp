#include "combat/projectiles/BulletProjectile.h"
#include "combat/PeerRole.h"
#include "combat/ProjectileManager.h"
#include "combat/effects/AttackManager.h"
#include "combat/effects/GlobalFireParticleSystem.h"
#include "combat/weapons/SwordBlockArea.h"
#include "core/audio/AudioManager.h"
#include "core/util/CacheManager.h"
#include "engine/physics/Collider.h"
#include "engine/render/Lines.h"
#include "match/MultiplayerDamageManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "upgrades/UpgradeDescription.h"
#include "voxel/Chunk.h"

namespace tarnwick
{

void BulletProjectile::Describe(TypeOf<BulletProjectile>& type)
{
    type.Base<Projectile>();
    type.Field("VoxelDestructionRadius", &BulletProjectile::VoxelDestructionRadius);
    type.Field("ApplyKnockDown", &BulletProjectile::ApplyKnockDown);
    type.Field("KnockdownMultiplier", &BulletProjectile::KnockdownMultiplier);
    type.Field("OwnerImmuneToDamage", &BulletProjectile::OwnerImmuneToDamage);
    type.Field("NoKnockBackOnImpact", &BulletProjectile::NoKnockBackOnImpact);
    type.Field("FireType", &BulletProjectile::FireType);
    type.Field("DamageSourceType", &BulletProjectile::DamageSourceType);
    type.Field("CreateEnvironmentImpactVFX", &BulletProjectile::CreateEnvironmentImpactVFX);
    type.Field("CheckForChunkCollision", &BulletProjectile::CheckForChunkCollision);
    type.Field("CheckForHitboxCollision", &BulletProjectile::CheckForHitboxCollision);
    type.Field("Trail", &BulletProjectile::Trail);
    type.Field("IsMindSpaceBullet", &BulletProjectile::IsMindSpaceBullet);
}

void BulletProjectile::StartFlying(const Vector3& startPosition, const Vector3& flyDirection, bool makeFlyBySound,
                                   Character* owner)
{
    Projectile::StartFlying(startPosition, flyDirection, makeFlyBySound, owner);
    if (Trail)
        Trail->Clear();
    _lastPosition1 = _lastPosition2 = startPosition;
    _bodyPartsHit.clear();
}

DamageSourceType BulletProjectile::GetDamageSourceType() const
{
    return _damageSourceTypeOverride != tarnwick::DamageSourceType::None ? _damageSourceTypeOverride : DamageSourceType;
}

// --- Collecting contacts ---

void BulletProjectile::OnTriggerEnter(Collider& other)
{
    Projectile::OnTriggerEnter(other);
    if (IsFlying())
        collect(other);
}

void BulletProjectile::collect(Collider& other)
{
    const Object& touched = other.Self();
    MechBodyPart* part = nullptr;
    if (CheckForHitboxCollision && touched.Name == "Hitbox")
        part = touched.Parent() ? CacheManager::GetMechBodyPart(*touched.Parent()) : nullptr;
    else if (CheckForChunkCollision && CacheManager::GetChunk(touched))
        part = MechBodyPart::TryGetFromCollider(other);
    else if (CheckForChunkCollision)
    {
        if (BaseBodyPart* own = CacheManager::GetBaseBodyPart(touched);
            own && std::find(_bodyPartsHit.begin(), _bodyPartsHit.end(), own) == _bodyPartsHit.end())
            _bodyPartsHit.emplace_back(*own);
        return;
    }
    if (part && part->CanBeDamaged)
        _bodyPartsHit.emplace_back(*part);
}

// --- Dealing damage ---

void BulletProjectile::fly()
{
    Projectile::fly();
    if (!IsFlying() || tryStrike())
        return;
    _lastPosition1 = _lastPosition2;
    _lastPosition2 = Position();
}

bool BulletProjectile::tryStrike()
{
    Character* owner = GetOwner();
    const FirstPersonMover* attacker = owner ? owner->As<FirstPersonMover>() : nullptr;
    for (size_t i = 0; i < _bodyPartsHit.size(); ++i)
    {
        BaseBodyPart* part = _bodyPartsHit[i];
        if (!part)
            continue;
        Character* victim = part->GetOwner();
        if (OwnerImmuneToDamage && victim && victim == owner)
        {
            _bodyPartsHit.clear();
            return true;
        }
        if (!part->IsAllowedToCalculateDamage(attacker, false))
            continue;
        if (part->IsProtectedByArmor())
        {
            breakArmor(*part);
            return true;
        }
        FirstPersonMover* robot = victim ? victim->As<FirstPersonMover>() : nullptr;
        if (tryStrike(*part, robot))
        {
            showStrike(robot);
            return true;
        }
    }
    return false;
}

void BulletProjectile::breakArmor(BaseBodyPart& bodyPart)
{
    if (CurrentPeerRole() == PeerRole::Server)
        MultiplayerDamageManager::Instance()->DispatchMultiplayerDestroyArmorEvent(bodyPart, bodyPart.GetOwner(),
                                                                                   Vector3::Up(), nullptr, false);
    bodyPart.DestroyArmor(GetVelocity().Unit());
    _bodyPartsHit.clear();
    DestroyProjectile();
}

int BulletProjectile::holeRadius(const FirstPersonMover* robot) const
{
    const auto* resistance = robot && FireType != tarnwick::FireType::None
                                 ? robot->GetUpgrade<FireResistanceUpgrade>(UpgradeType::FireResistance)
                                 : nullptr;
    return resistance && resistance->FlameBreathVoxelSpread != -1 ? resistance->FlameBreathVoxelSpread
                                                                  : VoxelDestructionRadius;
}

bool BulletProjectile::tryStrike(BaseBodyPart& bodyPart, FirstPersonMover* robot)
{
    _attackId = AttackManager::Instance()->GetNextAttackID();
    if (IsMindSpaceBullet)
    {
        constexpr int pieces = 3;
        bodyPart.CrackVolumeAround(Position(), Forward(),
                                   {_attackId, GetOwner(), tarnwick::DamageSourceType::VozadizaraBullet}, pieces,
                                   nullptr);
        return true;
    }
    return bodyPart.TryStabVolume(_lastPosition1, Position(), {_attackId, GetOwner(), GetDamageSourceType()},
                                  holeRadius(robot), FireType, !NoKnockBackOnImpact);
}

void BulletProjectile::showStrike(FirstPersonMover* robot)
{
    if (ApplyKnockDown && robot)
        robot->SendFalling(GetVelocity().Unit(), KnockdownMultiplier, 1, 0.5f, nullptr);
    if (IsMindSpaceBullet)
    {
        AudioManager::Instance()->PlayAt("MindSpaceBulletHit", Position());
        AttackManager::Instance()->CreateMindspaceBulletExplosionVFX(Position());
    }
    onDamagedBodyPart();
    DestroyProjectile();
}

// --- Hitting the level, and being deflected ---

void BulletProjectile::PlayGroundImpactAudioClip()
{
    AudioManager& sounds = *AudioManager::Instance();
    if (!sounds.ShouldPlayLowPrioritySound())
        return;
    if (FireType == tarnwick::FireType::None)
        Projectile::PlayGroundImpactAudioClip();
    else
        sounds.PlayAt("FireBowGroundImpacts", Position());
}

void BulletProjectile::PlayGroundImpactVFX()
{
    if (FireType != tarnwick::FireType::None)
        GlobalFireParticleSystem::CreateGroundImpactVFX(Position());
    else if (CreateEnvironmentImpactVFX)
        ProjectileManager::Instance()->CreateArrowGroundImpactVFX(Position(), GetVelocity(), false);
}

bool BulletProjectile::shouldBeDeflectedBySwordBlockArea(const SwordBlockArea& swordBlockArea) const
{
    const FirstPersonMover* bearer = swordBlockArea.GetOwner();
    return !swordBlockArea.SwordHitArea || bearer != GetOwner();
}

void BulletProjectile::OnProjectileDeflected(bool deflectionIsFromCharacter)
{
    if (!deflectionIsFromCharacter && DamageSourceType == tarnwick::DamageSourceType::FlameBreath)
        _damageSourceTypeOverride = tarnwick::DamageSourceType::SpawnCampDeflectedFlameBreath;
}

} // namespace tarnwick
