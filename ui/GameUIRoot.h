#pragma once
#include "core/foundation/Overlays.h"
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class EnergyUI;
class ErrorWindow;
class SaveDataResetDialog;
class SaveIndicator;
class TutorialOverlay;
class UpgradeUI;

/// Owns the panels of the gameplay scene.
class GameUIRoot : public Singleton<GameUIRoot, Overlays>
{
public:
    Ref<tarnwick::ErrorWindow> ErrorWindow;
    Ref<tarnwick::SaveDataResetDialog> SaveDataResetDialog;
    Ref<tarnwick::SaveIndicator> SaveIndicator;
    Ref<Object> CannotSaveNotice;
    /// Holds the markers that are made while the game runs.
    Ref<Object> InstantiatedUIObject;
    Ref<tarnwick::EnergyUI> EnergyUI;
    Ref<tarnwick::UpgradeUI> UpgradeUI;
    Ref<tarnwick::TutorialOverlay> TutorialOverlayBow, TutorialOverlayJetpack, TutorialOverlayKick,
        TutorialOverlayHammer, TutorialOverlayFlameBreath, TutorialOverlayAimTime;

    static void Describe(TypeOf<GameUIRoot>& type);
    void OnStarted() override;
    /// Escape gives the mouse back to the desktop, and a click takes it again.
    void OnFrame() override;

    Object& RootObject() override { return Self(); }
    void ShowError(const std::string& errorMessage) override;
    void ShowCannotSave() override;
    /// Has the pointer shown exactly while something open needs it.
    void RefreshCursorEnabled();
    void SetCursorEnabledLockedOn(bool /*value*/) { NotYet(); }
    void SetEscMenuDisabled(bool /*value*/) { NotYet(); }
    void TryToShowEscapeMenu() { NotYet(); }
    void ShowSaveIndicator(float seconds);
    void HideSaveIndicator(float seconds);

private:
    Routine showCannotSave();

    bool _isMouseFree = false;
};

} // namespace tarnwick
