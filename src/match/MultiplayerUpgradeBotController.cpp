#include "match/MultiplayerUpgradeBotController.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/session/Session.h"
#include "robot/character/FirstPersonMover.h"
#include "upgrades/UpgradeManager.h"
#include "upgrades/UpgradeStation.h"

namespace tarnwick
{

void MultiplayerUpgradeBotController::Attached()
{
    State()->GrabbedPlayfabID.AddCallback(this, &MultiplayerUpgradeBotController::tryGrab);
    State()->GrabState.AddCallback(this, &MultiplayerUpgradeBotController::onGrabStateChanged);
    State()->UpgradeStationID.AddCallback(this, &MultiplayerUpgradeBotController::refreshStation);
    refreshStation();
    if (TheSession().IsClient())
        return tryGrab();
    if (std::exchange(_hasAddedEventListeners, true))
        return;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::PlayerDisconnected, this,
                            &MultiplayerUpgradeBotController::onPlayerDisconnected);
    events.AddEventListener(GlobalEvents::CharacterKilled, this, &MultiplayerUpgradeBotController::onCharacterKilled);
}

void MultiplayerUpgradeBotController::OnDestroyed()
{
    if (_targetUpgradeStation)
        _targetUpgradeStation->SetMultiplayerController(nullptr);
}

void MultiplayerUpgradeBotController::refreshStation()
{
    UpgradeStation* station = UpgradeManager::Instance()->GetCoopUpgradeStation(State()->UpgradeStationID);
    if (_targetUpgradeStation && _targetUpgradeStation != station)
        _targetUpgradeStation->SetMultiplayerController(nullptr);
    _targetUpgradeStation = station;
    if (station)
        station->SetMultiplayerController(this);
}

// --- State ---

MultiplayerUpgradeBotGrabState MultiplayerUpgradeBotController::GetGrabState() const
{
    return IsDetached() ? MultiplayerUpgradeBotGrabState::None
                        : State()->GrabState.As<MultiplayerUpgradeBotGrabState>();
}

bool MultiplayerUpgradeBotController::HasGrabbedPlayer(const FirstPersonMover& grabbedPlayer) const
{
    return _targetUpgradeStation && _targetUpgradeStation->GetGrabbedPlayer() == &grabbedPlayer &&
           HasAnyGrabbedPlayer();
}

/// The player id and the grab state can arrive separately and in any order.
void MultiplayerUpgradeBotController::tryGrab()
{
    if (TheSession().IsServer() || !HasAnyGrabbedPlayer() || !_targetUpgradeStation ||
        _targetUpgradeStation->GetGrabbedPlayer())
        return;
    auto* player = dynamic_cast<FirstPersonMover*>(
        CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(State()->GrabbedPlayfabID));
    if (player && player->IsAlive())
        _targetUpgradeStation->ActivateUpgradeStation(*player);
}

void MultiplayerUpgradeBotController::onGrabStateChanged()
{
    if (HasAnyGrabbedPlayer())
        tryGrab();
    else if (!_targetUpgradeStation)
        return;
    else if (GetGrabState() == MultiplayerUpgradeBotGrabState::HasReleasedPlayerWithWelding &&
             _targetUpgradeStation->GetGrabbedPlayer())
        _targetUpgradeStation->PerformUpgradeAndimationAndReleasePlayer();
    else
        _targetUpgradeStation->ReleasePlayerWithNoAnimation();
}

// --- On the server ---

void MultiplayerUpgradeBotController::OnServerGrabbedPlayer(const FirstPersonMover& player)
{
    if (IsDetached())
        return;
    State()->GrabbedPlayfabID = player.GetPlayFabID();
    State()->GrabState = MultiplayerUpgradeBotGrabState::HasGrabbedPlayer;
}

void MultiplayerUpgradeBotController::ServerReleaseGrabbedPlayer(bool useWelding)
{
    if (IsDetached())
        return;
    State()->GrabState = useWelding ? MultiplayerUpgradeBotGrabState::HasReleasedPlayerWithWelding
                                    : MultiplayerUpgradeBotGrabState::HasReleasedPlayer;
    State()->GrabbedPlayfabID = std::string();
}

void MultiplayerUpgradeBotController::onCharacterKilled(Character* killed)
{
    onPlayerDisconnected(killed->GetPlayFabID());
}

void MultiplayerUpgradeBotController::onPlayerDisconnected(const std::string& playFabID)
{
    if (_targetUpgradeStation && HasAnyGrabbedPlayer() && !playFabID.empty() &&
        State()->GrabbedPlayfabID.Get() == playFabID)
        ServerReleaseGrabbedPlayer(false);
}

} // namespace tarnwick
