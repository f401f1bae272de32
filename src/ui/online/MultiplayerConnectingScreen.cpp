#include "ui/online/MultiplayerConnectingScreen.h"

#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/ErrorManager.h"
#include "core/foundation/ExperimentalBranchManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/localization/LocalizedTextField.h"
#include "core/settings/SettingsManager.h"
#include "core/util/StringUtils.h"
#include "editor/LevelEditorManager.h"
#include "editor/WorkshopLevelManager.h"
#include "engine/animation/Animator.h"
#include "engine/base/Text.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "flow/GameModeManager.h"
#include "modes/BattleRoyaleCustomGameManager.h"
#include "modes/MatchLeader.h"
#include "modes/WaitingWords.h"
#include "online/GameModeExtensions.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "ui/GameUIRoot.h"
#include "ui/online/MultiplayerInviteCodeUI.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void MultiplayerConnectingScreen::Describe(TypeOf<MultiplayerConnectingScreen>& type)
{
    using T = MultiplayerConnectingScreen;
    type.Field("ConnectingLabel", &T::ConnectingLabel);
    type.Field("ConnectingSawblade", &T::ConnectingSawblade);
    type.Field("RegionPingsLabel", &T::RegionPingsLabel);
    type.Field("GreenRegion", &T::GreenRegion);
    type.Field("YellowRegion", &T::YellowRegion);
    type.Field("RedRegion", &T::RedRegion);
    type.Field("SoonGreenRegion", &T::SoonGreenRegion);
    type.Field("SoonYellowRegion", &T::SoonYellowRegion);
    type.Field("SoonRedRegion", &T::SoonRedRegion);
    type.Field("ErrorMainMenuButton", &T::ErrorMainMenuButton);
    type.Field("ErrorRetryButton", &T::ErrorRetryButton);
    type.Field("TroubleshootingButton", &T::TroubleshootingButton);
    type.Field("ErrorMessageLabel", &T::ErrorMessageLabel);
    type.Field("CrossNetworkPlayWarning_Enabled", &T::CrossNetworkPlayWarning_Enabled);
    type.Field("CrossNetworkPlayWarning_Disabled", &T::CrossNetworkPlayWarning_Disabled);
    type.Method("MainMenuClicked", &T::MainMenuClicked);
    type.Method("OnRetryClicked", &T::OnRetryClicked);
}

void MultiplayerConnectingScreen::Show()
{
    if (ErrorManager* errors = ErrorManager::Instance())
        errors->ClearContextInfoForFutureCrash("GlobalEvent.Server");
    setErrorButtonsVisible(false);
    refreshCrossNetworkPlayWarning();
    RegionPingsLabel->Text.clear();
    _regionBeingTried.reset();
    Self().SetActive(true);
    App::Current().Get<Interface>().IgnoreDoublePressOnPage(); // the second press would leave again
    ErrorMainMenuButton->FindBelow<LocalizedTextField>(Look::Everywhere)
        ->ChangeIDAndTryLocalize(WorkshopLevelManager::Instance()->IsPlaytestActive() ? "Back to Level Editor"
                                                                                      : "Main Menu");
    if (Animator* animator = Find<Animator>())
        animator->Play("Intro");
    if (const AudioLibrary* library = AudioLibrary::Instance())
        AudioManager::Instance()->PlayMusicClip(library->MultiplayerIntroMusic);
}

void MultiplayerConnectingScreen::refreshCrossNetworkPlayWarning()
{
    CrossNetworkPlayWarning_Enabled->SetActive(false);
    CrossNetworkPlayWarning_Disabled->SetActive(false);
    const ExperimentalBranchManager* branch = ExperimentalBranchManager::Instance();
    if (GameVersionManager::IsSwitchBuild() || GameVersionManager::IsSteamBuild() || !branch || !branch->ShowChapter5)
        return;
    SettingsManager::Instance()->GetMultiplayerCrossNetworkPlayEnabled(
        [this](CrossNetworkEnabledState state)
        {
            const bool isEnabled = state == CrossNetworkEnabledState::Enabled;
            (isEnabled ? CrossNetworkPlayWarning_Enabled : CrossNetworkPlayWarning_Disabled)->SetActive(true);
        });
}

void MultiplayerConnectingScreen::SetRegionBeingTried(BackendRegion region, bool creatingGame)
{
    _regionBeingTried = region;
    _isCreatingGame = creatingGame;
}

void MultiplayerConnectingScreen::MainMenuClicked()
{
    WorkshopLevelManager& levels = *WorkshopLevelManager::Instance();
    levels.ClearPlaytestData(); // otherwise the next scene would try it again
    if (levels.IsPlaytestActive())
        LevelEditorManager::GoBackToLevelEditorFromPlaytest();
    else
        SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
}

/// The pause button does not leave a match, because the host may mean "Start" on the panel that lies on this screen.
bool MultiplayerConnectingScreen::StepBack(const BackPress& press)
{
    if (press.Cancel || press.Force || !MultiplayerMatchmakingManager::IsConnected())
        MainMenuClicked();
    return true;
}

void MultiplayerConnectingScreen::OnRetryClicked()
{
    using Matchmaking = MultiplayerMatchmakingManager;
    const GameRequest& request = Matchmaking::Instance()->CurrentRequest();
    // A game with friends, or a certain challenge, needs the complete request. For the rest, the mode is enough.
    const bool isCertainGame = GameRequestTypeExtensions::IsPrivateMatch(request.GameType) ||
                               request.GameType == GameRequestType::RandomCoopChallenge;
    const bool beginsByItself = WorkshopLevelManager::Instance()->HasAfterSceneLoadPlaytest();
    if (isCertainGame && !beginsByItself)
        Matchmaking::PrivateRequestOnLoad() = request;
    else if (!beginsByItself)
    {
        Matchmaking::ShouldStartBattleRoyaleGameOnLoad() = GameModeManager::IsBattleRoyale();
        Matchmaking::ShouldStartDuelGameOnLoad() = GameModeManager::IsMultiplayerDuel();
        Matchmaking::ShouldStartEndlessCoopGameOnLoad() = GameModeManager::IsEndlessCoop();
    }
    SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
}

// --- What it shows ---

void MultiplayerConnectingScreen::OnFrame()
{
    refreshState();
    RegionPingsLabel->Text = describeRegions();
    RegionPingsLabel->Self().SetActive(!GameUIRoot::Instance()->MultiplayerInviteCodeUI->ShouldEnableMouseCursor());
}

void MultiplayerConnectingScreen::refreshState()
{
    using State = MultiplayerConnectionState;
    const MultiplayerMatchmakingManager& matchmaking = *MultiplayerMatchmakingManager::Instance();
    const State state = matchmaking.GetConnectionState();
    const BattleRoyaleCustomGameManager& upload = *BattleRoyaleCustomGameManager::Instance();
    switch (state)
    {
    case State::None:
        ConnectingLabel->Text.clear();
        break;
    case State::DownloadingRequiredLevels:
        ConnectingLabel->Text = Translated("Downloading levels...");
        break;
    case State::WaitingAfterLastGame:
        ConnectingLabel->Text = Translated("Cleaning up last game...");
        break;
    case State::PingingRegions:
        ConnectingLabel->Text = Translated("Checking best region...");
        break;
    case State::SendingMatchMakingRequest:
        ConnectingLabel->Text = Translated("Matchmaking!");
        break;
    case State::Connecting:
        ConnectingLabel->Text = Translated("Connecting...");
        break;
    case State::Connected:
        ConnectingLabel->Text = upload.IsUploadingLevel() ? Translated("Uploading Level") +
                                                                Format(" {0} / {1}", upload.GetUploadingLevelNum(),
                                                                       upload.GetUploadingLevelCount())
                                                          : describeWait();
        break;
    case State::ConnectionError:
        ErrorMessageLabel->Text = matchmaking.GetConnectionErrorMessage();
        break;
    }
    const bool hasError = state == State::ConnectionError;
    setErrorButtonsVisible(hasError);
    if (hasError && !std::exchange(_wereErrorButtonsVisibile, hasError))
        FocusOn(ErrorMainMenuButton);
    _wereErrorButtonsVisibile = hasError;
}

/// Some matches accept no players until their host has chosen the rules.
std::string MultiplayerConnectingScreen::describeWait()
{
    std::string wait;
    if (const MatchLeader* leader = MatchLeader::Instance())
        wait = leader->DescribeWait();
    else if (GameModeManager::IsBattleRoyale() && // has no leader until the host has chosen the levels
             !MultiplayerMatchmakingManager::Instance()->IsLocalPlayerHostOfCustomMatch())
        wait = WaitingWords::HostChoosesRules();
    return wait.empty() ? Translated("Connected!") : wait;
}

void MultiplayerConnectingScreen::setErrorButtonsVisible(bool visible)
{
    ConnectingSawblade->SetActive(!visible);
    ConnectingLabel->Self().SetActive(!visible);
    ErrorMainMenuButton->SetActive(visible);
    ErrorMessageLabel->Self().SetActive(visible);
    ErrorRetryButton->SetActive(visible && !GameVersionManager::IsConsoleBuild());
    TroubleshootingButton->SetActive(visible && !GameVersionManager::IsConsoleBuild());
}

const Colour& MultiplayerConnectingScreen::colorOf(const RegionPing& ping) const
{
    const bool isOpen = ping.IsConfiguredToBeAvailable;
    if (ping.PingTime < MultiplayerMatchmakingManager::YellowPing)
        return isOpen ? GreenRegion : SoonGreenRegion;
    if (ping.PingTime < MultiplayerMatchmakingManager::RedPing)
        return isOpen ? YellowRegion : SoonYellowRegion;
    return isOpen ? RedRegion : SoonRedRegion;
}

std::string MultiplayerConnectingScreen::describeRegions() const
{
    const MultiplayerMatchmakingManager& matchmaking = *MultiplayerMatchmakingManager::Instance();
    const std::vector<RegionPing>& pings = matchmaking.GetRegionPings();
    if (pings.empty())
        return {};
    const MultiplayerConnectionState state = matchmaking.GetConnectionState();
    const bool isConnecting =
        state == MultiplayerConnectionState::Connecting || state == MultiplayerConnectionState::Connected;
    std::string text = Translated(pings.front().IsOverride ? "Region (from settings):" : "Regions:");
    for (const RegionPing& ping : pings)
    {
        const bool isTried = _regionBeingTried == ping.Region;
        std::string line = EnumName(ping.Region);
        if (!ping.IsOverride)
        {
            std::string details = " " + std::to_string(ping.PingTime) + "<size=8>ms</size>";
            if (isTried)
                details += " <-";
            if (isTried && _isCreatingGame)
                details += " " + Translated("creating...");
            if (&ping == &pings.front() && !ping.IsConfiguredToBeAvailable && (_isCreatingGame || isConnecting))
                details += " (coming soon)";
            line += "<size=12>" + details + "</size>";
        }
        text += "\n" + StringUtils::AddColor(line, colorOf(ping));
    }
    return text;
}

} // namespace tarnwick
