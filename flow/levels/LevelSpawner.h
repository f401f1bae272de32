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

/// What is known of the level that was spawned last. It outlasts the level's root.
struct SpawnedLevel
{
    std::string LevelID;
    Ref<Object> Root;
    bool IsWorkshop = false, HidesTheArena = false;
    int DifficultyIndex = -1;
    std::string Title, AuthorName, IntroDialogueTag;
};

/// Builds levels, in one go or over several frames. One that the run must not play, or that cannot be read, makes room
/// for another; the callback is then not called, for it waits for that very level.
class LevelSpawner
{
public:
    LevelSpawner(const LevelLists& lists, LevelChoice& choice) : _lists(lists), _choice(choice) {}

    /// May be stopped at any of its waits; what it has built by then goes with the next clean-up.
    Routine Spawn(bool isAsync, std::string overrideLevelID, Callback<> completeCallback);
    /// A root with the document's objects, which does not become the current level's.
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
    /// Shared with the routines, which may end after the scene.
    const std::shared_ptr<int> _spawns = std::make_shared<int>();
    bool _hasFailed = false;
};

} // namespace tarnwick
