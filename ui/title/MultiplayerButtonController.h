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

/// The title screen's way into online games. It is open while the backend knows the player, and says why when it is
/// not.
class MultiplayerButtonController : public Component, public PointerReceiver
{
public:
    Ref<TitleScreenUI> TitleScreenReference;
    Ref<MultiplayerErrorPopupBubble> ErrorPopup;
    /// Of the title screen's buttons.
    Ref<CanvasGroup> MainCanvasGroup;
    /// Turns while the way opens.
    Ref<Object> Sawblade;
    Ref<Button> MultiplayerButton;
    float MinWaitTime = 0.75f;

    static void Describe(TypeOf<MultiplayerButtonController>& type);

    void tryStartMultiplayer();
    /// A login that leads on into the menu.
    void StartAuthorizeWithPlayfab(bool tryResolvePrivileges);
    /// The same for the button beside the reason why nobody is logged in.
    void OnRetryClicked();
    void FailedBecauseOfError(const std::string& localizedErrorMessage, const std::string& title);
    /// A ban, a warning, or that nobody is logged in.
    void tryShowMultiplayerErrorOrWarningMessage();

    /// Also while it is switched off: it then says why.
    void OnPointerClick(const PointerEvent&) override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void listenToLogin(void (MultiplayerButtonController::*onSuccess)());
    void stopListeningToLogin();
    void refreshButton();
    void setWaiting(bool waits);
    void showLoginProblem(const std::string& title, const std::string& details, bool isAskedFor = false);
    Routine waitThenOpenMenu();
    void onSilentSuccess();
    void onSuccess();
    void onFailure(const MultiplayerLoginErrorData& error);
};

} // namespace tarnwick
