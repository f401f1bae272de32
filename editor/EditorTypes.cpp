#include "editor/EditorTypes.h"
#include "editor/ChallengeManager.h"
#include "editor/WorkshopLevelManager.h"

namespace tarnwick
{

void AddEditorTypes(Types& types) { types.Add<ChallengeManager, WorkshopLevelManager>(); }

} // namespace tarnwick
