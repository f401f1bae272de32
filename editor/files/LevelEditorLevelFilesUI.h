#pragma once
#include "editor/files/LevelFileTree.h"

namespace tarnwick
{

class ScrollView;
class Toggle;

/// The player's levels in their folders: a click opens one, a second one renames it, keys copy and delete what is
/// selected, and a drag brings it into another folder.
class LevelEditorLevelFilesUI final : public LevelFileTree
{
public:
    /// For developers, who also edit the game's own levels. Hidden.
    Ref<Toggle> BrowsingResourcesToggle;

    static void Describe(TypeOf<LevelEditorLevelFilesUI>& type);

    void Populate();
    void OnBrowsingResourcesToggleChanged();
    /// Gives it that name, unless it is taken or none. The entry then has its new path, and so have those in it.
    void Rename(std::shared_ptr<LevelFileEntry> item, const std::string& name);
    /// The last press was on it, and files are selected: keys that copy and delete mean them, not the level's things.
    bool HasKeys() const;

    void OnStarted() override;
    void OnFrame() override;

private:
    void refreshSelection();
    void refreshOpenMarks();

    bool _wasPressedLast = false;
};

} // namespace tarnwick
