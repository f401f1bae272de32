/*
 * Turns a level's description into what it is built of: a template, or a document read from a
 * streamed level, a stored file or a built-in resource. Read first asks for the document as text
 * and parses that step by step; templates and the other kinds of storage are fetched in one go.
 * Failures that throw end in a warning and a source that has neither, which callers detect with
 * IsThere.
 */
#include "flow/levels/LevelSource.h"
#include "core/persistence/DataRepository.h"
#include "editor/challenges/ExportedChallenge.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "level/document/LevelReader.h"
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

/// Returns the level's document as text if it is stored as just that; otherwise nothing.
std::optional<std::string> textOf(const LevelDescription& level)
{
    if (level.IsStreamedMultiplayerLevel)
        return MultiplayerLevelStreamingManager::Instance()->GetLevelJSON(level.LevelID);
    // These are not plain level text, so Read hands them to readLevelSource.
    if (level.IsPlayfabHostedLevel || (level.IsLevelEditorLevel() && GameModeManager::UsesWorkshopChallengeLevels()))
        return {};
    if (level.IsLevelEditorLevel())
        return LevelManager::LoadLevelJSONFromPath(level.LevelJSONPath);
    return App::Current().Resources.Text(std::string(LevelEditorLevelData::BuiltInFolder) + level.TemplateName,
                                         ".json");
}

LevelSource readLevelSource(const LevelDescription& level)
{
    if (LevelSource::IsTemplate(level))
        return {.Template =
                    App::Current().Resources.Template(std::string(LevelSource::TemplateFolder) + level.TemplateName)};
    if (level.IsPlayfabHostedLevel)
    {
        auto document = std::make_shared<LevelEditorLevelData>();
        // A failed load gives a null document, which Read reports like any other missing level.
        return {DataRepository::Instance()->TryLoad(level.LevelJSONPath, *document) ? document : nullptr};
    }
    return LoadWorkshopChallengeLevel(level.LevelJSONPath);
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
    // A built-in level with the LevelEditor tag has a document under its TemplateName instead.
    return !level.IsStreamedMultiplayerLevel && !level.IsPlayfabHostedLevel && !level.IsLevelEditorLevel() &&
           !level.HasTag(LevelTags::LevelEditor);
}

// Keeps references across its waits, so level and source must outlive the routine.
Routine LevelSource::Read(const LevelDescription& level, bool isAsync, LevelSource& source)
{
    constexpr double secondsPerFrame = 1.0 / 180;
    double began = Time().RealNow();
    try
    {
        if (std::optional<std::string> text = IsTemplate(level) ? std::nullopt : textOf(level))
        {
            LevelReader reader(std::move(*text), level.LevelID);
            while (!reader.IsDone())
            {
                // Checked between steps, about every 5.6 ms, so one long step can still overrun.
                if (isAsync && Time().RealNow() > began + secondsPerFrame)
                {
                    co_await EndOfFrame();
                    // Without this the time spent waiting would count, and every later step would
                    // cost a frame.
                    began = Time().RealNow();
                }
                reader.Advance();
            }
            // Set only once parsing is done; an exception before that leaves no half-read
            // document.
            source.Document = reader.Level();
        }
        else
            source = readLevelSource(level);
    }
    catch (const std::exception& error) // players' files can contain anything
    {
        TheLog().Warning(error.what());
    }
    if (!source.IsThere())
        TheLog().Warning("[LevelManager.SpawnCurrentLevel] " + whyLevelIsMissing(level));
}

LevelSource LevelSource::Of(const LevelDescription& level)
{
    LevelSource source;
    // Without isAsync no wait is reached, so a single Advance runs it to the end.
    Read(level, false, source).Advance();
    return source;
}

} // namespace tarnwick
