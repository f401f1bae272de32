#include "match/MultiplayerPlayerInfoManager.h"
#include "ai/CharacterTracker.h"
#include "ai/HumanFactsManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/TimeManager.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "match/EmoteManager.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "modes/ArenaCoopManager.h"
#include "modes/BattleRoyaleManager.h"
#include "net/schema/EntityTemplateTable.h"
#include "net/schema/PlayerEvents.h"
#include "online/GameModeExtensions.h"
#include "online/MultiplayerLoginManager.h"
#include "robot/character/FirstPersonMover.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
std::string localPlayFabID() { return MultiplayerLoginManager::Instance()->GetLocalPlayFabID(); }

std::shared_ptr<const UpgradeCollectionToken> asToken(UpgradeLevels levels)
{
    auto token = std::make_shared<UpgradeCollectionToken>();
    token->UpgradeCollection = std::move(levels);
    return token;
}

/// What players have chosen for their next robots, by player id. Their records describe the present ones, because
/// players who join later build them from there.
struct NextLooks
{
    struct Look
    {
        int CharacterModelIndex = 0, FavColorIndex = 0;
    };
    std::map<std::string, Look> Chosen;
};
std::map<std::string, NextLooks::Look>& nextLooks() { return App::Current().Kept<NextLooks>().Chosen; }

void applyLook(const NextLooks::Look& look, PlayerInfoState& player)
{
    player.CharacterModelIndex = look.CharacterModelIndex;
    const int wanted = look.FavColorIndex; // starts at 1
    if (wanted > 0 && wanted <= std::ssize(HumanFactsManager::Instance()->FavouriteColors))
        player.FavouriteColor = wanted - 1; // otherwise the randomly chosen colour stays
}

bool hasBuiltRobot(const std::string& playFabID)
{
    Character* robot = CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(playFabID);
    const FirstPersonMover* humanoid = robot ? robot->As<FirstPersonMover>() : nullptr;
    return humanoid && humanoid->HasCharacterModel();
}

/// Copies what players get back when they rejoin.
void copyProgress(const PlayerInfoState& from, PlayerInfoState& to)
{
    to.TeamIndex = from.TeamIndex;
    to.NumClones = from.NumClones;
    to.SkillPoints = from.SkillPoints;
    to.Upgrades = from.Upgrades;
    to.HasConfirmedUpgrades = from.HasConfirmedUpgrades;
    to.Kills = from.Kills;
    to.GamePlacement = from.GamePlacement;
    to.FavouriteColor = from.FavouriteColor; // other players know the robot by its look
    to.CharacterModelIndex = from.CharacterModelIndex;
    if (!from.IsDisconnected) // the robot is still in its station, so the player continues choosing
        to.TimeStartedSelectingUpgrades = from.TimeStartedSelectingUpgrades;
}
} // namespace

void PlayerIdentity::Describe(TypeOf<PlayerIdentity>& type)
{
    type.Field("PlayFabId", &PlayerIdentity::PlayFabID);
    type.Field("DisplayName", &PlayerIdentity::DisplayName);
    type.Field("PlatformID", &PlayerIdentity::PlatformID);
    type.Field("LastBotStandingWins", &PlayerIdentity::LastBotStandingWins);
    type.Field("IsAdministrator", &PlayerIdentity::IsAdministrator);
}

void MultiplayerPlayerInfoManager::Describe(TypeOf<MultiplayerPlayerInfoManager>& type)
{
    type.Field("TimeBetweenPlayerPingUpdates", &MultiplayerPlayerInfoManager::TimeBetweenPlayerPingUpdates).AtLeast(1);
}

// --- Finding players ---

MultiplayerPlayerInfoState* MultiplayerPlayerInfoManager::GetPlayerInfoState(const std::string& playFabID) const
{
    const auto found = std::ranges::find(_playerInfoStates, playFabID, &Entry::PlayFabID);
    return found == _playerInfoStates.end() ? nullptr : found->Player.Get();
}

MultiplayerPlayerInfoState* MultiplayerPlayerInfoManager::GetPlayerInfoState(const Connection& connection) const
{
    return GetPlayerInfoState(GetPlayFabID(connection));
}

MultiplayerPlayerInfoState* MultiplayerPlayerInfoManager::GetLocalPlayerInfoState() const
{
    return GetPlayerInfoState(localPlayFabID());
}

std::vector<MultiplayerPlayerInfoState*> MultiplayerPlayerInfoManager::GetAllPlayerInfoStates() const
{
    std::vector<MultiplayerPlayerInfoState*> all;
    for (const Entry& entry : _playerInfoStates)
        if (entry.Player)
            all.push_back(entry.Player);
    return all;
}

std::vector<MultiplayerPlayerInfoState*> MultiplayerPlayerInfoManager::GetPresentPlayerInfoStates() const
{
    std::vector<MultiplayerPlayerInfoState*> present = GetAllPlayerInfoStates();
    std::erase_if(present, [](const MultiplayerPlayerInfoState* player)
                  { return player->IsDetached() || player->State()->IsDisconnected; });
    return present;
}

std::string MultiplayerPlayerInfoManager::GetPlayFabID(const Connection& connection) const
{
    const auto found = _playersOfConnections.find(connection.Number());
    return found == _playersOfConnections.end() ? "" : found->second;
}

Connection* MultiplayerPlayerInfoManager::GetConnection(const std::string& playFabID) const
{
    for (Connection* connection : TheSession().Connections())
        if (!playFabID.empty() && GetPlayFabID(*connection) == playFabID)
            return connection;
    return nullptr;
}

PlayerInfoState* MultiplayerPlayerInfoManager::recordOf(const std::string& playFabID) const
{
    const MultiplayerPlayerInfoState* player = GetPlayerInfoState(playFabID);
    return player && !player->IsDetached() ? player->State() : nullptr;
}

PlayerInfoState* MultiplayerPlayerInfoManager::localRecord() const { return recordOf(localPlayFabID()); }

std::vector<PlayerInfoState*> MultiplayerPlayerInfoManager::records() const
{
    std::vector<PlayerInfoState*> all;
    for (const Entry& entry : _playerInfoStates)
        if (entry.Player && !entry.Player->IsDetached())
            all.push_back(entry.Player->State());
    return all;
}

int MultiplayerPlayerInfoManager::GetPlayerCount() const
{
    return static_cast<int>(std::ranges::count_if(_playerInfoStates,
                                                  [](const Entry& entry)
                                                  {
                                                      return entry.Player && !entry.Player->IsDetached() &&
                                                             !entry.Player->State()->IsDisconnected &&
                                                             entry.Player->ShouldBeVisibleToPlayers();
                                                  }));
}

int MultiplayerPlayerInfoManager::GetPlayerCountIncludingDisconnects() const
{
    return static_cast<int>(std::ranges::count_if(records(), [](const PlayerInfoState* player)
                                                  { return !player->DisconnectedBeforeMatchStarted; }));
}

void MultiplayerPlayerInfoManager::LeaveOutThoseWhoAreGone()
{
    for (PlayerInfoState* player : records())
        player->DisconnectedBeforeMatchStarted = player->IsDisconnected.Get();
}

std::string MultiplayerPlayerInfoManager::GetPlayFabIDOfOtherPlayer(const std::string& victimPlayFabID) const
{
    for (const PlayerInfoState* player : records())
        if (!player->DisconnectedBeforeMatchStarted && !(player->PlayFabID == victimPlayFabID))
            return player->PlayFabID;
    return {};
}

bool MultiplayerPlayerInfoManager::HasPlayerDisconnected(const Connection& connection) const
{
    const PlayerInfoState* player = recordOf(GetPlayFabID(connection));
    return player && player->IsDisconnected;
}

// --- Information about players ---

void MultiplayerPlayerInfoManager::TryGetDisplayName(
    const std::string& playFabID, const std::function<void(const std::string&)>& onNameReceived) const
{
    if (recordOf(playFabID))
        GetPlayerInfoState(playFabID)->GetOrPrepareSafeDisplayName(onNameReceived);
    else
        onNameReceived({});
}

int MultiplayerPlayerInfoManager::GetTeamIndex(const std::string& playFabID) const
{
    const PlayerInfoState* player = recordOf(playFabID);
    return player ? player->TeamIndex : -1;
}

int MultiplayerPlayerInfoManager::GetNumLastBotStandingWins(const std::string& playFabID) const
{
    const PlayerInfoState* player = recordOf(playFabID);
    return player ? player->LastBotStandingWins : 0;
}

int MultiplayerPlayerInfoManager::GetLocalPing() const
{
    const PlayerInfoState* player = localRecord();
    return player ? player->Ping : 0;
}

int MultiplayerPlayerInfoManager::GetPlayerPlatform(const std::string& playFabID) const
{
    const PlayerInfoState* player = recordOf(playFabID);
    return player ? player->PlatformID : 0;
}

bool MultiplayerPlayerInfoManager::IsConsolePlayer(const std::string& playFabID) const
{
    const int platform = GetPlayerPlatform(playFabID);
    return platform == 6 || platform == 7 || platform == 20;
}

MultiplayerPlayerInfoState* MultiplayerPlayerInfoManager::GetHostPlayerInfoState(int platformID) const
{
    for (const Entry& entry : _playerInfoStates)
        if (const PlayerInfoState* player = recordOf(entry.PlayFabID);
            player && player->IsHost && player->PlatformID == platformID)
            return entry.Player;
    return nullptr;
}

// --- Kills, clones and placements ---

int MultiplayerPlayerInfoManager::GetKillCount(const std::string& playFabID) const
{
    const PlayerInfoState* player = recordOf(playFabID);
    return player ? player->Kills : 0;
}

void MultiplayerPlayerInfoManager::IncreaseKillCount(const std::string& playFabID)
{
    if (PlayerInfoState* player = recordOf(playFabID))
        player->Kills += 1;
}

void MultiplayerPlayerInfoManager::ResetKillCounts()
{
    for (PlayerInfoState* player : records())
        player->Kills = 0;
}

bool MultiplayerPlayerInfoManager::HasMostKills(const std::string& playFabID) const
{
    const int kills = GetKillCount(playFabID);
    return std::ranges::none_of(records(), [&](const PlayerInfoState* other)
                                { return !(other->PlayFabID == playFabID) && other->Kills >= kills; });
}

void MultiplayerPlayerInfoManager::SetNumClones(const std::string& playFabID, int value)
{
    if (PlayerInfoState* player = recordOf(playFabID))
        player->NumClones = value;
}

void MultiplayerPlayerInfoManager::SetGamePlacement(const std::string& playFabID, int gamePlacement)
{
    if (PlayerInfoState* player = recordOf(playFabID))
        player->GamePlacement = gamePlacement;
}

int MultiplayerPlayerInfoManager::GetGamePlacementOfLocalPlayer() const
{
    const PlayerInfoState* player = localRecord();
    return player ? player->GamePlacement : 0;
}

// --- Upgrades ---

int MultiplayerPlayerInfoManager::GetSkillPoints(const std::string& playFabID) const
{
    const PlayerInfoState* player = recordOf(playFabID);
    return player ? player->SkillPoints : 0;
}

int MultiplayerPlayerInfoManager::GetLocalPlayerSkillPoints() const { return GetSkillPoints(localPlayFabID()); }

void MultiplayerPlayerInfoManager::IncreaseSkillPoints(const std::string& playFabID, int skillPointsToAdd)
{
    if (PlayerInfoState* player = recordOf(playFabID))
        player->SkillPoints += skillPointsToAdd;
}

void MultiplayerPlayerInfoManager::IncreaseSkillPointsForAllPlayers(int skillPointsToAdd)
{
    for (PlayerInfoState* player : records())
        player->SkillPoints += skillPointsToAdd;
}

const UpgradeLevels* MultiplayerPlayerInfoManager::GetUpgradeDictionary(const MultiplayerPlayerInfoState* player) const
{
    if (!player || player->IsDetached())
        return nullptr;
    const UpgradeCollectionToken* upgrades = player->State()->Upgrades;
    return upgrades ? &upgrades->UpgradeCollection : nullptr;
}

const UpgradeLevels* MultiplayerPlayerInfoManager::GetUpgradeDictionary(const std::string& playFabID) const
{
    return GetUpgradeDictionary(GetPlayerInfoState(playFabID));
}

int MultiplayerPlayerInfoManager::GetUgradeLevel(const std::string& playFabID, UpgradeType upgradeType) const
{
    const UpgradeLevels* his = GetUpgradeDictionary(playFabID);
    return his && his->contains(upgradeType) ? his->at(upgradeType) : -1;
}

void MultiplayerPlayerInfoManager::SetUpgradeLevel(MultiplayerPlayerInfoState* player, UpgradeType upgradeType,
                                                   int level)
{
    if (!player || player->IsDetached())
        return;
    const UpgradeLevels* before = GetUpgradeDictionary(player);
    UpgradeLevels levels = before ? *before : UpgradeLevels();
    levels[upgradeType] = level;
    player->State()->Upgrades = asToken(std::move(levels));
}

void MultiplayerPlayerInfoManager::SetUpgradeLevel(const std::string& playFabID, UpgradeType upgradeType, int level)
{
    SetUpgradeLevel(GetPlayerInfoState(playFabID), upgradeType, level);
}

bool MultiplayerPlayerInfoManager::AnyoneHasUpgradeThatIsNotTheLocalPlayer(UpgradeType upgradeType) const
{
    return !TheSession().IsServer() && HasAnyoneElseUpgrade(localPlayFabID(), upgradeType);
}

bool MultiplayerPlayerInfoManager::HasAnyoneElseUpgrade(const std::string& playFabID, UpgradeType upgradeType) const
{
    return std::ranges::any_of(GetPresentPlayerInfoStates(),
                               [&](const MultiplayerPlayerInfoState* player)
                               {
                                   const UpgradeLevels* his = GetUpgradeDictionary(player);
                                   return !(player->State()->PlayFabID == playFabID) && his &&
                                          his->contains(upgradeType);
                               });
}

bool MultiplayerPlayerInfoManager::HasPlayerStateWithUpgrades(const std::string& playFabID) const
{
    const PlayerInfoState* player = recordOf(playFabID);
    return player && player->Upgrades.Get() && !player->IsDisconnected;
}

bool MultiplayerPlayerInfoManager::HasPlayerStateWithUpgradesAndCustomization(const std::string& playFabID) const
{
    return HasPlayerStateWithUpgrades(playFabID) && recordOf(playFabID)->HasReceivedCustomizationEvent;
}

bool MultiplayerPlayerInfoManager::HasLocalPlayerReceivedCustomizationEvent() const
{
    const PlayerInfoState* player = localRecord();
    return player && player->HasReceivedCustomizationEvent;
}

// --- Choosing upgrades ---

bool MultiplayerPlayerInfoManager::HasConfirmedUpgrades(const std::string& playFabID) const
{
    const PlayerInfoState* player = recordOf(playFabID);
    return player && player->HasConfirmedUpgrades;
}

bool MultiplayerPlayerInfoManager::HasLocalPlayerConfirmedUpgrades() const
{
    return HasConfirmedUpgrades(localPlayFabID());
}

bool MultiplayerPlayerInfoManager::HaveAllPlayersConfirmedUpgrades() const
{
    return std::ranges::all_of(records(),
                               [](const PlayerInfoState* player) { return player->HasConfirmedUpgrades.Get(); });
}

void MultiplayerPlayerInfoManager::SetUpgradesSelected(const std::string& playFabID)
{
    if (PlayerInfoState* player = recordOf(playFabID))
    {
        player->HasConfirmedUpgrades = true;
        player->TimeStartedSelectingUpgrades = -1;
    }
}

void MultiplayerPlayerInfoManager::SetUpgradesNeedsToBeSelected(const std::string& playFabID)
{
    if (PlayerInfoState* player = recordOf(playFabID))
        player->HasConfirmedUpgrades = false;
}

void MultiplayerPlayerInfoManager::SetUpgradesNeedsToBeSelectedForAllPlayersWithSkillPoints()
{
    for (PlayerInfoState* player : records())
        if (player->SkillPoints > 0)
            player->HasConfirmedUpgrades = false;
}

void MultiplayerPlayerInfoManager::GiveAllPlayersWithSkillPointsDefaultUpgradesAndSetConfirmed()
{
    const int priceOfSword = UpgradeManager::Instance()->GetUpgrade(UpgradeType::SwordUnlock, 1)->GetSkillPointCost();
    for (MultiplayerPlayerInfoState* player : GetAllPlayerInfoStates())
    {
        if (player->IsDetached() || player->State()->SkillPoints < 1)
            continue;
        if (player->State()->SkillPoints >= priceOfSword)
            SetUpgradeLevel(player, UpgradeType::SwordUnlock, 1);
        player->State()->SkillPoints = 0;
        player->State()->HasConfirmedUpgrades = true;
    }
}

void MultiplayerPlayerInfoManager::SetUpgradeSelectingStartTimeToNow(const std::string& playFabID)
{
    if (PlayerInfoState* player = recordOf(playFabID))
        player->TimeStartedSelectingUpgrades = TimeManager::GetTavrinServerTime();
}

float MultiplayerPlayerInfoManager::GetTimeLeftForLocalPlayerToSelectUpgrades() const
{
    if (const BattleRoyaleManager* match = BattleRoyaleManager::Instance();
        match && match->IsProgress(BattleRoyaleMatchProgress::InWaitingArea))
        return static_cast<float>(match->GetSecondsToGameStart());
    if (const ArenaCoopManager* run = ArenaCoopManager::Instance())
        return static_cast<float>(std::max(-1, run->GetSecondsLeftOfUpgradeTime()));
    const PlayerInfoState* player = localRecord();
    return player ? GetTimeLeftToSelectUpgrades(*player) : -1;
}

float MultiplayerPlayerInfoManager::GetTimeLeftToSelectUpgrades(const PlayerInfoState& player) const
{
    if (!GameModeManager::ShouldAutoCloseUpgradeSpawnPoints() || player.TimeStartedSelectingUpgrades <= 0)
        return -1;
    return MultiplayerMatchManager::Instance()->MaxTimeToSelectUpgrades -
           (TimeManager::GetTavrinServerTime() - player.TimeStartedSelectingUpgrades);
}

// --- Joining and leaving ---

int MultiplayerPlayerInfoManager::getNextTeamIndex() const
{
    const std::vector<PlayerInfoState*> all = records();
    int index = 0;
    while (std::ranges::any_of(all, [&](const PlayerInfoState* player) { return player->TeamIndex == index; }))
        ++index;
    return index;
}

bool MultiplayerPlayerInfoManager::isPlatformHost(const PlayerInfoState& record) const
{
    return std::ranges::none_of(records(),
                                [&](const PlayerInfoState* other)
                                {
                                    return !(other->PlayFabID == record.PlayFabID) &&
                                           other->PlatformID == record.PlatformID && !other->IsDisconnected;
                                });
}

bool MultiplayerPlayerInfoManager::IsHost(const Connection* player) const
{
    const PlayerInfoState* record = player && TheSession().IsServer() ? recordOf(GetPlayFabID(*player)) : nullptr;
    return record && record->IsHost;
}

void MultiplayerPlayerInfoManager::MakeHost(MultiplayerPlayerInfoState& player)
{
    for (PlayerInfoState* other : records())
        if (other->IsHost && other != player.State() && other->PlatformID == player.State()->PlatformID)
            other->IsHost = false;
    player.State()->IsHost = true;
}

MultiplayerPlayerInfoState& MultiplayerPlayerInfoManager::AddPlayer(Connection& connection,
                                                                    const PlayerIdentity& identity)
{
    std::erase_if(_playersOfConnections, [&](const auto& known) { return known.second == identity.PlayFabID; });
    _playersOfConnections[connection.Number()] = identity.PlayFabID;

    MultiplayerPlayerInfoState& player =
        *TheSession().Instantiate(EntityTemplateTable::PlayerInfoState).Find<MultiplayerPlayerInfoState>();
    PlayerInfoState& record = *player.State();
    record.PlayFabID = identity.PlayFabID;
    record.DisplayName = identity.DisplayName;
    record.PlatformID = identity.PlatformID;
    record.LastBotStandingWins = identity.LastBotStandingWins;
    record.Ping = connection.Ping();
    const Ref<MultiplayerPlayerInfoState> before = GetPlayerInfoState(identity.PlayFabID);
    if (before && !before->IsDetached())
    {
        GlobalEventManager::Instance()->Dispatch(GlobalEvents::ExistingPlayerStateAboutToBeReplacedByReconnect, before);
        copyProgress(*before->State(), record);
        record.IsHost = before->State()->IsHost && !before->State()->IsDisconnected;
    }
    else
    {
        record.TeamIndex = getNextTeamIndex();
        record.FavouriteColor = chooseFavouriteColor(record);
        record.Upgrades = asToken(UpgradeManager::Instance()->CreateDefaultPlayerUpgrades());
    }
    if (isPlatformHost(record) &&
        GameModeExtensions::IsGameModeStringInvite(MultiplayerMatchManager::Instance()->GetGameModeString()))
        record.IsHost = true;   // public matches have no host
    AddPlayerInfoState(player); // before the change is announced, because other players may join in the same tick
    if (before)
        before->Self().Destroy();
    return player;
}

void MultiplayerPlayerInfoManager::AddPlayerInfoState(MultiplayerPlayerInfoState& player)
{
    const std::string playFabID = player.State()->PlayFabID;
    if (playFabID.empty())
        return;
    const auto known = std::ranges::find(_playerInfoStates, playFabID, &Entry::PlayFabID);
    if (known == _playerInfoStates.end())
        _playerInfoStates.push_back({playFabID, player});
    else if (known->Player == &player)
        return;
    else
    {
        known->Player = player;
        TheLog().Message("Already contained key " + playFabID + ", likely a re-connect.");
        if (player.IsOwner())
            player.State()->IsDisconnected = player.State()->DisconnectedBeforeMatchStarted = false;
    }
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.Dispatch(GlobalEvents::MultiplayerPlayerInfoStateAdded, &player);
    events.Dispatch(GlobalEvents::NumMultiplayerPlayersChanged);
}

void MultiplayerPlayerInfoManager::MarkPlayerDisconnected(const std::string& playFabID)
{
    if (PlayerInfoState* leaving = recordOf(playFabID))
    {
        const bool hadLeft = leaving->IsDisconnected;
        leaving->IsDisconnected = true;
        if (!MultiplayerMatchManager::Instance()->IsMatchStarted())
            leaving->DisconnectedBeforeMatchStarted = true;
        const std::vector<PlayerInfoState*> all = records();
        const auto next = std::ranges::find_if(
            all, [&](const PlayerInfoState* other)
            { return other != leaving && other->PlatformID == leaving->PlatformID && !other->IsDisconnected; });
        if (leaving->IsHost && next != all.end())
        {
            (*next)->IsHost = true;
            leaving->IsHost = false;
        }
        if (hadLeft)
            GlobalEventManager::Instance()->Dispatch(GlobalEvents::MultiplayerPlayerInfoStateRemoved,
                                                     GetPlayerInfoState(playFabID));
    }
    DispatchEvent(GlobalEvents::NumMultiplayerPlayersChanged);
}

int MultiplayerPlayerInfoManager::chooseFavouriteColor(const PlayerInfoState& record) const
{
    const auto count = static_cast<int>(HumanFactsManager::Instance()->FavouriteColors.size());
    std::vector<int> free;
    for (int color = 0; color < count; ++color)
        if (std::ranges::none_of(records(), [&](const PlayerInfoState* other)
                                 { return other != &record && other->FavouriteColor == color; }))
            free.push_back(color);
    return free.empty() ? HumanFactsManager::Instance()->GetRandomColorIndex() : Chance().Pick(free);
}

void MultiplayerPlayerInfoManager::AddClientCustomizationDataToState(const ClientCustomizeCharacterEvent& choices)
{
    const Connection* sender = choices.Source();
    PlayerInfoState* player = sender && TheSession().IsServer() ? recordOf(GetPlayFabID(*sender)) : nullptr;
    if (!player)
        return;
    const EmoteManager& emotes = *EmoteManager::Instance();
    player->EmoteVoiceID = std::clamp<int>(choices.EmoteVoiceID, 1, std::max(1, emotes.NumVoiceAlternatives - 1));
    player->EmoteVoicePitchAdjustment =
        std::clamp<float>(choices.EmoteVoicePitchAdjustment, emotes.PitchLimits.Min, emotes.PitchLimits.Max);
    const NextLooks::Look look{choices.CharacterModelIndex, choices.MultiplayerFavColorIndex};
    nextLooks().erase(player->PlayFabID);
    if (hasBuiltRobot(player->PlayFabID))
        nextLooks()[player->PlayFabID] = look;
    else
        applyLook(look, *player);
    player->HasReceivedCustomizationEvent = true;
}

void MultiplayerPlayerInfoManager::OnFrame()
{
    std::erase_if(nextLooks(),
                  [this](const auto& next)
                  {
                      if (hasBuiltRobot(next.first))
                          return false;
                      if (PlayerInfoState* player = recordOf(next.first))
                          applyLook(next.second, *player);
                      return true;
                  });
    if (_playersOfConnections.empty() || Time().Now < _nextPingUpdateTime)
        return;
    _nextPingUpdateTime = Time().Now + TimeBetweenPlayerPingUpdates;
    for (const Connection* connection : TheSession().Connections())
        if (PlayerInfoState* player = recordOf(GetPlayFabID(*connection)))
            player->Ping = connection->Ping();
}

} // namespace tarnwick
