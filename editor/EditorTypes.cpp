/*
 * Registers the editor's managers for challenges, levels and dialogue, together with the field
 * components of its inspector, in the Types that the caller passes in; a further class joins them
 * by being named in one of the calls.
 */
#include "editor/EditorTypes.h"
#include "editor/ChallengeManager.h"
#include "editor/LevelEditorDialogueManager.h"
#include "editor/LevelEditorManager.h"
#include "editor/WorkshopChallengeManager.h"
#include "editor/WorkshopLevelManager.h"
#include "editor/inspector/InspectorFields.h"

namespace tarnwick
{

void AddEditorTypes(Types& types)
{
    types.Add<ChallengeManager, WorkshopLevelManager>();
    types.Add<WorkshopChallengeManager, LevelEditorManager, LevelEditorDialogueManager>();
    types.Add<CustomInspectorInputField, CustomInspectorDropdownField, CustomInspectorCheckBox,
              CustomInspectorStringToggleListDisplay, CustomInspectorStringToggleChild, LevelEditorMethodButton,
              CustomInspectorDescriptionBox>();
}

} // namespace tarnwick
