#include "ui/GameUIRoot.h"
#include "engine/input/Input.h"

namespace tarnwick
{

void GameUIRoot::Describe(TypeOf<GameUIRoot>& type) { type.Field("ErrorWindow", &GameUIRoot::ErrorWindow); }

void GameUIRoot::RefreshCursorEnabled()
{
    if (ErrorWindow && ErrorWindow->IsActiveAndEnabled())
        App::Current().Get<Input>().Cursor = CursorMode::Shown;
}

} // namespace tarnwick
