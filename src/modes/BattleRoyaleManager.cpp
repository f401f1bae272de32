#include "modes/BattleRoyaleManager.h"
#include "ai/CharacterTracker.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "engine/session/Session.h"
#include "flow/ArenaLiftManager.h"
#include "flow/lift/ArenaLift.h"
#include "level/light/LevelEditorLightManager.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "match/MultiplayerSpectateManager.h"
#include "modes/WaitingWords.h"
#include "modes/lastbot/BattleRoyalePlaces.h"
#include "modes/lastbot/BattleRoyaleReferee.h"
#include "online/MultiplayerLoginManager.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "story/garbage/GarbageManager.h"
#include "story/garbage/GarbageTarget.h"
#include "ui/GameUIRoot.h"
#include "ui/match/BattleRoyaleUI.h"
#include "ui/match/CurrentlySpectatingUI.h"
#include "ui/online/MultiplayerConnectingScreen.h"
#include "ui/upgrades/EnergyUI.h"
#include "ui/upgrades/UpgradeUI.h"

namespace tarnwick
{

using enum BattleRoyaleMatchProgress;

void BattleRoyalePlayerCountdownConfig::Describe(TypeOf<BattleRoyalePlayerCountdownConfig>& type)
{
    type.Field("MinPlayers", &BattleRoyalePlayerCountdownConfig::MinPlayers);
    type.Field("CountdownSeconds", &BattleRoyalePlayerCountdownConfig::CountdownSeconds);
}

void BattleRoyaleTournamentManager::Describe(TypeOf<BattleRoyaleTournamentManager>& type)
{
    type.Field("InitialJoinCountdown", &BattleRoyaleTournamentManager::InitialJoinCountdown);
}

BattleRoyaleManager::BattleRoyaleManager() = default;
BattleRoyaleManager::~BattleRoyaleManager() = default;

void BattleRoyaleManager::Describe(TypeOf<BattleRoyaleManager>& type)
{
    using T = BattleRoyaleManager;
    type.Field("MinPlayersToStartGame", &T::MinPlayersToStartGame);
    type.Field("StartUpgrades", &T::StartUpgrades);
    type.Field("UseRandomStartUpgrades", &T::UseRandomStartUpgrades);
    type.Field("RandomStartUpgradeVariants", &T::RandomStartUpgradeVariants);
    type.Field("RandomStartUpgradesBase", &T::RandomStartUpgradesBase);
    type.Field("StartSkillPoints", &T::StartSkillPoints);
    type.Field("CountdownForPlayersConfigs", &T::CountdownForPlayersConfigs);
    type.Field("PrivateCountdownForPlayersConfigs", &T::PrivateCountdownForPlayersConfigs);
    type.Field("TimeToShowAutoShutDownLabel", &T::TimeToShowAutoShutDownLabel);
    type.Field("TransportBotTravelTime", &T::TransportBotTravelTime);
    type.Field("MaxGarbageToAllowInWaitingRoom", &T::MaxGarbageToAllowInWaitingRoom);
    type.Field("GarbageOffsetFromPlayer", &T::GarbageOffsetFromPlayer);
    type.Field("GarbageOffsetPerGarbage", &T::GarbageOffsetPerGarbage);
    type.Field("WinSpotlightTemplate", &T::WinSpotlightTemplate);
    type.Field("TimeToWaitBetweenRespawnsInWaitingArea", &T::TimeToWaitBetweenRespawnsInWaitingArea);
    type.Field("MaxTimeToHangAroundAfterSettled", &T::MaxTimeToHangAroundAfterSettled);
    type.Field("PlayerCountToTrackWins", &T::PlayerCountToTrackWins);
    type.Field("TimeToFinalZone", &T::TimeToFinalZone);
    type.Field("TimeWithoutDeathToFinalZone", &T::TimeWithoutDeathToFinalZone);
    type.Field("TimeWithoutDeathToEnd", &T::TimeWithoutDeathToEnd);
}

void BattleRoyaleManager::Attached()
{
    if (IsOwner())
        State()->MinPlayersToStartGame = MinPlayersToStartGame;
    State()->MatchProgress.AddCallback(this, &BattleRoyaleManager::onMatchProgressUpdated);
    State()->MinPlayersToStartGame.AddCallback(this, &BattleRoyaleManager::onMinPlayersUpdated);
    State()->TimeToGameStart.AddCallback(this, &BattleRoyaleManager::onTimeToGameStartUpdated);
    if (ArenaLiftManager* lift = ArenaLiftManager::Instance(); lift && lift->Lift)
        lift->Lift->Self().SetActive(false); // it would come up inside these levels; the next game loads a new one
    const GameUIRoot* panels = GameUIRoot::Instance();
    if (panels)
        panels->MultiplayerConnectingScreen->Hide();
    if (GameVersionManager::IsMultiplayerServerBuild())
        serverInitializeData();
    if (!TheSession().IsClient())
        return;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::ClientGainedControlOfCharacter, this,
                            &BattleRoyaleManager::onClientGainedControlOfCharacter);
    events.AddEventListener(GlobalEvents::LevelSpawned, this, &BattleRoyaleManager::onLevelSpawned);
    events.AddEventListener(GlobalEvents::CharacterKilled, this, &BattleRoyaleManager::onCharacterKilledClient);
    if (panels)
        panels->BattleRoyaleUI->Show();
    if (IsProgress(NotStarted)) // otherwise, onMatchProgressUpdated follows
        refreshMusic();
}

// --- Queries ---

bool BattleRoyaleManager::IsPlayerStillInMatch(const PlayerInfoState& playerInfoState) const
{
    if (!IsProgressAtLeast(FightingStarted))
        return true;
    const Character* robot =
        CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(playerInfoState.PlayFabID);
    return robot && robot->IsAlive();
}

int BattleRoyaleManager::GetSecondsToGameStart() const
{
    return IsDetached() ? -1 : RoundToInt(State()->TimeToGameStart);
}

int BattleRoyaleManager::GetMinPlayersToStartGame() const { return IsDetached() ? 0 : State()->MinPlayersToStartGame; }

bool BattleRoyaleManager::IsPrivateMatch() const
{
    if (GameVersionManager::IsMultiplayerServerBuild())
        return MultiplayerMatchManager::Instance()->IsGameModeBattleRoyaleInvite();
    const GameRequest* request = MultiplayerMatchmakingManager::LastDuelRequest();
    return !request || request->GameType != GameRequestType::RandomBattleRoyale;
}

std::string BattleRoyaleManager::DescribeWait() const
{
    return IsProgress(InWaitingArea) ? WaitingWords::WaitingRoom() : std::string();
}

bool BattleRoyaleManager::NobodyWon() const { return !IsDetached() && State()->WinnerName == NobodysName; }

std::string BattleRoyaleManager::GetWinnerName() const
{
    if (IsDetached())
        return {};
    return NobodyWon() ? LocalizationManager::Instance()->GetTranslatedString(std::string(NobodysName))
                       : State()->WinnerName.Get();
}

MultiplayerPlayerInfoState* BattleRoyaleManager::GetWinner() const
{
    if (!IsProgress(MatchSettled) || NobodyWon())
        return nullptr;
    // The winner's name was sent without non-ASCII characters, so several players can match it. The server has given
    // the winner the first place, but that may not have arrived yet.
    MultiplayerPlayerInfoState* winner = nullptr;
    for (MultiplayerPlayerInfoState* player : MultiplayerPlayerInfoManager::Instance()->GetAllPlayerInfoStates())
        if (!player->IsDetached() && BattleRoyaleReferee::WinnerNameOf(*player) == State()->WinnerName.Get())
            if (const int place = player->State()->GamePlacement; place == 1 || (place == 0 && !winner))
                winner = player;
    return winner;
}

bool BattleRoyaleManager::IsLocalPlayerTheWinner() const
{
    const MultiplayerPlayerInfoState* player = MultiplayerPlayerInfoManager::Instance()->GetLocalPlayerInfoState();
    return player && player == GetWinner();
}

float BattleRoyaleManager::GetTimeLeftToAutoExit() const
{
    return IsDetached() ? 0 : std::max(0.0f, State()->TimeUntilAutoShutDown.Get());
}

bool BattleRoyaleManager::ShouldShowAutoShutDownMessage() const
{
    return IsProgress(MatchSettled) && State()->TimeUntilAutoShutDown < TimeToShowAutoShutDownLabel;
}

std::vector<UpgradeTypeAndLevel> BattleRoyaleManager::GetStartUpgrades() const
{
    if (!UseRandomStartUpgrades)
        return StartUpgrades;
    std::vector<UpgradeTypeAndLevel> all = Chance().Pick(RandomStartUpgradeVariants).Upgrades;
    all.insert(all.end(), RandomStartUpgradesBase.begin(), RandomStartUpgradesBase.end());
    return all;
}

// --- The server ---

void BattleRoyaleManager::serverInitializeData()
{
    _referee = std::make_unique<BattleRoyaleReferee>(*this);
    State()->MatchProgress = InWaitingArea;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(
        GlobalEvents::MultiplayerPlayerInfoStateAdded,
        Callback<MultiplayerPlayerInfoState*>(*this,
                                              [this](MultiplayerPlayerInfoState* player)
                                              {
                                                  // A returning player gets their robot back if it is still alive, with
                                                  // all the upgrades that they have bought.
                                                  if (!CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(
                                                          player->State()->PlayFabID))
                                                      initializePlayerInfoState(player);
                                              }));
    events.AddEventListener(GlobalEvents::CharacterKilled, this, &BattleRoyaleManager::onCharacterKilledServer);
    events.AddEventListener(
        GlobalEvents::PlayerDisconnected,
        Callback<std::string>(*this, [this](const std::string& playFabID) { onPlayerDisconnected(playFabID); }));
    events.AddEventListener(GlobalEvents::NumMultiplayerPlayersChanged, this,
                            &BattleRoyaleManager::refreshCountdownBasedOnNumPlayers);
    MultiplayerPlayerInfoManager& players = *MultiplayerPlayerInfoManager::Instance();
    for (MultiplayerPlayerInfoState* player : players.GetAllPlayerInfoStates())
        initializePlayerInfoState(player);
    State()->TimeToGameStart = -1;
    refreshCountdownBasedOnNumPlayers();
    players.ResetKillCounts();
}

void BattleRoyaleManager::initializePlayerInfoState(MultiplayerPlayerInfoState* player)
{
    if (player->IsDetached() || !IsProgress(InWaitingArea))
        return; // players who return during the fight keep what they had
    PlayerInfoState& record = *player->State();
    record.SkillPoints = StartSkillPoints;
    record.NumClones = 0;
    record.HasConfirmedUpgrades = false;
    record.GamePlacement = 0;
    record.Upgrades = UpgradeCollectionToken::CreateFrom(GetStartUpgrades());
}

void BattleRoyaleManager::refreshCountdownBasedOnNumPlayers()
{
    if (!IsProgress(InWaitingArea))
        return;
    const float seconds = getCountdownForNumPlayers(MultiplayerPlayerInfoManager::Instance()->GetPlayerCount());
    const float left = State()->TimeToGameStart;
    if (seconds < -0.5f)
        State()->TimeToGameStart = -1;
    else if (left < 0 || seconds < left)
        State()->TimeToGameStart = seconds;
}

float BattleRoyaleManager::getCountdownForNumPlayers(int playerCount) const
{
    const auto& table = IsPrivateMatch() ? PrivateCountdownForPlayersConfigs : CountdownForPlayersConfigs;
    for (size_t i = table.size(); i-- > 0;)
        if (playerCount >= table[i].MinPlayers)
            return table[i].CountdownSeconds;
    return -1;
}

void BattleRoyaleManager::SetProgress(BattleRoyaleMatchProgress progress)
{
    State()->MatchProgress = progress;
    if (_referee)
        _referee->Begin(progress);
}

void BattleRoyaleManager::SetCountdownToDebugStartLevel()
{
    constexpr float seconds = 10;
    if (IsProgress(InWaitingArea))
        State()->TimeToGameStart = seconds;
}

void BattleRoyaleManager::SetFinalZoneActivated()
{
    if (IsProgress(FightingStarted))
        SetProgress(CombatAreaShrinking);
}

void BattleRoyaleManager::OnClientWantsToPlayAgain(const std::string& playFabID)
{
    if (_referee)
        _referee->OnClientWantsToPlayAgain(playFabID);
}

void BattleRoyaleManager::onCharacterKilledServer(Character* character) { _referee->OnCharacterKilled(*character); }

void BattleRoyaleManager::onPlayerDisconnected(const std::string& playFabID)
{
    _referee->OnPlayerDisconnected(playFabID);
}

void BattleRoyaleManager::OnFrame()
{
    if (_referee && !IsDetached())
        _referee->OnFrame();
}

// --- Routes of the transport robots ---

void BattleRoyaleManager::OnTransportBotHintCreated(BattleRoyaleTransportBotPathfindingHint& hint)
{
    _transportPathfindingHints.emplace_back(hint);
}

BattleRoyaleTransportBotPathfindingHint*
BattleRoyaleManager::GetClosestTransportPathfindingHint(const Vector3& point) const
{
    BattleRoyaleTransportBotPathfindingHint* closest = nullptr;
    for (BattleRoyaleTransportBotPathfindingHint* hint : _transportPathfindingHints)
        if (hint && (!closest || Distance(hint->Position(), point) < Distance(closest->Position(), point)))
            closest = hint;
    return closest;
}

// --- On clients ---

void BattleRoyaleManager::onMatchProgressUpdated()
{
    const bool isClient = TheSession().IsClient();
    if (GameUIRoot* panels = GameUIRoot::Instance())
        panels->SetPlayerHUDVisible(!IsProgress(NotStarted) && !IsProgress(MatchSettled));
    if (IsProgress(GarbageBotsGrabbingPlayers))
        GarbageManager::Instance()->DestroyAllGarbage();
    if (IsMatchStarted())
        LevelEditorLightManager::Instance()->SwitchToMainLevelLightSettings();
    if (isClient && IsProgress(MatchSettled))
        Start(playMatchSettledSequence());
    refreshMusic();
    if (isClient && IsProgressAtLeast(FightingStarted) &&
        !CharacterTracker::Instance()->IsLocalMultiplayerCharacterAlive())
        MultiplayerSpectateManager::Instance()->EnterSpectatorMode();
    DispatchEvent(GlobalEvents::BattleRoyaleMatchProgressChanged);
}

void BattleRoyaleManager::onMinPlayersUpdated() { DispatchEvent(GlobalEvents::BattleRoyaleMinPlayersToStartUpdated); }

void BattleRoyaleManager::onTimeToGameStartUpdated()
{
    constexpr int firstSpoken = 5;
    const int seconds = GetSecondsToGameStart();
    if (seconds >= 1 && seconds <= firstSpoken && seconds != _lastCountdownNumberVocialized)
    {
        _lastCountdownNumberVocialized = seconds;
        if (!TheSession().IsClient()) // clients hear everything that is said on the server
            SpeechAudioManager::Instance()->PlayOneOffAudioClip("BR_Countdown" + std::to_string(seconds), 0);
    }
    else if (seconds == 0 && _lastCountdownNumberVocialized != 0)
    {
        AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->BRRoundStart1);
        _lastCountdownNumberVocialized = 0;
    }
    DispatchEvent(GlobalEvents::BattleRoyaleTimeToGameStartUpdated);
}

void BattleRoyaleManager::refreshMusic() const
{
    constexpr float secondsOfArrival = 4.5f;
    if (!TheSession().IsClient() || IsDetached())
        return;
    AudioManager& audio = *AudioManager::Instance();
    const AudioLibrary& sounds = *AudioLibrary::Instance();
    if (IsProgressUpTo(InWaitingArea))
        audio.PlayMusicClip(sounds.BattleRoyaleWaitingMusic);
    else if (IsProgressUpTo(GatheringGarbageBotsInRing))
        audio.PlayMusicClip(sounds.BattleRoyaleTransitionMusic);
    else if (IsProgressAtLeast(MatchSettled))
        audio.PlayMusicClip(sounds.MultiplayerVictoryMusic);
    else if (IsProgress(CombatAreaShrinking))
    {
        audio.StopMusic();
        audio.PlayClipGlobal(sounds.BRFinalZoneArrival);
        audio.WaitThenPlayMusic(sounds.BattleRoyaleFinalBattleMusic, secondsOfArrival);
    }
    else
        audio.PlayMusicClip(sounds.BattleRoyaleCombatMusic);
}

void BattleRoyaleManager::onClientGainedControlOfCharacter()
{
    GarbageManager::Instance()->DestroyAllGarbageExceedingCount(MaxGarbageToAllowInWaitingRoom);
    MultiplayerSpectateManager::Instance()->ExitSpectatorMode();
}

void BattleRoyaleManager::onLevelSpawned()
{
    if (UpgradeUI* screen = UpgradeUI::OfScene())
        screen->Hide();
}

void BattleRoyaleManager::onCharacterKilledClient(Character*)
{
    if (_isLocalPlayerEliminated || !IsProgressAtLeast(FightingStarted) ||
        CharacterTracker::Instance()->IsLocalMultiplayerCharacterAlive())
        return;
    _isLocalPlayerEliminated = true;
    DispatchEvent(GlobalEvents::LocalPlayerEliminatedFromBattleRoyaleMatch);
}

Routine BattleRoyaleManager::playMatchSettledSequence()
{
    constexpr float secondsToSpeech = 2, secondsToScrap = 2, secondsBetweenPieces = 0.1f;
    const CharacterTracker& robots = *CharacterTracker::Instance();
    // The last kill may not have arrived here yet. There is no wait if nobody has won, or if the winner has died since.
    co_await Until([&] { return NobodyWon() || robots.GetNumPlayerCharactersAlive() <= 1; });
    Vector3 scrapHeap;
    if (FirstPersonMover* winner = NobodyWon() ? nullptr : robots.GetFirstLivingPlayerCharacter())
    {
        scrapHeap = winner->Position();
        celebrate(*winner);
    }
    if (const GameUIRoot* panels = GameUIRoot::Instance())
    {
        panels->CurrentlySpectatingUI->Hide();
        panels->EnergyUI->Self().SetActive(false);
    }
    SpeechAudioManager::Instance()->PlaySequence(NobodyWon() ? "BR_NobodyWon" : "BR_VictoryAnnouncement", false,
                                                 secondsToSpeech);

    co_await Seconds(secondsToScrap);
    std::vector<Ref<GarbageTarget>> pieces;
    for (GarbageTarget* piece : GarbageManager::Instance()->GetAllGarbageReadyForCollection())
        pieces.emplace_back(piece);
    for (size_t i = 0; i < pieces.size(); ++i)
    {
        if (pieces[i])
            pieces[i]->Self().SetPosition(scrapHeap + GarbageOffsetFromPlayer +
                                          GarbageOffsetPerGarbage * static_cast<float>(i));
        co_await Seconds(secondsBetweenPieces);
    }
}

void BattleRoyaleManager::celebrate(FirstPersonMover& winner)
{
    const std::string animation = "BattleRoyaleVictory";
    if (winner.GetPlayFabID() == MultiplayerLoginManager::Instance()->GetLocalPlayFabID())
        DispatchEvent(GlobalEvents::LocalPlayerWonBattleRotyaleMatch);
    else
    {
        MultiplayerSpectateManager& spectator = *MultiplayerSpectateManager::Instance();
        spectator.EnterSpectatorMode();
        spectator.SpectatePlayerIfNotNull(winner.GetPlayFabID());
    }
    winner.PlayCameraAnimation(animation, 0.35f);
    winner.PlayVictoryAnimation(animation);
    winner.ResetRidingCharacterInputs();
    Object& light = App::Current().World.Instantiate(*WinSpotlightTemplate, Placement(winner.Self()));
    light.SetLocalPose({}, {});
    light.SetLocalScale({1, 1, 1});
}

} // namespace tarnwick
