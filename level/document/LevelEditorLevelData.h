#pragma once
#include "core/settings/DifficultyTier.h"
#include "flow/EnemyCount.h"
#include "level/document/LevelEditorLevelObject.h"

namespace tarnwick
{

/// Stored by number.
enum class LevelType : int
{
    ArenaLevel,
    LastBotStanding
};

/// One set of enemies for a level. Spawners, level lists and challenges name it by its place in the level's list.
struct LevelEditorDifficultyData
{
    tarnwick::DifficultyTier DifficultyTier = DifficultyTier::Bronze;
    std::vector<EnemyCount> EnemiesInLevel;
    /// Raised by each change after which it has to be beaten again.
    int SavedVersionNumber = 0;
    int BeatenVersionNumber = -1;

    static void Describe(TypeOf<LevelEditorDifficultyData>& type);

    int GetTotalCount() const;
    void AddEnemyToCount(EnemyType enemyType, bool hasArmor);
    bool IsBeaten() const { return BeatenVersionNumber >= SavedVersionNumber; }
    void SetBeaten() { BeatenVersionNumber = SavedVersionNumber; }
};

/// A level as its file holds it. Levels come from other players too, so whatever reads one makes nothing but the
/// records named here, and refuses numbers that are none and amounts beyond any level's.
struct LevelEditorLevelData
{
    static constexpr size_t MostObjects = 10000, MostBesideScenery = 2000, MostMoving = 250, MostEnemies = 1000;
    static constexpr size_t MostDifficulties = 1000;
    /// Of a level's objects, as far as they have limits.
    struct Amounts
    {
        size_t Objects = 0, BesideScenery = 0, Moving = 0, Enemies = 0;

        /// Null for a node that names nothing.
        void Count(const LevelObjectEntry* entry);
        /// In words; empty while all are within their limits.
        std::string Excess() const;
    };
    /// Of the game's own, among the resources.
    static constexpr std::string_view BuiltInFolder = "Data/LevelEditorLevels/";
    /// Sections are placed objects; the format has a list of them all the same, which stays empty.
    struct StoredSection
    {
        static void Describe(TypeOf<StoredSection>& type) { type.StoredAs("LevelSection"); }
    };

    /// Its children are the placed objects. None in a level that was never saved.
    std::optional<LevelEditorLevelObject> RootLevelObject;
    std::vector<LevelEditorDifficultyData> DifficultyConfigurations;
    std::vector<StoredSection> Sections;
    /// 0 until it is published.
    uint64_t WorkshopUploadID = 0;
    std::string Title, Description, AuthorName;
    /// Chooses what the commentators say of it.
    std::string DialogueTag;
    std::string ExportedByVersion;
    bool ArenaIsHidden = false;
    tarnwick::LevelType LevelType = LevelType::ArenaLevel;

    static void Describe(TypeOf<LevelEditorLevelData>& type);

    /// Null for a text that is no level; a warning says why, and names it by `source`.
    static std::shared_ptr<LevelEditorLevelData> FromJson(std::string_view text, const std::string& source = "level");
    /// "endless/Crossfire"; null, without a word, when there is none of that name.
    static std::shared_ptr<LevelEditorLevelData> LoadBuiltIn(const std::string& name);
    std::string ToJson() const;

private:
    void checkRead();
};

} // namespace tarnwick
