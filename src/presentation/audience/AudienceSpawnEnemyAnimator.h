#pragma once
#include "core/input/TweenHash.h"
#include "engine/world/App.h"
#include "twitch/TwitchSpawnRequestData.h"

namespace tarnwick
{

class Animator;
class AudienceBotMatrixList;
class TweenMover;

/// Carries a member of the audience from their seat to where a viewer's enemy should appear, spawns the enemy, and
/// brings the member back. The member is drawn at the carrier's child "Bot" or, if there is none, at the carrier
/// itself.
class AudienceSpawnEnemyAnimator : public Component
{
public:
    TweenHash MoveToSpawnPositionHash, MoveBackHash, RotateBackHash;
    /// Seconds from the arrival until the enemy spawns, and from then until the flight back.
    float SpawnInstantiationTime = 0, SpawnWaitAfterInstantiateTime = 0;

    static void Describe(TypeOf<AudienceSpawnEnemyAnimator>& type);

    void StartFlyingToEnemySpawnPoint(AudienceBotMatrixList& ownerMatrixList, int audienceMemberIndex,
                                      const Vector3& spawnPosition, TwitchSpawnRequest twitchSpawnRequestData);
    /// Call this when the audience gets new seats, because the old seat no longer exists. The enemy is still spawned.
    void ForgetSeat() { _ownerMatrixList = nullptr; }
    /// The object at which the member is drawn.
    Object& Carried() const;

    void OnCreated() override;

private:
    void turnTowards(const Vector3& target);
    void onArrived() { Start(spawnEnemyAndFlyBack()); }
    Routine spawnEnemyAndFlyBack();
    void onBack() { Start(returnToPool()); }
    Routine returnToPool();

    /// Not owned.
    AudienceBotMatrixList* _ownerMatrixList = nullptr;
    int _audienceMemberIndex = -1;
    Vector3 _originalPosition, _originalRotation, _targetSpawnPosition;
    TwitchSpawnRequest _twitchSpawnRequestData;
    Ref<Animator> _animator;
    Ref<TweenMover> _mover;
};

} // namespace tarnwick
