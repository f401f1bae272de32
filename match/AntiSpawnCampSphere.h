#pragma once
#include "combat/projectiles/BulletProjectile.h"
#include "level/hazards/PerformActionOnEachObjectThatIsInsideTrigger.h"

namespace tarnwick
{

class Animator;
class FirstPersonMover;
class MultiplayerSpawnPoint;
class Projectile;

/// The shield round a station of a match, while that serves a player. Robots of other teams are thrown out of it, and
/// what they shoot comes back to them. The server decides; it is to be seen from the first time on.
class AntiSpawnCampSphere : public PerformActionOnEachObjectThatIsInsideTrigger<BulletProjectile>
{
public:
    static constexpr const char* COMMENTATOR_SEQUENCE_SpawnCamperRepulsed = "SpawnCamperRepulsed";
    static constexpr const char* COMMENTATOR_SEQUENCE_SpawnCampArrowRepulsed = "SpawnCampArrowRepulsed";
    static constexpr const char* COMMENTATOR_SEQUENCE_SpawnCampFlameBreathRepulsed = "SpawnCampFlameBreathRepulsed";

    /// Without one it throws everybody out, and tells nobody.
    Ref<MultiplayerSpawnPoint> OwnerSpawnPoint;
    /// Seconds.
    float AntiCampCommentatorDelay = 0;
    float FallPowerMultiplier = 1;

    static void Describe(TypeOf<AntiSpawnCampSphere>& type);

    void SetVisible(bool visible);

    BulletProjectile* GetObjectFromCollider(Collider& otherCollider) override;
    /// Flames are turned back.
    void ActionOnEachObject(BulletProjectile& component) override;

    void OnPhysicsStep() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override { repulse(other); }

private:
    void repulse(Collider& other);
    void repulse(FirstPersonMover& robot);
    void deflect(Projectile& projectile, bool dispatchNetworkEvent, const char* speech);
    bool isImmune(const Character& robot) const;
    static bool isInStation(const FirstPersonMover& robot);
    /// To all, and in a duel by the commentators.
    void show(const Vector3& position, const Vector3& direction, const char* speech);

    Ref<Animator> _animator;
};

} // namespace tarnwick
