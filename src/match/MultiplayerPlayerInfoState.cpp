#include "match/MultiplayerPlayerInfoState.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/TimeManager.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "online/MultiplayerLoginManager.h"
#include "online/ProfanityChecker.h"

namespace tarnwick
{

void MultiplayerPlayerInfoState::Attached()
{
    PlayerInfoState& record = *State();
    const auto announce = [&](Property& property, Event<> event)
    { property.AddCallback(Callback<>(*this, [event] { DispatchEvent(event); })); };
    announce(record.NumClones, GlobalEvents::MultiplayerClonesUpdated);
    announce(record.SkillPoints, GlobalEvents::MultiplayerSkillPointsUpdated);
    record.PlayFabID.AddCallback(this, &MultiplayerPlayerInfoState::onPlayFabIDChanged);
    record.DisplayName.AddCallback(this, &MultiplayerPlayerInfoState::onDisplayNameChanged);
    announce(record.Ping, GlobalEvents::MultiplayerPingUpdated);
    announce(record.Upgrades, GlobalEvents::MultiplayerUpgradesUpdated);
    announce(record.HasConfirmedUpgrades, GlobalEvents::MultiplayerUpgradeConfirmationChanged);
    record.IsDisconnected.AddCallback(this, &MultiplayerPlayerInfoState::onIsDisconnectedChanged);
    record.IsHost.AddCallback(
        Callback<>(*this, [this] { DispatchEvent(GlobalEvents::MultiplayerHostChanged, State()); }));
    record.TimeStartedSelectingUpgrades.AddCallback(this,
                                                    &MultiplayerPlayerInfoState::onTimeStartedSelectingUpgradesChanged);
    announce(record.Kills, GlobalEvents::MultiplayerKillsChanged);
    announce(record.GamePlacement, GlobalEvents::GamePlacementUpdated);
    DispatchEvent(GlobalEvents::MultiplayerPlayerInfoStateAttached, &record);
    DispatchEvent(GlobalEvents::NumMultiplayerPlayersChanged);
}

void MultiplayerPlayerInfoState::Detached()
{
    const MultiplayerLoginManager* login = MultiplayerLoginManager::Instance();
    const std::string& playFabID = State()->PlayFabID;
    if (login && !playFabID.empty() && playFabID == login->GetLocalPlayFabID())
        onIsDisconnectedChanged();
    DispatchEvent(GlobalEvents::MultiplayerPlayerInfoStateDetached, State());
}

void MultiplayerPlayerInfoState::SimulateOwner()
{
    const float started = State()->TimeStartedSelectingUpgrades;
    if (started <= 0 || !GameModeManager::ShouldAutoCloseUpgradeSpawnPoints())
        return;
    MultiplayerMatchManager& match = *MultiplayerMatchManager::Instance();
    if (TimeManager::GetTavrinServerTime() - started > match.MaxTimeToSelectUpgrades)
        match.SetHasSelectedUpgradesAndCloseSpawnPoint(State()->PlayFabID);
}

// --- Changes ---

void MultiplayerPlayerInfoState::onPlayFabIDChanged()
{
    if (MultiplayerPlayerInfoManager* players = MultiplayerPlayerInfoManager::Instance())
        players->AddPlayerInfoState(*this);
}

void MultiplayerPlayerInfoState::onDisplayNameChanged()
{
    _safeDisplayName.clear();
    GetOrPrepareSafeDisplayName(
        [self = Ref(this)](const std::string&)
        {
            if (self && !self->IsDetached())
                DispatchEvent(GlobalEvents::MultiplayerPlayerNameChanged, self->State());
        });
}

void MultiplayerPlayerInfoState::onIsDisconnectedChanged()
{
    DispatchEvent(GlobalEvents::MultiplayerPlayerInfoStateRemoved, this);
    DispatchEvent(GlobalEvents::NumMultiplayerPlayersChanged);
}

void MultiplayerPlayerInfoState::onTimeStartedSelectingUpgradesChanged()
{
    if (State()->TimeStartedSelectingUpgrades > 0)
        DispatchEvent(GlobalEvents::PlayerStartedSelectingUpgradesInMultiplayer, State()->PlayFabID);
}

// --- The name ---

void MultiplayerPlayerInfoState::GetOrPrepareSafeDisplayName(NameCallback onSafeDisplayNameReceived)
{
    if (!_safeDisplayName.empty())
        return onSafeDisplayNameReceived(_safeDisplayName);
    _onSafeDisplayNamePrepared.push_back(std::move(onSafeDisplayNameReceived));
    if (std::exchange(_isSafeDisplayNameBeingPrepared, true))
        return;
    ProfanityChecker::FilterForProfanities(State()->DisplayName,
                                           [self = Ref(this)](const std::string& name)
                                           {
                                               if (self)
                                                   self->onSafeDisplayNamePrepared(name);
                                           });
}

void MultiplayerPlayerInfoState::onSafeDisplayNamePrepared(const std::string& name)
{
    _safeDisplayName = name;
    _isSafeDisplayNameBeingPrepared = false;
    for (const NameCallback& call : std::exchange(_onSafeDisplayNamePrepared, {}))
        call(name);
}

// --- Lists ---

bool MultiplayerPlayerInfoState::ShouldBeVisibleToPlayers() const
{
    return MultiplayerMatchManager::Instance()->IsMatchStarted() ? !State()->DisconnectedBeforeMatchStarted
                                                                 : !State()->IsDisconnected;
}

int MultiplayerPlayerInfoState::CompareByTeamIndex(const MultiplayerPlayerInfoState& a,
                                                   const MultiplayerPlayerInfoState& b)
{
    const int first = a.State()->TeamIndex, second = b.State()->TeamIndex;
    return first < second ? 1 : first > second ? -1 : 0;
}

} // namespace tarnwick
