#include "ui/GameUIRoot.h"
#include "core/input/InputManager.h"
#include "engine/ui/CanvasGroup.h"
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
    type.Field("CannotSaveNotice", &GameUIRoot::CannotSaveNotice);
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
    else if (isWanted) // the error window must be usable whatever has failed
        App::Current().Get<Input>().Cursor = CursorMode::Shown;
}

void GameUIRoot::ShowError(const std::string& errorMessage)
{
    if (ErrorWindow)
        ErrorWindow->Show(errorMessage);
    RefreshCursorEnabled();
}

void GameUIRoot::ShowCannotSave()
{
    if (CannotSaveNotice)
        Start(showCannotSave());
}

Routine GameUIRoot::showCannotSave()
{
    CanvasGroup& notice = *CannotSaveNotice->Find<CanvasGroup>();
    CannotSaveNotice->SetActive(true);
    notice.FadeTo(1, 0.3f);
    co_await RealSeconds(10);
    notice.FadeTo(0, 0.5f);
    co_await RealSeconds(0.5f);
    CannotSaveNotice->SetActive(false);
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
