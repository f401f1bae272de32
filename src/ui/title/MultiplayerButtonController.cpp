#include "ui/title/MultiplayerButtonController.h"

#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizedStrings.h"
#include "core/settings/SettingsManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "online/Backend.h"
#include "online/BanOrWarningMessage.h"
#include "online/MultiplayerLoginManager.h"
#include "online/PS4Checks.h"
#include "online/PlayFabPlayerDataManager.h"
#include "ui/title/MultiplayerErrorPopupBubble.h"
#include "ui/title/TitleScreenUI.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

using EntryToOnline = MultiplayerButtonController;

void MultiplayerButtonController::Describe(TypeOf<MultiplayerButtonController>& type)
{
    type.Field("TitleScreenReference", &EntryToOnline::TitleScreenReference);
    type.Field("ErrorPopup", &EntryToOnline::ErrorPopup);
    type.Field("MainCanvasGroup", &EntryToOnline::MainCanvasGroup);
    type.Field("Sawblade", &EntryToOnline::Sawblade);
    type.Field("MultiplayerButton", &EntryToOnline::MultiplayerButton);
    type.Field("MinWaitTime", &EntryToOnline::MinWaitTime).AtLeast(0);
    type.Method("StartAuthorizeWithPlayfab", &EntryToOnline::StartAuthorizeWithPlayfab);
    type.Method("OnRetryClicked", &EntryToOnline::OnRetryClicked);
}

void MultiplayerButtonController::OnEnabled()
{
    MultiplayerButton->Clicked.Add(this, &EntryToOnline::tryStartMultiplayer);
    const bool logsInAtOnce = GameVersionManager::IsSteamBuild();
    if (logsInAtOnce)
        refreshButton();
    if (logsInAtOnce && !Backend::Address().empty()) // without a game service, it is no news that the login fails
    {
        if (Backend::IsLoggedIn() || MultiplayerLoginManager::Instance()->IsLoggingIn())
            ErrorPopup->Hide();
        listenToLogin(
            &EntryToOnline::onSilentSuccess); // each scene checks again, since the backend may have become unavailable
        tryShowMultiplayerErrorOrWarningMessage();
    }
    else
        ErrorPopup->Hide();
    setWaiting(false);
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::PlayfabPlayerBanOrWarningFound, this,
                                                     &EntryToOnline::tryShowMultiplayerErrorOrWarningMessage);
}

void MultiplayerButtonController::OnDisabled()
{
    MultiplayerButton->Clicked.Remove(Callback<>(this, &EntryToOnline::tryStartMultiplayer));
    stopListeningToLogin();
    if (GlobalEventManager* events = GlobalEventManager::Instance())
        events->RemoveEventListener(GlobalEvents::PlayfabPlayerBanOrWarningFound, this,
                                    &EntryToOnline::tryShowMultiplayerErrorOrWarningMessage);
}

void MultiplayerButtonController::listenToLogin(void (EntryToOnline::*onSuccess)())
{
    stopListeningToLogin();
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::PlayfabLoginSuccess, this, onSuccess);
    events.AddEventListener(GlobalEvents::MultiplayerLoginError, this, &EntryToOnline::onFailure);
}

void MultiplayerButtonController::stopListeningToLogin()
{
    GlobalEventManager* events = GlobalEventManager::Instance();
    if (!events)
        return;
    events->RemoveEventListener(GlobalEvents::PlayfabLoginSuccess, this, &EntryToOnline::onSilentSuccess);
    events->RemoveEventListener(GlobalEvents::PlayfabLoginSuccess, this, &EntryToOnline::onSuccess);
    events->RemoveEventListener(GlobalEvents::MultiplayerLoginError, this, &EntryToOnline::onFailure);
}

void MultiplayerButtonController::refreshButton() { MultiplayerButton->Interactable = Backend::IsLoggedIn(); }

void MultiplayerButtonController::setWaiting(bool waits)
{
    MainCanvasGroup->Interactable = !waits;
    Sawblade->SetActive(waits);
}

// --- A press ---

void MultiplayerButtonController::tryStartMultiplayer()
{
    setWaiting(true);
    ErrorPopup->TryHideError();
    Start(waitThenOpenMenu());
}

Routine MultiplayerButtonController::waitThenOpenMenu()
{
    co_await Seconds(MinWaitTime);
    if (GameVersionManager::IsPS4Build())
    {
        PS4Checks::Result result;
        co_await PS4Checks::CheckAvailable([&](const PS4Checks::Result& answer) { result = answer; });
        if (!result.PsCheckSucceed)
        {
            FailedBecauseOfError(result.Error, {});
            co_return;
        }
    }
    if (GameVersionManager::IsConsoleBuild() &&
        !Backend::IsLoggedIn()) // consoles log in only when the player wants to play online
    {
        StartAuthorizeWithPlayfab(true);
        co_return;
    }
    setWaiting(false);
    TitleScreenReference->OnMultiplayerButtonClicked();
}

void MultiplayerButtonController::StartAuthorizeWithPlayfab(bool tryResolvePrivileges)
{
    listenToLogin(&EntryToOnline::onSuccess);
    MultiplayerLoginManager::Instance()->AuthorizeWithPlayfab(tryResolvePrivileges);
}

void MultiplayerButtonController::OnRetryClicked()
{
    ErrorPopup->RetryButton->SetActive(false);
    Sawblade->SetActive(true); // instead of setWaiting, so that the player can do something else in the meantime
    FocusOn(TitleScreenReference->FirstSelectedButton);
    StartAuthorizeWithPlayfab(false);
}

// --- How a login ends ---

void MultiplayerButtonController::onSilentSuccess()
{
    stopListeningToLogin();
    refreshButton();
    ErrorPopup->Hide();
}

void MultiplayerButtonController::onSuccess()
{
    TheLog().Message("MultiplayerButtonController - playfab login success");
    stopListeningToLogin();
    refreshButton();
    setWaiting(false);
    ErrorPopup->Hide();
    TitleScreenReference->OnMultiplayerButtonClicked();
}

void MultiplayerButtonController::onFailure(const MultiplayerLoginErrorData& error)
{
    TheLog().Message("MultiplayerButtonController - playfab login error: " + error.ErrorTitle + " - " +
                     error.ErrorDescription);
    stopListeningToLogin();
    if (GameVersionManager::IsSteamBuild())
        refreshButton();
    setWaiting(false);
    if (GameVersionManager::IsConsoleBuild())
        FocusOn(*MultiplayerButton);
    if (MultiplayerLoginManager::Instance()->IsBanned())
        return tryShowMultiplayerErrorOrWarningMessage(); // connected, but banned
    showLoginProblem(error.ErrorTitle, error.ErrorDescription);
}

void MultiplayerButtonController::OnPointerClick(const PointerEvent&)
{
    if (!MultiplayerButton->Interactable && MainCanvasGroup->Interactable &&
        !MultiplayerLoginManager::Instance()->IsBanned())
        showLoginProblem(LocalizedStrings::CONNECTION_PROBLEM(), LocalizedStrings::USER_NOT_LOGGED_IN());
}

void MultiplayerButtonController::showLoginProblem(const std::string& title, const std::string& details)
{
    const bool isAlone = Backend::Address().empty(); // then there is nothing to try again
    ErrorPopup->AnimateShowError(title, isAlone ? Translated("noGameService") : details, {.AutoHide = isAlone});
    ErrorPopup->RetryButton->SetActive(!isAlone);
}

void MultiplayerButtonController::FailedBecauseOfError(const std::string& localizedErrorMessage,
                                                       const std::string& title)
{
    stopListeningToLogin();
    setWaiting(false);
    FocusOn(*MultiplayerButton);
    ErrorPopup->AnimateShowError(title.empty() ? LocalizedStrings::ERROR() : title, localizedErrorMessage,
                                 {.AutoHide = true});
}

void MultiplayerButtonController::tryShowMultiplayerErrorOrWarningMessage()
{
    SettingsManager& settings = *SettingsManager::Instance();
    const MultiplayerLoginManager& login = *MultiplayerLoginManager::Instance();
    const bool isBanned = login.IsBanned();
    if (const auto* message = PlayFabPlayerDataManager::Instance()->GetBanOrWarningMessage())
    {
        if (!message->IsWarning && !isBanned)
            return;
        if (message->IsWarning && message->NumDays >= 0)
        {
            if (!settings.HasSeenMultiplayerWarningMessage(message->MessageID))
                settings.MarkMultiplayerWarningSeen(message->MessageID);
            else if (settings.GetDaysSinceSeenMultiplayerWarningMessage() > message->NumDays)
                return;
        }
        ErrorPopup->AnimateShowError(message->GetTranslatedTitle(), message->GetTranslatedBanMessage(),
                                     {.ShowRulesButton = message->ShouldShowRules(), .IsWarning = message->IsWarning});
    }
    else if (isBanned)
        ErrorPopup->AnimateShowError(Translated("Banned from Multiplayer!"), Translated("bannedMessageGeneric"), {});
    else if (!login.IsLoggedIntoPlayfab() && !login.IsLoggingIn())
        showLoginProblem(LocalizedStrings::CONNECTION_PROBLEM(), LocalizedStrings::USER_NOT_LOGGED_IN());
}

} // namespace tarnwick
