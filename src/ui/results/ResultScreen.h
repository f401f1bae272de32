#pragma once

#include "core/settings/DifficultyTier.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Button;
class Label;

struct EndlessTierDescription;

/// Shows the tier's name in the tier's colour, or nothing if `tier` is null.
void ShowTier(Label& label, const EndlessTierDescription* tier);

/// Base of the screens at the end of an endless run. IsShowing is true from the call of Show, although the screen may
/// appear later. It cannot be cancelled, and it disables the pause menu.
class ResultScreen : public GamePanel
{
public:
    Ref<Label> LevelReachedLabel, DifficultyLabel;
    Ref<Button> MainMenuButton, NextHumanButton;
    std::vector<Ref<Object>> ElementsToHideInPhotoMode;

    static void Describe(TypeOf<ResultScreen>& type);

    bool IsShowing() const { return _isShowing; }
    void Hide() override;
    void OnMainMenuClicked();
    bool StepBack(const BackPress&) override { return true; }

    void OnCreated() override;

protected:
    /// The delay is in game time.
    void beginShowing(float waitTimeBeforeShowing);
    /// Called when the delay has passed.
    virtual void appear();

    DifficultyTier _difficultyTierReached = DifficultyTier::None;

private:
    Routine appearAfter(float seconds);
    void refreshPhotoModeVisibility();

    bool _isShowing = false;
    Running _wait;
};

} // namespace tarnwick
