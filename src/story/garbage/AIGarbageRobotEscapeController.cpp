/*
 * Steers the robots that chase the player: the primary one grabs, and the others hover at an
 * offset. Each physics step chooses where to fly, while arrivals drive the grab and the progress
 * along the route, first over the scene's points and then over the hideout's. When the hideout has
 * no further point, the player is let go. Events tell the robots when to accelerate, when to look
 * for the player's new body and when to stop. If the primary robot dies on duty, the role passes
 * to another living one, or the manager is asked to send a new robot.
 */
#include "story/garbage/AIGarbageRobotEscapeController.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/render/ParticleSystem.h"
#include "flow/ArenaLiftManager.h"
#include "presentation/speech/EnemySpeaker.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "story/CutSceneManager.h"
#include "story/HideoutBuilding.h"
#include "story/garbage/GarbageBotEscapeScene.h"
#include "story/garbage/GarbageManager.h"
#include "story/garbage/GarbageRobot.h"
#include "story/garbage/GarbageTarget.h"

namespace tarnwick
{

void AIGarbageRobotEscapeController::Describe(TypeOf<AIGarbageRobotEscapeController>& type)
{
    type.Base<AIController>();
    type.Field("TargetOffset", &AIGarbageRobotEscapeController::TargetOffset);
    type.Field("MaxMoveSpeed", &AIGarbageRobotEscapeController::MaxMoveSpeed);
    type.Field("MoveSpeedIncreasePerSecond", &AIGarbageRobotEscapeController::MoveSpeedIncreasePerSecond);
}

void AIGarbageRobotEscapeController::OnEnabled()
{
    AIController::OnEnabled();
    _garbageRobot = Find<GarbageRobot>();
}

void AIGarbageRobotEscapeController::AssignTarget(GarbageTarget& garbageTarget, bool isPrimaryPlayerChaser,
                                                  const Vector3& nonPrimaryOffset)
{
    // OnEnabled has to run before this method, because the first flight below already needs
    // _garbageRobot.
    _isPrimaryPlayerChaser = isPrimaryPlayerChaser;
    _nonPrimaryTargetOffset = nonPrimaryOffset;
    follow(garbageTarget);
    flyTo(garbageTarget.Position() + TargetOffset);
    GlobalEventManager& events = *GlobalEventManager::Instance();
    using Self = AIGarbageRobotEscapeController;
    // Each assigned robot listens, not just the one that grabs, so the escorts accelerate together
    // with the carrier.
    events.AddEventListener(GlobalEvents::EscapeBotPickedUpPlayer, this, &Self::onEscapeBotPickedUpPlayer);
    events.AddEventListener(GlobalEvents::ArenaLiftArrivedAtArena, this, &Self::onLiftArrived);
    events.AddEventListener(GlobalEvents::PlayerEnteredHideoutShaft, this, &Self::onPlayerEnteredHideoutShaft);
}

void AIGarbageRobotEscapeController::follow(GarbageTarget& garbageTarget)
{
    // Target and mover are replaced together, so that the chase and the grab refer to the same
    // body.
    _garbageTarget = garbageTarget;
    _garbageTargetFirstPersonMover = garbageTarget.Find<FirstPersonMover>();
}

void AIGarbageRobotEscapeController::onPlayerEnteredHideoutShaft()
{
    // Nothing resets this flag. It ends the steering in OnPhysicsStep, which would otherwise order
    // a new flight right after StopMoving, and it keeps OnDeath from appointing a successor.
    _hasBeenDisabled = true;
    _garbageRobot->StopMoving();
    if (EnemySpeaker* speaker = Find<EnemySpeaker>())
        speaker->SetEnabled(false);
}

// --- The chase ---

void AIGarbageRobotEscapeController::OnPhysicsStep()
{
    if (_hasBeenDisabled || !_garbageTarget || !_garbageRobot->IsAlive())
        return;
    // With a speed of 10, an increase of 5 and a step of 0.02 seconds, the next value is 10.1. The
    // minimum keeps the last step from exceeding MaxMoveSpeed.
    if (_hasAnyonePickedUpPlayer && _garbageRobot->MaxSpeed < MaxMoveSpeed)
        _garbageRobot->MaxSpeed =
            std::min(_garbageRobot->MaxSpeed + MoveSpeedIncreasePerSecond * Time().Step, MaxMoveSpeed);
    if (ArenaLiftManager::Instance()->GetLiftTarget() != ArenaLiftPosition::Arena)
        return _garbageRobot->StopMoving(); // the player is still on the way up
    const Vector3 aboveTarget = _garbageTarget->Position() + TargetOffset;
    constexpr Vector3 overCamera(0, 6, 0); // otherwise, they would hide the robot from the player's view
    if (!_isPrimaryPlayerChaser)
        return flyTo(aboveTarget + _nonPrimaryTargetOffset + overCamera);
    // Repeated on each step, because the player has to be moved along as the robot flies.
    if (_isCarryingPlayer)
        holdPlayerByHead();
    // A waypoint is set only once the player has been grabbed. Until then the robot follows the
    // player, whose position is read anew on each step.
    if (_waypointMoveTarget)
        flyTo(_waypointMoveTarget->Position());
    else if (!_isCarryingPlayer)
    {
        // Next to a roof, it would circle above the player forever.
        constexpr float lastMetres = 12;
        if (Distance(Position().Flat(), aboveTarget.Flat()) < lastMetres)
            _garbageRobot->StopAvoidingObstacles();
        flyTo(aboveTarget);
    }
}

void AIGarbageRobotEscapeController::flyTo(const Vector3& position)
{
    _garbageRobot->SetTargetMovePosition(position, Callback<>(this, &AIGarbageRobotEscapeController::onArrived));
}

void AIGarbageRobotEscapeController::holdPlayerByHead()
{
    FirstPersonMover* player = _garbageTargetFirstPersonMover;
    if (!player || !player->IsAlive())
        return;
    const CharacterModel* model = player->GetCharacterModel();
    // Moves the body by the gap between head and attach point, so that the head ends up there, not
    // the feet. With the body at height 0, the head at 2 and the attach point at 10, the body goes
    // to 8.
    if (const Object* head = model ? model->HeadTopAttachPoint.Get() : nullptr)
        player->Self().SetPosition(player->Position() + _garbageRobot->GarbageAttachPoint->Position() -
                                   head->Position());
}

void AIGarbageRobotEscapeController::onArrived()
{
    GarbageBotEscapeScene* scene = CutSceneManager::Instance()->GetGarbageBotEscapeScene();
    // Escorts arrive at their hover positions too, but must neither grab the player nor advance
    // the shared route.
    if (!_isPrimaryPlayerChaser || !scene)
        return;
    if (!_isCarryingPlayer)
    {
        if (!_garbageTargetFirstPersonMover || !_garbageTargetFirstPersonMover->IsAlive())
            return; // the lift may bring the player's next body
        grabPlayer(*scene);
    }
    advanceOnRoute(*scene);
}

void AIGarbageRobotEscapeController::onLiftArrived()
{
    // The player may have come up in a new body. If it has no marker, the old target is kept.
    const FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot();
    if (GarbageTarget* marker = player ? player->Find<GarbageTarget>() : nullptr)
        follow(*marker);
}

void AIGarbageRobotEscapeController::grabPlayer(GarbageBotEscapeScene& scene)
{
    _isCarryingPlayer = true;
    _garbageRobot->PickUpGarbageTarget(*_garbageTarget);
    _garbageRobot->CollectParticleSystem->Play();
    _garbageTargetFirstPersonMover->SetGrabbedByGarbageBot();
    _garbageRobot->SetCenterGarbageEnabled(false);
    _waypointMoveTarget = scene.GetCurrentTravelTarget();
    // Reaches the other robots as well as the scene, which changes the music, the fog and the HUD.
    DispatchEvent(GlobalEvents::EscapeBotPickedUpPlayer);
}

void AIGarbageRobotEscapeController::advanceOnRoute(GarbageBotEscapeScene& scene)
{
    // Set once the scene's points are used up. From then on, each arrival advances the hideout's
    // part of the route instead.
    if (_hideoutTarget)
    {
        _hideoutTarget->AdvanceToNextTravelTarget();
        _waypointMoveTarget = _hideoutTarget->GetCurrentTravelTarget();
        if (!_waypointMoveTarget)
        {
            letGoOfPlayer();
            _hasBeenDisabled = true; // otherwise, it would grab the player again
            scene.OnGarbageRobotDroppedPlayer();
        }
        // The exchange lets only the first arrival at a hideout point through, so the fading of
        // the light is started once per robot.
        if (!std::exchange(_hasDispatchedArrivedAtHideout, true))
            scene.OnGarbageRobotArrivedAtHideoutEntrance();
        return;
    }
    scene.AdvanceToNextTravelTarget();
    _waypointMoveTarget = scene.GetCurrentTravelTarget();
    if (_waypointMoveTarget || !scene.HideoutBuilding)
        return;
    // The hideout's current point is taken without advancing, so the robot flies there before the
    // next arrival moves the route on.
    _hideoutTarget = scene.HideoutBuilding;
    _waypointMoveTarget = _hideoutTarget->GetCurrentTravelTarget();
}

void AIGarbageRobotEscapeController::letGoOfPlayer()
{
    _isCarryingPlayer = false;
    // The player's body may be gone by now; the robot drops its load in either case.
    if (_garbageTargetFirstPersonMover)
        _garbageTargetFirstPersonMover->UnSetGrabbedByGarbageBot();
    _garbageRobot->DropAllGarbage(GarbageState::NotGarbage);
}

// --- Its death ---

void AIGarbageRobotEscapeController::OnDeath()
{
    AIController::OnDeath();
    // An escort has no role to pass on, and a disabled robot has finished its work, so neither
    // needs a successor.
    if (!_isPrimaryPlayerChaser || _hasBeenDisabled)
        return;
    // Has to happen before the role is passed on, or the player would stay marked as grabbed by a
    // dead robot.
    if (_isCarryingPlayer)
        letGoOfPlayer();
    // The first living robot that has a target takes over. One without a target would do nothing
    // in OnPhysicsStep, so it is passed over.
    for (const Character* other :
         CharacterTracker::Instance()->GetAllLivingCharactersOfType(EnemyType::EscapeGarbageRobot))
        if (AIGarbageRobotEscapeController* next = other->Find<AIGarbageRobotEscapeController>();
            next && next->GetGarbageTarget())
            return next->MakePrimaryChaser();
    GarbageManager::Instance()->SendAnotherEscapeRobot();
}

} // namespace tarnwick
