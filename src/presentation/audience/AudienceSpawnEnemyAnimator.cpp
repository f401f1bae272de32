/*
 * Flies a member of the audience to a spawn point and back as a chain of tweens and routines.
 * StartFlyingToEnemySpawnPoint starts the first move, whose end starts spawnEnemyAndFlyBack; the
 * end of the second move starts returnToPool. The request and the seat are kept in fields, so one
 * carrier handles one flight at a time.
 */
#include "presentation/audience/AudienceSpawnEnemyAnimator.h"
#include "core/input/TweenMover.h"
#include "core/util/PooledTemplateReference.h"
#include "engine/animation/Animator.h"
#include "presentation/audience/AudienceBotMatrixList.h"
#include "twitch/TwitchEnemySpawnManager.h"

namespace tarnwick
{

void AudienceSpawnEnemyAnimator::Describe(TypeOf<AudienceSpawnEnemyAnimator>& type)
{
    using T = AudienceSpawnEnemyAnimator;
    type.Field("MoveToSpawnPositionHash", &T::MoveToSpawnPositionHash);
    type.Field("MoveBackHash", &T::MoveBackHash);
    type.Field("RotateBackHash", &T::RotateBackHash);
    type.Field("SpawnInstantiationTime", &T::SpawnInstantiationTime);
    type.Field("SpawnWaitAfterInstantiateTime", &T::SpawnWaitAfterInstantiateTime);
}

void AudienceSpawnEnemyAnimator::OnCreated()
{
    _animator = Find<Animator>();
    _mover = Find<TweenMover>();
}

Object& AudienceSpawnEnemyAnimator::Carried() const
{
    Object* bot = Self().ChildNamed("Bot");
    return bot ? *bot : Self();
}

void AudienceSpawnEnemyAnimator::turnTowards(const Vector3& target)
{
    const Vector3 way = target - Position();
    // The pitch goes into the z angle, because a turn about x would only roll a robot whose front
    // lies along x.
    Self().SetEuler({0, YawOf(way) + 90, PitchOf(way)}); // the robot's front faces -x
}

void AudienceSpawnEnemyAnimator::StartFlyingToEnemySpawnPoint(AudienceBotMatrixList& ownerMatrixList,
                                                              int audienceMemberIndex, const Vector3& spawnPosition,
                                                              TwitchSpawnRequest twitchSpawnRequestData)
{
    _ownerMatrixList = &ownerMatrixList;
    _audienceMemberIndex = audienceMemberIndex;
    _targetSpawnPosition = spawnPosition;
    _twitchSpawnRequestData = std::move(twitchSpawnRequestData);
    const AudienceSeat& seat = ownerMatrixList.Seats()[static_cast<size_t>(audienceMemberIndex)];
    // The seat's pose is copied, so the way back is still known after ForgetSeat.
    _originalPosition = seat.Position;
    _originalRotation = seat.Angles;
    Self().SetLocalPosition(_originalPosition);
    turnTowards(spawnPosition);
    _animator->Play("Flying");
    _mover->MoveTo(spawnPosition, MoveToSpawnPositionHash, {this, &AudienceSpawnEnemyAnimator::onArrived});
}

Routine AudienceSpawnEnemyAnimator::spawnEnemyAndFlyBack()
{
    _animator->Play("Spawn");
    co_await Seconds(SpawnInstantiationTime);
    TwitchEnemySpawnManager& spawner = *TwitchEnemySpawnManager::Instance();
    // If the request is no longer expected, nothing is spawned, but the carrier still waits and
    // flies back.
    if (spawner.IsExpected(*_twitchSpawnRequestData))
    {
        spawner.SpawnEnemy(_twitchSpawnRequestData, _targetSpawnPosition);
        spawner.OnSpawnedEnemyFromAudience();
    }
    co_await Seconds(SpawnWaitAfterInstantiateTime);
    turnTowards(_originalPosition);
    _mover->MoveTo(_originalPosition, MoveBackHash, {this, &AudienceSpawnEnemyAnimator::onBack});
    // This turn runs alongside the move and has no callback. The end of the move alone sends the
    // carrier back to the pool.
    _mover->RotateTo(_originalRotation, RotateBackHash);
}

Routine AudienceSpawnEnemyAnimator::returnToPool()
{
    // The pointer is null after ForgetSeat, and then there is no index to release. Both fields are
    // cleared so that a pooled carrier keeps neither the old list nor the old request.
    if (_ownerMatrixList)
        _ownerMatrixList->ReleaseTwitchSpawnIndex(_audienceMemberIndex);
    _ownerMatrixList = nullptr;
    _twitchSpawnRequestData = nullptr;
    _animator->Play("Idle");
    co_await Seconds(0.25);
    Find<PooledTemplateReference>()->DestroyOrReturnToPool();
}

} // namespace tarnwick
