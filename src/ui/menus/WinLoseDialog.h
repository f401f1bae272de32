#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Button;
class LocalizedTextField;
class Rectangle;

/// Shown when a run is lost, in modes without a list of best runs. It offers to start again.
class WinLoseDialog : public GamePanel
{
public:
    Ref<tarnwick::Button> Button;
    /// Shown only in the demo. The background then has this width.
    Ref<Object> BuyGameButton;
    float BuyGameWidth = 282.7f;
    Ref<Rectangle> Background;
    Ref<LocalizedTextField> Description;
    Ref<Object> ElementToHideInPhotoMode;

    static void Describe(TypeOf<WinLoseDialog>& type);

    void ShowLoss();
    void SetDialogEnabled(bool isPauseMenuOpen);

    void OnRestartButtonClicked();
    /// For touch players, whose pause button disappears with the robot.
    void OnMenuButtonClicked();
    void OnBuyGameClicked();

    /// The press is left to the pause menu, which opens on top.
    bool StepBack(const BackPress&) override { return false; }

    void OnCreated() override;
    void OnOpened() override;
    void OnClosed() override;

private:
    void showLossNow();
    void refreshPhotoModeVisibility();
};

} // namespace tarnwick
