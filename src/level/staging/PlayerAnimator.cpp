/*
 * Lets an animation take over the player's robot, or the nearest ally, by moving it to this
 * object, and gives it back later. TakeControlOfPlayer picks the robot and hold records its parent
 * and AI state; ReleasePlayer undoes this from the same records, so the two must stay in step.
 * Release can come from a key, from the cleanup of the level or from OnFrame. In the editor and
 * for screenshots, a spawned robot stands in for the player. PlayerLookAtTarget separately turns
 * the player's view to its own object.
 */
#include "level/staging/PlayerAnimator.h"
#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorScreenshotManager.h"
#include "engine/physics/RigidBody.h"
#include "flow/ArenaLiftManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/lift/ArenaLift.h"
#include "presentation/effects/MoveLocalToZero.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "story/CutSceneManager.h"
#include "story/StagedRobot.h"

namespace tarnwick
{

namespace
{
/// In the arena, players take part in scenes only during a fight. Before and after it, they need the lift.
bool isOnTheWay()
{
    const ArenaLift* lift = ArenaLiftManager::Instance() ? ArenaLiftManager::Instance()->Lift.Get() : nullptr;
    // A lift whose target is already the arena still counts while it moves. Without a lift the
    // answer is false, so players can be taken.
    return lift && !GameModeManager::IsCurrentLevelHidingTheArena() && !GameModeManager::IsNonCoopMultiplayer() &&
           (lift->GetTargetPosition() != ArenaLiftPosition::Arena || lift->IsMoving());
}
} // namespace

void PlayerAnimator::Describe(TypeOf<PlayerAnimator>& type)
{
    using Self = PlayerAnimator;
    type.Field("SecondsToTweenPos", &Self::SecondsToTweenPos).IncludeInLevelEditor({.MinValue = 0});
    type.Field("TargetNearestAlly", &Self::TargetNearestAlly).IncludeInLevelEditor();
    type.Field("DontLockMovement", &Self::DontLockMovement).IncludeInLevelEditor();
    type.Method("TakeControlOfPlayer", &Self::TakeControlOfPlayer).CallFromAnimation();
    type.Method("ReleasePlayer", &Self::ReleasePlayer).CallFromAnimation();
}

Character* PlayerAnimator::GetCharacter() { return GetFirstPersonMover(); }

// Prefers the robot under control. In play there is no preview robot, so the result is null until
// one is taken.
FirstPersonMover* PlayerAnimator::GetFirstPersonMover()
{
    return _controlledPlayer ? _controlledPlayer.Get() : _previewFirstPersonMover.Get();
}

void PlayerAnimator::OnStarted()
{
    if (!GameModeManager::IsInLevelEditorOrTakingScreenshots())
    {
        // Anything still attached to the level is destroyed together with it.
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelCleanupStarted, this,
                                                         &PlayerAnimator::ReleasePlayer);
        return;
    }
    const FirstPersonMover* player = GameFlowManager::Instance()->PlayerTemplate;
    Object* robot = EnemyFactory::Instance()->SpawnEnemyWithRotation(
        EnemyType::Swordsman1, {}, {}, player ? player->CharacterModelTemplate.Get() : nullptr);
    if (!robot)
        return;
    robot->SetParent(&Self());
    // Set after the parent, because the pose is relative to it.
    robot->SetLocalPose({}, {});
    robot->SetLocalScale(Vector3::One());
    // Without its body, physics cannot move the preview away from its parent.
    if (RigidBody* body = robot->Find<RigidBody>())
        body->Destroy();
    _previewFirstPersonMover = robot->Find<FirstPersonMover>();
}

void PlayerAnimator::TakeControlOfPlayer()
{
    const CharacterTracker& robots = *CharacterTracker::Instance();
    FirstPersonMover* robot = TargetNearestAlly ? robots.GetClosestPlayerAllyRobot(Position())
                              : isOnTheWay()    ? nullptr
                                                : robots.GetPlayerRobot();
    // Switching to another robot, or to none, first returns the old one. A repeated key for the
    // same robot skips this.
    if (_controlledPlayer != robot)
    {
        ReleasePlayer();
        _isHolding = false; // a robot that has died stays where it is
    }
    _controlledPlayer = robot;
    if (!robot || !robot->IsAlive())
        return;
    // Holding twice would overwrite _parentBefore and _wasAIEnabled with the values of the held
    // state, and ReleasePlayer would then restore those.
    if (!DontLockMovement && !_isHolding)
        hold(*robot);
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::PlayerAnimatorTookControlOfPlayer, robot);
}

void PlayerAnimator::hold(FirstPersonMover& robot)
{
    if (TargetNearestAlly)
    {
        // Must be read before the AI is disabled.
        _wasAIEnabled = robot.IsAIEnabled();
        robot.DisableAI();
    }
    else
        robot.TakeFromPlayer(HeldBy::CutsceneRole);
    robot.InstantlySetTorsoTiltX(0);
    HoldRobot(robot);
    // Saved before the robot is moved over to this object.
    _parentBefore = robot.Self().Parent();
    MoveLocalToZero::Into(robot.Self(), Self(), SecondsToTweenPos, true, {});
    if (CharacterModel* model = robot.GetCharacterModel())
        model->SetLegsBool("IsMoving", false);
    _isHolding = true;
}

void PlayerAnimator::ReleasePlayer()
{
    FirstPersonMover* robot = _controlledPlayer;
    // A dead or detached robot is not restored, and _controlledPlayer keeps pointing to it.
    if (!robot || !robot->IsAttachedAndAlive())
        return;
    if (!TargetNearestAlly && !robot->IsMainPlayer())
        return; // the player has left this body, so it stays here and is destroyed together with the level
    if (std::exchange(_isHolding, false))
    {
        for (MoveLocalToZero* slide : robot->Self().All<MoveLocalToZero>())
            slide->DestroyNow(); // otherwise, it would continue to the origin of the world
        robot->Self().SetParent(_parentBefore);
        // Keeps the heading only, so the robot stands upright: (10, 90, 5) becomes (0, 90, 0).
        robot->Self().SetLocalEuler({0, robot->Self().LocalEuler().Y, 0});
        ReleaseRobot(*robot);
    }
    // Runs even if the robot was never held, as with DontLockMovement. An ally's AI is enabled
    // only if hold found it enabled.
    if (!TargetNearestAlly)
        robot->ReturnToPlayer(HeldBy::CutsceneRole);
    else if (std::exchange(_wasAIEnabled, false))
        robot->EnableAI();
    // Sent while _controlledPlayer is still set, so that listeners can compare the robot with
    // GetFirstPersonMover.
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::PlayerAnimatorAboutToReleasePlayer, robot);
    _controlledPlayer = nullptr;
}

void PlayerAnimator::OnFrame()
{
    // The condition is true only while a player is held, so allies are not released from here.
    if (_victory.HasPassedWithoutEnd(*this, _isHolding && !TargetNearestAlly))
        ReleasePlayer();
}

void PlayerLookAtTarget::Describe(TypeOf<PlayerLookAtTarget>& type)
{
    using Self = PlayerLookAtTarget;
    type.Field("ActivationTrigger", &Self::ActivationTrigger).IncludeInLevelEditor();
    type.Field("TimeBeforePanBack", &Self::TimeBeforePanBack).IncludeInLevelEditor();
    type.Field("InstantlySnapFacing", &Self::InstantlySnapFacing).IncludeInLevelEditor();
    type.Field("DisablePlayerInput", &Self::DisablePlayerInput).IncludeInLevelEditor();
    type.Method("TriggerFromAnimation", &Self::TriggerFromAnimation).CallFromAnimation();
}

void PlayerLookAtTarget::TriggerFromAnimation()
{
    CutSceneManager* scenes = CutSceneManager::Instance();
    if (!scenes || IsDoomed())
        return;
    // Snapping uses neither TimeBeforePanBack nor DisablePlayerInput; they apply to the pan only.
    if (InstantlySnapFacing)
        scenes->InstantlySnapPlayerOrientationTo(Self());
    else
        scenes->PanToObjectAndBack(Self(), TimeBeforePanBack, DisablePlayerInput);
}

} // namespace tarnwick
