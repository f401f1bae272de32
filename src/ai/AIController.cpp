#include "ai/AIController.h"
#include "ai/AIManager.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/TimeManager.h"
#include "editor/LevelEditorScreenshotManager.h"
#include "flow/GameModeManager.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void AIController::Describe(TypeOf<AIController>& type)
{
    type.Field("MaxEnemyTargetDistance", &AIController::MaxEnemyTargetDistance);
    type.Field("IgnoreOpposingTeam", &AIController::IgnoreOpposingTeam);
    type.Field("IgnoredByOpposingTeam", &AIController::IgnoredByOpposingTeam);
    type.Field("DontUnsetAllyWhenTargetingOpponent", &AIController::DontUnsetAllyWhenTargetingOpponent);
}

void AIController::OnEnabled()
{
    _character = Find<Character>();
    _timeOfControllerEnabled = Time().Now;
    DispatchEvent(GlobalEvents::AIControllerEnabled);
}

void AIController::OnDisabled()
{
    _timeOfControllerEnabled = -1;
    if (_character)
        _character->ResetInputKeys();
}

void AIController::OnDestroyed()
{
    if (AIManager* manager = AIManager::Instance())
        manager->OnAIControllerDestroyed(*this);
}

void AIController::SetTargetOpponentCharacter(Character* targetOpponentCharacter)
{
    const Ref<Character> previous = std::exchange(_targetOpponentCharacter, targetOpponentCharacter);
    _targetOpponentTransform = targetOpponentCharacter ? &targetOpponentCharacter->Self() : nullptr;
    AIManager& manager = *AIManager::Instance();
    manager.OnStoppedTargetingCharacter(previous);
    manager.OnStartedToTargetCharacter(targetOpponentCharacter);
}

void AIController::SetTargetAllyCharacter(Character* followAllyCharacter)
{
    _followAllyCharacter = followAllyCharacter;
    _followAllyTransform = followAllyCharacter ? &followAllyCharacter->Self() : nullptr;
}

void AIController::SetTargetOverrides(bool alwaysPlayer, bool alwaysAlly)
{
    _alwaysTargetPlayer = alwaysPlayer;
    _alwaysTargetPlayerAlly = alwaysAlly;
}

float AIController::GetTimeSinceControllerEnabled() const
{
    return static_cast<float>(Time().Now - _timeOfControllerEnabled);
}

bool AIController::isTimeStandingStill()
{
    return TimeManager::Instance()->IsGamePaused() || LevelEditorScreenshotManager::IsTakingScreenshots();
}

void AIController::refreshTargetCharacterOnOpposingTeam()
{
    if (Time().Now < _timeToRefreshTargetOpponent)
        return;
    _timeToRefreshTargetOpponent = Time().Now + Chance().Float(0.5f, 2);
    SetTargetOpponentCharacter(nullptr);

    if (_character->IsPlayerTeam)
        _overrideMoveTarget = AIManager::Instance()->GetPlayerTeamOverrideMoveTarget();
    if (_overrideMoveTarget)
        return SetTargetAllyCharacter(nullptr);

    Character* opponent = IgnoreOpposingTeam ? nullptr : findOpponent();
    if (!opponent && _character->IsPlayerTeam)
        SetTargetAllyCharacter(findPlayerToFollow());
    else if (!DontUnsetAllyWhenTargetingOpponent)
        SetTargetAllyCharacter(nullptr);
    SetTargetOpponentCharacter(opponent);
}

Character* AIController::findOpponent()
{
    const CharacterTracker& everybody = *CharacterTracker::Instance();
    Character* found = nullptr;
    if (!_character->IsPlayerTeam && _alwaysTargetPlayerAlly)
        found = everybody.GetClosestLivingActiveOpponentOf(*_character, true);
    if (!found && !_character->IsPlayerTeam && _alwaysTargetPlayer)
        found = everybody.GetPlayer();
    if (!found)
        found = everybody.GetClosestLivingActiveOpponentOf(*_character, false);
    if (!found)
        return nullptr;

    // Nobody follows a player who falls over the edge.
    if (const auto* robot = found->As<FirstPersonMover>();
        robot && robot->IsPlayer() && robot->IsFreeFallingWithNoGroundInSight())
    {
        _character->ResetInputKeys();
        return nullptr;
    }
    const bool isTooFar = _character->IsPlayerTeam && MaxEnemyTargetDistance > 0 &&
                          Distance(found->Position(), Position()) > MaxEnemyTargetDistance;
    return isTooFar ? nullptr : found;
}

Character* AIController::findPlayerToFollow()
{
    const CharacterTracker& everybody = *CharacterTracker::Instance();
    const bool isCoop = GameModeManager::IsCoop(); // then, the server has no player of its own
    Character* player = isCoop ? everybody.GetNearestAliveMultiplayerPlayer(Self()) : everybody.GetPlayerRobot();
    // Players in the rooms below do not count: if the robot jumped down the shaft to them, the lift might leave without
    // it.
    const bool mustWait = player ? CharacterTracker::IsInRoomsBelowArena(*player) : isCoop;
    if (!mustWait)
        return player;
    _character->ResetInputKeys(); // otherwise, it would walk on until something stops it
    return nullptr;
}

} // namespace tarnwick
