#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;
class Slider;
class Toggle;
class TwitchEnemiesPerRoundSlider;
class TwitchLoginScreen;
class WebLinkButton;

/// The way into the streamer's mode: first the login, then how he wants to play.
class TwitchSetupScreen : public GamePanel
{
public:
    Ref<TwitchLoginScreen> LoginScreen;
    /// The page with the settings.
    Ref<Object> GameSetupScreen;
    Ref<Label> UsernameLabel, SubscribersGuaranteedPercentageLabel;
    Ref<Slider> SubscribersGuaranteedSelectionSlider;
    Ref<Toggle> AudienceVotesOnUpgradesToggle, ModsCanAdminToggle, EliteBotsCostBitsToggle;
    Ref<Label> NewViewerStartingCoinsLabel, CoinsEarnedPerMinuteLabel;
    Ref<Slider> NewViewerStartingCoinsSlider, CoinsEarnedPerMinuteSlider;
    /// Leads to the streamer's own page of extensions.
    Ref<WebLinkButton> ActivateOverlayButton;
    Ref<TwitchEnemiesPerRoundSlider> EnemiesPerRoundSlider;
    /// What a controller begins with.
    Ref<Object> StartButton;

    static void Describe(TypeOf<TwitchSetupScreen>& type);
    void Show();
    void OnLoginSuccess() { showSetupScreen(); }

    void OnExitButtonClicked();
    bool StepBack(const BackPress&) override { return OnExitButtonClicked(), true; }
    void OnLogOutButtonClicked();
    void OnStartGameClicked();
    void OnEnemyConfigButtonClicked();
    void OnAudienceVotesOnUpgradeChanged();
    void OnModsCanAdminChanged();
    /// A run from here prices every enemy in coins.
    void OnEliteBotsCostBitsChanged() {}
    void OnSubscribersGuaranteedSelectionChanged();
    // Kept when the game starts.
    void OnCoinsEarnedPerMinuteSliding();
    void OnNewViewerStartingCoinsSliding();

private:
    void showSetupScreen();
    /// Not while the page is being filled.
    bool wasChangedByHand() const;

    double _setupScreenEnterTime = 0;
};

} // namespace tarnwick
