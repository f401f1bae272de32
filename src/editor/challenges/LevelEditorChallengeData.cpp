#include "editor/challenges/LevelEditorChallengeData.h"
#include "editor/LevelEditorFilesManager.h"
#include "engine/base/Guid.h"

namespace tarnwick
{

void LevelAndDifficulty::Describe(TypeOf<LevelAndDifficulty>& type)
{
    type.Field("LevelPath", &LevelAndDifficulty::LevelPath);
    type.Field("DifficultyIndex", &LevelAndDifficulty::DifficultyIndex);
    type.Field("DialogueTagOverride", &LevelAndDifficulty::DialogueTagOverride);
}

std::string LevelAndDifficulty::FullPath() const
{
    try
    {
        return LevelEditorFilesManager::Instance()->FullPathForLevel(LevelPath, true);
    }
    catch (const std::invalid_argument&) // the path leads out of the levels folder
    {
        return LevelPath;
    }
}

void LevelEditorChallengeData::Describe(TypeOf<LevelEditorChallengeData>& type)
{
    using Self = LevelEditorChallengeData;
    type.Field("UniqueChallengeID", &Self::UniqueChallengeID);
    type.Field("LevelsAndDifficulties", &Self::LevelsAndDifficulties);
    type.Field("DisabledUpgrades", &Self::DisabledUpgrades);
    type.Field("RemovedFromStartUpgrades", &Self::RemovedFromStartUpgrades);
    type.Field("AdditionalStartUpgrades", &Self::AdditionalStartUpgrades);
    type.Field("WorkshopUploadID", &Self::WorkshopUploadID);
    type.Field("Title", &Self::Title);
    type.Field("Description", &Self::Description);
    type.Field("SavedVersionNumber", &Self::SavedVersionNumber);
    type.Field("BeatenVersionNumber", &Self::BeatenVersionNumber);
    type.Field("NumMindTransfers", &Self::NumMindTransfers);
    type.Field("GameplayModifiers", &Self::GameplayModifiers);
}

std::shared_ptr<LevelEditorChallengeData> LevelEditorChallengeData::CreateNew()
{
    auto challenge = std::make_shared<LevelEditorChallengeData>();
    challenge->UniqueChallengeID = NewGuid();
    return challenge;
}

bool LevelEditorChallengeData::Uses(const std::string& levelPath) const
{
    return std::ranges::find(LevelsAndDifficulties, levelPath, &LevelAndDifficulty::LevelPath) !=
           LevelsAndDifficulties.end();
}

void ChallengeEditorData::Describe(TypeOf<ChallengeEditorData>& type)
{
    type.Field("LastEditedChallenge", &ChallengeEditorData::LastEditedChallenge);
    type.Field("Challenges", &ChallengeEditorData::Challenges);
}

} // namespace tarnwick
