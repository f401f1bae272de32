#pragma once
#include "core/input/TweenHash.h"
#include "engine/world/App.h"
#include "twitch/TwitchSpawnRequestData.h"

namespace tarnwick
{

class Animator;
class AudienceBotMatrixList;
class TweenMover;

/// Carries one of the audience from his seat to where a viewer's enemy is to appear, lets it appear, and brings him
/// back. His list draws him wherever the carrier's child "Bot" is; without one, at the carrier itself.
class AudienceSpawnEnemyAnimator : public Component
{
public:
    TweenHash MoveToSpawnPositionHash, MoveBackHash, RotateBackHash;
    /// Seconds between his arrival and the enemy, and between that and his way back.
    float SpawnInstantiationTime = 0, SpawnWaitAfterInstantiateTime = 0;

    static void Describe(TypeOf<AudienceSpawnEnemyAnimator>& type);

    void StartFlyingToEnemySpawnPoint(AudienceBotMatrixList& ownerMatrixList, int audienceMemberIndex,
                                      const Vector3& spawnPosition, TwitchSpawnRequest twitchSpawnRequestData);
    /// The audience has changed seats: nobody waits for him any more. The enemy comes all the same.
    void ForgetSeat() { _ownerMatrixList = nullptr; }
    /// Where he is.
    Object& Carried() const;

    void OnCreated() override;

private:
    void turnTowards(const Vector3& target);
    void onArrived() { Start(spawnEnemyAndFlyBack()); }
    Routine spawnEnemyAndFlyBack();
    void onBack() { Start(returnToPool()); }
    Routine returnToPool();

    /// Not its own.
    AudienceBotMatrixList* _ownerMatrixList = nullptr;
    int _audienceMemberIndex = -1;
    Vector3 _originalPosition, _originalRotation, _targetSpawnPosition;
    TwitchSpawnRequest _twitchSpawnRequestData;
    Ref<Animator> _animator;
    Ref<TweenMover> _mover;
};

} // namespace tarnwick
