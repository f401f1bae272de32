/*
 * Finishes the construction of a robot at its spawn point and launches it into the level.
 * `PlayBusinessConstructionSequence` hides the effect and returns a routine, which its caller has
 * to run. That routine waits, plays the push, and then gives the robot its velocity and its
 * control. Zones use the same place differently: they ask `PlayerAllyManager` to respawn the ally
 * here.
 */
#include "story/OutsideArenaSpawnPoint.h"
#include "ai/PlayerAllyManager.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/DelegateScheduler.h"
#include "engine/render/ParticleSystem.h"
#include "flow/GameFlowManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "story/ConstructionProps.h"

namespace tarnwick
{

namespace
{
/// This routine belongs to its caller, and may outlive the level.
Routine buildThenPush(Ref<OutsideArenaSpawnPoint> point, Ref<FirstPersonMover> robot, Ref<ConstructionProps> props)
{
    constexpr float speed = 10;
    co_await Seconds(6.4);
    // The point may be gone after a wait, but the robot still has to be released, so each use
    // checks it again.
    if (point)
        point->PlayPushVFX();
    co_await Seconds(0.1);
    // For a robot that has died or vanished, the rest is skipped, including the start of the
    // round.
    if (!robot || !robot->IsAlive())
        co_return;
    // The sum is not normalized. A robot that stands upright gets 10 forwards and 10 upwards,
    // about 14.1 in total.
    robot->SetVelocity((robot->Forward() + Vector3::Up()) * speed);
    if (point && point->ConstructionProps)
        point->ConstructionProps->SetActive(true);
    if (props)
    {
        props->RestoreLegsAnimator();
        props->RestoreUpperAnimator();
    }
    if (CharacterModel* model = robot->GetCharacterModel())
        model->DestroyConstructionProps();
    if (robot->IsMainPlayer())
        robot->EnableMainPlayerInput(false);
    else
        robot->EnableAI();
    // A robot that is rebuilt during a round must not start it again.
    if (GameFlowManager& game = *GameFlowManager::Instance(); !game.HasRoundStarted())
        game.StartCombat();
}
} // namespace

void OutsideArenaSpawnPoint::Describe(TypeOf<OutsideArenaSpawnPoint>& type)
{
    using T = OutsideArenaSpawnPoint;
    type.Field("IsFirstEscapedHuman", &T::IsFirstEscapedHuman).IncludeInLevelEditor();
    type.Field("IsSecondEscapedHuman", &T::IsSecondEscapedHuman).IncludeInLevelEditor();
    type.Field("RespawnAllyTriggers", &T::RespawnAllyTriggers).IncludeInLevelEditor();
    type.Field("DisableForInitialSpawning", &T::DisableForInitialSpawning).IncludeInLevelEditor();
    type.Field("SpawnPoint", &T::SpawnPoint);
    type.Field("CharacterModelOverride", &T::CharacterModelOverride);
    type.Field("ConstructionProps", &T::ConstructionProps);
    type.Field("PushVFX", &T::PushVFX);
}

void OutsideArenaSpawnPoint::PlayPushVFX()
{
    constexpr double duration = 0.7;
    if (PushVFX)
        PushVFX->Play();
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->PushEnergy);
    // Scheduled, so that the push, 0.1 seconds after the effect starts, need not wait for its end.
    DelegateScheduler::Instance()->Schedule(this, &OutsideArenaSpawnPoint::DisablePushVFX, duration);
}

void OutsideArenaSpawnPoint::DisablePushVFX()
{
    if (PushVFX)
        PushVFX->Stop();
}

Routine OutsideArenaSpawnPoint::PlayBusinessConstructionSequence(FirstPersonMover& player,
                                                                 tarnwick::ConstructionProps& props)
{
    DisablePushVFX();
    // The references become `Ref`s, which the routine can test after each wait.
    return buildThenPush(*this, player, props);
}

void OutsideArenaSpawnPoint::ActivateFromTrigger(const std::string&)
{
    PlayerAllyManager::Instance()->RespawnAllyAt(*this);
}

} // namespace tarnwick
