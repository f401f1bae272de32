/*
 * Prepares playtests and other players' levels for the game. A playtest is set before a scene
 * change, waits in a record that outlives the scene, and is started afterwards as a match or as a
 * game with a single level. Workshop items become level descriptions, one for each difficulty tier
 * of an arena level, and are rebuilt whenever a new list of subscriptions arrives. While playing,
 * OnFrame also lets the player skip a level, which replaces it at once and brings the players back
 * to the upgrade room where needed.
 */
#include "editor/WorkshopLevelManager.h"
#include "ai/CharacterTracker.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "editor/LevelEditorPlaytestSpawnpoint.h"
#include "editor/SteamWorkshopItem.h"
#include "editor/WorkshopService.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "flow/ArenaLiftManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "flow/run/StartUp.h"
#include "level/document/LevelEditorDataManager.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "presentation/arena/ArenaCameraManager.h"
#include "robot/character/FirstPersonMover.h"
#include "story/garbage/GarbageManager.h"
#include "twitch/TwitchEnemySpawnManager.h"
#include "ui/AnalyticsManager.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
/// Kept from one scene to the next.
struct WaitingPlaytest
{
    // An empty Folder means that no playtest is waiting. SourcePath is the level being edited,
    // where a victory is recorded, while Folder holds the copy that is played.
    std::string Folder, SourcePath;
    int DifficultyIndex = -1;
    /// The folder of the latest playtest. It is deleted when the next one is set.
    std::string OldFolder;
};

WaitingPlaytest& waiting() { return App::Current().Kept<WaitingPlaytest>(); }

std::string documentIn(const std::string& folder) { return folder + "/LevelData.json"; }

// Leaves out None, which stands for a tag that names no tier.
constexpr DifficultyTier allTiers[] = {DifficultyTier::Bronze,  DifficultyTier::Silver,   DifficultyTier::Gold,
                                       DifficultyTier::Diamond, DifficultyTier::Titanium, DifficultyTier::Uranium,
                                       DifficultyTier::Insanium};

void removeFrom(LevelList& levels, const LevelDescription& level)
{
    // Compares addresses, not ids, so the item's entries for other tiers stay. The level itself is
    // not read, because erasing may destroy it.
    std::erase_if(levels, [&](const auto& known) { return known.get() == &level; });
}
} // namespace

void WorkshopLevelManager::Describe(TypeOf<WorkshopLevelManager>& type)
{
    type.Field("PlaytestDisabledUpgrades", &WorkshopLevelManager::PlaytestDisabledUpgrades);
    type.Field("WorkshopSiteAddress", &WorkshopLevelManager::WorkshopSiteAddress);
}

// --- Playtests ---

void WorkshopLevelManager::SetAfterSceneLoadPlaytestPath(const std::string& path, int index,
                                                         const std::string& originalLevelSourcePath)
{
    // Playing the same folder again must not delete it. The deletion comes before the assignment,
    // which overwrites OldFolder.
    if (const std::string& old = waiting().OldFolder; !old.empty() && old != path)
        Files::Delete(old);
    waiting() = {.Folder = path, .SourcePath = originalLevelSourcePath, .DifficultyIndex = index, .OldFolder = path};
}

bool WorkshopLevelManager::HasAfterSceneLoadPlaytest() const { return !waiting().Folder.empty(); }

void WorkshopLevelManager::StartAfterSceneLoadPlaytest() { startPlaytest(waiting().Folder); }

// Clears only the folder. The source path and the index are still needed by MarkPlaytestComplete,
// and OldFolder by the next playtest.
void WorkshopLevelManager::ClearPlaytestData() { waiting().Folder.clear(); }

int WorkshopLevelManager::GetPlaytestDifficultyIndex() const { return waiting().DifficultyIndex; }

// Works only while the folder is set, that is, before ClearPlaytestData.
std::string WorkshopLevelManager::LoadLevelJSONForLevelPlaytest() const
{
    return Files::ReadText(documentIn(waiting().Folder));
}

void WorkshopLevelManager::startPlaytest(const std::string& folder)
{
    std::shared_ptr<LevelEditorLevelData> document;
    try
    {
        document = LevelManager::LoadLevelEditorLevelData(documentIn(folder));
    }
    catch (const std::runtime_error& error) // the cache may have been emptied
    {
        TheLog().Warning(error.what());
    }
    // An index of -1 turns into the largest size_t and so fails the range check below, without a
    // test of its own.
    const auto index = static_cast<size_t>(GetPlaytestDifficultyIndex());
    if (!document || index >= document->DifficultyConfigurations.size())
    {
        ClearPlaytestData(); // otherwise the next scene would try it again
        return StartUp::ReturnToTitleScreenWithMessage(StartUp::LevelCouldNotLoad);
    }
    _isPlaytestActive = true;
    // Leaves the playtest data in place, because LoadLevelJSONForLevelPlaytest reads the folder
    // later.
    if (document->LevelType == LevelType::LastBotStanding)
        // The server asks for the document once the players are there.
        return MultiplayerMatchmakingManager::Instance()->FindAndJoinMatch(
            {.GameType = GameRequestType::BattleRoyaleInviteCodeCreate});
    // The only level of this game. Its tier comes from the chosen configuration, not from a tag.
    _levelsForPlaytest = {std::make_shared<LevelDescription>(
        LevelDescription{.LevelID = PlaytestLevelID,
                         .LevelJSONPath = documentIn(folder),
                         .DifficultyTier = document->DifficultyConfigurations[index].DifficultyTier})};
    GameFlowManager::Instance()->StartLevelEditorPlaytestGame();
    // StartAfterSceneLoadPlaytest passes the waiting folder by reference, so this also empties
    // `folder`. Nothing may use it afterwards.
    ClearPlaytestData();
}

// Returns the first activated point, or null if there is none or no playtest is running, in which
// case nothing is overridden.
Object* WorkshopLevelManager::GetPlaytestOverrideSpawnPoint() const
{
    if (_isPlaytestActive)
        for (const LevelEditorPlaytestSpawnpoint* point :
             App::Current().World.All<LevelEditorPlaytestSpawnpoint>(Look::Everywhere))
            if (point->IsActivated)
                return &point->Self();
    return nullptr;
}

bool WorkshopLevelManager::PlaytestDisablesUpgrade(const UpgradeDescription& upgradeDescription) const
{
    return std::ranges::any_of(PlaytestDisabledUpgrades, [&](const UpgradeTypeAndLevel& disabled)
                               { return UpgradeManager::UpgradesMatch(disabled, upgradeDescription); });
}

void WorkshopLevelManager::MarkPlaytestComplete() const
{
    const auto& [folder, source, index, oldFolder] = waiting();
    const LevelEditorDataManager& levels = *LevelEditorDataManager::Instance();
    try
    {
        // Loads the source again, so that edits stored there since the playtest began are kept.
        const auto level = levels.LoadLevelData(source);
        // `at` throws std::out_of_range if the configuration no longer exists. That is not a
        // std::runtime_error, so the handler has to catch std::exception.
        level->DifficultyConfigurations.at(static_cast<size_t>(index)).SetBeaten();
        levels.SaveLevelData(source, *level);
    }
    catch (const std::exception& error) // the level has been removed in the meantime
    {
        TheLog().Warning("Cannot record that the playtest of " + source + " was won: " + error.what());
    }
}

// --- Levels by other players ---

void WorkshopLevelManager::WatchAndLoadWorkshopLevels()
{
    WorkshopService::Current().WatchLevels({this, &WorkshopLevelManager::LoadWorkshopLevels});
}

// Expects the complete list of subscriptions and rebuilds everything from it. If A was known and
// only B arrives, B becomes the endless level and A moves to the unsubscribed ones.
void WorkshopLevelManager::LoadWorkshopLevels(const std::vector<std::shared_ptr<SteamWorkshopItem>>& subscribed)
{
    // A run may still be in a level that is no longer subscribed, and finds it by its id.
    _unsubscribedEndlessWorkshopLevels = GetAllWorkShopEndlessLevelsIncludingUnsubscribed();
    _endlessWorkshopLevels.clear();
    _battleRoyaleLevels.clear();
    for (const std::shared_ptr<SteamWorkshopItem>& item : subscribed)
    {
        // Without a folder there is no document to load.
        if (item->Folder.empty())
            continue;
        LevelDescription level{.LevelID = "workshop-" + std::to_string(item->WorkshopItemID),
                               .LevelJSONPath = documentIn(item->Folder),
                               .WorkshopItem = item};
        // Kept apart because LevelID is overwritten for each tier. Otherwise the second tier's id
        // would also contain the first.
        const std::string id = level.LevelID;
        // These items get one entry without a tier and stay out of the endless levels, even if
        // they also have a tier as a tag.
        if (item->ContainsTag(SteamWorkshopItemTag::LastBotStandingLevel))
            _battleRoyaleLevels.push_back(std::make_shared<LevelDescription>(level));
        else
            for (const DifficultyTier tier : allTiers)
                if (ContainsDifficultyTier(item->Tags, tier))
                {
                    // Item 42 tagged with two tiers gives two entries, each with "workshop-42-"
                    // and the name of its tier as the id. An item without any tier gives none.
                    level.LevelID = id + "-" + EnumName(tier);
                    level.DifficultyTier = tier;
                    _endlessWorkshopLevels.push_back(std::make_shared<LevelDescription>(level));
                }
    }
    // Drops the old entries that were loaded again, or they would be listed twice. Ids are
    // compared because each load creates new objects.
    std::erase_if(_unsubscribedEndlessWorkshopLevels, [&](const auto& old)
                  { return std::ranges::count(_endlessWorkshopLevels, old->LevelID, &LevelDescription::LevelID) > 0; });
    DispatchEvent(GlobalEvents::BattleRoyaleWorkshopItemsRefreshed);
}

// Returns a copy, which a later reload does not change. Subscribed levels come first.
LevelList WorkshopLevelManager::GetAllWorkShopEndlessLevelsIncludingUnsubscribed() const
{
    LevelList levels = _endlessWorkshopLevels;
    levels.insert(levels.end(), _unsubscribedEndlessWorkshopLevels.begin(), _unsubscribedEndlessWorkshopLevels.end());
    return levels;
}

void WorkshopLevelManager::RemoveEndlessWorkshopLevelDueToVersionIncompatible(const LevelDescription& levelDescription)
{
    removeFrom(_endlessWorkshopLevels, levelDescription);
}

void WorkshopLevelManager::RemoveWorkshopLevelDueToNoEnemies(const LevelDescription& levelDescription)
{
    const SteamWorkshopItem* item = levelDescription.WorkshopItem.get();
    AnalyticsManager::Instance()->LogNonCrashingError("NoEnemiesInLevel", item ? std::to_string(item->WorkshopItemID)
                                                                               : levelDescription.LevelID);
    // Comes after the logging, because the list may hold the last reference to the description.
    removeFrom(_endlessWorkshopLevels, levelDescription);
}

// Ignores upper and lower case, and returns None for a tag that is not a tier.
DifficultyTier WorkshopLevelManager::TryParseDifficultyFromTag(const std::string& tag)
{
    for (const DifficultyTier tier : allTiers)
        if (EqualIgnoringCase(tag, EnumName(tier)))
            return tier;
    return DifficultyTier::None;
}

bool WorkshopLevelManager::ContainsDifficultyTier(const std::vector<std::string>& tags, DifficultyTier difficultyTier)
{
    return std::ranges::any_of(tags, [&](const std::string& tag) { return IsDifficultyTier(tag, difficultyTier); });
}

std::shared_ptr<SteamWorkshopItem> WorkshopLevelManager::GetCurrentLevelWorkshopItem() const
{
    const LevelDescription* level = LevelManager::Instance()->GetCurrentLevelDescription();
    return level ? level->WorkshopItem : nullptr;
}

std::string WorkshopLevelManager::GetCurrentWorkshopLevelDescription() const
{
    const std::shared_ptr<SteamWorkshopItem> item = GetCurrentLevelWorkshopItem();
    return item ? item->Description : "";
}

void WorkshopLevelManager::OnFrame()
{
    const InputManager* input = InputManager::Instance();
    // An enabled cursor blocks skipping, so the key does nothing while the player is pointing at
    // something.
    if (input && input->GetButtonDown("Skip Level") && !input->IsCursorEnabled() &&
        GameModeManager::CanSkipCurrentLevel())
        SkipCurrentWorkshopLevel();
}

void WorkshopLevelManager::SkipCurrentWorkshopLevel()
{
    LevelManager& levels = *LevelManager::Instance();
    if (levels.IsSpawningCurrentLevel())
        return; // the next level is already being built
    GameFlowManager& game = *GameFlowManager::Instance();
    if (game.HasRoundStarted() || game.HasWonRound())
        game.ResetArenaGameStateBooleans();
    ArenaLiftManager& lift = *ArenaLiftManager::Instance();
    // Read before the lift is moved, since SetToUpgradeRoom can change the answer.
    const bool isOnItsWayUp = lift.IsEnRouteToArena();
    if (lift.GetLiftTarget() != ArenaLiftPosition::StartArea) // from there, the player would not reach the other room
        lift.SetToUpgradeRoom();
    TwitchEnemySpawnManager::Instance()->OnLevelSkippedByPlayer();
    GarbageManager::Instance()->CloseGarbageShute();
    // The old level has to go first, and the next one has to be picked before it can be spawned.
    levels.CleanUpLevelThisFrame();
    levels.PickNextLevel();
    levels.SpawnCurrentLevelNow();
    ArenaCameraManager::Instance()->SetArenaPreviewModeActive(true);
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->MascotVoteUpZap);
    const CharacterTracker& characters = *CharacterTracker::Instance();
    // If all players are below the arena and the lift was not rising, they stay where they are.
    // Otherwise everyone is moved: with one player in the arena and one below, both go to the
    // spawn point, so the group stays together.
    if (isOnItsWayUp || !characters.AreAllPlayersBelowTheArenaFloor())
        for (FirstPersonMover* player : characters.GetAllPlayers())
            player->Self().SetPosition(game.UpgradeRoomSpawnPoint->Position());
    // Sent last, when the new level has been requested and the players are in place.
    DispatchEvent(GlobalEvents::LevelSkippedByPlayer);
}

} // namespace tarnwick
