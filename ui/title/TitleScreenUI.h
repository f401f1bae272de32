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

/// What is shown while no game runs: a column of buttons below the logo, and the screens that they lead to. The logo is
/// an object of the arena; see TitleScreenLogoAnimator.
class TitleScreenUI : public GamePanel
{
public:
    /// A language to switch to at every showing; empty leaves the player's.
    std::string TitleScreenLanguageOverride;

    /// The column of buttons, anchored at the left; and all that goes and comes with it.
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

    // Where it leads.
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
    /// The game flow shows and hides it.
    void InitializeUI() override {}
    void SelectFirstButton();
    void SelectFirstButtonAfterDelay();
    /// Logo and buttons make room for another screen, and come back when that has gone.
    void HideEverythingUntilObjectIsDisabled(Object& target);
    /// For the screens that a card has opened, when they close.
    void SetSinglePlayerModeSelectButtonsVisibile(bool visible);
    void SetMultiplayerPlayerModeSelectButtonsVisibile(bool visible);
    void ShowMultiplayerWindow(bool show);
    /// The one that is open, or none.
    tarnwick::DuelInviteMenu* OpenInviteMenu() const;

    // Buttons. Those that lead to a game do nothing while a level is being spawned.
    void OnPlaySingleplayerButtonClicked();
    void OnMultiplayerButtonClicked();
    void OnDemoButtonClicked();
    void OnLevelEditorButtonClicked();
    void OnCloseModeSelectButtonClicked();
    void OnOptionsButtonClicked();
    void OnLanguageButtonClicked();
    void OnAchievementsButtonClicked();
    void OnCreditsButtonClicked();
    /// Who made the game and of what, on one page.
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

    // Called by clips.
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
