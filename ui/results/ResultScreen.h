#pragma once

#include "core/settings/DifficultyTier.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Button;
class Label;

struct EndlessTierDescription;

/// Its name in its colour; nothing for none.
void ShowTier(Label& label, const EndlessTierDescription* tier);

/// What the screens at the end of an endless run share. From Show on such a screen counts as showing, though it may be
/// seen only later: nothing cancels it, and the pause menu stays shut.
class ResultScreen : public GamePanel
{
public:
    Ref<Label> LevelReachedLabel, DifficultyLabel;
    Ref<Button> MainMenuButton, NextHumanButton;
    /// Real seconds for which a controller cannot press anything: the player may still be hitting its buttons.
    float ControllerSelectDelayTime = 0;
    std::vector<Ref<Object>> ElementsToHideInPhotoMode;

    static void Describe(TypeOf<ResultScreen>& type);

    bool IsShowing() const { return _isShowing; }
    void Hide() override;
    void OnMainMenuClicked();
    bool StepBack(const BackPress&) override { return true; }

    void OnCreated() override;

protected:
    /// The wait is game time.
    void beginShowing(float waitTimeBeforeShowing);
    /// The wait is over.
    virtual void appear();

    DifficultyTier _difficultyTierReached = DifficultyTier::None;

private:
    Routine appearAfter(float seconds);
    void setNavigation(bool isOn);
    void refreshPhotoModeVisibility();

    bool _isShowing = false;
    Running _wait;
};

} // namespace tarnwick
