#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class BlockListMultiplayerUI;
class Button;
class CanvasGroup;
class Image;
class Label;
class ReportUserMenu;

/// The pause menu. The game stands still while it is open; leaving and quitting are asked twice.
class EscMenu : public GamePanel
{
public:
    /// What takes input: the menu, the form for reporting a player, or the options of a player in the list.
    enum class NavigationState
    {
        Default = 0,
        Report = 1,
        MultiplayerPlayerOptions = 2
    };

    Ref<Object> ReturnToGameButton, SettingsButton, AchievementsButton, SkipLevelButton, BackToLevelEditorButton;
    /// Tells those who have a keyboard of a key that nothing else names.
    Ref<Object> PhotoHint;
    Ref<Object> MainMenuButton, MainMenuConfirmUI, ExitButton, ExitConfirmUI;
    Ref<Image> AchievementProgressFill;
    Ref<Label> AchievementProgressLabel;

    // For the host of a private match.
    Ref<Object> StartBattleRoyalePlaytestButton;
    Ref<Label> StartBattleRoyalePlaytestLabel;
    Ref<Object> MultiplayerInviteMenuRoot, ShowCodeButton;
    Ref<Label> InviteCodeLabel, CopyButtonText;
    Ref<Button> CopyButton;
    /// Real seconds.
    float TimeToSayCopiedFor = 2;

    // In any match.
    Ref<tarnwick::BlockListMultiplayerUI> BlockListMultiplayerUI;
    Ref<tarnwick::ReportUserMenu> ReportUserMenu;

    Ref<CanvasGroup> EscMenuCanvasGroup, ButtonsCanvasGroup, PlayerListCanvaGroup, ReportMenuCanvasGroup,
        MultiplayerInviteCanvasGroup;

    static void Describe(TypeOf<EscMenu>& type);

    /// True when it opens; false when it closes, or the game is left through it.
    static Signal<bool>& OnEscMenuOpen();

    void Show();
    void Hide() override;
    /// "Cancel" first backs out of a question; "pause" closes the menu whatever it asks.
    void HandleEscPauseOrCancel(bool uiCancelDown);
    bool StepBack(const BackPress& press) override { return HandleEscPauseOrCancel(press.Cancel), true; }
    void SetMenuNavigationCanvasState(NavigationState state);

    void OnReturnToGameClicked() { Hide(); }
    void OnSettingsClicked();
    void OnAchievementsClicked();
    void OnSkipWorkshopLevelClicked();
    void OnBackToLevelEditorButtonClicked();
    void OnMainMenuClicked();
    void OnMainMenuConfirmClicked();
    void OnExitGameClicked();
    void OnExitGameConfirmClicked();
    /// "No" to either question.
    void ResetToDefaultLeavingConfirmationStates();
    void OnStartBattleRoyaleLevelClicked();
    void OnShowInviteCodeClicked();
    void OnCopyInviteCodeClicked();

    void OnCreated() override;

private:
    void askInstead(Object& button, Object& question);
    /// In the editor its author may save first.
    void leave(const Callback<>& way);
    void showHostsControls();
    void resetCopyButtonText();
    void refreshAchievementPercentage();
    Routine blockInputsUntilObjectIsDisabled(Ref<Object> objectToWaitFor);
    Routine sayOnCopyButton(std::string text);
};

} // namespace tarnwick
