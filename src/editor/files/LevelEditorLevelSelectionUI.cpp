/*
 * Fills the tree with levels that can only be chosen, and reports the choice to whoever opened the
 * panel.
 */
#include "editor/files/LevelEditorLevelSelectionUI.h"
#include "editor/files/LevelFileRows.h"

namespace tarnwick
{

void LevelEditorLevelSelectionUI::Show(const Callback<const LevelFileEntry&>& OnItemSelected)
{
    Self().SetActive(true);
    _onItemSelected = OnItemSelected;
    Populate();
}

void LevelEditorLevelSelectionUI::Hide()
{
    clear();
    GamePanel::Hide();
    _onItemSelected = {};
}

void LevelEditorLevelSelectionUI::Populate() { build({this, &LevelEditorLevelSelectionUI::choose}); }

void LevelEditorLevelSelectionUI::choose(const LevelFileEntry& level)
{
    // Copies, because Hide() destroys the rows, whose callbacks hold the level, and empties
    // _onItemSelected.
    const LevelFileEntry chosen = level;
    const auto tell = _onItemSelected;
    Hide();
    tell(chosen);
}

} // namespace tarnwick
