#pragma once
#include "editor/LevelEditorFilesManager.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class LevelFileRow;
class LevelFilesFolderDisplay;
class LevelFilesLevelDisplay;

/// A panel that shows the levels folder as a tree.
class LevelFileTree : public GamePanel
{
public:
    // Templates for the rows.
    Ref<LevelFilesLevelDisplay> DisplayTemplate;
    Ref<LevelFilesFolderDisplay> FolderTemplate;
    Ref<Object> ItemContainer;

    static void Describe(TypeOf<LevelFileTree>& type);

    /// Returns the character if it is allowed in a name, and otherwise 0.
    static char32_t FileCharValidation(char32_t charToValidate);

protected:
    /// Reads the tree from disk again, sorted by name. With a callback, levels can only be chosen, and folders only
    /// open and close.
    void build(const Callback<const LevelFileEntry&>& onItemSelected);
    void clear();

    std::vector<Ref<LevelFileRow>> _rows;
};

} // namespace tarnwick
