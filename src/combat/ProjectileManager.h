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

/// Creates everything that flies, and tells clients about the server's arrows.
///
/// A robot draws and shoots on the server. The peer whose player controls the robot does so as well, without waiting
/// for the server. Only the server assigns arrow ids: a client's own arrow has a negative id until the server has told
/// it the real one.
class ProjectileManager : public TavrinGlobalEventListenerSingleton<ProjectileManager>
{
public:
    /// Energy needed to draw an arrow. It is refunded if the arrow is put away.
    float ArrowEnergyCost = 0;
    PooledTemplate ArrowPool, ArrowGroundImpactVFXPool, FireArrowGroundImpactVFXPool;
    PooledTemplate MortarProjectilePool, FireGrenadePool, MagnetGrenadePool, SpawnAllyGrenadePool, TeleportGrenadePool,
        HackingGrenadePool, ShockwaveGrenadePool, StunGrenadePool;
    PooledTemplate MortarExplosionVFXPool, MortarExplosionShrapnelPool;
    PooledTemplate VozadizaraBulletPool, FlameBreathProjectilePool, FlameBreathEnemyProjectilePool,
        RepairFlameProjectilePool, BattlecruiserGatlingGunProjectilePool, AntiMissileProjectilePool;

    static void Describe(TypeOf<ProjectileManager>& type);

    // Arrows.
    /// The caller then shoots the arrow or puts it on a bow.
    ArrowProjectile& CreateInactiveArrow(bool isOnFire);
    /// Units per second.
    float GetArrowVelocity() const;
    void CreateArrowGroundImpactVFX(const Vector3& position, const Vector3& arrowFlyDirection, bool isFlaming);
    /// Searches the arrows in the world. The id is a float, as in the events. Returns null if there is none.
    ArrowProjectile* GetArrowByID(float arrowID) const;
    /// Returns the arrow that was shot last, or otherwise the one on the owner's bow.
    ArrowProjectile* GetLocalArrowWithUnassignedIDWithOwner(const Character& owner) const;
    /// Searches flying arrows only. If `owner` is null, anyone's arrows count.
    ArrowProjectile* GetClosestArrow(const Vector3& targetPosition, const Character* owner = nullptr) const;
    /// Destroys arrows, mortar shots and their shrapnel.
    void DestroyAllProjectiles();

    // Bullets. They start flying immediately.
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

    // Grenades. They stay in their owner's hand until they are thrown. Call these on the server. Only the first two
    // kinds exist on all peers.
    Grenade& CreateMortarProjectile(Character* owner);
    Grenade& CreateShockwaveGrenade(Character* owner);
    Grenade& CreateFireGrenade(Character* owner) { return createGrenade(owner, FireGrenadePool); }
    Grenade& CreateMagnetGrenade(Character* owner) { return createGrenade(owner, MagnetGrenadePool); }
    Grenade& CreateSpawnAllyGrenade(Character* owner) { return createGrenade(owner, SpawnAllyGrenadePool); }
    Grenade& CreateTeleportGrenade(Character* owner) { return createGrenade(owner, TeleportGrenadePool); }
    Grenade& CreateHackingGrenade(Character* owner) { return createGrenade(owner, HackingGrenadePool); }
    Grenade& CreateStunGrenade(Character* owner) { return createGrenade(owner, StunGrenadePool); }

    // Messages from the server about its arrows.
    using GlobalEventListener::OnEvent;
    void OnEvent(CreateAndDrawArrowEvent& event) override;
    void OnEvent(FireArrowEvent& event) override;
    void OnEvent(DestroyArrowEvent& event) override;
    void OnEvent(CancelArrowDrawEvent& event) override;
    void OnEvent(DeflectedArrowEvent& event) override;

private:
    std::vector<ArrowProjectile*> arrowsInWorld() const;
    /// Shows a server's arrow that this peer has missed. It flies, but cuts nothing.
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
