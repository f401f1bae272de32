#pragma once
#include "combat/projectiles/BulletProjectile.h"
#include "level/hazards/PerformActionOnEachObjectThatIsInsideTrigger.h"

namespace tarnwick
{

class Animator;
class FirstPersonMover;
class MultiplayerSpawnPoint;
class Projectile;

/// The shield around a spawn station while the station is serving a player. It throws out robots of other teams and
/// reflects their projectiles. The server decides, and the shield becomes visible the first time it repels something.
class AntiSpawnCampSphere : public PerformActionOnEachObjectThatIsInsideTrigger<BulletProjectile>
{
public:
    static constexpr const char* COMMENTATOR_SEQUENCE_SpawnCamperRepulsed = "SpawnCamperRepulsed";
    static constexpr const char* COMMENTATOR_SEQUENCE_SpawnCampArrowRepulsed = "SpawnCampArrowRepulsed";
    static constexpr const char* COMMENTATOR_SEQUENCE_SpawnCampFlameBreathRepulsed = "SpawnCampFlameBreathRepulsed";

    /// If null, the sphere repels everyone and notifies no one.
    Ref<MultiplayerSpawnPoint> OwnerSpawnPoint;
    /// In seconds.
    float AntiCampCommentatorDelay = 0;
    float FallPowerMultiplier = 1;

    static void Describe(TypeOf<AntiSpawnCampSphere>& type);

    void SetVisible(bool visible);

    BulletProjectile* GetObjectFromCollider(Collider& otherCollider) override;
    /// Reflects flames.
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
    /// Shows the repulsion to all peers. In a duel, the commentators also speak, unless they have spoken recently.
    void show(const Vector3& position, const Vector3& direction, const char* speech);

    Ref<Animator> _animator;
};

} // namespace tarnwick
