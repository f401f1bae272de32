/*
 * Lets the chat vote on the enemies of a level before the round begins. Once OpenBeforeRounds has
 * been called, each level spawned in Twitch mode starts a routine that waits for the streamer and
 * then shows the panel. The panel builds a lettered option for each kind of enemy and listens to
 * the chat; a message that equals a letter assigns the viewer's name to that option. The continue
 * button takes the vote down and tells the TwitchManager.
 */
#include "ui/twitch/TwitchEnemyVoteUI.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Rectangle.h"
#include "flow/ArenaLiftManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "presentation/arena/ArenaCameraManager.h"
#include "robot/character/FirstPersonMover.h"
#include "twitch/TwitchChatClient.h"
#include "twitch/TwitchEnemySpawnManager.h"
#include "twitch/TwitchManager.h"
#include "ui/GameUIRoot.h"
#include "ui/twitch/TwitchEnemyVoteDisplay.h"
#include "ui/twitch/TwitchUsernameDisplay.h"

namespace tarnwick
{

namespace
{
bool isRoundAboutToBegin() { return ArenaLiftManager::Instance()->GetLiftTarget() == ArenaLiftPosition::Arena; }

/// The vote borrows the camera, so nothing else may have it, such as the upgrade robot at work.
bool isStreamerReady()
{
    const FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot();
    return player && player->IsAlive() && player->IsPlayerInputEnabled() && !player->HasLentCamera() &&
           !InputManager::Instance()->IsCursorEnabled();
}

/// The enemies from the level list, or else those in the arena, or else those that will be flown in.
std::vector<EnemyCount> enemiesOfLevel()
{
    const LevelDescription* level = LevelManager::Instance()->GetCurrentLevelDescription();
    if (level && !level->EnemyCounts.empty())
        return level->EnemyCounts;
    std::vector<EnemyCount> kinds;
    // Counts the characters by type: two of one type and one of another give two entries, with
    // counts 2 and 1, in the order in which the types first appear.
    for (const Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
    {
        const auto known = std::ranges::find(kinds, enemy->CharacterType, &EnemyCount::EnemyType);
        if (known == kinds.end())
            kinds.push_back({enemy->CharacterType, 1});
        else
            ++known->Count;
    }
    return kinds.empty() ? TwitchEnemySpawnManager::Instance()->PlanFight() : kinds;
}
} // namespace

void TwitchEnemyVoteUI::Describe(TypeOf<TwitchEnemyVoteUI>& type)
{
    using T = TwitchEnemyVoteUI;
    type.Base<GamePanel>();
    type.Field("VoteLetters", &T::VoteLetters);
    type.Field("VoteDisplayTemplate", &T::VoteDisplayTemplate);
    type.Field("SmallVoteDisplayTemplate", &T::SmallVoteDisplayTemplate);
    type.Field("UsernameTemplate", &T::UsernameTemplate);
    type.Field("VoteDisplayContainer", &T::VoteDisplayContainer);
    type.Field("UsernameDisplaysContainer", &T::UsernameDisplaysContainer);
    type.Field("UsernameSpawnPosition", &T::UsernameSpawnPosition);
    type.Method("OnContinueButtonClicked", &T::OnContinueButtonClicked);
}

// --- When it opens ---

void TwitchEnemyVoteUI::OpenBeforeRounds()
{
    if (!std::exchange(_opensBeforeRounds, true))
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelSpawned, this,
                                                         &TwitchEnemyVoteUI::onLevelSpawned);
}

void TwitchEnemyVoteUI::onLevelSpawned()
{
    // Stopped before the mode is checked, so that a wait left over from the previous level ends in
    // any mode. The new wait runs on the GameFlowManager, not on this panel, which Hide leaves
    // inactive between votes.
    _opening.Stop();
    if (GameModeManager::IsTwitchMode())
        _opening = GameFlowManager::Instance()->Start(openWhenStreamerIsReady());
}

Routine TwitchEnemyVoteUI::openWhenStreamerIsReady()
{
    co_await Seconds(1); // so that the streamer first sees where they are
    co_await Until([] { return isRoundAboutToBegin() || isStreamerReady(); });
    // The wait ends for either of two reasons, so the start of the round is checked again: it
    // rules out a vote even if the streamer is ready.
    if (isRoundAboutToBegin() || enemiesOfLevel().size() < 2) // a single kind leaves nothing to choose
        co_return;
    ArenaCameraManager::Instance()->SetArenaPreviewModeActive(true);
    ArenaCameraManager::Instance()->ReparentPlayerCamera(1);
    Show();
}

// --- The vote ---

void TwitchEnemyVoteUI::Show()
{
    GameUIRoot& root = *GameUIRoot::Instance();
    Self().SetActive(true);
    root.SetPlayerHUDVisible(false);
    VoteDisplayContainer->DestroyChildren();
    UsernameDisplaysContainer->DestroyChildren();
    _displays.clear();
    _usernameDisplays.clear();

    addDisplays(enemiesOfLevel());
    // The flag is set only if there is a chat client, and it keeps a second Show without a Hide
    // from adding the listener twice.
    if (TwitchChatClient* chat = TwitchChatClient::Instance(); chat && !std::exchange(_hasAddedChatListener, true))
        chat->AddChatMessageListener({this, &TwitchEnemyVoteUI::onTwitchChatMessage});
}

void TwitchEnemyVoteUI::addDisplays(const std::vector<EnemyCount>& kinds)
{
    // Kinds beyond the number of letters are left out.
    const int count = static_cast<int>(std::min(kinds.size(), VoteLetters.size()));
    GridLayout& grid = *VoteDisplayContainer->Find<GridLayout>();
    // Rounds up: 5 kinds in 4 columns need (5 + 3) / 4 = 2 rows. At least 1, because the height is
    // divided by it below.
    const int rows = std::max(1, (count + grid.Columns - 1) / grid.Columns);
    const TwitchEnemyVoteDisplay& option = rows == 1 ? *VoteDisplayTemplate : *SmallVoteDisplayTemplate;
    // A container 600 high with 2 rows and options 180 high leaves 600 / 2 - 180 = 120 below each
    // row.
    grid.CellSize = option.Find<Rectangle>()->Size();
    // Below each row is the room for the voters' names.
    grid.Spacing.Y = VoteDisplayContainer->Find<Rectangle>()->Height() / static_cast<float>(rows) - grid.CellSize.Y;
    for (int i = 0; i < count; ++i)
    {
        const auto at = static_cast<size_t>(i);
        TwitchEnemyVoteDisplay& display = App::Current().World.Instantiate(option, Placement(*VoteDisplayContainer));
        // UsernameSpacing.Y has to be negative, as the names run downwards. With 120 of room and a
        // step of -24, 5 names fit; a lower limit set in the template is kept.
        display.MostNamesShown =
            std::min(display.MostNamesShown, static_cast<int>(grid.Spacing.Y / -display.UsernameSpacing.Y));
        display.Populate(VoteLetters[at], kinds[at].EnemyType, kinds[at].Count);
        _displays.emplace_back(display);
    }
}

TwitchEnemyVoteDisplay* TwitchEnemyVoteUI::GetDisplayWithVoteLetter(const std::string& letter) const
{
    // The message has to equal the letter exactly, case included, so ordinary chat gives null.
    const auto found =
        std::ranges::find_if(_displays, [&](const auto& display) { return display->GetVoteLetter() == letter; });
    return found == _displays.end() ? nullptr : found->Get();
}

void TwitchEnemyVoteUI::onTwitchChatMessage(const ChatMessage& message)
{
    TwitchEnemyVoteDisplay* display = GetDisplayWithVoteLetter(message.PlainText);
    // In a test channel, viewers do not know the letters, so any message counts as a random vote.
    if (!display && !TwitchManager::Instance()->OverrideChannelName.empty() && !_displays.empty())
        display = Chance().Pick(_displays);
    if (!display)
        return;
    // The lookup adds an empty entry for a new viewer, which is filled below. Later votes find the
    // same label and assign it again, so a viewer does not get a second one.
    Ref<TwitchUsernameDisplay>& name = _usernameDisplays[message.UserName];
    if (!name)
    {
        name = App::Current().World.Instantiate(*UsernameTemplate, Placement(*UsernameDisplaysContainer));
        name->Find<Rectangle>()->SetPosition(UsernameSpawnPosition->Position());
        name->Populate(message.UserName, message.UserNameColor);
    }
    name->AssignToDisplay(*display);
}

void TwitchEnemyVoteUI::Hide()
{
    // The flag also allows Hide to be called twice, or without a Show.
    if (std::exchange(_hasAddedChatListener, false))
        TwitchChatClient::Instance()->RemoveChatMessageListener({this, &TwitchEnemyVoteUI::onTwitchChatMessage});
    VoteDisplayContainer->DestroyChildren();
    _displays.clear();
    _usernameDisplays.clear();
    Self().SetActive(false);
}

void TwitchEnemyVoteUI::OnContinueButtonClicked()
{
    // Hide does not bring back the HUD that Show turned off, so it is done here. The manager is
    // told last, when the vote has already been taken down.
    GameUIRoot::Instance()->SetPlayerHUDVisible(true);
    Hide();
    TwitchManager::Instance()->OnTwitchEnemyVotingFinished();
}

} // namespace tarnwick
