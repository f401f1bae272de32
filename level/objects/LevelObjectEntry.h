#pragma once
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

/// One thing that can be placed: its template and its picture. What kind of thing it is, its path says.
struct LevelObjectEntry
{
    /// Levels may name the templates in and below it, and no others.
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
    /// Blocks and props, which only stand there; all else works in every frame or knows the others of its kind.
    bool IsScenery() const;
    bool CanOnlyPlaceOne() const;
    /// For the game's own levels; players are not offered it.
    bool IsDevEditorOnly() const;
    bool CanPlaceAnotherOfObject() const;

    // For the library's browser, which shows trigger areas with the triggers wherever they lie.
    bool IsVisuallyInFolder(const std::string& folderPath) const;
    bool IsSomewhereUnderneathFolder(const std::string& folderPath) const;
    std::string GetParentFolderPath() const;

    /// In the player's language; `otherwise` where that has none.
    static std::string NameOfThing(const std::string& nameOfTemplate, const std::string& otherwise);
    std::string GetShownName(const std::string& otherwise) const;
    std::string GetShownName() const { return GetShownName(DisplayName); }
    /// What it is good for, in a line or two; scenery has none.
    std::string GetShownTip() const;

private:
    bool contains(std::string_view text) const { return PathUnderResources.find(text) != std::string::npos; }
    bool containsAny(std::initializer_list<std::string_view> texts) const;
    void migratePaths();
    std::string nameOfTemplate() const;
};

} // namespace tarnwick
