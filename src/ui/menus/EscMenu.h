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

/// The pause menu. The game is paused while it is open. Leaving and quitting require confirmation.
class EscMenu : public GamePanel
{
public:
    /// Which part takes input: the menu, the form for reporting a player, or the options of a player in the list.
    enum class NavigationState
    {
        Default = 0,
        Report = 1,
        MultiplayerPlayerOptions = 2
    };

    Ref<Object> ReturnToGameButton, SettingsButton, AchievementsButton, SkipLevelButton, BackToLevelEditorButton;
    /// Shows keyboard players the key for photo mode, which is mentioned nowhere else.
    Ref<Object> PhotoHint;
    Ref<Object> MainMenuButton, MainMenuConfirmUI, ExitButton, ExitConfirmUI;
    Ref<Image> AchievementProgressFill;
    Ref<Label> AchievementProgressLabel;

    // Shown only to the host of a private match.
    Ref<Object> StartBattleRoyalePlaytestButton;
    Ref<Label> StartBattleRoyalePlaytestLabel;
    Ref<Object> MultiplayerInviteMenuRoot, ShowCodeButton;
    Ref<Label> InviteCodeLabel, CopyButtonText;
    Ref<Button> CopyButton;
    /// Real seconds.
    float TimeToSayCopiedFor = 2;

    // Used in every match.
    Ref<tarnwick::BlockListMultiplayerUI> BlockListMultiplayerUI;
    Ref<tarnwick::ReportUserMenu> ReportUserMenu;

    Ref<CanvasGroup> EscMenuCanvasGroup, ButtonsCanvasGroup, PlayerListCanvaGroup, ReportMenuCanvasGroup,
        MultiplayerInviteCanvasGroup;

    static void Describe(TypeOf<EscMenu>& type);

    /// Called with true when the menu opens, and with false when it closes or the player leaves the game through it.
    static Signal<bool>& OnEscMenuOpen();

    void Show();
    void Hide() override;
    /// "Cancel" first cancels a pending question. "Pause" always closes the menu.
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
    /// Answers "no" to any pending question.
    void ResetToDefaultLeavingConfirmationStates();
    void OnStartBattleRoyaleLevelClicked();
    void OnShowInviteCodeClicked();
    void OnCopyInviteCodeClicked();

    void OnCreated() override;
    void OnFrame() override { refreshHostsControls(); }

private:
    void askInstead(Object& button, Object& question);
    /// In the editor, the author is first given the chance to save.
    void leave(const Callback<>& way);
    void refreshHostsControls();
    void resetCopyButtonText();
    void refreshAchievementPercentage();
    Routine blockInputsUntilObjectIsDisabled(Ref<Object> objectToWaitFor);
    Routine sayOnCopyButton(std::string text);
};

} // namespace tarnwick
