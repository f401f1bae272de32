#pragma once
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

/// One kind of object that can be placed, with its template and its preview picture. Its path determines which category
/// it belongs to.
struct LevelObjectEntry
{
    /// Levels may only refer to templates in this folder and its subfolders.
    static constexpr std::string_view Folder = "LevelObjects/";

    std::string DisplayName;
    std::string PathUnderResources;
    std::string PreviewPathUnderResources;

    static void Describe(TypeOf<LevelObjectEntry>& type);

    bool IsEnemy() const { return contains("EnemySpawns") && !IsTrigger(); }
    bool IsTrigger() const { return contains("AITriggerArea"); }
    bool IsPreviewCamera() const { return contains("LevelPreviewCamera"); }
    bool IsAnimation() const { return contains("LevelEditorAnimation"); }
    bool IsSection() const;
    /// True for blocks and props, which are purely static. All other objects do some work in every frame, or keep track
    /// of others of their kind.
    bool IsScenery() const;
    bool CanOnlyPlaceOne() const;
    /// True if it is reserved for the game's own levels, and not offered to players.
    bool IsDevEditorOnly() const;
    /// See LevelEditorDifficultyManager::IsAtEnemyLimit.
    bool CanPlaceAnotherOfObject(int uncountedEnemies = 0) const;

    // For the library browser, which lists trigger areas among the triggers, whatever folder they are in.
    bool IsVisuallyInFolder(const std::string& folderPath) const;
    bool IsSomewhereUnderneathFolder(const std::string& folderPath) const;
    std::string GetParentFolderPath() const;

    /// The name in the player's language, or `otherwise` if there is no translation.
    static std::string NameOfThing(const std::string& nameOfTemplate, const std::string& otherwise);
    std::string GetShownName(const std::string& otherwise) const;
    std::string GetShownName() const { return GetShownName(DisplayName); }
    /// One or two lines that explain what it is for; empty for scenery.
    std::string GetShownTip() const;

private:
    bool contains(std::string_view text) const { return PathUnderResources.find(text) != std::string::npos; }
    bool containsAny(std::initializer_list<std::string_view> texts) const;
    void migratePaths();
    std::string nameOfTemplate() const;
};

} // namespace tarnwick
