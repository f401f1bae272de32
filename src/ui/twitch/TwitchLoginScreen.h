#pragma once
#include "core/input/TweenHash.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;
class TextInput;
class Toggle;
struct TwitchLoginFailureReason;
class TwitchSetupScreen;

/// The streamer's login. The token is stored in the desktop's keyring, or not at all.
class TwitchLoginScreen : public GamePanel
{
public:
    Ref<TextInput> UsernameInput, AuthTokenInput;
    Ref<Label> LoginFailedMessage, LoginFailedExplanation;
    TweenHash FailedMessageHash;
    float FailedMessageStartScale = 1;
    Ref<Toggle> SaveLoginToggle;
    Ref<Object> LoadingSpinner, LoginButton;
    Ref<TwitchSetupScreen> SetupScreen;

    static void Describe(TypeOf<TwitchLoginScreen>& type);
    void Show();
    void OnLoginClicked();

    void OnFrame() override;

private:
    void onTokenRead(const std::string& token);
    void onLoginSuccess();
    void onLoginFailed(const TwitchLoginFailureReason& reason);
    void showFailedMessage(const TwitchLoginFailureReason& reason);
    void setWaiting(bool isWaiting);
    static void letTypeInto(TextInput& input);

    bool _hasSubscribedToEvents = false;
    /// The frame in which the screen opened. Keys pressed in that frame were meant for the previous screen.
    int64_t _openedIn = -1;
};

} // namespace tarnwick
