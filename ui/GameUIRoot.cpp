#include "ui/GameUIRoot.h"
#include "core/input/InputManager.h"

namespace tarnwick
{

void GameUIRoot::Describe(TypeOf<GameUIRoot>& type) { type.Field("ErrorWindow", &GameUIRoot::ErrorWindow); }

void GameUIRoot::RefreshCursorEnabled()
{
    const bool isWanted = ErrorWindow && ErrorWindow->IsActiveAndEnabled();
    if (InputManager* input = InputManager::Instance())
        input->SetCursorEnabled(isWanted);
    if (isWanted)
        App::Current().Get<Input>().Cursor = CursorMode::Shown; // whatever else has failed
}

} // namespace tarnwick
