#include "editor/challenges/ChallengeEditorDataManager.h"
#include "editor/LevelEditorFilesManager.h"
#include "editor/challenges/ExportedChallenge.h"
#include "engine/base/Text.h"
#include "level/document/LevelEditorDataManager.h"
#include "twitch/VersionNumberManager.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
const std::string recordName = "ChallengeEditorData";

bool dropEmptyEntries(ChallengeEditorData& data)
{
    std::erase(data.Challenges, nullptr);
    return true;
}

std::string whyLevelCannotBePlayed(const LevelAndDifficulty& level)
{
    if (!LevelEditorFilesManager::Instance()->LevelFileExists(level.LevelPath))
        return Format(Translated("challengeLevelMissing"), level.FullPath());
    std::shared_ptr<LevelEditorLevelData> document;
    try
    {
        document = LevelEditorDataManager::Instance()->LoadLevelData(level.LevelPath);
    }
    catch (const std::runtime_error&)
    {
        return Format(Translated("challengeLevelUnreadable"), level.FullPath());
    }
    const auto difficulties = std::ssize(document->DifficultyConfigurations);
    if (level.DifficultyIndex < 0)
        return Format(Translated("challengeDifficultyDeleted"), level.LevelPath);
    if (level.DifficultyIndex >= difficulties)
        return Format(Translated("challengeDifficultyMissing"), static_cast<int>(difficulties));
    const auto index = static_cast<size_t>(level.DifficultyIndex);
    return document->DifficultyConfigurations[index].EnemiesInLevel.empty() ? Translated("challengeLevelWithoutEnemies")
                                                                            : "";
}
} // namespace

void ChallengeEditorDataManager::Initialize()
{
    _currentChallengeEditorData = {};
    if (LevelEditorDataManager::TryLoadAndMigrateLevelEditorData(recordName, _currentChallengeEditorData))
        dropEmptyEntries(_currentChallengeEditorData);
}

std::optional<ChallengeEditorData> ChallengeEditorDataManager::TryLoadChallengeEditorData()
{
    ChallengeEditorData data;
    const bool isThere = LevelEditorDataManager::TryLoadAndMigrateLevelEditorData(recordName, data);
    return isThere && dropEmptyEntries(data) ? std::optional(std::move(data)) : std::nullopt;
}

void ChallengeEditorDataManager::SaveSpecifiedData(const ChallengeEditorData& challengeEditorData)
{
    DataRepository::Instance()->Save(challengeEditorData, "LevelEditorData/" + recordName);
}

void ChallengeEditorDataManager::AddChallenge(std::shared_ptr<LevelEditorChallengeData> challengeData)
{
    _currentChallengeEditorData.Challenges.push_back(std::move(challengeData));
    SaveData();
}

void ChallengeEditorDataManager::RemoveChallenge(const LevelEditorChallengeData& challengeData)
{
    std::erase_if(_currentChallengeEditorData.Challenges,
                  [&](const auto& challenge) { return challenge.get() == &challengeData; });
    SaveData();
}

// --- Levels ---

void ChallengeEditorDataManager::RenameLevelInAllChallenges(const LevelFileEntry& original, const std::string& newPath)
{
    bool hasChanged = false;
    for (const auto& challenge : GetChallenges())
        for (LevelAndDifficulty& level : challenge->LevelsAndDifficulties)
        {
            LevelFileEntry file{level.LevelPath};
            file.MoveWith(original, newPath);
            hasChanged |= std::exchange(level.LevelPath, file.PathUnderLevelsFolder) != file.PathUnderLevelsFolder;
        }
    if (hasChanged)
        SaveData();
}

void ChallengeEditorDataManager::DeleteDifficultyInAllChallenges(const std::string& levelPath, int difficultyIndex)
{
    bool hasChanged = false;
    for (const auto& challenge : GetChallenges())
        for (LevelAndDifficulty& level : challenge->LevelsAndDifficulties)
        {
            if (level.LevelPath != levelPath || level.DifficultyIndex < difficultyIndex)
                continue;
            if (level.DifficultyIndex > difficultyIndex)
                --level.DifficultyIndex;
            else
            {
                level.DifficultyIndex = -1;
                ++challenge->SavedVersionNumber;
            }
            hasChanged = true;
        }
    if (hasChanged)
        SaveData();
}

void ChallengeEditorDataManager::BumpVersionInAllChallengesReferencing(const std::string& levelPath)
{
    bool hasChanged = false;
    for (const auto& challenge : GetChallenges())
        if (challenge->Uses(levelPath))
        {
            ++challenge->SavedVersionNumber;
            hasChanged = true;
        }
    if (hasChanged)
        SaveData();
}

bool ChallengeEditorDataManager::DoAnyBeatenChallengesReference(const std::string& levelPath) const
{
    return std::ranges::any_of(GetChallenges(),
                               [&](const auto& one) { return one->IsBeaten() && one->Uses(levelPath); });
}

// --- Exporting ---

std::string ChallengeEditorDataManager::CheckChallengeForError(const LevelEditorChallengeData& challengeToValidate)
{
    if (challengeToValidate.Title.empty())
        return Translated("challengeNeedsTitle");
    if (challengeToValidate.Description.empty())
        return Translated("challengeNeedsDescription");
    if (challengeToValidate.LevelsAndDifficulties.empty())
        return Translated("challengeNeedsLevel");
    for (const LevelAndDifficulty& level : challengeToValidate.LevelsAndDifficulties)
        if (std::string error = whyLevelCannotBePlayed(level); !error.empty())
            return error;
    return {};
}

std::string ChallengeEditorDataManager::CreateExportedChallengeFolder(const LevelEditorChallengeData& challengeToExport)
{
    const LevelEditorChallengeData& own = challengeToExport;
    const std::string folder = ExportedChallengeData::NewFolder();
    ExportedChallengeData{.Title = own.Title,
                          .Description = own.Description,
                          .NumLevels = static_cast<int>(own.LevelsAndDifficulties.size()),
                          .ExportedByVersion = VersionNumberManager::Instance()->GetVersionString(),
                          .DisabledUpgrades = own.DisabledUpgrades,
                          .RemovedFromStartUpgrades = own.RemovedFromStartUpgrades,
                          .AdditionalStartUpgrades = own.AdditionalStartUpgrades,
                          .NumMindTransfers = own.NumMindTransfers,
                          .GameplayModifiers = own.GameplayModifiers}
        .Write(folder);
    int number = 0;
    for (const LevelAndDifficulty& level : own.LevelsAndDifficulties)
    {
        ExportedChallengeLevel file{.LevelData = *LevelEditorDataManager::Instance()->LoadLevelData(level.LevelPath),
                                    .DifficultyIndex = level.DifficultyIndex};
        if (!level.DialogueTagOverride.empty())
            file.LevelData.DialogueTag = level.DialogueTagOverride;
        file.Write(ExportedChallengeData::PathOfLevel(folder, number++));
    }
    return folder;
}

} // namespace tarnwick
