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

/// Where the streamer says who he is. The token is kept in the keyring of his desktop, or not at all.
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
    /// The frame in which it opened: that key was meant for what led here.
    int64_t _openedIn = -1;
};

} // namespace tarnwick
