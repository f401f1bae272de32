#pragma once
#include "core/util/PooledTemplate.h"
#include "net/schema/GlobalEventListener.h"

namespace tarnwick
{

class ArrowProjectile;
class BattleCruiserMissile;
class BulletProjectile;
class Character;
class FirstPersonMover;
class Grenade;

/// Makes everything that flies, and tells clients of the server's arrows.
///
/// Robots draw and let go by themselves on the server and, ahead of it, on the peer whose keys move them. Only the
/// server numbers arrows: a client's own one has a number below zero until it hears of it.
class ProjectileManager : public TavrinGlobalEventListenerSingleton<ProjectileManager>
{
public:
    /// To draw an arrow; comes back when it is put away.
    float ArrowEnergyCost = 0;
    PooledTemplate ArrowPool, ArrowGroundImpactVFXPool, FireArrowGroundImpactVFXPool;
    PooledTemplate MortarProjectilePool, FireGrenadePool, MagnetGrenadePool, SpawnAllyGrenadePool, TeleportGrenadePool,
        HackingGrenadePool, ShockwaveGrenadePool, StunGrenadePool;
    PooledTemplate MortarExplosionVFXPool, MortarExplosionShrapnelPool;
    PooledTemplate VozadizaraBulletPool, FlameBreathProjectilePool, FlameBreathEnemyProjectilePool,
        RepairFlameProjectilePool, BattlecruiserGatlingGunProjectilePool, AntiMissileProjectilePool;

    static void Describe(TypeOf<ProjectileManager>& type);

    // Arrows.
    /// Start its flight, or put it on a bow.
    ArrowProjectile& CreateInactiveArrow(bool isOnFire);
    /// Units a second.
    float GetArrowVelocity() const;
    void CreateArrowGroundImpactVFX(const Vector3& position, const Vector3& arrowFlyDirection, bool isFlaming);
    /// Of those in the world; the number is a float as in the events. May be none.
    ArrowProjectile* GetArrowByID(float arrowID) const;
    /// The one that flew off last, else the one on its bow.
    ArrowProjectile* GetLocalArrowWithUnassignedIDWithOwner(const Character& owner) const;
    /// Of those that fly.
    ArrowProjectile* GetClosestArrow(const Vector3& targetPosition, const Character* owner = nullptr) const;
    /// Arrows, mortar shots and their shrapnel.
    void DestroyAllProjectiles();

    // Bullets: they fly at once.
    BulletProjectile& CreateMortarShrapnel(const Vector3& startPosition, const Vector3& flyDirection, Character* owner);
    BulletProjectile& CreateVozadizaraBullet(const Vector3& startPosition, const Vector3& flyDirection,
                                             Character* owner, const Object& spawnPointTransform);
    BulletProjectile& CreateFlameBreathProjectile(const Vector3& startPosition, const Vector3& flyDirection,
                                                  Character* owner);
    BulletProjectile& CreateRepairFlameProjectile(const Vector3& startPosition, const Vector3& flyDirection);
    BulletProjectile& CreateBattleCruiserGatlingGunProjectile(const Vector3& startPosition, const Vector3& flyDirection,
                                                              Character& owner);
    BulletProjectile& CreateAntiMissileProjectile(const Vector3& startPosition, const Vector3& flyDirection,
                                                  Character& owner, BattleCruiserMissile& missile);
    float GetAntiMissileprojectileVelocity();
    float GetBattleCrusierGatlingProjectileVelocity();
    void CreateMortarExplodeVFX(const Vector3& position);

    // Grenades: in the hand of their owner until they are thrown. On the server; the first two are known to all peers.
    Grenade& CreateMortarProjectile(Character* owner);
    Grenade& CreateShockwaveGrenade(Character* owner);
    Grenade& CreateFireGrenade(Character* owner) { return createGrenade(owner, FireGrenadePool); }
    Grenade& CreateMagnetGrenade(Character* owner) { return createGrenade(owner, MagnetGrenadePool); }
    Grenade& CreateSpawnAllyGrenade(Character* owner) { return createGrenade(owner, SpawnAllyGrenadePool); }
    Grenade& CreateTeleportGrenade(Character* owner) { return createGrenade(owner, TeleportGrenadePool); }
    Grenade& CreateHackingGrenade(Character* owner) { return createGrenade(owner, HackingGrenadePool); }
    Grenade& CreateStunGrenade(Character* owner) { return createGrenade(owner, StunGrenadePool); }

    // What the server says of its arrows.
    using GlobalEventListener::OnEvent;
    void OnEvent(CreateAndDrawArrowEvent& event) override;
    void OnEvent(FireArrowEvent& event) override;
    void OnEvent(DestroyArrowEvent& event) override;
    void OnEvent(CancelArrowDrawEvent& event) override;
    void OnEvent(DeflectedArrowEvent& event) override;

private:
    std::vector<ArrowProjectile*> arrowsInWorld() const;
    /// One that this peer has missed. It flies, but cuts nothing.
    ArrowProjectile& showServersArrow(int arrowID, bool isOnFire);
    static BulletProjectile& shoot(PooledTemplate& pool, const Vector3& startPosition, const Vector3& flyDirection,
                                   Character* owner);
    static Grenade& createNetworkedGrenade(Character* owner, int templateId);
    static Grenade& createGrenade(Character* owner, PooledTemplate& pool);

    int _nextArrowID = -1;
    float _antiMissileProjectileVelocity = -1;
    float _battleCruiserGatlingProjectileVeloicty = -1;
};

} // namespace tarnwick
