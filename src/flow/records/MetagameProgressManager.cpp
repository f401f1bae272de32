/*
 * Keeps one record of story progress in memory, loads it at start and writes it to its own file
 * through the DataRepository. Progress moves forward through SetProgress or back to the start of a
 * chapter, while a separate highest value remembers how far the player ever got. Two game events
 * also feed the record: the first level defeated, and each level spawned, which tracks the lowest
 * difficulty of the chapter. Facts and upgrades of escaped humans pass between this record and the
 * current run in GameDataManager. The migration step brings older records and the run into line
 * with the progress, and relies on the game mode being set first.
 */
#include "flow/records/MetagameProgressManager.h"
#include "ai/HumanFactsManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/persistence/DataRepository.h"
#include "core/settings/SettingsManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "flow/records/GameDataManager.h"

namespace tarnwick
{

namespace
{
// Doubles as the key for loading and saving, so a changed name would no longer find existing
// progress.
constexpr const char* fileName = "MetagameData";
}

void MetagameProgressManager::Describe(TypeOf<MetagameProgressManager>& type)
{
    type.Field("StartTransfersInChapter4", &MetagameProgressManager::StartTransfersInChapter4);
}

void MetagameProgressManager::MetagameData::Describe(TypeOf<MetagameData>& type)
{
    type.StoredAs("MetagameProgressManager+MetagameData");
    type.Field("CurrentProgress", &MetagameData::CurrentProgress);
    type.Field("HighestProgressReached", &MetagameData::HighestProgressReached);
    type.Field("NumHumansEscaped", &MetagameData::NumHumansEscaped);
    type.Field("HasBeatenFirstLevelOnce", &MetagameData::HasBeatenFirstLevelOnce);
    type.Field("LastLevelDiedOn", &MetagameData::LastLevelDiedOn);
    type.Field("LastGameModeDiedOn", &MetagameData::LastGameModeDiedOn);
    type.Field("FirstEscapedHumansData", &MetagameData::FirstEscapedHumansData);
    type.Field("SecondEscapedHumansData", &MetagameData::SecondEscapedHumansData);
    type.Field("MinDifficultyLevelForChapter", &MetagameData::MinDifficultyLevelForChapter);
    type.Field("DifficultyLastMeasuredForLevelID", &MetagameData::DifficultyLastMeasuredForLevelID);
}

void MetagameProgressManager::Initialize()
{
    // Starting from defaults means that a player without a stored record begins at P0_None, and
    // the file is created right away.
    _data = {};
    if (!DataRepository::Instance()->TryLoad(fileName, _data))
        saveData();
    GlobalEventManager& events = *GlobalEventManager::Instance();
    // The listener is registered anew on each Initialize, so the flag may be set again in later
    // sessions, which changes nothing.
    events.AddEventListenerOnce(GlobalEvents::LevelDefeated, this, &MetagameProgressManager::onFirstLevelDefeated);
    events.AddEventListener(GlobalEvents::LevelSpawned, this, &MetagameProgressManager::onLevelSpawned);
}

void MetagameProgressManager::saveData() { DataRepository::Instance()->Save(_data, fileName); }

void MetagameProgressManager::SetProgress(MetagameProgress progress)
{
    _data.CurrentProgress = progress;
    // Replaying must not lose what was reached: with a highest value of P7, setting P2 leaves P7
    // in place, so HasBeatChapter3 stays true.
    _data.HighestProgressReached = std::max(_data.HighestProgressReached, progress);
    saveData();
    DispatchEvent(GlobalEvents::CurrentMetagameProgressChanged);
}

void MetagameProgressManager::ResetProgress()
{
    SetProgress(MetagameProgress::P0_None);
    DispatchEvent(GlobalEvents::MetagameDataReset);
}

// Unlike SetProgress, this dispatches no event and leaves the highest progress alone. Clearing the
// measured level makes the next story level start a fresh difficulty minimum.
void MetagameProgressManager::resetTo(MetagameProgress progress)
{
    _data.CurrentProgress = progress;
    _data.DifficultyLastMeasuredForLevelID.reset();
    saveData();
}

void MetagameProgressManager::ResetToStartOfChapter()
{
    using enum MetagameProgress;
    // Runs from the last chapter to the first, so the first match is the chapter the player is in.
    // At P8 the test for P10 fails and P7 matches. P0_None matches any progress, so a reset is
    // certain. A new chapter needs its first value here, in descending order.
    for (const MetagameProgress begin : {P10_ConqueredBattlecruiser, P7_CompletedTowerAssault,
                                         P5_DestroyedAlphaCentauri, P2_FirstHumanEscaped, P0_None})
        if (CurrentProgressHasReached(begin))
            return resetTo(begin);
}

void MetagameProgressManager::SetLastLevelAndGameModeDiedOn(const std::string& levelID, GameMode gameMode)
{
    _data.LastLevelDiedOn = levelID;
    _data.LastGameModeDiedOn = gameMode;
    saveData();
}

void MetagameProgressManager::onFirstLevelDefeated()
{
    _data.HasBeatenFirstLevelOnce = true;
    saveData();
}

// Escaped humans.

void MetagameProgressManager::saveEscaped(EscapedHumanData& human)
{
    GameDataManager& run = *GameDataManager::Instance();
    // The parameter refers to a member of the record, so the save that follows includes the copied
    // facts and upgrades.
    human = {run.GetHumanFacts(), run.GetPlayerUpgradeDictionary()};
    saveData();
}

void MetagameProgressManager::copyToRun(const EscapedHumanData& human)
{
    GameDataManager& run = *GameDataManager::Instance();
    run.SetHumanFacts(human.HumanFacts);
    run.SetUpgradeDictironary(human.Upgrades);
}

void MetagameProgressManager::SetCharacterTypeAndTransfersToStartOfChapter4(EnemyType enemyType)
{
    GameDataManager& run = *GameDataManager::Instance();
    run.SetEnemyTypeOfTransferTarget(enemyType);
    run.SetNumConsciousnessTransfersLeft(StartTransfersInChapter4);
}

// The minimum difficulty of a chapter is set again on its first level. After that it can only decrease.

void MetagameProgressManager::onLevelSpawned()
{
    if (!GameModeManager::Is(GameMode::Story))
        return;
    const DifficultyLevel difficulty = SettingsManager::Instance()->GetStoryDifficultyLevel();
    const std::string level = LevelManager::Instance()->GetLastSpawnedLevelID();
    const std::string measured = _data.DifficultyLastMeasuredForLevelID.value_or("");
    // Respawning the same tagged level does not start anew, so a player who lowers the difficulty
    // there and raises it again for a retry keeps the lower minimum.
    const bool beginsAnew =
        measured.empty() ||
        (measured != level && LevelManager::Instance()->LastSpawnedLevelHasTag(LevelTags::ResetDifficultyTracking));
    if (beginsAnew || difficulty < _data.MinDifficultyLevelForChapter)
        _data.MinDifficultyLevelForChapter = difficulty;
    _data.DifficultyLastMeasuredForLevelID = level;
    saveData();
}

bool MetagameProgressManager::ShouldGiveAchievementForNewlyReachedProgress(DifficultyLevel targetDifficulty,
                                                                           MetagameProgress trigger,
                                                                           const std::string& targetLevelID) const
{
    // The progress must equal the trigger exactly, and the target must still be the last measured
    // level. Ask after the progress has been set and before another story level spawns, because
    // that spawn replaces the measured level.
    return _data.MinDifficultyLevelForChapter >= targetDifficulty && _data.CurrentProgress == trigger &&
           _data.DifficultyLastMeasuredForLevelID == targetLevelID;
}

std::string MetagameProgressManager::GetLevelIntroOverrideForCurrentLevel() const
{
    constexpr MetagameProgress arrival = MetagameProgress::P1_EmperorArrived;
    // Once the arrival has been reached, replaying its level plays the usual intro.
    if (!GameModeManager::Is(GameMode::Story) || _data.CurrentProgress >= arrival)
        return "";
    const LevelDescription* level = LevelManager::Instance()->GetCurrentLevelDescription();
    return level && level->ProgressTrigger == arrival ? "EmperorArrivesLevelIntro" : "";
}

void MetagameProgressManager::MigrateMetagameProgressFromOldVersions()
{
    using enum MetagameProgress;
    GameFlowManager& game = *GameFlowManager::Instance();
    _data.HighestProgressReached = std::max(_data.HighestProgressReached, _data.CurrentProgress);
    if (_data.NumHumansEscaped > 0 && _data.CurrentProgress < P2_FirstHumanEscaped)
    {
        // Clearing the old counter keeps this conversion from running again if the player later
        // goes back to chapter 1.
        _data.NumHumansEscaped = 0;
        _data.CurrentProgress = P2_FirstHumanEscaped;
        saveData();
        game.ResetGameDataToStart();
    }

    auto ensureEscaped = [](EscapedHumanData& human)
    {
        // Only a missing human is filled in, with random facts and default upgrades; one that was
        // really saved stays untouched.
        if (!human.IsThere())
            human = {HumanFactsManager::Instance()->GetRandomFactSet(), {}};
    };
    if (CurrentProgressHasReached(P2_FirstHumanEscaped))
        ensureEscaped(_data.FirstEscapedHumansData);
    if (CurrentProgressHasReached(P5_DestroyedAlphaCentauri))
        ensureEscaped(_data.SecondEscapedHumansData);

    if (!CurrentProgressHasReached(P7_CompletedTowerAssault))
        GameDataManager::Instance()->SetEnemyTypeOfTransferTarget(EnemyType::None);
    // The first value of a chapter means that none of its levels has been won yet.
    if (CurrentProgressEquals(P5_DestroyedAlphaCentauri) || CurrentProgressEquals(P7_CompletedTowerAssault) ||
        CurrentProgressEquals(P10_ConqueredBattlecruiser))
        game.ResetGameDataToStart();
    // Follows the reset so that the type and the transfers are set on the run as the reset leaves
    // it.
    if (CurrentProgressEquals(P7_CompletedTowerAssault))
        SetCharacterTypeAndTransfersToStartOfChapter4(EnemyType::Swordsman1);
}

} // namespace tarnwick
