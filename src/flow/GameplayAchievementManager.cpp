/*
 * Keeps one progress number per achievement id, decides when an achievement counts as newly
 * completed, and tells Steam and the rest of the game about it. Initialize has to run first: it
 * loads the saved numbers, starts monitoring what is still incomplete and builds the id lookup.
 * Progress then comes in through SetAchievementProgress, which changes _data at once but leaves
 * saving and the end of monitoring to the next OnFrame. OnFrame also runs a single delayed
 * migration of older achievements. Lookups by id use the dictionary, while the remaining queries
 * walk Achievements or the list of new ids.
 */
#include "flow/GameplayAchievementManager.h"
#include "core/foundation/ExperimentalBranchManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/persistence/DataRepository.h"
#include "flow/GameModeManager.h"
#include "flow/achievements/AchievementKinds.h"
#include "flow/records/MetagameProgressManager.h"
#include "online/SteamAchievementsManager.h"
#include "ui/widgets/MenuHelpers.h"
#include <ranges>

namespace tarnwick
{

namespace
{
// The old file holds just the progress dictionary, the new one a whole GameplayAchievementsData.
// The old name is used for reading in load and nowhere else.
constexpr std::string_view fileName = "GameplayAchievementsData", oldFileName = "GameplayAchievements";
} // namespace

void GameplayAchievementsData::Describe(TypeOf<GameplayAchievementsData>& type)
{
    type.Field("ProgressDictionary", &GameplayAchievementsData::ProgressDictionary);
    type.Field("NewAchievements", &GameplayAchievementsData::NewAchievements);
}

void GameplayAchievementManager::Describe(TypeOf<GameplayAchievementManager>& type)
{
    type.Field("Achievements", &GameplayAchievementManager::Achievements);
}

// Prefers the new file. Without it, the old progress is taken over and saved under the new name
// straight away, so the next start finds the new file and skips the conversion. If neither can be
// read, an empty record is saved.
void GameplayAchievementManager::load()
{
    DataRepository& store = *DataRepository::Instance();
    if (store.TryLoad(fileName, _data))
        return;
    // Clears whatever a failed read may have left behind, so that the old progress is not mixed
    // with it and no achievement starts as new.
    _data = {};
    store.TryLoad(oldFileName, _data.ProgressDictionary);
    store.Save(_data, fileName);
}

void GameplayAchievementManager::Initialize()
{
    // A list that was filled in beforehand wins; the search below this object is only the
    // fallback.
    if (Achievements.empty())
        for (GameplayAchievement* achievement : Self().AllBelow<GameplayAchievement>(Look::Everywhere))
            Achievements.emplace_back(achievement);
    // Must come before the loop, because IsComplete decides there which achievements still need
    // monitoring, and it needs the saved progress.
    load();
    // Set before the loop, so an achievement that calls GetAchievement while initialising does not
    // cause a throw. It gets null for ids that the loop has not reached yet.
    _isInitialized = true;
    for (const Ref<GameplayAchievement>& achievement : Achievements)
    {
        achievement->Initialize();
        if (!achievement->IsComplete())
            achievement->InitializeMonitoring();
        // If two achievements share an id, the later one replaces the earlier one in the lookup,
        // though both stay in Achievements.
        _idToAchievementDictionary[achievement->AchievementID] = achievement;
    }
    // Arms the timer for OnFrame. If Now is 10 here, migrate runs in the first frame in which Now
    // is greater than 12.
    _timeToMigrateOldAchievements = Time().Now + 2;
}

void GameplayAchievementManager::OnDestroyed()
{
    // Also reaches achievements whose monitoring never started or has already ended, so
    // StopMonitoring must accept such calls.
    for (const Ref<GameplayAchievement>& achievement : Achievements)
        if (achievement)
            achievement->StopMonitoring();
}

// --- Progress ---

int GameplayAchievementManager::GetProgress(const std::string& achievementID) const
{
    const auto found = _data.ProgressDictionary.find(achievementID);
    return found == _data.ProgressDictionary.end() ? 0 : found->second;
}

// Stores the number as given, then announces the completion if this call is the one that caused
// it. In modes without tracking, nothing is stored or announced.
void GameplayAchievementManager::SetAchievementProgress(GameplayAchievement& achievement, int progress,
                                                        bool silentCompletion)
{
    if (!GameModeManager::SupportsAchievementTracking())
        return;
    // Read before the new number is stored; afterwards the old state could no longer be told apart
    // from the new one.
    const bool wasComplete = achievement.IsComplete();
    _data.ProgressDictionary[achievement.AchievementID] = progress;
    _needsSaving = true;
    // Lets only the step from incomplete to complete through. For an achievement that is complete
    // at 10, going from 9 to 10 continues, while going from 10 to 11 is saved but not announced
    // again.
    if (wasComplete || !achievement.IsComplete(progress))
        return;
    App::Current().Log.Message("Achievement complete!!! " + achievement.Name);
    // Left to OnFrame, so that StopMonitoring does not run inside the call that reported the
    // progress.
    _achievementsToStopMonitoringNextFrame.emplace_back(achievement);
    _data.NewAchievements.push_back(achievement.AchievementID);
    if (!achievement.SteamAchievementID.empty())
        SteamAchievementsManager::GiveAchievement(achievement.SteamAchievementID);
    // Silent completion suppresses this event alone. The Steam achievement and the entry in
    // NewAchievements are still given.
    if (!silentCompletion)
        DispatchEvent(GlobalEvents::AchievementCompleted);
}

void GameplayAchievementManager::IncreaseAchievementProgress(GameplayAchievement& achievement)
{
    SetAchievementProgress(achievement, GetProgress(achievement.AchievementID) + 1, false);
}

void GameplayAchievementManager::OnFrame()
{
    // The list is emptied before the loop starts, so an achievement that completes during the loop
    // is queued for the following frame instead of changing the list being walked.
    for (const Ref<GameplayAchievement>& achievement : std::exchange(_achievementsToStopMonitoringNextFrame, {}))
        if (achievement)
            achievement->StopMonitoring();
    // Several changes within a frame lead to one save. Changes made by migrate below set the flag
    // again and are written in the next frame.
    if (std::exchange(_needsSaving, false))
        DataRepository::Instance()->Save(_data, fileName);
    if (_timeToMigrateOldAchievements > 0 && Time().Now > _timeToMigrateOldAchievements)
        migrate();
}

// Gives older achievements a chance to complete, then reports the complete ones to Steam,
// including those that were complete before.
void GameplayAchievementManager::migrate()
{
    // A negative time switches the check in OnFrame off, so this runs once for each Initialize.
    _timeToMigrateOldAchievements = -1;
    for (const Ref<GameplayAchievement>& achievement : Achievements)
    {
        if (!achievement->IsComplete())
            achievement->TryMigrateOldAchievementToComplete();
        if (achievement->IsComplete())
            SteamAchievementsManager::GiveAchievement(achievement->SteamAchievementID);
    }
}

// --- Lookups ---

GameplayAchievement* GameplayAchievementManager::GetAchievement(const std::string& achievementID) const
{
    // Throwing keeps a call that comes too early apart from an unknown id, which gives null below.
    if (!_isInitialized)
        throw std::logic_error(" is null; check if initializeAchievementMonitoring is called before calling this "
                               "fuction\nThis error might happen if on consoles we need to wait for console's "
                               "achievements before calling a system.");
    const auto found = _idToAchievementDictionary.find(achievementID);
    return found == _idToAchievementDictionary.end() ? nullptr : found->second.Get();
}

bool GameplayAchievementManager::HasUnlockedAchievement(const std::string& achievementID) const
{
    const GameplayAchievement* achievement = GetAchievement(achievementID);
    return achievement && achievement->IsComplete();
}

std::string GameplayAchievementManager::GetAchievementName(const std::string& achievementID) const
{
    const GameplayAchievement* achievement = GetAchievement(achievementID);
    return achievement ? Translated(achievement->Name) : std::string();
}

// Finds the achievement whether or not it is complete. It does not use the id lookup, so it also
// works before Initialize if Achievements is already filled.
GameplayAchievement* GameplayAchievementManager::GetCompleteChallengeAchievement(const std::string& challengeID) const
{
    for (const Ref<GameplayAchievement>& achievement : Achievements)
        if (auto* one = dynamic_cast<CompleteChallengeAchievement*>(achievement.Get());
            one && one->ChallengeID == challengeID)
            return one;
    return nullptr;
}

std::vector<GameplayAchievement*> GameplayAchievementManager::GetAllAchievements() const
{
    const ExperimentalBranchManager* branch = ExperimentalBranchManager::Instance();
    // Without a branch manager, achievements that wait for chapter 5 stay hidden.
    const bool showsChapter5 = branch && branch->ShowChapter5;
    std::vector<GameplayAchievement*> all;
    for (const Ref<GameplayAchievement>& achievement : Achievements)
        if (showsChapter5 || !achievement->IsHiddenUntilChapter5Released)
            all.push_back(achievement);
    return all;
}

// Counts only what GetAllAchievements shows. With 20 achievements, 4 of them hidden and 8 of the
// others complete, the result is 8 / 16 = 0.5. An empty list gives 0 instead of dividing by zero.
float GameplayAchievementManager::GetFractionOfAchievementsCompleted() const
{
    const std::vector<GameplayAchievement*> all = GetAllAchievements();
    if (all.empty())
        return 0;
    const auto done = std::ranges::count_if(all, [](const GameplayAchievement* one) { return one->IsComplete(); });
    return static_cast<float>(done) / static_cast<float>(all.size());
}

void GameplayAchievementManager::ClearNewAchievementID(const std::string& newAchievementID)
{
    const auto found = std::ranges::find(_data.NewAchievements, newAchievementID);
    if (found != _data.NewAchievements.end())
        _data.NewAchievements.erase(found);
    _needsSaving = true;
}

bool GameplayAchievementManager::HasNewAchievementsWithIndexLowerThan(int achievementCount) const
{
    // A count beyond the end covers the whole list, but it must not be negative. Positions are
    // those in Achievements, which includes entries that GetAllAchievements leaves out.
    return std::ranges::any_of(Achievements | std::views::take(achievementCount),
                               [](const Ref<GameplayAchievement>& one) { return one->IsAchievementNew(); });
}

bool GameplayAchievementManager::IsAchievementNew(const std::string& achievementID) const
{
    return std::ranges::find(_data.NewAchievements, achievementID) != _data.NewAchievements.end();
}

void GameplayAchievementManager::TryUnlockChapter5Insane()
{
    for (const Ref<GameplayAchievement>& achievement : Achievements)
        if (auto* one = dynamic_cast<BeatStoryChaperOnDifficultyAchievement*>(achievement.Get());
            one && one->TriggerForMetagameProgress == MetagameProgress::P12_DefeatedStoryMode &&
            one->TargetDifficulty == DifficultyLevel::Insane)
        {
            if (one->IsDeserved())
                one->CompleteThisAchievement();
            // Returns even if the achievement is not deserved yet; the exception below is meant
            // for a list that lacks it.
            return;
        }
    throw std::logic_error(
        "[GameplayAchievementManager] beatChap5OnInsane is not found double check if AchievementID is correct");
}

void GameplayAchievementManager::CompleteAllAchievements()
{
    for (const Ref<GameplayAchievement>& achievement : Achievements)
        achievement->CompleteThisAchievement();
}

void GameplayAchievementManager::CompleteNextAchievement()
{
    // Completes the first incomplete achievement in list order and stops. Does nothing if all are
    // complete.
    for (const Ref<GameplayAchievement>& achievement : Achievements)
        if (!achievement->IsComplete())
            return achievement->CompleteThisAchievement();
}

} // namespace tarnwick
