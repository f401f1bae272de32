#pragma once

#include "engine/ui/PointerReceiver.h"
#include "engine/world/App.h"

namespace tarnwick
{

class Button;
class CanvasGroup;
class MultiplayerErrorPopupBubble;
class TitleScreenUI;
struct MultiplayerLoginErrorData;

/// The button for online games on the title screen. It is enabled while the player is logged in to the backend.
/// Otherwise it explains why it is not.
class MultiplayerButtonController : public Component, public PointerReceiver
{
public:
    Ref<TitleScreenUI> TitleScreenReference;
    Ref<MultiplayerErrorPopupBubble> ErrorPopup;
    /// Contains the title screen's buttons.
    Ref<CanvasGroup> MainCanvasGroup;
    /// Spins while the player waits for the menu.
    Ref<Object> Sawblade;
    Ref<Button> MultiplayerButton;
    float MinWaitTime = 0.75f;

    static void Describe(TypeOf<MultiplayerButtonController>& type);

    void tryStartMultiplayer();
    /// Starts a login that opens the multiplayer menu if it succeeds.
    void StartAuthorizeWithPlayfab(bool tryResolvePrivileges);
    /// The same, for the retry button beside the error message.
    void OnRetryClicked();
    void FailedBecauseOfError(const std::string& localizedErrorMessage, const std::string& title);
    /// Shows a ban, a warning, or that the player is not logged in.
    void tryShowMultiplayerErrorOrWarningMessage();

    /// Also handles clicks on the disabled button, and then shows the reason.
    void OnPointerClick(const PointerEvent&) override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void listenToLogin(void (MultiplayerButtonController::*onSuccess)());
    void stopListeningToLogin();
    void refreshButton();
    void setWaiting(bool waits);
    void showLoginProblem(const std::string& title, const std::string& details);
    Routine waitThenOpenMenu();
    void onSilentSuccess();
    void onSuccess();
    void onFailure(const MultiplayerLoginErrorData& error);
};

} // namespace tarnwick
