#pragma once
#include "engine/world/Callback.h"
#include "engine/world/Object.h"
#include "flow/LevelDescription.h"

namespace tarnwick
{

class LevelChoice;
class LevelLists;
struct LevelEditorLevelData;
struct LevelFilter;
struct LevelSource;

/// Information about the level that was spawned last. It outlives the level's root object.
struct SpawnedLevel
{
    std::string LevelID;
    Ref<Object> Root;
    bool IsWorkshop = false, HidesTheArena = false;
    int DifficultyIndex = -1;
    std::string Title, AuthorName, IntroDialogueTag;
};

/// Builds levels, either immediately or over several frames. If a level cannot be read, or the run must not play it,
/// another one is built instead. The callback is then not called, because it was waiting for the original level.
class LevelSpawner
{
public:
    LevelSpawner(const LevelLists& lists, LevelChoice& choice) : _lists(lists), _choice(choice) {}

    /// The routine can be stopped at any point. The next clean-up removes whatever it has built by then.
    Routine Spawn(bool isAsync, std::string overrideLevelID, Callback<> completeCallback);
    /// Creates a root with the document's objects. It does not become the root of the current level.
    static Object& CreateLevelTransformFromLevelEditorData(std::shared_ptr<const LevelEditorLevelData> document);

    const SpawnedLevel& Last() const { return _last; }
    void SetRoot(Object* root) { _last.Root = root; }
    bool IsSpawning() const { return *_spawns > 0; }
    bool HasFailed() const { return _hasFailed; }

private:
    class Busy;
    enum class Outcome
    {
        Built,
        Replaced,
        Unreadable
    };

    std::shared_ptr<LevelDescription> findLevel(const std::string& overrideLevelID);
    Routine tryToBuild(const LevelDescription& level, bool isAsync, const LevelFilter& others, Outcome& outcome);
    bool replace(const LevelDescription& level, const LevelFilter& others, const char* reason);
    void record(const LevelDescription& level, const LevelSource& source);
    static Routine spawnEnemyCounts(const LevelDescription& level, bool isAsync);

    const LevelLists& _lists;
    LevelChoice& _choice;
    SpawnedLevel _last;
    /// Shared with the routines, because they can outlive this object.
    const std::shared_ptr<int> _spawns = std::make_shared<int>();
    bool _hasFailed = false;
};

} // namespace tarnwick
