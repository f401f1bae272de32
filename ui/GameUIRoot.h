#pragma once
#include "core/foundation/ErrorWindow.h"
#include "core/foundation/Singleton.h"
#include "core/persistence/SaveDataResetDialog.h"
#include "core/persistence/SaveIndicator.h"
#include "ui/InterfaceRoot.h"

namespace tarnwick
{

/// Owns the panels of the gameplay scene.
class GameUIRoot : public Singleton<GameUIRoot, InterfaceRoot>
{
public:
    Ref<tarnwick::ErrorWindow> ErrorWindow;
    Ref<tarnwick::SaveDataResetDialog> SaveDataResetDialog;
    Ref<tarnwick::SaveIndicator> SaveIndicator;

    static void Describe(TypeOf<GameUIRoot>& type);
    void OnStarted() override;
    /// Escape gives the mouse back to the desktop, and a click takes it again.
    void OnFrame() override;

    Object* RootObject() override { return &Self(); }
    tarnwick::ErrorWindow* GetErrorWindow() override { return ErrorWindow; }
    void RefreshCursorEnabled() override;
    void ShowSaveIndicator(float seconds) override;
    void HideSaveIndicator(float seconds) override;

private:
    bool _isMouseFree = false;
};

} // namespace tarnwick
