#pragma once
#include "core/settings/DifficultyTier.h"
#include "flow/EnemyCount.h"
#include "level/document/LevelEditorLevelObject.h"

namespace tarnwick
{

/// Stored as a number.
enum class LevelType : int
{
    ArenaLevel,
    LastBotStanding
};

/// One set of enemies for a level. Spawners, level lists and challenges refer to it by its index in the level's list.
struct LevelEditorDifficultyData
{
    tarnwick::DifficultyTier DifficultyTier = DifficultyTier::Bronze;
    std::vector<EnemyCount> EnemiesInLevel;
    /// Goes up with each change after which the level has to be beaten again.
    int SavedVersionNumber = 0;
    int BeatenVersionNumber = -1;

    static void Describe(TypeOf<LevelEditorDifficultyData>& type);

    int GetTotalCount() const;
    void AddEnemyToCount(EnemyType enemyType, bool hasArmor);
    bool IsBeaten() const { return BeatenVersionNumber >= SavedVersionNumber; }
    void SetBeaten() { BeatenVersionNumber = SavedVersionNumber; }
};

/// A level as it is stored in its file. Levels also come from other players. Reading one therefore creates only the
/// records described here, and rejects numbers that are not finite as well as amounts beyond those of any real level.
struct LevelEditorLevelData
{
    static constexpr size_t MostObjects = 10000, MostBesideScenery = 2000, MostMoving = 250, MostEnemies = 1000;
    static constexpr size_t MostDifficulties = 1000;
    struct Limit
    {
        size_t Most;
        const char *What, *Text; ///< for the log; the id of the text for players
    };
    /// Counts of a level's objects, for everything that has a limit.
    struct Amounts
    {
        int Objects = 0, BesideScenery = 0, Moving = 0, Enemies = 0;

        /// The entry is null for a node that names no object. A negative number removes objects.
        void Count(const LevelObjectEntry* entry, int number = 1);
        /// Returns the limit that is exceeded, or null.
        const Limit* Exceeded() const;
        /// Describes what exceeds its limit; empty if nothing does.
        std::string Excess() const;
    };
    /// The resource folder of the game's own levels.
    static constexpr std::string_view BuiltInFolder = "Data/LevelEditorLevels/";
    /// Sections are placed objects. The format has a separate list of them all the same, which stays empty.
    struct StoredSection
    {
        static void Describe(TypeOf<StoredSection>& type) { type.StoredAs("LevelSection"); }
    };

    /// The placed objects are its children. Absent in a level that has never been saved.
    std::optional<LevelEditorLevelObject> RootLevelObject;
    std::vector<LevelEditorDifficultyData> DifficultyConfigurations;
    std::vector<StoredSection> Sections;
    /// 0 until the level is published.
    uint64_t WorkshopUploadID = 0;
    std::string Title, Description, AuthorName;
    /// Selects what the commentators say about the level.
    std::string DialogueTag;
    std::string ExportedByVersion;
    bool ArenaIsHidden = false;
    tarnwick::LevelType LevelType = LevelType::ArenaLevel;

    static void Describe(TypeOf<LevelEditorLevelData>& type);

    /// Returns null if the text is not a level, and logs a warning with the reason and `source`.
    static std::shared_ptr<LevelEditorLevelData> FromJson(std::string_view text, const std::string& source = "level");
    /// Takes a name such as "endless/Crossfire". Returns null, without logging anything, if there is no such level.
    static std::shared_ptr<LevelEditorLevelData> LoadBuiltIn(const std::string& name);
    std::string ToJson() const;

private:
    void checkRead();
};

} // namespace tarnwick
