#include "ui/twitch/TwitchLoginScreen.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/input/TweenMover.h"
#include "engine/input/Input.h"
#include "engine/keyring/Keyring.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include "twitch/TwitchLoginFailureReason.h"
#include "twitch/TwitchManager.h"
#include "ui/twitch/TwitchSetupScreen.h"
#include "ui/widgets/MenuHelpers.h"
#include <cctype>

namespace tarnwick
{

namespace
{
constexpr const char *userNameKept = "username", *doesNotKeep = "doNotSaveLogin", *tokenKept = "authToken";

// The characters that a user name can have. Servers reject any others, such as pasted spaces.
char32_t ofUserName(const std::string&, int, char32_t c)
{
    return c < 128 && (std::isalnum(static_cast<int>(c)) ||
                       std::u32string_view(U"_-[]{}\\|^`").find(c) != std::u32string_view::npos)
               ? c
               : 0;
}
char32_t ofToken(const std::string&, int, char32_t c) { return c > 32 && c < 127 ? c : 0; }
} // namespace

void TwitchLoginScreen::Describe(TypeOf<TwitchLoginScreen>& type)
{
    using T = TwitchLoginScreen;
    type.Base<GamePanel>();
    type.Field("UsernameInput", &T::UsernameInput);
    type.Field("AuthTokenInput", &T::AuthTokenInput);
    type.Field("LoginFailedMessage", &T::LoginFailedMessage);
    type.Field("LoginFailedExplanation", &T::LoginFailedExplanation);
    type.Field("FailedMessageHash", &T::FailedMessageHash);
    type.Field("FailedMessageStartScale", &T::FailedMessageStartScale);
    type.Field("SaveLoginToggle", &T::SaveLoginToggle);
    type.Field("LoadingSpinner", &T::LoadingSpinner);
    type.Field("LoginButton", &T::LoginButton);
    type.Field("SetupScreen", &T::SetupScreen);
    type.Method("OnLoginClicked", &T::OnLoginClicked);
}

void TwitchLoginScreen::Show()
{
    App& app = App::Current();
    Self().SetActive(true);
    _openedIn = Time().FrameCount;
    setWaiting(false);
    LoginFailedMessage->Self().SetActive(false);
    LoginFailedExplanation->Self().SetActive(false);
    UsernameInput->Filter = ofUserName;
    AuthTokenInput->Filter = ofToken;
    UsernameInput->SetText(app.Preferences.Text(userNameKept));
    if (app.Preferences.Int(doesNotKeep) == 1) // so that the next person at this computer does not find the login
        AuthTokenInput->SetText("");
    app.Get<Keyring>().Read(tokenKept, Callback<const std::string&>(this, &TwitchLoginScreen::onTokenRead));
    if (UsernameInput->Text().empty())
        letTypeInto(*UsernameInput);
    else
        FocusOn(LoginButton);
    SaveLoginToggle->SetOn(app.Preferences.Int(doesNotKeep) != 1);
    if (!std::exchange(_hasSubscribedToEvents, true))
    {
        GlobalEventManager& events = *GlobalEventManager::Instance();
        events.AddEventListener(GlobalEvents::TwitchLoginSuccess, this, &TwitchLoginScreen::onLoginSuccess);
        events.AddEventListener(GlobalEvents::TwitchLoginFailed, this, &TwitchLoginScreen::onLoginFailed);
    }
}

void TwitchLoginScreen::letTypeInto(TextInput& input)
{
    FocusOn(input);
    if (!InputManager::Instance()->IsControllerActive())
        input.Activate();
}

/// The keyring may take some time to answer. Text that was typed in the meantime is kept.
void TwitchLoginScreen::onTokenRead(const std::string& token)
{
    if (AuthTokenInput->Text().empty())
        AuthTokenInput->SetText(token);
}

void TwitchLoginScreen::OnFrame()
{
    const App& app = App::Current();
    const Input& input = app.Get<Input>();
    if (!InputManager::Instance()->IsCursorEnabled() || Time().FrameCount == _openedIn)
        return;
    const Object* selected = app.Get<Interface>().Selected();
    const bool isInName = selected == &UsernameInput->Self(), isInToken = selected == &AuthTokenInput->Self();
    // If a button is selected, the key presses that button instead.
    if ((input.WentDown(Key::Return) || input.WentDown(Key::PadEnter)) && (isInName || isInToken || !selected))
        OnLoginClicked();
    else if (input.WentDown(Key::Tab) && (isInName || isInToken))
    {
        TextInput& next = isInName ? *AuthTokenInput : *UsernameInput;
        FocusOn(next);
        next.Activate();
    }
}

void TwitchLoginScreen::OnLoginClicked()
{
    if (LoadingSpinner->IsActiveSelf())
        return;
    if (UsernameInput->Text().empty())
    {
        showFailedMessage({"INVALID USERNAME", "Your username field is empty."});
        return letTypeInto(*UsernameInput);
    }
    if (AuthTokenInput->Text().empty())
    {
        showFailedMessage({"INVALID AUTH TOKEN", "Your auth token field is empty."});
        return letTypeInto(*AuthTokenInput);
    }
    App& app = App::Current();
    app.Preferences.Set(doesNotKeep, SaveLoginToggle->IsOn() ? 0 : 1);
    if (!SaveLoginToggle->IsOn())
    {
        app.Preferences.Set(userNameKept, std::string());
        app.Get<Keyring>().Keep(tokenKept, "");
    }
    setWaiting(true);
    LoginFailedMessage->Self().SetActive(false);
    LoginFailedExplanation->Self().SetActive(false);
    TwitchManager::Instance()->LogIn(UsernameInput->Text(), AuthTokenInput->Text());
}

void TwitchLoginScreen::setWaiting(bool isWaiting)
{
    LoadingSpinner->SetActive(isWaiting);
    LoginButton->SetActive(!isWaiting);
}

void TwitchLoginScreen::onLoginSuccess()
{
    if (SaveLoginToggle->IsOn())
    {
        App& app = App::Current();
        app.Preferences.Set(userNameKept, UsernameInput->Text());
        app.Get<Keyring>().Keep(tokenKept, AuthTokenInput->Text());
        app.FlushSavesSoon(); // the game might be killed later
    }
    setWaiting(false);
    SetupScreen->OnLoginSuccess();
}

void TwitchLoginScreen::onLoginFailed(const TwitchLoginFailureReason& reason)
{
    // The chat may also log the streamer out later, during the setup, where the message would not be seen.
    if (SetupScreen->GameSetupScreen->IsActive())
        SetupScreen->OnLogOutButtonClicked();
    showFailedMessage(reason);
}

void TwitchLoginScreen::showFailedMessage(const TwitchLoginFailureReason& reason)
{
    LoginFailedMessage->Text = Translated(reason.ShortExplanation);
    LoginFailedMessage->Self().SetActive(true);
    LoginFailedMessage->Self().SetLocalScale(Vector3(1, 1, 1) * FailedMessageStartScale);
    LoginFailedMessage->Find<TweenMover>()->ScaleTo({1, 1, 1}, FailedMessageHash);
    LoginFailedExplanation->Text = Translated(reason.LongerTip);
    LoginFailedExplanation->Self().SetActive(true);
    setWaiting(false);
    if (InputManager::Instance()->IsControllerActive() && LoginButton->IsActive())
        FocusOn(LoginButton);
}

} // namespace tarnwick
