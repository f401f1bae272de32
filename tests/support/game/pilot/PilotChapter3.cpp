#include "engine/base/Text.h"
#include "flow/GameFlowManager.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/pilot/PilotModes.h"
#include "tests/support/game/pilot/PilotStory.h"
#include "ui/upgrades/UpgradeUI.h"

namespace tarnwick
{

namespace
{
struct Stop
{
    const char* Name;
    Vector3 Place;
    float Near = 3;
    /// For a door or a ride: the stop is reached only when the robot is beyond this z.
    float OnceBeyondZ = 0;
    bool Uses = false;
};

constexpr Stop wayThroughTheTower[] = {
    {"the hideout's way out", {0, 6, 21}},
    {"the cistern", {0, 0, 50}},
    {"the river's near bank", {0, 0, 72}},
    {"its far bank", {4, 0, 96}, 6},
    {"the gallery's stairs", {14, 0, 111}},
    {"the gallery", {29, 6, 111}},
    {"the wheel", {28, 6, 101}, 2, 0, true},
    {"the stairs", {29, 6, 111}},
    {"the foot of the stairs", {12, 0, 111}},
    {"the door of the well", {0, 0, 114}, 2},
    {"the well", {0, 0, 122}, 2},
    {"its first corner", {24, 8, 122.5f}},
    {"its second corner", {24, 16, 146.5f}},
    {"its third corner", {0, 24, 146.5f}},
    {"the street", {0, 24, 158}},
    {"the market", {0, 24, 190}},
    {"the railway", {0, 24, 236}},
    {"the body shop", {0, 24, 263}, 2},
    {"its back", {4, 24, 280}},
    {"its other half", {13, 24, 279.4f}, 2},
    {"the foot of its stairs", {18, 24, 266}, 2},
    {"its stairs", {24, 25, 269}, 2},
    {"the roofs", {23, 34, 290}, 2},
    {"the plank", {-18, 34, 305}, 2},
    {"the far roof", {-18, 34, 319}, 2},
    {"the second plank", {0, 34, 341}, 2},
    {"the station", {0, 34, 353}, 2},
    {"the tram", {0, 34, 371}, 2},
    {"its seat", {0, 34, 377}, 1.5f, 530},
    {"the landing field", {0, 34, 550}},
    {"the middle of the field", {3, 34, 600}},
    {"the first signature", {-44, 34, 604}, 2, 0, true},
    {"the second signature", {44, 34, 640}, 2, 0, true},
    {"the end of the field", {3, 34, 670}},
    {"the gate", {0, 34, 694}},
    {"the lobby", {-9, 34, 712}, 2, 0, true},
    {"the lobby's back door", {17, 34, 737}, 2},
    {"the hall of desks", {17, 34, 747}, 2},
    {"the aisle", {1, 34, 760}, 2},
    {"the clock", {-20, 34, 805}, 2, 0, true},
    {"its end", {0, 34, 806}},
    {"the canteen", {1, 34, 831}},
    {"the head of minutes", {35, 34, 831}},
    {"his desk", {45, 34, 831}, 2, 0, true},
    {"his door", {35, 34, 831}, 2},
    {"the canteen again", {2, 34, 831}},
    {"the lifts", {0, 34, 856}, 2},
    {"the lift", {0, 34, 869}, 1.5f},
    {"the bottom of the shaft", {0, 34, 884}, 2},
    {"the first ramp", {-14, 34, 878}, 2},
    {"the first landing", {-14, 43, 906}},
    {"the second landing", {14, 52, 906}},
    {"the third landing", {14, 61, 878}},
    {"the fourth landing", {-14, 70, 878}},
    {"the fifth landing", {-14, 79, 906}},
    {"the last landing", {14.4f, 88, 906}},
    {"the deck", {14.4f, 88, 916}},
    {"the overseer", {0, 88, 936}},
    {"the door behind his desk", {9, 88, 963}},
    {"the stairs to the mainframe", {0, 88, 973}, 2},
    {"the mainframe", {0, 98, 1000}},
    {"its middle", {0, 98, 1011}, 1},
};

/// True if the run is lost, or the chapter's last scene has begun.
bool isOver() { return GameFlowManager::Instance()->HasLostRound() || HasStoryReached(BeginOfChapter(4)); }

/// Right below the stop, or on a roof above it, does not count.
bool isAt(const Stop& stop, const FirstPersonMover& robot)
{
    constexpr float step = 5;
    const Vector3 away = stop.Place - robot.Position();
    return away.Flat().Length() < stop.Near && std::abs(away.Y) < step;
}

constexpr Vector3 sight{44, 16, 44};
constexpr float hunters = 26;

/// Returns false if the robot ends up elsewhere: in another body, back at a checkpoint, or after a fall. After a short
/// fall it only notices that it does not arrive within this many seconds.
bool go(Pilot& pilot, const Stop& stop, double longestWay)
{
    constexpr float leap = 20, storey = 13;
    bool isElsewhere = false;
    std::optional<Vector3> last;
    Ref<FirstPersonMover> body;
    constexpr double secondsBetweenSurveys = 2;
    double nextSurvey = 0;
    const double began = Time().Now;
    pilot.WaitFor(
        Format("its arrival at {0}", stop.Name),
        [&]
        {
            FirstPersonMover* robot = pilot.Robot();
            isElsewhere =
                robot && ((last && Distance(*last, robot->Position()) > leap) || (body && body != robot) ||
                          std::abs(robot->Position().Y - stop.Place.Y) > storey || Time().Now - began > longestWay);
            if (robot)
                last = robot->Position(), body = robot;
            if (isElsewhere || isOver())
                return true;
            if (!robot || (stop.OnceBeyondZ > 0 && robot->Position().Z < stop.OnceBeyondZ))
                return false;
            return stop.OnceBeyondZ > 0 || isAt(stop, *robot);
        },
        [&]
        {
            FirstPersonMover* robot = pilot.Robot();
            if (!robot)
                return pilot.Hands.Step(0, 0);
            if (Time().Now >= nextSurvey)
            {
                pilot.Legs.Survey({robot->Position() - sight, robot->Position() + sight});
                nextSurvey = Time().Now + secondsBetweenSurveys;
            }
            if (FightHunter(pilot, *robot, hunters))
                return;
            if (isAt(stop, *robot))
                return pilot.Hands.Step(0, 0);
            pilot.Legs.WalkTowards(*robot, stop.Place);
        });
    pilot.Hands.Step(0, 0);
    if (isElsewhere)
        return false;
    if (stop.Uses)
    {
        pilot.Wait(0.5);
        pilot.Hands.Use();
        pilot.Wait(0.5);
        // If the robot was struck down just then, it has not pressed the button.
        if (const FirstPersonMover* robot = pilot.Robot(); !robot || !isAt(stop, *robot))
            return false;
    }
    pilot.MovedOn();
    if (pilot.Orders.Tell)
        pilot.Orders.Tell(Format("{0} after {1} s", stop.Name, static_cast<int>(Time().Now - began)));
    return true;
}

/// Returns the first visit if the route passes a place twice, so that nothing between the two visits is skipped.
size_t nearestStop(Pilot& pilot, const Vector3& position)
{
    pilot.Legs.Survey({position - sight, position + sight});
    constexpr float samePlace = 2.1f;
    const Stop& nearest =
        *std::ranges::min_element(wayThroughTheTower, {},
                                  [&](const Stop& stop)
                                  {
                                      constexpr float behindAWall = 30;
                                      return Distance(Scale(stop.Place, {1, 4, 1}), Scale(position, {1, 4, 1})) +
                                             (pilot.Legs.CanReach(position, stop.Place) ? 0 : behindAWall);
                                  });
    const auto first = std::ranges::find_if(wayThroughTheTower, [&](const Stop& stop)
                                            { return Distance(stop.Place, nearest.Place) < samePlace; });
    return static_cast<size_t>(first - std::begin(wayThroughTheTower));
}

/// Returns the stop to continue from, which should be the last one reached.
size_t goOnFromCheckpoint(Pilot& pilot)
{
    pilot.PressButton("OnRestartButtonClicked");
    pilot.WaitFor(
        "its next try", [&]
        { return pilot.Robot() && pilot.Robot()->IsInitialized() && !GameFlowManager::Instance()->HasLostRound(); });
    pilot.Wait(1);
    pilot.MovedOn();
    return nearestStop(pilot, pilot.Robot()->Position());
}
} // namespace

void FlyChapter3(Pilot& pilot)
{
    const auto choosesUpgrades = []
    {
        const UpgradeUI* shop = UpgradeUI::OfScene();
        return shop && shop->IsVisible();
    };
    pilot.WaitFor("its robot to be built", [&] { return pilot.Robot() || choosesUpgrades(); });
    for (int human = 0; human < 2 && !pilot.Robot(); ++human)
    {
        SpendSkillPoints(pilot);
        pilot.PressButton("OnConfirmButtonClicked");
    }
    pilot.WaitFor("its robot to be built", [&] { return pilot.Robot(); });
    constexpr double longestWay = 60, forever = std::numeric_limits<double>::infinity();
    size_t missed = std::size(wayThroughTheTower); // the last stop that took it longer
    for (size_t next = nearestStop(pilot, pilot.Robot()->Position());
         next < std::size(wayThroughTheTower) && !HasStoryReached(BeginOfChapter(4)); pilot.Frame())
    {
        if (GameFlowManager::Instance()->HasLostRound())
            next = goOnFromCheckpoint(pilot);
        const double began = Time().Now;
        // If it misses the same stop again, the way there is shut. It then stays, until the lack of progress ends the
        // flight.
        const bool isThere = go(pilot, wayThroughTheTower[next], next == missed ? forever : longestWay);
        if (!isThere && Time().Now - began > longestWay)
            missed = next;
        if (const FirstPersonMover* robot = pilot.Robot())
            next = isThere ? next + 1 : nearestStop(pilot, robot->Position());
    }
}

} // namespace tarnwick
