#include "flow/GameFlowManager.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/pilot/PilotStory.h"
#include "ui/GameUIRoot.h"
#include "ui/story/GhostWinUI.h"

// The endings of the first two chapters. After their last fight there is no lift.
namespace tarnwick
{

namespace
{
const Bounds arenaWithGate{{-66, -8, -66}, {66, 60, 66}};
constexpr Vector3 beforeGate(-54, 0, 0), behindFire(-112, 0, 0);
} // namespace

void LeaveThroughGarbageGate(Pilot& pilot)
{
    pilot.WaitFor("the ghost to finish", [&] { return pilot.Robot() && Time().Scale > 0.5f; });
    pilot.Wait(6); // the force field takes a while
    pilot.Legs.Survey(arenaWithGate);
    pilot.WalkTo("the garbage gate", beforeGate, 3);
    const auto isAway = [] { return HasStoryReached(MetagameProgress::P2_FirstHumanEscaped); };
    pilot.WaitFor("the ride out", isAway,
                  [&]
                  {
                      if (const FirstPersonMover* robot = pilot.Robot())
                          pilot.Legs.WalkTowards(*robot, behindFire);
                  });
    pilot.Hands.Step(0, 0);
    pilot.MovedOn();
    pilot.WaitFor("the ghost's goodbye", [] { return GameUIRoot::Instance()->GhostWinUI->ContinuePanel->IsActive(); });
    pilot.Wait(2);
    pilot.PressButton("OnContinueButtonClicked");
    pilot.WaitFor("the next human", [&] { return !GameFlowManager::Instance()->HasWonRound(); });
    pilot.MovedOn();
}

void LetGarbageRobotsCarryOff(Pilot& pilot)
{
    // killed by the fire of its last fight
    const auto isLost = [] { return GameFlowManager::Instance()->HasLostRound(); };
    pilot.WaitFor("a garbage robot",
                  [&] { return isLost() || (pilot.Robot() && pilot.Robot()->IsGrabbedByGarbageBot()); });
    if (isLost())
        return;
    pilot.MovedOn();
    pilot.WaitFor("the end of the station",
                  [] { return HasStoryReached(MetagameProgress::P5_DestroyedAlphaCentauri); });
    pilot.MovedOn();
}

} // namespace tarnwick
