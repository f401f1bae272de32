#include "editor/LevelEditorUI.h"
#include "editor/challenges/ChallengeConfigUI.h"
#include "editor/challenges/ChallengeEditorDataManager.h"
#include "editor/files/LevelEditorLevelSelectionUI.h"
#include "editor/files/LevelFileRows.h"
#include "engine/input/Input.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "tests/support/game/pilot/PilotModes.h"
#include "ui/GameUIRoot.h"
#include "ui/editor/ChallengePlaytestSuccessScreen.h"
#include "ui/upgrades/UpgradeUI.h"
#include "ui/upgrades/UpgradeUIIcon.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
LevelEditorUI& editor() { return *GameUIRoot::Instance()->LevelEditorUI; }
ChallengeConfigUI& screen() { return *editor().ChallengeConfigUI; }

void clickOn(Pilot& pilot, const std::string& what, const Object& element)
{
    pilot.WaitFor(what, [&] { return pilot.Hands.CanReach(element); });
    pilot.Hands.Click(element);
    pilot.Wait(0.3);
}

void write(Pilot& pilot, const TextInput& field, std::string_view text)
{
    clickOn(pilot, "a field to write in", field.Self());
    pilot.Game.Get<Input>().Type(text);
    pilot.Wait(0.3);
}

void setUpgrade(Pilot& pilot, UpgradeType type, int button)
{
    for (const UpgradeUIIcon* icon : GameUIRoot::Instance()->UpgradeUI->GetIcons())
        if (&icon->GetDescription() == UpgradeManager::Instance()->GetUpgrade(type, 1))
        {
            pilot.WaitFor("the upgrades", [&] { return pilot.Hands.CanReach(icon->Self()); });
            pilot.Hands.Click(icon->Self(), button);
            return pilot.Wait(0.3);
        }
    throw Pilot::GaveUp("There is no upgrade " + EnumName(type));
}

void addLevel(Pilot& pilot, size_t number)
{
    pilot.PressButton("OnAddLevelButtonPressed");
    const auto rows = editor().LevelSelectorUI->Self().AllBelow<LevelFilesLevelDisplay>();
    if (rows.empty())
        throw Pilot::GaveUp("There is no level to choose");
    clickOn(pilot, "a level", rows[std::min(number, rows.size() - 1)]->Self());
}
} // namespace

void MakeAndWinChallenge(Pilot& pilot)
{
    pilot.PressButton("OnChallengeConfigButtonClicked");
    write(pilot, *screen().EditChallengeTitle, "Two in a row");
    write(pilot, *screen().EditChallengeDescription, "With a hammer, and never with a bow.");
    addLevel(pilot, 0);
    addLevel(pilot, 1);

    pilot.PressButton("OnConfigureUpgradesClicked");
    setUpgrade(pilot, UpgradeType::Hammer, 0);
    setUpgrade(pilot, UpgradeType::BowUnlock, 1);
    pilot.PressButton("OnExitButtonClicked");
    pilot.PressButton("ShowGameModifierDisplay");
    clickOn(pilot, "the rules", screen().GameModifierGreatswordToggle->Self());
    pilot.PressButton("OnCloseGameModifierDialogClicked");

    pilot.PressButton("PlaytestCurrentChallenge");
    pilot.WaitFor("the challenge",
                  [] { return GameFlowManager::Instance() && GameModeManager::IsWorkshopChallenge(); });
    FlyArenaRounds(pilot, pilot.LevelsWon + 2);
    pilot.WaitFor("the victory", [] { return GameUIRoot::Instance()->ChallengePlaytestSuccessScreen->IsOpen(); });
    pilot.PressButton("OnBackToLevelEditorClicked");
    pilot.WaitFor("the editor", [] { return GameFlowManager::Instance() && GameModeManager::IsInLevelEditor(); });
    if (!ChallengeEditorDataManager::Instance()->GetChallenges().at(0)->IsBeaten())
        throw Pilot::GaveUp("The challenge was won, but does not count as beaten");
}

} // namespace tarnwick
