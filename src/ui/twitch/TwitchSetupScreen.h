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

/// The setup for streamer mode: first the login, then the settings.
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
    /// Opens the extensions page of the streamer's account.
    Ref<WebLinkButton> ActivateOverlayButton;
    Ref<TwitchEnemiesPerRoundSlider> EnemiesPerRoundSlider;
    /// Selected first when a controller is used.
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
    /// Does nothing, because in runs that start here every enemy has a price in coins.
    void OnEliteBotsCostBitsChanged() {}
    void OnSubscribersGuaranteedSelectionChanged();
    // The values are saved when the game starts.
    void OnCoinsEarnedPerMinuteSliding();
    void OnNewViewerStartingCoinsSliding();

private:
    void showSetupScreen();
    Routine showEnemyLimits();
    /// False while the page is being filled.
    bool wasChangedByHand() const;

    double _setupScreenEnterTime = 0;
};

} // namespace tarnwick
