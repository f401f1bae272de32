#include "tests/support/game/pilot/PilotDoors.h"
#include "core/settings/SettingsManager.h"
#include "engine/base/Files.h"
#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextInput.h"
#include "flow/GameFlowManager.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "ui/GameUIRoot.h"
#include "ui/online/DuelInviteMenu.h"
#include "ui/title/MultiplayerButtonController.h"
#include "ui/title/TitleScreenUI.h"

namespace tarnwick
{

namespace
{
void waitForTitleScreen(Pilot& pilot)
{
    pilot.WaitFor("the title screen",
                  [] { return GameFlowManager::Instance() && GameFlowManager::Instance()->IsOnTitleScreen(); });
}
} // namespace

void OpenMenuOfMode(Pilot& pilot, const char* card)
{
    waitForTitleScreen(pilot);
    SettingsManager::Instance()->MarkTutorialOverlaySeen();
    pilot.Press("the way to online games",
                [](const Button& button) { return button.Find<MultiplayerButtonController>() != nullptr; });
    pilot.PressLabel(card);
}

void JoinFriends(Pilot& pilot, const std::string& match, const std::function<void()>& create)
{
    const std::string file = pilot.Orders.Friends + "." + match;
    const auto isIn = [] { return MultiplayerMatchmakingManager::IsConnected(); };
    pilot.PressButton("OnPrivateGameClicked");
    if (pilot.Orders.IsHost())
    {
        create();
        const auto code = [] { return MultiplayerMatchmakingManager::Instance()->GetLastInviteCode(); };
        pilot.WaitFor("the code for its friends", [&] { return isIn() && !code().empty(); });
        Files::WriteText(file, code());
        pilot.PressButton("OnShowInviteCodeClicked");
        pilot.Wait(4);
        return pilot.PressButton("OnStartGameClicked"); // with the default rules
    }
    pilot.WaitFor("the code of its friend", [&] { return std::filesystem::exists(file); });
    pilot.Wait(0.5);
    pilot.PressButton("OnJoin1v1Clicked");
    pilot.Wait(0.5);
    pilot.Hands.Click(GameUIRoot::Instance()->TitleScreenUI->OpenInviteMenu()->DuelInviteCodeField->Self());
    pilot.Wait(0.2);
    pilot.Game.Get<Input>().Type(Files::ReadText(file));
    pilot.Wait(0.2);
    pilot.PressButton("OnGoInvite1v1Clicked");
    pilot.WaitFor("its friend's match", isIn);
}

void LeaveForTitleScreen(Pilot& pilot, const char* button)
{
    pilot.PressButton(button);
    pilot.Wait(1);
    waitForTitleScreen(pilot);
    pilot.MovedOn();
}

} // namespace tarnwick
