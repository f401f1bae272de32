#include "combat/ProjectileManager.h"
#include "ai/CharacterTracker.h"
#include "combat/effects/FireManager.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "combat/projectiles/BulletProjectile.h"
#include "combat/projectiles/Grenade.h"
#include "core/util/DestroyPooledAfterWait.h"
#include "engine/animation/Animator.h"
#include "engine/render/ParticleSystem.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "net/schema/ArrowEvents.h"
#include "net/schema/EntityTemplateTable.h"
#include "robot/character/FirstPersonMover.h"
#include "story/space/weapons/BattleCruiserBulletProjectile.h"

namespace tarnwick
{

namespace
{
FirstPersonMover* humanoidWithID(NetworkId id)
{
    Character* robot = CharacterTracker::Instance()->GetCharacterWithNetworkID(id);
    return robot ? robot->As<FirstPersonMover>() : nullptr;
}

/// Plays until its particles end. Returns null if this scene does not have the effect.
Object* playEffect(PooledTemplate& pool, const Vector3& position)
{
    if (!pool.Template)
        return nullptr;
    Object& effect = *pool.InstantiateNewObject();
    effect.SetPosition(position);
    if (ParticleSystem* particles = effect.Find<ParticleSystem>())
    {
        particles->Rewind();
        particles->Play();
        if (DestroyPooledAfterWait* end = effect.Find<DestroyPooledAfterWait>())
            end->StartCountdown(particles->Duration);
    }
    return &effect;
}

/// Turns the direction by up to a degree, sideways and vertically as seen by the shooter.
Vector3 spread(const Vector3& direction, const Object& shooter)
{
    const float aside = Chance().Float(-1, 1), up = Chance().Float(-1, 1);
    const Vector3 turned = Quaternion::AroundAxis(aside, shooter.Up()) * direction;
    return Quaternion::AroundAxis(up, shooter.Right()) * turned;
}

float speedOf(const PooledTemplate& pool) { return pool.Template->Find<Projectile>()->VelocityMagnitude; }
} // namespace

void ProjectileManager::Describe(TypeOf<ProjectileManager>& type)
{
    type.Field("ArrowEnergyCost", &ProjectileManager::ArrowEnergyCost);
    type.Field("ArrowPool", &ProjectileManager::ArrowPool);
    type.Field("ArrowGroundImpactVFXPool", &ProjectileManager::ArrowGroundImpactVFXPool);
    type.Field("FireArrowGroundImpactVFXPool", &ProjectileManager::FireArrowGroundImpactVFXPool);
    type.Field("MortarProjectilePool", &ProjectileManager::MortarProjectilePool);
    type.Field("FireGrenadePool", &ProjectileManager::FireGrenadePool);
    type.Field("MagnetGrenadePool", &ProjectileManager::MagnetGrenadePool);
    type.Field("SpawnAllyGrenadePool", &ProjectileManager::SpawnAllyGrenadePool);
    type.Field("TeleportGrenadePool", &ProjectileManager::TeleportGrenadePool);
    type.Field("HackingGrenadePool", &ProjectileManager::HackingGrenadePool);
    type.Field("ShockwaveGrenadePool", &ProjectileManager::ShockwaveGrenadePool);
    type.Field("StunGrenadePool", &ProjectileManager::StunGrenadePool);
    type.Field("MortarExplosionVFXPool", &ProjectileManager::MortarExplosionVFXPool);
    type.Field("MortarExplosionShrapnelPool", &ProjectileManager::MortarExplosionShrapnelPool);
    type.Field("VozadizaraBulletPool", &ProjectileManager::VozadizaraBulletPool);
    type.Field("FlameBreathProjectilePool", &ProjectileManager::FlameBreathProjectilePool);
    type.Field("FlameBreathEnemyProjectilePool", &ProjectileManager::FlameBreathEnemyProjectilePool);
    type.Field("RepairFlameProjectilePool", &ProjectileManager::RepairFlameProjectilePool);
    type.Field("BattlecruiserGatlingGunProjectilePool", &ProjectileManager::BattlecruiserGatlingGunProjectilePool);
    type.Field("AntiMissileProjectilePool", &ProjectileManager::AntiMissileProjectilePool);
}

// --- Arrows ---

ArrowProjectile& ProjectileManager::CreateInactiveArrow(bool isOnFire)
{
    ArrowProjectile& arrow = *ArrowPool.InstantiateNewObject()->Find<ArrowProjectile>();
    arrow.SetFlamingVisuals(isOnFire);
    arrow.SetInactive();
    arrow.SetDamageTypeOverride(DamageSourceType::None);
    if (TheSession().IsServer())
        ++_nextArrowID;
    arrow.SetProjectileID(_nextArrowID);
    return arrow;
}

float ProjectileManager::GetArrowVelocity() const { return speedOf(ArrowPool); }

void ProjectileManager::CreateArrowGroundImpactVFX(const Vector3& position, const Vector3& arrowFlyDirection,
                                                   bool isFlaming)
{
    if (Object* effect = playEffect(isFlaming ? FireArrowGroundImpactVFXPool : ArrowGroundImpactVFXPool, position))
        effect->SetForward(arrowFlyDirection);
}

std::vector<ArrowProjectile*> ProjectileManager::arrowsInWorld() const
{
    std::vector<ArrowProjectile*> arrows;
    for (const Object* object : ArrowPool.GetAllActiveObjects())
        if (object->IsActive())
            arrows.push_back(object->Find<ArrowProjectile>());
    return arrows;
}

ArrowProjectile* ProjectileManager::GetArrowByID(float arrowID) const
{
    const std::vector<ArrowProjectile*> arrows = arrowsInWorld();
    const auto found = std::ranges::find(
        arrows, arrowID, [](const ArrowProjectile* arrow) { return static_cast<float>(arrow->GetProjectileID()); });
    return found == arrows.end() ? nullptr : *found;
}

ArrowProjectile* ProjectileManager::GetLocalArrowWithUnassignedIDWithOwner(const Character& owner) const
{
    ArrowProjectile* choice = nullptr;
    for (ArrowProjectile* arrow : arrowsInWorld())
        if (arrow->GetOwner() == &owner && arrow->GetProjectileID() < 0 &&
            (!choice || choice->GetStartServerFrame() < 0 ||
             arrow->GetStartServerFrame() > choice->GetStartServerFrame()))
            choice = arrow;
    return choice;
}

ArrowProjectile* ProjectileManager::GetClosestArrow(const Vector3& targetPosition, const Character* owner) const
{
    ArrowProjectile* closest = nullptr;
    float closestDistance = 0;
    for (ArrowProjectile* arrow : arrowsInWorld())
    {
        const float distance = SquaredDistance(arrow->Position(), targetPosition);
        if (arrow->IsFlying() && (!owner || arrow->GetOwner() == owner) && (!closest || distance < closestDistance))
            closest = arrow, closestDistance = distance;
    }
    return closest;
}

void ProjectileManager::DestroyAllProjectiles()
{
    ArrowPool.DestroyAllObjects();
    MortarProjectilePool.DestroyAllObjects();
    MortarExplosionShrapnelPool.DestroyAllObjects();
}

// --- Bullets ---

BulletProjectile& ProjectileManager::shoot(PooledTemplate& pool, const Vector3& startPosition,
                                           const Vector3& flyDirection, Character* owner)
{
    BulletProjectile& bullet = *pool.InstantiateNewObject()->Find<BulletProjectile>();
    bullet.StartFlying(startPosition, flyDirection, false, owner);
    return bullet;
}

BulletProjectile& ProjectileManager::CreateMortarShrapnel(const Vector3& startPosition, const Vector3& flyDirection,
                                                          Character* owner)
{
    return shoot(MortarExplosionShrapnelPool, startPosition, flyDirection, owner);
}

BulletProjectile& ProjectileManager::CreateVozadizaraBullet(const Vector3& startPosition, const Vector3& flyDirection,
                                                            Character* owner, const Object& spawnPointTransform)
{
    return shoot(VozadizaraBulletPool, startPosition, spread(flyDirection, spawnPointTransform), owner);
}

BulletProjectile& ProjectileManager::CreateFlameBreathProjectile(const Vector3& startPosition,
                                                                 const Vector3& flyDirection, Character* owner)
{
    // In a match, the server decides whom flames burn, and it has no main player.
    const bool isPlayers = owner && (GameModeManager::IsMultiplayer() ? owner->IsPlayer() : owner->IsMainPlayer());
    return shoot(isPlayers ? FlameBreathProjectilePool : FlameBreathEnemyProjectilePool, startPosition, flyDirection,
                 owner);
}

BulletProjectile& ProjectileManager::CreateRepairFlameProjectile(const Vector3& startPosition,
                                                                 const Vector3& flyDirection)
{
    return shoot(RepairFlameProjectilePool, startPosition, flyDirection, nullptr);
}

BulletProjectile& ProjectileManager::CreateBattleCruiserGatlingGunProjectile(const Vector3& startPosition,
                                                                             const Vector3& flyDirection,
                                                                             Character& owner)
{
    return shoot(BattlecruiserGatlingGunProjectilePool, startPosition, spread(flyDirection, owner.Self()), &owner);
}

BulletProjectile& ProjectileManager::CreateAntiMissileProjectile(const Vector3& startPosition,
                                                                 const Vector3& flyDirection, Character& owner,
                                                                 BattleCruiserMissile& missile)
{
    BulletProjectile& bullet =
        shoot(AntiMissileProjectilePool, startPosition, spread(flyDirection, owner.Self()), &owner);
    bullet.Find<AntiMissileBattleCruiserProjectile>()->SetTarget(missile);
    return bullet;
}

float ProjectileManager::GetAntiMissileprojectileVelocity()
{
    if (_antiMissileProjectileVelocity < 0)
        _antiMissileProjectileVelocity = speedOf(AntiMissileProjectilePool);
    return _antiMissileProjectileVelocity;
}

float ProjectileManager::GetBattleCrusierGatlingProjectileVelocity()
{
    if (_battleCruiserGatlingProjectileVeloicty < 0)
        _battleCruiserGatlingProjectileVeloicty = speedOf(BattlecruiserGatlingGunProjectilePool);
    return _battleCruiserGatlingProjectileVeloicty;
}

void ProjectileManager::CreateMortarExplodeVFX(const Vector3& position)
{
    const Object* effect = playEffect(MortarExplosionVFXPool, position);
    if (Animator* animator = effect ? effect->Find<Animator>() : Found<Animator>())
        animator->Play("Explode");
}

// --- Grenades ---

Grenade& ProjectileManager::createNetworkedGrenade(Character* owner, int templateId)
{
    Grenade& grenade = *TheSession().Instantiate(templateId).Find<Grenade>();
    grenade.Initialize(owner);
    return grenade;
}

Grenade& ProjectileManager::createGrenade(Character* owner, PooledTemplate& pool)
{
    Object& object = *pool.InstantiateNewObject();
    if (Entity& entity = *object.Find<Entity>(); !entity.IsAttached())
        entity.Attach(); // its state only exists while it is attached
    Grenade& grenade = *object.Find<Grenade>();
    grenade.Initialize(owner);
    return grenade;
}

Grenade& ProjectileManager::CreateMortarProjectile(Character* owner)
{
    return createNetworkedGrenade(owner, EntityTemplateTable::MortarProjectile);
}

Grenade& ProjectileManager::CreateShockwaveGrenade(Character* owner)
{
    return createNetworkedGrenade(owner, EntityTemplateTable::ShockwaveGrenade);
}

// --- Messages from the server about its arrows ---

ArrowProjectile& ProjectileManager::showServersArrow(int arrowID, bool isOnFire)
{
    ArrowProjectile& arrow = CreateInactiveArrow(isOnFire);
    arrow.SetProjectileID(arrowID);
    arrow.Self().SetParent(LevelSpecificWorldRoot::Root());
    return arrow;
}

void ProjectileManager::OnEvent(CreateAndDrawArrowEvent& event)
{
    FirstPersonMover* owner = humanoidWithID(event.OwnerCharacter);
    if (!owner)
        return;
    if (!owner->HasLocalControl())
    {
        if (owner->IsAlive())
            owner->CreateArrowAndDrawBow(event.ArrowID);
    }
    else if (ArrowProjectile* arrow = GetLocalArrowWithUnassignedIDWithOwner(*owner))
        arrow->SetProjectileID(event.ArrowID);
}

void ProjectileManager::OnEvent(FireArrowEvent& event)
{
    FirstPersonMover* owner = humanoidWithID(event.OwnerID);
    if (!owner || owner->HasLocalControl() || owner->IsMainPlayer()) // IsMainPlayer stays true after death
        return;
    if (owner->IsAlive() && owner->IsAimingBow())
        return owner->ProcessFireArrowEvent(event);
    ArrowProjectile* known = GetArrowByID(event.ArrowID);
    ArrowProjectile& arrow =
        known ? *known : showServersArrow(static_cast<int>(event.ArrowID), owner->HasUpgrade(UpgradeType::FireArrow));
    arrow.StartFlying(event.StartPosition, event.StartFlyDirection, !owner->IsMainPlayer(), owner,
                      event.StartServerFrame, event.StartRotationZ);
}

void ProjectileManager::OnEvent(DestroyArrowEvent& event)
{
    if (ArrowProjectile* arrow = GetArrowByID(static_cast<float>(event.ArrowID)))
        arrow->OnEnvironmentCollided(false);
}

void ProjectileManager::OnEvent(CancelArrowDrawEvent& event)
{
    if (FirstPersonMover* robot = humanoidWithID(event.PlayerID);
        robot && robot->IsAlive() && !robot->HasLocalControl())
        robot->CancelArrowDrawn();
}

void ProjectileManager::OnEvent(DeflectedArrowEvent& event)
{
    FirstPersonMover* deflector =
        NetworkId(event.DeflectingCharacter).IsNone() ? nullptr : humanoidWithID(event.DeflectingCharacter);
    if (deflector && deflector->IsAlive() && !deflector->HasFallenDown())
        deflector->PlayBlockProjectileAnimation();
    const bool burns = event.NewFireType != 0;
    if (ArrowProjectile* known = GetArrowByID(static_cast<float>(event.ArrowID)))
    {
        known->SetInactive(); // otherwise it would not hurt the robot that shot it
        known->SetDamageTypeOverride(deflector ? DamageSourceType::DeflectedArrow
                                               : DamageSourceType::SpawnCampDeflectedArrow);
        known->StartFlying(event.StartPosition, event.FlyDirection, false, deflector, burns, event.ServerFrame,
                           event.RotationZ);
    }
    else
        showServersArrow(event.ArrowID, burns)
            .StartFlying(event.StartPosition, event.FlyDirection, false, deflector, event.ServerFrame, event.RotationZ);
    if (burns)
        GetArrowByID(static_cast<float>(event.ArrowID))
            ->SetOnFire(
                FireManager::Instance()->GetFireSpreadDefinition(static_cast<FireType>(event.NewFireType.Get())));
}

} // namespace tarnwick
