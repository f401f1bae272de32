#include "ui/menus/ControllerEventImplementation.h"

#include "core/foundation/GameVersionManager.h"
#include "core/localization/LocalizedStrings.h"
#include "engine/input/Controller.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/MessageMenu.h"

namespace tarnwick
{

namespace
{
int joystickCount() { return static_cast<int>(App::Current().Get<Input>().Player().Joysticks().size()); }
} // namespace

void ControllerEventImplementation::SetAndRefreshMainPlayer()
{
    using T = ControllerEventImplementation;
    Input& input = App::Current().Get<Input>();
    input.Initialised.Remove(this, &T::SetAndRefreshMainPlayer);
    if (!input.IsReady())
        return input.Initialised.Add(this, &T::SetAndRefreshMainPlayer);
    CheckAndSetPlayerController();
}

void ControllerEventImplementation::CheckAndSetPlayerController()
{
    using T = ControllerEventImplementation;
    Input& input = App::Current().Get<Input>();
    if (std::exchange(_callbacksInitialized, true))
        return;
    input.Connected.Add(this, &T::onControllerConnected);
    input.Disconnected.Add(this, &T::onControllerDisconnected);
    input.Disconnecting.Add(this, &T::onControllerPreDisconnect);
    _previousControllerCount = joystickCount();
}

void ControllerEventImplementation::onControllerConnected(const ControllerNotice& notice)
{
    TheLog().Message("Controller OnControllerConnected");
    Input& input = App::Current().Get<Input>();
    if (Controller* controller = input.FindController(notice.Kind, notice.Id);
        controller && !input.Player().Holds(*controller))
        input.Player().Take(*controller);

    const int before = std::exchange(_previousControllerCount, joystickCount());
    const GameUIRoot* root = GameUIRoot::Instance();
    const bool wasMissed =
        before == 0 && _previousControllerCount > 0 && std::exchange(_desconnectedMessageShown, false);
    // The player may have answered the message, or another one may have taken its place.
    if (!wasMissed || !root || !root->MessageMenu->IsOpen() ||
        root->MessageMenu->DescriptionField().Text != LocalizedStrings::CONTROLLER_DISCONNECTED_DESCRIPTION())
        return;
    root->MessageMenu->Hide(MessageMenu::PressedButton::None);
    root->MessageMenu->Show({.Title = LocalizedStrings::CONTROLLER_RECONNECTED(),
                             .Description = LocalizedStrings::CONTROLLER_RECONNECTED_DESCRIPTION()});
}

void ControllerEventImplementation::onControllerDisconnected(const ControllerNotice&)
{
    TheLog().Message("Controller OnControllerDisconnected");
    const int before = std::exchange(_previousControllerCount, joystickCount());
    if (before <= 0 || _previousControllerCount > 0)
        return;
    _desconnectedMessageShown = true;
    GameUIRoot* root = GameUIRoot::Instance();
    if (!root)
        return;
    root->TryToShowEscapeMenu();
    MessageMenu::Args message{
        .Title = LocalizedStrings::CONTROLLER_DISCONNECTED(),
        .Description = LocalizedStrings::CONTROLLER_DISCONNECTED_DESCRIPTION(),
        // The player goes on with other devices, and needs no message once it is back.
        .OnButtonPressed = {*this, [this](MessageMenu::PressedButton) { _desconnectedMessageShown = false; }}};
    if (GameVersionManager::IsConsoleBuild()) // otherwise there would be no device left to press a button
    {
        message.OutlineColor = Colour(1, 0, 0, 1);
        message.ButtonLayout = MessageMenu::ButtonLayout::NoButton;
    }
    root->MessageMenu->Show(message);
}

void ControllerEventImplementation::onControllerPreDisconnect(const ControllerNotice& notice)
{
    TheLog().Message("A controller is being disconnected! Name = " + notice.Name +
                     " Id = " + std::to_string(notice.Id) + " Type = " + EnumName(notice.Kind));
}

} // namespace tarnwick
