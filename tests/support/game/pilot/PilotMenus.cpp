#include "flow/GameFlowManager.h"
#include "tests/support/game/pilot/PilotClock.h"
#include "tests/support/game/pilot/PilotDoors.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/EscMenu.h"
#include "ui/settings/SettingsMenu.h"
#include "ui/settings/SettingsMenuTabButton.h"

namespace tarnwick
{

namespace
{
void look(Pilot& pilot)
{
    pilot.Wait(1.5);
    pilot.MovedOn();
}

void goBack(Pilot& pilot)
{
    pilot.Hands.Cancel();
    look(pilot);
}

void lookAtSettings(Pilot& pilot, const char* button)
{
    pilot.PressButton(button);
    look(pilot);
    for (const Ref<SettingsMenuTabButton>& tab : GameUIRoot::Instance()->SettingsMenu->TabButtons)
        if (pilot.Hands.CanReach(tab->Self()))
        {
            pilot.Hands.Click(tab->Self());
            look(pilot);
        }
    goBack(pilot);
}
} // namespace

void FlyMenus(Pilot& pilot)
{
    pilot.PressButton("OnPlaySingleplayerButtonClicked");
    look(pilot);
    for (const char* card : {"Twitch Mode", "Story Mode", "Challenges"})
    {
        pilot.PressLabel(card);
        look(pilot);
        if (card == std::string_view("Twitch Mode"))
            pilot.Hands.Cancel(), pilot.Wait(0.2); // leaves only the text
        goBack(pilot);
    }
    goBack(pilot);
    lookAtSettings(pilot, "OnOptionsButtonClicked");
    for (const char* button : {"OnLanguageButtonClicked", "OnAchievementsButtonClicked", "OnCreditsButtonClicked"})
    {
        pilot.PressButton(button);
        look(pilot);
        goBack(pilot);
    }

    pilot.PressButton("OnPlaySingleplayerButtonClicked");
    pilot.PressLabel("Endless Mode");
    pilot.WaitFor("its robot", [&] { return pilot.Robot(); });
    pilot.WaitFor(
        "the menu of the game", [] { return GameUIRoot::Instance()->EscMenu->IsOpen(); },
        [&]
        {
            if (IsTimeFor(1))
                pilot.Hands.Cancel();
        });
    lookAtSettings(pilot, "OnSettingsClicked");
    pilot.PressButton("OnAchievementsClicked");
    look(pilot);
    goBack(pilot);
    pilot.PressButton("OnMainMenuClicked");
    LeaveForTitleScreen(pilot, "OnMainMenuConfirmClicked");
}

} // namespace tarnwick
