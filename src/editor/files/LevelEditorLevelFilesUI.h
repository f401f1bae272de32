#pragma once
#include "editor/files/LevelFileTree.h"

namespace tarnwick
{

class ScrollView;
class Toggle;

/// The player's levels in their folders. A click opens a level, and a second click renames it. Keys copy and delete the
/// selection, and dragging moves it into another folder.
class LevelEditorLevelFilesUI final : public LevelFileTree
{
public:
    /// For developers, who also edit the game's own levels. Hidden from players.
    Ref<Toggle> BrowsingResourcesToggle;

    static void Describe(TypeOf<LevelEditorLevelFilesUI>& type);

    void Populate();
    void OnBrowsingResourcesToggleChanged();
    /// Renames the item, unless the name is taken or invalid. Afterwards the item has its new path, and so do all
    /// entries below it.
    void Rename(std::shared_ptr<LevelFileEntry> item, const std::string& name);
    /// True if the last press was on this panel and files are selected. Keys for duplicating and deleting then apply to
    /// the files instead of the level's objects.
    bool HasKeys() const;

    void OnStarted() override;
    void OnFrame() override;

private:
    void refreshSelection();
    void refreshOpenMarks();

    bool _wasPressedLast = false;
};

} // namespace tarnwick
