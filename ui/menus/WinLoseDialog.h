#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Button;
class Rectangle;

/// Says that the run is lost, in the modes that keep no list of the best, and offers to begin again.
class WinLoseDialog : public GamePanel
{
public:
    Ref<tarnwick::Button> Button;
    /// In the demo only, where the background then has this width.
    Ref<Object> BuyGameButton;
    float BuyGameWidth = 282.7f;
    Ref<Rectangle> Background;
    Ref<Object> ElementToHideInPhotoMode;

    static void Describe(TypeOf<WinLoseDialog>& type);

    void ShowLoss();
    void SetDialogEnabled(bool isPauseMenuOpen);

    void OnRestartButtonClicked();
    /// For fingers, whose pause button has gone with the robot.
    void OnMenuButtonClicked();
    void OnBuyGameClicked();

    /// The pause menu opens above it.
    bool StepBack(const BackPress&) override { return false; }

    void OnCreated() override;
    void OnOpened() override;
    void OnClosed() override;

private:
    void showLossNow();
    void refreshPhotoModeVisibility();
};

} // namespace tarnwick
