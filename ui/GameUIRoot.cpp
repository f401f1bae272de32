#include "ui/GameUIRoot.h"
#include "core/input/InputManager.h"
#include "ui/ErrorWindow.h"
#include "ui/SaveDataResetDialog.h"
#include "ui/SaveIndicator.h"

namespace tarnwick
{

void GameUIRoot::Describe(TypeOf<GameUIRoot>& type)
{
    type.Field("ErrorWindow", &GameUIRoot::ErrorWindow);
    type.Field("SaveDataResetDialog", &GameUIRoot::SaveDataResetDialog);
    type.Field("SaveIndicator", &GameUIRoot::SaveIndicator);
}

void GameUIRoot::OnStarted()
{
    if (SaveIndicator)
        SaveIndicator->ShouldShowSaveUIIconOnStart();
}

void GameUIRoot::OnFrame()
{
    const Input& input = App::Current().Get<Input>();
    if (input.WentDown(Key::Escape) || (_isMouseFree && input.MouseWentDown(0)))
    {
        _isMouseFree = !_isMouseFree;
        RefreshCursorEnabled();
    }
}

void GameUIRoot::RefreshCursorEnabled()
{
    const bool isWanted = _isMouseFree || (ErrorWindow && ErrorWindow->IsActiveAndEnabled()) ||
                          (SaveDataResetDialog && SaveDataResetDialog->IsActiveAndEnabled());
    if (InputManager* input = InputManager::Instance())
        input->SetCursorEnabled(isWanted);
    if (isWanted)
        App::Current().Get<Input>().Cursor = CursorMode::Shown; // whatever else has failed
}

void GameUIRoot::ShowError(const std::string& errorMessage)
{
    if (ErrorWindow)
        ErrorWindow->Show(errorMessage);
    RefreshCursorEnabled();
}

void GameUIRoot::ShowSaveIndicator(float seconds)
{
    if (SaveIndicator)
        SaveIndicator->Show(seconds);
}

void GameUIRoot::HideSaveIndicator(float seconds)
{
    if (SaveIndicator)
        SaveIndicator->Hide(seconds);
}

} // namespace tarnwick
