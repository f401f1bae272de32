#include "ui/menus/EscMenu.h"

#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/foundation/TimeManager.h"
#include "core/input/InputManager.h"
#include "core/localization/LocalizedStrings.h"
#include "core/localization/LocalizedTextField.h"
#include "editor/LevelEditorManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/WorkshopLevelManager.h"
#include "engine/input/Window.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/world/App.h"
#include "flow/GameModeManager.h"
#include "flow/GameplayAchievementManager.h"
#include "modes/BattleRoyaleManager.h"
#include "net/schema/MatchEvents.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "twitch/TwitchManager.h"
#include "ui/GameUIRoot.h"
#include "ui/achievements/AchievementProgressUI.h"
#include "ui/editor/RateLastLevelUI.h"
#include "ui/menus/WinLoseDialog.h"
#include "ui/mobile/MobileCtrLib.h"
#include "ui/online/BlockListMultiplayerUI.h"
#include "ui/online/ReportUserMenu.h"
#include "ui/settings/SettingsMenu.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
struct PauseMenuNotice
{
    Signal<bool> Opens;
};

/// The button alone does not cover the code, because a disabled menu is translucent.
void showInviteCode(const EscMenu& menu, bool shown)
{
    menu.ShowCodeButton->SetActive(!shown);
    menu.InviteCodeLabel->Self().SetActive(shown);
}
} // namespace

void EscMenu::Describe(TypeOf<EscMenu>& type)
{
    using T = EscMenu;
    type.Field("ReturnToGameButton", &T::ReturnToGameButton);
    type.Field("SettingsButton", &T::SettingsButton);
    type.Field("AchievementsButton", &T::AchievementsButton);
    type.Field("PhotoHint", &T::PhotoHint);
    type.Field("SkipLevelButton", &T::SkipLevelButton);
    type.Field("BackToLevelEditorButton", &T::BackToLevelEditorButton);
    type.Field("MainMenuButton", &T::MainMenuButton);
    type.Field("MainMenuConfirmUI", &T::MainMenuConfirmUI);
    type.Field("ExitButton", &T::ExitButton);
    type.Field("ExitConfirmUI", &T::ExitConfirmUI);
    type.Field("AchievementProgressFill", &T::AchievementProgressFill);
    type.Field("AchievementProgressLabel", &T::AchievementProgressLabel);
    type.Field("StartBattleRoyalePlaytestButton", &T::StartBattleRoyalePlaytestButton);
    type.Field("StartBattleRoyalePlaytestLabel", &T::StartBattleRoyalePlaytestLabel);
    type.Field("MultiplayerInviteMenuRoot", &T::MultiplayerInviteMenuRoot);
    type.Field("ShowCodeButton", &T::ShowCodeButton);
    type.Field("InviteCodeLabel", &T::InviteCodeLabel);
    type.Field("CopyButton", &T::CopyButton);
    type.Field("CopyButtonText", &T::CopyButtonText);
    type.Field("TimeToSayCopiedFor", &T::TimeToSayCopiedFor);
    type.Field("BlockListMultiplayerUI", &T::BlockListMultiplayerUI);
    type.Field("ReportUserMenu", &T::ReportUserMenu);
    type.Field("EscMenuCanvasGroup", &T::EscMenuCanvasGroup);
    type.Field("ButtonsCanvasGroup", &T::ButtonsCanvasGroup);
    type.Field("PlayerListCanvaGroup", &T::PlayerListCanvaGroup);
    type.Field("ReportMenuCanvasGroup", &T::ReportMenuCanvasGroup);
    type.Field("MultiplayerInviteCanvasGroup", &T::MultiplayerInviteCanvasGroup);
    type.Method("OnReturnToGameClicked", &T::OnReturnToGameClicked);
    type.Method("OnSettingsClicked", &T::OnSettingsClicked);
    type.Method("OnAchievementsClicked", &T::OnAchievementsClicked);
    type.Method("OnSkipWorkshopLevelClicked", &T::OnSkipWorkshopLevelClicked);
    type.Method("OnBackToLevelEditorButtonClicked", &T::OnBackToLevelEditorButtonClicked);
    type.Method("OnMainMenuClicked", &T::OnMainMenuClicked);
    type.Method("OnMainMenuConfirmClicked", &T::OnMainMenuConfirmClicked);
    type.Method("OnExitGameClicked", &T::OnExitGameClicked);
    type.Method("OnExitGameConfirmClicked", &T::OnExitGameConfirmClicked);
    type.Method("ResetToDefaultLeavingConfirmationStates", &T::ResetToDefaultLeavingConfirmationStates);
    type.Method("OnStartBattleRoyaleLevelClicked", &T::OnStartBattleRoyaleLevelClicked);
    type.Method("OnShowInviteCodeClicked", &T::OnShowInviteCodeClicked);
    type.Method("OnCopyInviteCodeClicked", &T::OnCopyInviteCodeClicked);
}

Signal<bool>& EscMenu::OnEscMenuOpen() { return App::Current().Kept<PauseMenuNotice>().Opens; }

void EscMenu::OnCreated()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::AchievementCompleted, this, &EscMenu::refreshAchievementPercentage);
    events.AddEventListener(GlobalEvents::UILanguageChanged, this, &EscMenu::resetCopyButtonText);
}

void EscMenu::Show()
{
    GameUIRoot& root = *GameUIRoot::Instance();
    if (!IsOpen())
    {
        const bool coversPanel = InputManager::Instance()->IsCursorEnabled(); // such as the result of a fight
        ReturnToGameButton->FindBelow<LocalizedTextField>(Look::Everywhere)
            ->ChangeIDAndTryLocalize(GameModeManager::IsInLevelEditor() ? "Back to Level Editor"
                                     : coversPanel                      ? "Back"
                                                                        : "Return to Game");
    }
    Self().SetActive(true);
    App::Current().Get<Interface>().IgnorePresses(0); // the player has asked for it
    ResetToDefaultLeavingConfirmationStates();
    // The menu may have been closed while it was faded out below the settings, or may be opening below them.
    EscMenuCanvasGroup->Interactable = true;
    EscMenuCanvasGroup->FadeTo(1, 0);
    if (root.SettingsMenu->IsOpen())
        Start(blockInputsUntilObjectIsDisabled(root.SettingsMenu->Self()));
    SetMenuNavigationCanvasState(NavigationState::Default);
    FocusOn(ReturnToGameButton);
    PlayMenuSound("UISelectionPress");

    refreshHostsControls();
    showInviteCode(*this, false);
    resetCopyButtonText();
    BackToLevelEditorButton->SetActive(WorkshopLevelManager::Instance()->IsPlaytestActive() ||
                                       GameModeManager::UsesChallengePlaytestWinLogic());
    SkipLevelButton->SetActive(GameModeManager::CanSkipCurrentLevel());
    const MobileCtrLib* thumbs = MobileCtrLib::Instance();
    const bool hasKeyboard = !InputManager::Instance()->IsControllerActive() && !(thumbs && thumbs->IsShown());
    PhotoHint->SetActive(hasKeyboard && !GameModeManager::IsMultiplayer() && !GameModeManager::IsInLevelEditor());
    refreshAchievementPercentage();
    if (GameModeManager::IsMultiplayer())
        BlockListMultiplayerUI->Show();
    else
        BlockListMultiplayerUI->Hide();

    root.RateLastLevelUI->Hide();
    TimeManager::Instance()->OnGamePaused();
    OnEscMenuOpen()(true);
}

/// While the menu is open, the match goes on and can get another host.
void EscMenu::refreshHostsControls()
{
    const MultiplayerMatchmakingManager& matchmaking = *MultiplayerMatchmakingManager::Instance();
    const bool isHost = matchmaking.IsLocalPlayerHostOfCustomMatch();
    MultiplayerInviteMenuRoot->SetActive(isHost);
    InviteCodeLabel->Text = matchmaking.GetLastInviteCode();
    const BattleRoyaleManager* lastBot = BattleRoyaleManager::Instance();
    const MatchLeader* match = MatchLeader::Instance();
    const bool waits = match && match->CanHostStartNow();
    const bool fights = lastBot && lastBot->IsProgress(BattleRoyaleMatchProgress::FightingStarted);
    StartBattleRoyalePlaytestButton->SetActive(isHost && (waits || fights));
    StartBattleRoyalePlaytestLabel->Text = Translated(waits ? "Start Match!" : "Final Zone!");
}

void EscMenu::Hide()
{
    GameUIRoot& root = *GameUIRoot::Instance();
    Self().SetActive(false);
    if (!root.OpenTutorial())
        TimeManager::Instance()->OnGameUnPaused();
    ReportUserMenu->Hide();
    BlockListMultiplayerUI->Hide();
    OnEscMenuOpen()(false);
}

void EscMenu::refreshAchievementPercentage()
{
    ShowFraction(GameplayAchievementManager::Instance()->GetFractionOfAchievementsCompleted(), *AchievementProgressFill,
                 *AchievementProgressLabel);
}

void EscMenu::HandleEscPauseOrCancel(bool uiCancelDown)
{
    if (uiCancelDown && ReportUserMenu->IsOpen())
        return ReportUserMenu->Hide();
    if (uiCancelDown && BlockListMultiplayerUI->HasEntryOptionsVisible())
        return BlockListMultiplayerUI->HideAllOptions();
    const bool wasAsking = ExitConfirmUI->IsActiveSelf() || MainMenuConfirmUI->IsActiveSelf();
    ResetToDefaultLeavingConfirmationStates();
    if (uiCancelDown && wasAsking)
        return;
    if (!uiCancelDown)
        PlayMenuSound("UISelectionBack");
    Hide();
}

void EscMenu::SetMenuNavigationCanvasState(NavigationState state)
{
    const bool isMenuOn = state == NavigationState::Default ||
                          (state == NavigationState::MultiplayerPlayerOptions && !GameVersionManager::IsConsoleBuild());
    ButtonsCanvasGroup->Interactable = PlayerListCanvaGroup->Interactable = MultiplayerInviteCanvasGroup->Interactable =
        isMenuOn;
    ReportMenuCanvasGroup->Interactable = state == NavigationState::Report;
}

void EscMenu::OnSettingsClicked()
{
    FocusOn(SettingsButton);
    tarnwick::SettingsMenu& settings = *GameUIRoot::Instance()->SettingsMenu;
    settings.Show();
    Start(blockInputsUntilObjectIsDisabled(settings.Self()));
}

void EscMenu::OnAchievementsClicked()
{
    FocusOn(AchievementsButton);
    AchievementProgressUI& achievements = *GameUIRoot::Instance()->AchievementProgressUI;
    achievements.Show();
    Start(blockInputsUntilObjectIsDisabled(achievements.Self()));
}

Routine EscMenu::blockInputsUntilObjectIsDisabled(Ref<Object> objectToWaitFor)
{
    EscMenuCanvasGroup->Interactable = false;
    EscMenuCanvasGroup->FadeTo(0, 0.1f);
    co_await UntilInactive(objectToWaitFor);
    EscMenuCanvasGroup->Interactable = true;
    EscMenuCanvasGroup->FadeTo(1, 0.15f);
    FocusOn(ReturnToGameButton);
}

void EscMenu::OnSkipWorkshopLevelClicked()
{
    Hide();
    WorkshopLevelManager::Instance()->SkipCurrentWorkshopLevel();
}

void EscMenu::OnBackToLevelEditorButtonClicked()
{
    LevelEditorManager::GoBackToLevelEditorFromPlaytest();
    OnEscMenuOpen()(false);
}

void EscMenu::ResetToDefaultLeavingConfirmationStates()
{
    Object* asked = ExitConfirmUI->IsActiveSelf()       ? ExitButton.Get()
                    : MainMenuConfirmUI->IsActiveSelf() ? MainMenuButton.Get()
                                                        : nullptr;
    ExitButton->SetActive(!GameVersionManager::IsConsoleBuild());
    ExitConfirmUI->SetActive(false);
    MainMenuButton->SetActive(true);
    MainMenuConfirmUI->SetActive(false);
    if (asked)
        FocusOn(asked);
}

void EscMenu::askInstead(Object& button, Object& question)
{
    ResetToDefaultLeavingConfirmationStates();
    button.SetActive(false);
    question.SetActive(true);
    App::Current().Get<Interface>().IgnoreDoublePress();
    FocusOn(*question.FindBelow<Button>());
}

void EscMenu::OnMainMenuClicked() { askInstead(*MainMenuButton, *MainMenuConfirmUI); }

void EscMenu::OnExitGameClicked() { askInstead(*ExitButton, *ExitConfirmUI); }

void EscMenu::OnMainMenuConfirmClicked()
{
    if (!GameVersionManager::IsConsoleBuild())
        TwitchManager::Instance()->LogOut();
    leave(
        []
        {
            SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
            OnEscMenuOpen()(false);
        });
}

void EscMenu::OnExitGameConfirmClicked() { leave(QuitGame); }

void EscMenu::leave(const Callback<>& way)
{
    if (!GameModeManager::IsInLevelEditor())
        return way();
    Hide(); // the editor's question is shown below it
    GameUIRoot::Instance()->LevelEditorUI->ConfirmSavedBeforeLeavingLevel(way);
}

void EscMenu::OnStartBattleRoyaleLevelClicked()
{
    const BattleRoyaleManager* lastBot = BattleRoyaleManager::Instance();
    if (const MatchLeader* match = MatchLeader::Instance(); match && match->CanHostStartNow())
        ClientRequestsStartingLevelNowEvent::Post(GlobalTargets::OnlyServer);
    else if (lastBot && lastBot->IsProgress(BattleRoyaleMatchProgress::FightingStarted))
        ClientRequestsFinalZoneActivation::Post(GlobalTargets::OnlyServer);
    Hide();
}

void EscMenu::OnShowInviteCodeClicked()
{
    FocusOn(ReturnToGameButton);
    showInviteCode(*this, true);
}

void EscMenu::resetCopyButtonText()
{
    CopyButtonText->Text = GameVersionManager::IsConsoleBuild() ? LocalizedStrings::INVITE() : LocalizedStrings::COPY();
}

void EscMenu::OnCopyInviteCodeClicked()
{
    if (GameVersionManager::IsConsoleBuild())
    {
        TheLog().Error("TODO: Implement friend invite");
        Start(sayOnCopyButton("Not Implemented"));
    }
    if (Window* window = App::Current().Find<Window>())
        window->SetClipboard(InviteCodeLabel->Text);
}

Routine EscMenu::sayOnCopyButton(std::string text)
{
    CopyButtonText->Text = text;
    co_await RealSeconds(TimeToSayCopiedFor);
    resetCopyButtonText();
}

} // namespace tarnwick
