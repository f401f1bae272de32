/*
 * Finds out how a level is stored and reads it into a LevelSource. Read first looks for a source
 * left by KeepForNextRead. Otherwise it splits levels into two kinds: plain document text, which a
 * worker thread can fetch and LevelReader then parses in steps, and the rest, which
 * readLevelSource reads in one go. Exceptions end up in the log and leave the source empty, so
 * callers must ask IsThere before they use it.
 */
#include "flow/levels/LevelSource.h"
#include "core/persistence/DataRepository.h"
#include "editor/challenges/ExportedChallenge.h"
#include "engine/base/Worker.h"
#include "engine/world/FrameShare.h"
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
    // Such a file holds a difficulty index next to the document. LevelSpawner prefers that index
    // to its own choice.
    ExportedChallengeLevel file = ExportedChallengeLevel::Read(path);
    return {.Document = std::make_shared<LevelEditorLevelData>(std::move(file.LevelData)),
            .DifficultyIndex = file.DifficultyIndex};
}

/// True if the level's document is stored as just that.
bool isText(const LevelDescription& level)
{
    return level.IsStreamedMultiplayerLevel ||
           (!LevelSource::IsTemplate(level) && !level.IsPlayfabHostedLevel &&
            !(level.IsLevelEditorLevel() && GameModeManager::UsesWorkshopChallengeLevels()));
}

/// Returns work that does not need the game, so that another thread can do it.
std::function<std::string()> readerOfText(const LevelDescription& level)
{
    // The text or the path is obtained here, on the calling thread, and captured by value. The
    // returned function therefore touches neither the managers nor the level when it runs on the
    // worker.
    if (level.IsStreamedMultiplayerLevel)
        return [text = MultiplayerLevelStreamingManager::Instance()->GetLevelJSON(level.LevelID)] { return text; };
    const std::string builtIn = std::string(LevelEditorLevelData::BuiltInFolder) + level.TemplateName + ".json";
    return [path = level.IsLevelEditorLevel() ? level.LevelJSONPath : App::Current().Resources.FileOf(builtIn).string()]
    { return LevelManager::LoadLevelJSONFromPath(path); };
}

LevelSource readLevelSource(const LevelDescription& level)
{
    if (LevelSource::IsTemplate(level))
        return {.Template =
                    App::Current().Resources.Template(std::string(LevelSource::TemplateFolder) + level.TemplateName)};
    if (level.IsPlayfabHostedLevel)
    {
        auto document = std::make_shared<LevelEditorLevelData>();
        // A failed load gives a null document, which Read then reports as a missing level.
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

struct ReadAhead
{
    std::string LevelID;
    LevelSource Source;
};
} // namespace

bool LevelSource::IsTemplate(const LevelDescription& level)
{
    return !level.IsStreamedMultiplayerLevel && !level.IsPlayfabHostedLevel && !level.IsLevelEditorLevel() &&
           !level.HasTag(LevelTags::LevelEditor);
}

void LevelSource::KeepForNextRead(const LevelDescription& level, LevelSource source)
{
    // There is a single slot, so keeping a second source replaces the first.
    App::Current().Kept<ReadAhead>() = {level.LevelID, std::move(source)};
}

// The level and the source are held by reference, so the caller must keep both alive until the
// routine has ended.
Routine LevelSource::Read(const LevelDescription& level, bool isAsync, LevelSource& source)
{
    if (ReadAhead ahead = std::exchange(App::Current().Kept<ReadAhead>(), {});
        ahead.Source.IsThere() && ahead.LevelID == level.LevelID)
    {
        source = std::move(ahead.Source);
        co_return;
    }
    constexpr int objectsPerFrame = 100;
    try
    {
        if (isText(level))
        {
            const std::function<std::string()> readText = readerOfText(level);
            std::string text;
            if (isAsync)
            {
                std::future<std::string> reading = Worker::QuickHelper().Ask(readText);
                // Waits at least one frame. While FixedFrame is 0, it goes on waiting until the
                // text is there. Otherwise the loop ends after that one frame and get() blocks, so
                // the number of frames does not depend on the disk.
                do // the disk may be slow
                    co_await EndOfFrame();
                while (Time().FixedFrame == 0 &&
                       reading.wait_for(std::chrono::seconds(0)) != std::future_status::ready);
                text = reading.get();
            }
            else
                text = readText();
            LevelReader reader(text, level.LevelID);
            FrameShare share(objectsPerFrame);
            while (!reader.IsDone())
            {
                // Parsing pauses when this frame's share is used up. Without isAsync it runs
                // through to the end.
                while (isAsync && share.IsUsedUp())
                    co_await EndOfFrame();
                reader.Advance();
            }
            // Set only when the whole document has been read, so an exception on the way leaves no
            // half-read document behind.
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
    // One Advance is enough, because each wait in Read happens only if isAsync is true.
    Read(level, false, source).Advance();
    return source;
}

} // namespace tarnwick
