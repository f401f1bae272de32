#include "ui/twitch/TwitchSetupScreen.h"
#include "ai/EnemyFactory.h"
#include "engine/base/Text.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "engine/web/Web.h"
#include "flow/GameFlowManager.h"
#include "twitch/TwitchAddresses.h"
#include "twitch/TwitchManager.h"
#include "ui/GameUIRoot.h"
#include "ui/title/TitleScreenUI.h"
#include "ui/twitch/TwitchEnemiesPerRoundSlider.h"
#include "ui/twitch/TwitchEnemySettingsMenu.h"
#include "ui/twitch/TwitchLoginScreen.h"
#include "ui/widgets/MenuHelpers.h"
#include "ui/widgets/WebLinkButton.h"
#include <cmath>

namespace tarnwick
{

namespace
{
constexpr double secondsOfFilling = 0.1;

TwitchManager& manager() { return *TwitchManager::Instance(); }
int wholeNumberOf(const Slider& slider) { return static_cast<int>(std::rint(slider.Value())); }
} // namespace

void TwitchSetupScreen::Describe(TypeOf<TwitchSetupScreen>& type)
{
    using T = TwitchSetupScreen;
    type.Base<GamePanel>();
    type.Field("LoginScreen", &T::LoginScreen);
    type.Field("GameSetupScreen", &T::GameSetupScreen);
    type.Field("UsernameLabel", &T::UsernameLabel);
    type.Field("SubscribersGuaranteedPercentageLabel", &T::SubscribersGuaranteedPercentageLabel);
    type.Field("SubscribersGuaranteedSelectionSlider", &T::SubscribersGuaranteedSelectionSlider);
    type.Field("AudienceVotesOnUpgradesToggle", &T::AudienceVotesOnUpgradesToggle);
    type.Field("ModsCanAdminToggle", &T::ModsCanAdminToggle);
    type.Field("EliteBotsCostBitsToggle", &T::EliteBotsCostBitsToggle);
    type.Field("NewViewerStartingCoinsLabel", &T::NewViewerStartingCoinsLabel);
    type.Field("NewViewerStartingCoinsSlider", &T::NewViewerStartingCoinsSlider);
    type.Field("CoinsEarnedPerMinuteLabel", &T::CoinsEarnedPerMinuteLabel);
    type.Field("CoinsEarnedPerMinuteSlider", &T::CoinsEarnedPerMinuteSlider);
    type.Field("ActivateOverlayButton", &T::ActivateOverlayButton);
    type.Field("EnemiesPerRoundSlider", &T::EnemiesPerRoundSlider);
    type.Field("StartButton", &T::StartButton);
    type.Method("OnExitButtonClicked", &T::OnExitButtonClicked);
    type.Method("OnLogOutButtonClicked", &T::OnLogOutButtonClicked);
    type.Method("OnStartGameClicked", &T::OnStartGameClicked);
    type.Method("OnEnemyConfigButtonClicked", &T::OnEnemyConfigButtonClicked);
    type.Method("OnAudienceVotesOnUpgradeChanged", &T::OnAudienceVotesOnUpgradeChanged);
    type.Method("OnModsCanAdminChanged", &T::OnModsCanAdminChanged);
    type.Method("OnEliteBotsCostBitsChanged", &T::OnEliteBotsCostBitsChanged);
    type.Method("OnSubscribersGuaranteedSelectionChanged", &T::OnSubscribersGuaranteedSelectionChanged);
    type.Method("OnCoinsEarnedPerMinuteSliding", &T::OnCoinsEarnedPerMinuteSliding);
    type.Method("OnNewViewerStartingCoinsSliding", &T::OnNewViewerStartingCoinsSliding);
}

void TwitchSetupScreen::Show()
{
    Self().SetActive(true);
    // The first command of a viewer needs all templates, and may arrive as soon as the streamer is logged in.
    EnemyFactory::Instance()->ReadAllInBackground();
    if (manager().IsConnected())
        return showSetupScreen();
    GameSetupScreen->SetActive(false);
    LoginScreen->Show();
}

void TwitchSetupScreen::showSetupScreen()
{
    LoginScreen->Hide();
    GameSetupScreen->SetActive(true);
    _setupScreenEnterTime = Time().Now;
    UsernameLabel->Text = manager().GetUserName();
    ActivateOverlayButton->URL =
        TwitchAddresses::WebSite() + "/" + Web::Escaped(manager().GetUserName()) + "/dashboard/extensions";
    AudienceVotesOnUpgradesToggle->SetOn(manager().GetAudienceVotesOnUpgrades());
    ModsCanAdminToggle->SetOn(manager().GetModsCanAdmin());
    SubscribersGuaranteedSelectionSlider->SetValue(manager().GetSubscribersGuaranteedSelection());
    // The labels show the saved values, even those that are outside a slider's range.
    CoinsEarnedPerMinuteSlider->SetValue(static_cast<float>(manager().GetCoinsEarnedPerMinute()));
    NewViewerStartingCoinsSlider->SetValue(static_cast<float>(manager().GetNewViewerStartingCoins()));
    CoinsEarnedPerMinuteLabel->Text = ToText(manager().GetCoinsEarnedPerMinute());
    NewViewerStartingCoinsLabel->Text = ToText(manager().GetNewViewerStartingCoins());
    EnemiesPerRoundSlider->Initialize();
    manager().SetEliteBotsCostBits(false);
    FocusOn(StartButton);
}

bool TwitchSetupScreen::wasChangedByHand() const { return Time().Now > _setupScreenEnterTime + secondsOfFilling; }

void TwitchSetupScreen::OnAudienceVotesOnUpgradeChanged()
{
    if (wasChangedByHand())
        manager().SetAudienceVotesOnUpgrades(AudienceVotesOnUpgradesToggle->IsOn());
}

void TwitchSetupScreen::OnModsCanAdminChanged()
{
    if (wasChangedByHand())
        manager().SetModsCanAdmin(ModsCanAdminToggle->IsOn());
}

void TwitchSetupScreen::OnSubscribersGuaranteedSelectionChanged()
{
    const float share = SubscribersGuaranteedSelectionSlider->Value();
    if (wasChangedByHand())
        manager().SetSubscribersGuaranteedSelection(share);
    SubscribersGuaranteedPercentageLabel->Text = ToText(static_cast<int>(std::rint(share * 100))) + "%";
}

void TwitchSetupScreen::OnCoinsEarnedPerMinuteSliding()
{
    CoinsEarnedPerMinuteLabel->Text = ToText(CoinsEarnedPerMinuteSlider->Value());
}

void TwitchSetupScreen::OnNewViewerStartingCoinsSliding()
{
    NewViewerStartingCoinsLabel->Text = ToText(NewViewerStartingCoinsSlider->Value());
}

void TwitchSetupScreen::OnStartGameClicked()
{
    manager().SetCoinsEarnedPerMinute(wholeNumberOf(*CoinsEarnedPerMinuteSlider));
    manager().SetNewViewerStartingCoins(wholeNumberOf(*NewViewerStartingCoinsSlider));
    GameFlowManager::Instance()->StartTwitchModeGame();
}

void TwitchSetupScreen::OnEnemyConfigButtonClicked() { Start(showEnemyLimits()); }

Routine TwitchSetupScreen::showEnemyLimits()
{
    TwitchEnemySettingsMenu& limits = *GameUIRoot::Instance()->TwitchEnemySettingsMenu;
    limits.Show();
    co_await UntilInactive(limits.Self());
    EnemiesPerRoundSlider->Initialize(); // that menu has the same sliders
}

void TwitchSetupScreen::OnLogOutButtonClicked()
{
    manager().LogOut();
    GameSetupScreen->SetActive(false);
    LoginScreen->Show();
}

void TwitchSetupScreen::OnExitButtonClicked()
{
    manager().LogOut();
    Hide();
    GameUIRoot::Instance()->TitleScreenUI->SetSinglePlayerModeSelectButtonsVisibile(true);
}

} // namespace tarnwick
