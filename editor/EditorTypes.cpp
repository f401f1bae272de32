#include "editor/EditorTypes.h"
#include "editor/ChallengeManager.h"
#include "editor/LevelEditorDialogueManager.h"
#include "editor/LevelEditorManager.h"
#include "editor/WorkshopChallengeManager.h"
#include "editor/WorkshopLevelManager.h"

namespace tarnwick
{

void AddEditorTypes(Types& types)
{
    types.Add<ChallengeManager, WorkshopLevelManager>();
    types.Add<WorkshopChallengeManager, LevelEditorManager, LevelEditorDialogueManager>();
}

} // namespace tarnwick
