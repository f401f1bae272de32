#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class CanvasGroup;
class ChallengeSelectionUI;
class CreditsUI;
class DuelInviteMenu;
class GameModeSelectScreen;
class Image;
class Label;
class NewVersionPanel;
class Rectangle;
class SocialButtonPanel;
class StoryModeChapterSelect;
class TwitchSetupScreen;

/// The title screen: a column of buttons below the logo, and the screens that they open. The logo is an object in the
/// arena; see TitleScreenLogoAnimator.
class TitleScreenUI : public GamePanel
{
public:
    /// The language to switch to whenever the title screen is shown. If empty, the player's language is kept.
    std::string TitleScreenLanguageOverride;

    /// The column of buttons, anchored at the left, and everything that is shown and hidden with it.
    Ref<Rectangle> RootButtonsContainer;
    Ref<Object> RootButtonsContainerBG;
    Ref<Object> FirstSelectedButton, FirstSelectedButtonDemo;
    Ref<CanvasGroup> canvasGroup;
    Ref<Label> VersionLabel;
    Ref<Image> LanguageButton;
    Ref<Image> AchievementProgressFill;
    Ref<Label> AchievementProgressLabel;
    Ref<Object> FirstTimeHint, NewAchievementHint, ExperimentalBranchDisplay, TitleScreenMessagePanel, XboxGamerInfo;
    Ref<tarnwick::NewVersionPanel> NewVersionPanel;
    Ref<tarnwick::SocialButtonPanel> SocialButtonPanel;

    // The screens that the buttons open.
    Ref<GameModeSelectScreen> SingleplayerModeSelectScreen, MultiplayerModeSelectScreen;
    Ref<Object> BannedOverlay;
    Ref<tarnwick::CreditsUI> CreditsUI;
    Ref<ChallengeSelectionUI> ChallengeSeclectionUI;
    Ref<StoryModeChapterSelect> ChapterSelectUI;
    Ref<tarnwick::TwitchSetupScreen> TwitchSetupScreen;
    Ref<tarnwick::DuelInviteMenu> DuelInviteMenu, BattleRoyaleMenu, EndlessCoopInviteMenu, CoopChallengesInviteMenu;

    static void Describe(TypeOf<TitleScreenUI>& type);

    void Show();
    bool NeedsPointer() const override { return true; }
    /// Does nothing, because the game flow shows and hides this panel.
    void InitializeUI() override {}
    void SelectFirstButton();
    void SelectFirstButtonAfterDelay();
    /// Hides the logo and the buttons, and shows them again once `target` is disabled.
    void HideEverythingUntilObjectIsDisabled(Object& target);
    /// Called when a screen that was opened from a card closes.
    void SetSinglePlayerModeSelectButtonsVisibile(bool visible);
    void SetMultiplayerPlayerModeSelectButtonsVisibile(bool visible);
    void ShowMultiplayerWindow(bool show);
    /// The open invitation menu, or null.
    tarnwick::DuelInviteMenu* OpenInviteMenu() const;

    // Buttons. While a level is being spawned, those that start a game wait for it.
    void OnPlaySingleplayerButtonClicked();
    void OnMultiplayerButtonClicked();
    void OnDemoButtonClicked();
    void OnLevelEditorButtonClicked();
    void OnCloseModeSelectButtonClicked();
    void OnOptionsButtonClicked();
    void OnLanguageButtonClicked();
    void OnAchievementsButtonClicked();
    void OnCreditsButtonClicked();
    /// Opens the page about who made the game, and with what.
    void OnAboutButtonClicked();
    void OnExitButtonClicked();
    void OnBrassmothLogoClicked();

    // Cards.
    void OnPlayStoryButtonClicked();
    void OnPlayEndlessButtonClicked();
    void OnChallengeButtonClicked();
    void OnTwitchModeButtonClicked();
    void OnPlayRandomDuelButtonClicked();
    void OnDuelInviteMenuClicked();
    void OnPlayBattleRoyaleButtonClicked();
    void OnPlayCoopButtonClicked();
    void OnPlayCoopChallengesButtonClicked();

    // Called by animation clips.
    void OnButtonIntroAnimationFinished();
    void PlayExplosionAudio();
    void PlayBrassmothAudio();

    void OnCreated() override;

private:
    void setLogoAndRootButtonsVisible(bool visible);
    void showSocialButtonPanel();
    void refreshAchievementButton();
    void refreshLanguageButtonImage();
    void showInviteMenu(tarnwick::DuelInviteMenu& menu);
    Routine blockInputsUntilObjectIsDisabled(Ref<Object> objectToWaitFor);
    Routine selectFirstButtonLater();

    bool _hasButtonIntroAnimationFinished = false;
};

} // namespace tarnwick
