/*
 * Keeps the state of a duel that all peers read: its progress, its winner and the countdown to the
 * shutdown. On the server, DuelReferee changes it, driven by SimulateOwner, and a change of
 * MatchProgress calls onMatchProgressUpdated, which adapts music, waiting camera, input and HUD.
 * The queries for the UI give neutral answers while the object is detached. The winner is passed
 * on as a string, so NameOfWinner, which produces it, and winner, which resolves it, have to
 * agree.
 */
#include "modes/GameFlow1v1Manager.h"
#include "ai/CharacterTracker.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/base/Text.h"
#include "engine/session/Ascii.h"
#include "engine/session/Session.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "modes/DuelReferee.h"
#include "modes/Multiplayer1v1CustomGameManager.h"
#include "modes/Multiplayer1v1DialogueManager.h"
#include "modes/WaitingWords.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "online/matchmaking/MatchmakingTypes.h"
#include "robot/character/FirstPersonMover.h"
#include "ui/GameUIRoot.h"
#include "ui/match/Multiplayer1v1UI.h"
#include "ui/online/MultiplayerConnectingScreen.h"
#include "ui/online/MultiplayerInviteCodeUI.h"
#include "ui/upgrades/UpgradeUI.h"
#include "ui/widgets/MenuHelpers.h"
#include <cmath>

namespace tarnwick
{

GameFlow1v1Manager::GameFlow1v1Manager() : _referee(std::make_unique<DuelReferee>(*this)) {}
GameFlow1v1Manager::~GameFlow1v1Manager() = default;

void GameFlow1v1Manager::Describe(TypeOf<GameFlow1v1Manager>& type)
{
    using T = GameFlow1v1Manager;
    // With 0, an empty arena would count as complete, and the referee would start a duel without
    // players.
    type.Field("RequiredPlayers", &T::RequiredPlayers).AtLeast(1);
    type.Field("WaitingCameraTemplate", &T::WaitingCameraTemplate);
    type.Field("StartUpgrades", &T::StartUpgrades);
    type.Field("TimeToWaitBeforeRespawn", &T::TimeToWaitBeforeRespawn).AtLeast(0);
    type.Field("WaitBeforeEndMusic", &T::WaitBeforeEndMusic).AtLeast(0);
    type.Field("MaxTimeToHangAroundAfterSettled", &T::MaxTimeToHangAroundAfterSettled).AtLeast(0);
    type.Field("TimeToShowAutoShutDownLabel", &T::TimeToShowAutoShutDownLabel).AtLeast(0);
}

// --- Progress ---

bool GameFlow1v1Manager::IsProgress(MatchProgress1v1 matchProgress) const
{
    // False while detached, whatever the argument. A negated call therefore does not prove that
    // the state can be read.
    return !IsDetached() && State()->MatchProgress.As<MatchProgress1v1>() == matchProgress;
}

bool GameFlow1v1Manager::IsProgressUpTo(MatchProgress1v1 matchProgress) const
{
    return !IsDetached() && State()->MatchProgress.As<MatchProgress1v1>() <= matchProgress;
}

bool GameFlow1v1Manager::IsProgressAtLeast(MatchProgress1v1 matchProgress) const
{
    return !IsDetached() && State()->MatchProgress.As<MatchProgress1v1>() >= matchProgress;
}

void GameFlow1v1Manager::SetProgress(MatchProgress1v1 matchProgress) { State()->MatchProgress = matchProgress; }

bool GameFlow1v1Manager::IsRequiredNumberOfPlayersPresent() const
{
    return MultiplayerPlayerInfoManager::Instance()->GetPlayerCount() >= RequiredPlayers;
}

std::string GameFlow1v1Manager::DescribeWait() const
{
    if (IsProgress(MatchProgress1v1::SelectingUpgrades) || IsProgress(MatchProgress1v1::Fighting))
        return describeOpponentsChoice();
    if (!IsProgress(MatchProgress1v1::NotStarted))
        return {};
    const bool isHost = MultiplayerMatchmakingManager::Instance()->IsLocalPlayerHostOfCustomMatch();
    const MultiplayerInviteCodeUI& invitation = *GameUIRoot::Instance()->MultiplayerInviteCodeUI;
    const std::string other = WaitingWords::NamesOfOthers();
    if (other.empty())
        return Translated(!isHost ? "duelWaiting" : invitation.IsOpen() ? "waitFriend" : "waitFriendAgain");
    if (isHost && invitation.ShouldEnableMouseCursor())
        return Format(Translated("waitStart"), other, Translated("gameRulesStart"));
    // reportStart sets the flag once a duel has begun. A guest who is back in NotStarted after
    // that gets the general text below instead of hearing that the host is choosing rules.
    const GameRequest* request = MultiplayerMatchmakingManager::LastDuelRequest();
    const bool isGuest = request && request->GameType == GameRequestType::DuelInviteCodeJoin;
    if (isGuest && !_hasDispatchedMatchStarted) // until the guest has loaded the level, the host may have chosen
        return MultiplayerMatchManager::Instance()->HasLoadedCurrentLevel() ? WaitingWords::HostChoosesRules() : "";
    return Format(Translated("waitBegins"), other);
}

/// Players also choose upgrades in the middle of a duel, whenever they come back.
std::string GameFlow1v1Manager::describeOpponentsChoice() const
{
    const MultiplayerPlayerInfoManager& players = *MultiplayerPlayerInfoManager::Instance();
    if (!players.HasLocalPlayerConfirmedUpgrades())
        return {};
    // A start time above 0 marks a player who is choosing. The time left is rounded to whole
    // seconds, 12.4 to 12, and held at 0 once it has run out.
    for (MultiplayerPlayerInfoState* player : players.GetPresentPlayerInfoStates())
        if (player != players.GetLocalPlayerInfoState() && player->State()->TimeStartedSelectingUpgrades > 0)
            return Format(Translated("waitUpgrades"), WaitingWords::NameOf(*player),
                          std::max(0L, std::lrint(players.GetTimeLeftToSelectUpgrades(*player->State()))));
    return {};
}

// --- Result ---

const MultiplayerPlayerInfoState* GameFlow1v1Manager::winner() const
{
    const std::string name = State()->WinnerName;
    // WinnerName holds either an ASCII display name or an id, so both are compared. The id also
    // matches if this peer knows other names than the server did, for instance because a record
    // has not arrived yet. Null means that nobody has won or that the winner's record is not known
    // here.
    for (const MultiplayerPlayerInfoState* player : MultiplayerPlayerInfoManager::Instance()->GetAllPlayerInfoStates())
        if (!player->IsDetached() && (player->State()->PlayFabID == name || NameOfWinner(*player) == name))
            return player;
    return nullptr;
}

// Gives the ASCII display name if it identifies the player, otherwise the id. If two players are
// both called Bolt, the winner is given by id, and so is a player whose name equals Nobody, which
// would otherwise read as a duel without a winner.
std::string GameFlow1v1Manager::NameOfWinner(const MultiplayerPlayerInfoState& player)
{
    const std::string name = ToAscii(player.State()->DisplayName);
    bool isHisAlone = name != Nobody;
    for (const MultiplayerPlayerInfoState* other : MultiplayerPlayerInfoManager::Instance()->GetAllPlayerInfoStates())
        if (other != &player && !other->IsDetached() && ToAscii(other->State()->DisplayName) == name)
            isHisAlone = false;
    return isHisAlone ? name : player.State()->PlayFabID.Get();
}

std::string GameFlow1v1Manager::GetWinnerName() const
{
    // There are three kinds of answer: the display name as the player wrote it, the translated
    // Nobody, or an empty string while the winner cannot be matched to a record. playResultMusic
    // waits for as long as it is empty.
    if (IsDetached())
        return {};
    if (const MultiplayerPlayerInfoState* player = winner())
        return player->State()->DisplayName;
    return NobodyWon() ? Translated(Nobody) : std::string();
}

bool GameFlow1v1Manager::IsLocalPlayerTheWinner() const
{
    const MultiplayerPlayerInfoState* local = MultiplayerPlayerInfoManager::Instance()->GetLocalPlayerInfoState();
    // Without the check of local, a missing local record and a missing winner would both be null
    // and compare equal.
    return !IsDetached() && local && !local->IsDetached() && winner() == local;
}

float GameFlow1v1Manager::GetTimeLeftToAutoExit() const
{
    return IsDetached() ? 0 : std::max(0.0f, State()->TimeUntilAutoShutDown.Get());
}

bool GameFlow1v1Manager::ShouldShowAutoShutDownMessage() const
{
    // Until a duel is settled, the referee leaves the value at MaxTimeToHangAroundAfterSettled, so
    // that must not be below TimeToShowAutoShutDownLabel if this is to be false until then. The
    // countdown runs in whole seconds: with a limit of 10, this turns true at 9.
    return !IsDetached() && State()->TimeUntilAutoShutDown < TimeToShowAutoShutDownLabel;
}

// --- All peers ---

void GameFlow1v1Manager::Attached()
{
    State()->MatchProgress.AddCallback(this, &GameFlow1v1Manager::onMatchProgressUpdated);
    GameUIRoot* panels = GameUIRoot::Instance();
    if (panels)
        panels->MultiplayerConnectingScreen->Hide();
    if (TheSession().IsServer())
        return _referee->Begin();
    if (panels)
        panels->Multiplayer1v1UI->Show();
    // Done here as well as on each change of progress, so that someone who joins in the middle of
    // a duel gets the right camera and music at once.
    refreshWaitingCamera();
    refreshMusic();
}

void GameFlow1v1Manager::SimulateOwner() { _referee->Advance(); }

void GameFlow1v1Manager::onMatchProgressUpdated()
{
    refreshMusic();
    refreshWaitingCamera();
    if (IsMatchSettled())
        for (const Ref<Character>& robot : CharacterTracker::Instance()->GetAllLivingCharacters())
            robot->DisableInput();
    const bool hasStarted = !IsProgress(MatchProgress1v1::NotStarted);
    if (TheSession().IsServer() && hasStarted)
        Multiplayer1v1DialogueManager::Instance()->OnMultiplayerMatchStartedServer();
    if (GameUIRoot* panels = GameUIRoot::Instance())
    {
        panels->SetPlayerHUDVisible(hasStarted && !IsMatchSettled());
        if ((!hasStarted || IsMatchSettled()) && panels->UpgradeUI->IsVisible())
            panels->UpgradeUI->Hide(); // it may still be open if the opponent has left
    }
    // Either phase counts as the start, since a peer may join when the first choice of upgrades is
    // already over.
    if (IsProgress(MatchProgress1v1::Fighting) || IsProgress(MatchProgress1v1::SelectingUpgrades))
        reportStart();
    DispatchEvent(GlobalEvents::Multiplayer1v1GameProgressUpdated);
}

void GameFlow1v1Manager::refreshMusic()
{
    if (!TheSession().IsClient())
        return;
    // The result routine may still be waiting for the winner's record. If it were not stopped, it
    // could cut into the music of the next duel.
    _resultMusic.Stop();
    AudioManager& audio = *AudioManager::Instance();
    if (IsProgress(MatchProgress1v1::NotStarted))
        audio.PlayMusicClip(AudioLibrary::Instance()->MultiplayerIntroMusic);
    else if (!IsMatchSettled())
        audio.PlayCombatMusic();
    else
        _resultMusic = Start(playResultMusic());
}

Routine GameFlow1v1Manager::playResultMusic()
{
    AudioManager& audio = *AudioManager::Instance();
    const AudioLibrary& sounds = *AudioLibrary::Instance();
    // If a player comes back after the end, the records arrive later than the result.
    co_await Until([this] { return !GetWinnerName().empty(); });
    // Asked only after the wait, because a winner who is not yet known would count as a defeat. If
    // nobody has won, everyone hears the defeat sounds.
    const bool hasWon = IsLocalPlayerTheWinner();
    audio.StopMusic();
    audio.PlayClipGlobal(hasWon ? sounds.RoundVictory : sounds.RoundDefeat);
    audio.WaitThenPlayMusic(hasWon ? sounds.MultiplayerVictoryMusic : sounds.MultiplayerDefeatMusic,
                            WaitBeforeEndMusic);
    if (FirstPersonMover* robot = CharacterTracker::Instance()->GetPlayerRobot(); robot && robot->IsAlive())
        robot->SetCameraCinematicRotationSpeed(20);
}

void GameFlow1v1Manager::refreshWaitingCamera()
{
    if (!TheSession().IsClient())
        return;
    if (!IsProgress(MatchProgress1v1::NotStarted))
    {
        if (_waitingCamera)
            _waitingCamera->Destroy();
        // Reset so that a return to NotStarted, when an opponent leaves or a rematch begins,
        // creates a new camera.
        _waitingCamera = nullptr;
    }
    else if (!_waitingCamera && WaitingCameraTemplate)
        _waitingCamera = App::Current().World.Instantiate(*WaitingCameraTemplate);
}

void GameFlow1v1Manager::reportStart()
{
    // The flag is set on the server too and is not reset here, so a client reports one start,
    // however many duels follow on this object.
    if (std::exchange(_hasDispatchedMatchStarted, true) || !TheSession().IsClient())
        return;
    Node body = Node::MakeRecord();
    body.Add("timeSinceStart",
             Node::OfFloat(MultiplayerMatchmakingManager::Instance()->GetTimeSinceStartMatchmaking()));
    body.Add("matchProgress", Node::Of(int64_t{State()->MatchProgress.Get()}));
    Matchmaking::WritePlayerEvent("match_started", std::move(body));
}

// --- The server ---

void GameFlow1v1Manager::OnClientWantsToPlayAgain(const std::string& playFabID)
{
    _referee->OnWantsToPlayAgain(playFabID);
}

void GameFlow1v1Manager::initializePlayerInfoState(MultiplayerPlayerInfoState& playerInfoState)
{
    if (!TheSession().IsServer() || playerInfoState.IsDetached())
        return;
    const Multiplayer1v1CustomGameManager& rules = *Multiplayer1v1CustomGameManager::Instance();
    PlayerInfoState& record = *playerInfoState.State();
    record.NumClones = rules.GetStartClones();
    record.SkillPoints = rules.GetStartSkillPoints();
    // With 0 points there is nothing to choose, so the player counts as confirmed at once, and
    // buildRobotsOnceChosen waits only for the robot.
    record.HasConfirmedUpgrades = rules.GetStartSkillPoints() == 0;
    // Built from nothing instead of extending the old collection, so that upgrades from an earlier
    // duel are gone.
    auto upgrades = std::make_shared<UpgradeCollectionToken>();
    for (const UpgradeTypeAndLevel& upgrade : StartUpgrades)
        upgrades->UpgradeCollection[upgrade.UpgradeType] = upgrade.Level;
    record.Upgrades = std::shared_ptr<const UpgradeCollectionToken>(std::move(upgrades));
}

} // namespace tarnwick
