#include "flow/levels/LevelSource.h"
#include "core/persistence/DataRepository.h"
#include "editor/challenges/ExportedChallenge.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "match/MultiplayerLevelStreamingManager.h"

namespace tarnwick
{

namespace
{
LevelSource LoadWorkshopChallengeLevel(const std::string& path)
{
    ExportedChallengeLevel file = ExportedChallengeLevel::Read(path);
    return {.Document = std::make_shared<LevelEditorLevelData>(std::move(file.LevelData)),
            .DifficultyIndex = file.DifficultyIndex};
}

LevelSource readLevelSource(const LevelDescription& level)
{
    if (level.IsStreamedMultiplayerLevel)
        return {LevelEditorLevelData::FromJson(
            MultiplayerLevelStreamingManager::Instance()->GetLevelJSON(level.LevelID), level.LevelID)};
    if (level.IsPlayfabHostedLevel)
    {
        auto document = std::make_shared<LevelEditorLevelData>();
        return {DataRepository::Instance()->TryLoad(level.LevelJSONPath, *document) ? document : nullptr};
    }
    if (level.IsLevelEditorLevel() && GameModeManager::UsesWorkshopChallengeLevels())
        return LoadWorkshopChallengeLevel(level.LevelJSONPath);
    if (level.IsLevelEditorLevel())
        return {LevelManager::LoadLevelEditorLevelData(level.LevelJSONPath)};
    if (level.HasTag(LevelTags::LevelEditor))
        return {LevelEditorLevelData::LoadBuiltIn(level.TemplateName)};
    return {.Template =
                App::Current().Resources.Template(std::string(LevelSource::TemplateFolder) + level.TemplateName)};
}

std::string whyLevelIsMissing(const LevelDescription& level)
{
    if (level.IsPlayfabHostedLevel || level.IsStreamedMultiplayerLevel)
        return "Count not load level " + level.LevelID;
    const std::string_view folder =
        LevelSource::IsTemplate(level) ? LevelSource::TemplateFolder : LevelEditorLevelData::BuiltInFolder;
    const std::string path =
        level.IsLevelEditorLevel() ? level.LevelJSONPath : std::string(folder) + level.TemplateName;
    return "Could not load level with path " + path + " | levelID: " + level.LevelID;
}
} // namespace

bool LevelSource::IsTemplate(const LevelDescription& level)
{
    return !level.IsStreamedMultiplayerLevel && !level.IsPlayfabHostedLevel && !level.IsLevelEditorLevel() &&
           !level.HasTag(LevelTags::LevelEditor);
}

LevelSource LevelSource::Of(const LevelDescription& level)
{
    LevelSource source;
    try
    {
        source = readLevelSource(level);
    }
    catch (const std::exception& error) // files of players may be anything
    {
        TheLog().Warning(error.what());
    }
    if (!source.IsThere())
        TheLog().Warning("[LevelManager.SpawnCurrentLevel] " + whyLevelIsMissing(level));
    return source;
}

} // namespace tarnwick
