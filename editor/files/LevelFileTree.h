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
    // Templates of rows.
    Ref<LevelFilesLevelDisplay> DisplayTemplate;
    Ref<LevelFilesFolderDisplay> FolderTemplate;
    Ref<Object> ItemContainer;

    static void Describe(TypeOf<LevelFileTree>& type);

    /// What people can type into a name; 0 for all else.
    static char32_t FileCharValidation(char32_t charToValidate);

protected:
    /// Anew from the disk, by name. With a callback rows are there to choose a level, and folders only open and close.
    void build(const Callback<const LevelFileEntry&>& onItemSelected);
    void clear();

    std::vector<Ref<LevelFileRow>> _rows;
};

} // namespace tarnwick
