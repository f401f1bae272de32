/*
 * Passes the name that an author typed into a component on to its placed object, at the start and
 * after each value change, but only in the level editor.
 */
#include "level/objects/LevelEditorRenameItem.h"
#include "engine/base/Text.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"

namespace tarnwick
{

void LevelEditorRenameItem::Describe(TypeOf<LevelEditorRenameItem>& type)
{
    type.Field("DisplayName", &LevelEditorRenameItem::DisplayName);
}

void LevelEditorComponentDescription::Describe(TypeOf<LevelEditorComponentDescription>& type)
{
    type.Field("Description", &LevelEditorComponentDescription::Description);
}

void LevelEditorRenameItemInEditor::Describe(TypeOf<LevelEditorRenameItemInEditor>& type)
{
    type.Field("DisplayName", &LevelEditorRenameItemInEditor::DisplayName)
        .IncludeInLevelEditor({.DisableValidation = true});
}

void LevelEditorRenameItemInEditor::OnStarted()
{
    ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>();
    if (!placed || !GameModeManager::IsInLevelEditor())
        return;
    placed->AddValueChangedListener({this, &LevelEditorRenameItemInEditor::onValueChanged});
    onValueChanged({});
}

// The name of the changed field is ignored, so any change applies the name again. A name of only
// spaces is skipped and leaves the object's name as it was; any other is passed on untrimmed.
void LevelEditorRenameItemInEditor::onValueChanged(const std::string&)
{
    if (!Trim(DisplayName).empty())
        Find<ObjectPlacedInLevel>()->SetDisplayName(DisplayName);
}

} // namespace tarnwick
