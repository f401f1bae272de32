#include "editor/challenges/WorkshopChallengeManager.h"
#include "editor/SteamWorkshopItem.h"
#include "editor/challenges/ChallengeEditorDataManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "editor/challenges/ExportedChallenge.h"
#include "engine/base/Files.h"
#include "flow/run/StartUp.h"
#include "twitch/VersionNumberManager.h"
#include "ui/AnalyticsManager.h"

namespace tarnwick
{

namespace
{
struct ChallengePlaytestAcrossScenes
{
    std::string Path, OriginalChallengeID;
    /// The folder of the latest playtest. It is deleted when the next one is set.
    std::string OldFolder;
};
ChallengePlaytestAcrossScenes& acrossScenes() { return App::Current().Kept<ChallengePlaytestAcrossScenes>(); }

ChallengeDefinition definitionOf(const ExportedChallengeData& exported, const std::string& challengeID)
{
    return {.ChallengeID = challengeID,
            .DisabledUpgrades = exported.DisabledUpgrades,
            .RemovedFromStartUpgrades = exported.RemovedFromStartUpgrades,
            .AdditionalStartUpgrades = exported.AdditionalStartUpgrades,
            .VictoryOnWinningNumLevels = exported.NumLevels,
            .GameplayModifiers = exported.GameplayModifiers.value_or(std::vector<GameplayModifierType>()),
            .NumMindTransfers = exported.NumMindTransfers};
}

LevelList levelsOf(const ExportedChallengeData& exported, const std::string& challengeID, const std::string& folder)
{
    LevelList levels;
    for (int i = 0; i < exported.NumLevels; ++i)
        levels.push_back(std::make_shared<LevelDescription>(
            LevelDescription{.LevelID = "workshop-" + challengeID + "-level" + std::to_string(i),
                             .LevelJSONPath = ExportedChallengeData::PathOfLevel(folder, i)}));
    return levels;
}

void reportLostVictory(const char* type) { AnalyticsManager::Instance()->LogNonCrashingError(type, "Occurred"); }
} // namespace

// --- Playtests ---

void WorkshopChallengeManager::SetAfterSceneLoadPlaytestPath(const std::string& path,
                                                             const std::string& originalChallengeID)
{
    if (const std::string& old = acrossScenes().OldFolder; !old.empty() && old != path)
        Files::Delete(old);
    acrossScenes() = {path, originalChallengeID, path};
}

bool WorkshopChallengeManager::HasAfterSceneLoadPlaytest() const { return !acrossScenes().Path.empty(); }

void WorkshopChallengeManager::StartAfterSceneLoadPlaytest()
{
    // Clear the path first, so that a failure is not repeated in every scene.
    const std::string folder = std::exchange(acrossScenes().Path, {});
    if (!StartExportedChallenge(folder, ChallengeEditorPlaytestChallengeID, true))
        StartUp::ReturnToTitleScreenWithMessage(StartUp::ChallengeCouldNotStart);
}

void WorkshopChallengeManager::MarkChallengePlaytestAsCompleted()
{
    std::optional<ChallengeEditorData> data = ChallengeEditorDataManager::TryLoadChallengeEditorData();
    if (!data)
        return reportLostVictory("ChallengeDataLoadFailedAfterPlaytest");
    const auto original = std::ranges::find(data->Challenges, acrossScenes().OriginalChallengeID,
                                            [](const auto& challenge) { return challenge->UniqueChallengeID; });
    if (original == data->Challenges.end())
        return reportLostVictory("ChallengeUUIDFindFailedAfterPlaytest");
    (*original)->SetBeaten();
    ChallengeEditorDataManager::SaveSpecifiedData(*data);
}

bool WorkshopChallengeManager::IsWorkshopChallengePlaytest() const
{
    return ChallengeManager::Instance()->GetCurrentChallengeID() == ChallengeEditorPlaytestChallengeID;
}

// --- Starting ---

bool WorkshopChallengeManager::StartChallengeFromWorkshop(std::shared_ptr<SteamWorkshopItem> workshopItem)
{
    _steamWorkshopItem = workshopItem;
    const bool canBeStarted =
        StartExportedChallenge(workshopItem->Folder, std::to_string(workshopItem->WorkshopItemID), false);
    if (!canBeStarted)
        _steamWorkshopItem.reset();
    return canBeStarted;
}

bool WorkshopChallengeManager::StartExportedChallenge(const std::string& exportedChallengeDirectory,
                                                      const std::string& challengeID, bool resetGameData)
{
    ExportedChallengeData exported;
    try
    {
        exported = ExportedChallengeData::Read(exportedChallengeDirectory);
        if (VersionNumberManager::Instance()->IsCurrentVersionOlderThan(exported.ExportedByVersion))
            return false;
        exported.Check(exportedChallengeDirectory);
    }
    catch (const std::exception& error) // the folder may come from an untrusted source
    {
        TheLog().Warning(std::string("A challenge cannot be played: ") + error.what());
        StartUp::ReturnToTitleScreenWithMessage(StartUp::ChallengeCouldNotStart);
        return true;
    }
    _challengeLevels = levelsOf(exported, challengeID, exportedChallengeDirectory);
    ChallengeManager::Instance()->StartChallenge(definitionOf(exported, challengeID), resetGameData);
    return true;
}

} // namespace tarnwick
