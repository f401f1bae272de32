#include "engine/base/Text.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "level/props/LevelEditorDestructibleBlock.h"
#include "level/triggers/LevelEditorUseButtonTrigger.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/pilot/PilotStory.h"

namespace tarnwick
{

namespace
{
/// The ship lies along z, so a robot that wakes up in another body, or at a checkpoint, can tell how far it has come.
struct PlaceAboard
{
    const char* Name;
    Vector3 Where;
    float Near = 4;
    /// `IsInTheWay`: breaks whatever is there. `IsUsed`: presses the button there.
    bool IsInTheWay = false, IsUsed = false;
};

constexpr float nearEnoughToStrike = 8;

constexpr PlaceAboard throughTheShip[] = {
    {"the test", {0, 1.3f, 57.6f}, 1},
    {"the machines", {8.6f, 0, 74}},
    {"the first belt", {0, 0, 97}},
    {"the packers", {0, 0, 122}},
    {"the first lock", {0, 0, 147}, 2},
    {"the post", {0, 0, 164}},
    {"the tube", {0, 0, 192}, 6},
    {"the crossing", {0, 0, 300}},
    {"the foot of the ramp", {20, 0, 293}, 2},
    {"the lever", {20.5f, 7, 321}, 2, false, true},
    {"the foot of the ramp again", {19, 0, 292}, 2},
    {"the second tube", {0, 0, 343}, 6},
    {"its end", {0, 18, 420}, 6},
    {"the second lock", {0, 18, 434}, 2},
    {"the barracks", {0, 18, 451}},
    {"the way between the beds", {0, 18, 474}},
    {"the drill hall", {0, 18, 508}},
    {"the end of the lesson", {0, 18, 545}, 3},
    {"the barracks again", {0, 18, 470}, 4},
    {"the switch of the bridge", {-7, 18, 458}, 2, false, true},
    {"the drill hall again", {0, 18, 508}, 4},
    {"the bridge over the trench", {0, 18, 551}, 3},
    {"the far side of the trench", {0, 18, 571}, 3},
    {"the third lock", {0, 18, 592}, 2},
    {"the menagerie", {0, 18, 609}},
    {"the way round the fountain", {-10, 18, 643}},
    {"the rocks", {0, 18, 675}, 3, true},
    {"the rocks behind them", {0, 18, 681.4f}, 3, true},
    {"the fourth lock", {0, 18, 694}, 2},
    {"the reactor", {0, 18, 711}},
    {"the first rod", {0, 18, 718.4f}, 4.5f, true},
    {"the second rod", {23.4f, 18, 758.9f}, 4.5f, true},
    {"the third rod", {-23.4f, 18, 759}, 4.5f, true},
    {"the way outside", {0, 18, 785}},
    {"the fifth lock", {0, 18, 796}, 2},
    {"the hull", {0, 18, 813}},
    {"the middle of the hull", {0, 18, 898}},
    {"the end of the hull", {0, 18, 988}},
    {"the last lock", {0, 18, 1000}, 2},
    {"the bridge", {0, 18, 1017}},
    {"the captain's chair", {0, 18, 1030}, 5},
};

/// If held up for a while, also fights enemies that are farther away, since they can keep a door shut.
bool fightWhoeverComes(Pilot& pilot, const FirstPersonMover& robot, bool isHeldUp = false)
{
    return isHeldUp ? FightHunter(pilot, robot, 120, true) : FightHunter(pilot, robot, 28);
}

const LevelEditorDestructibleBlock* whatStandsAt(const Vector3& place)
{
    const LevelEditorDestructibleBlock* nearest = nullptr;
    float least = 3;
    for (const LevelEditorDestructibleBlock* thing : App::Current().World.All<LevelEditorDestructibleBlock>())
        if (const float distance = (thing->Position() - place).Flat().Length();
            !thing->IsDestroyed() && distance < least)
        {
            nearest = thing;
            least = distance;
        }
    return nearest;
}

bool hasSomethingToUse(const Vector3& place)
{
    return std::ranges::any_of(App::Current().World.All<LevelEditorUseButtonTrigger>(),
                               [&](const LevelEditorUseButtonTrigger* button)
                               { return (button->Position() - place).Flat().Length() < 5; });
}

/// Returns the first place, starting at `from`, that is ahead of the robot, that has something to use nearby, or where
/// something is still in the way.
size_t placeAhead(const FirstPersonMover& robot, size_t from = 0)
{
    constexpr float nearby = 85;
    const float here = robot.Position().Z;
    const auto isBehind = [&](const PlaceAboard& place)
    {
        return place.Where.Z < here + 1 && !(place.IsUsed && place.Where.Z > here - nearby) &&
               !(place.IsInTheWay && whatStandsAt(place.Where));
    };
    while (from + 1 < std::size(throughTheShip) && isBehind(throughTheShip[from]))
        ++from;
    return from;
}

/// Returns the last switch before that place, if it still exists. A pilot who has fallen, or woken up in another body,
/// may have missed it.
std::optional<size_t> switchBefore(size_t place)
{
    constexpr float sameHall = 120;
    for (size_t i = place; i-- > 0;)
        if (throughTheShip[i].IsUsed)
            return throughTheShip[place].Where.Z - throughTheShip[i].Where.Z < sameHall &&
                           hasSomethingToUse(throughTheShip[i].Where)
                       ? std::optional(i)
                       : std::nullopt;
    return {};
}

void goAboard(Pilot& pilot, size_t& index, Ref<FirstPersonMover>& body)
{
    constexpr double secondsBetweenSurveys = 2;
    constexpr Vector3 sight{46, 16, 46};
    double nextSurvey = 0;
    const double began = Time().Now;
    const PlaceAboard& place = throughTheShip[index];
    bool isElsewhere = false;
    std::optional<size_t> missed;
    pilot.WaitFor(
        Format("its arrival at {0}", place.Name),
        [&]
        {
            const FirstPersonMover* robot = pilot.Robot();
            if (GameFlowManager::Instance()->HasLostRound())
                return true;
            if (!robot)
                return false;
            isElsewhere = body && body != robot;
            constexpr double patience = 40;
            if (Time().Now > began + patience && !pilot.Legs.CanReach(robot->Position(), place.Where))
                missed = switchBefore(index);
            if (missed)
                return true;
            const float distance = (robot->Position() - place.Where).Flat().Length();
            const bool isThere = distance < place.Near;
            return isElsewhere || (place.IsInTheWay ? distance < nearEnoughToStrike && !whatStandsAt(place.Where)
                                                    : isThere && (!place.IsUsed || hasSomethingToUse(place.Where)));
        },
        [&]
        {
            FirstPersonMover* robot = pilot.Robot();
            if (!robot)
                return pilot.Hands.Step(0, 0);
            if (!body)
                body = robot;
            if (Time().Now >= nextSurvey)
            {
                pilot.Legs.Survey({robot->Position() - sight, robot->Position() + sight});
                nextSurvey = Time().Now + secondsBetweenSurveys;
            }
            const double waited = Time().Now - began; // in vain if the enemy is above a trench
            if (fightWhoeverComes(pilot, *robot, waited > 25 && waited < 85))
                return;
            const LevelEditorDestructibleBlock* thing = place.IsInTheWay ? whatStandsAt(place.Where) : nullptr;
            if (thing && (thing->Position() - robot->Position()).Flat().Length() < nearEnoughToStrike)
                return BreakThing(pilot, *robot, thing->Position());
            pilot.Legs.WalkTowards(*robot, place.Where);
        });
    pilot.Hands.Step(0, 0);
    if (missed)
    {
        index = *missed;
        return;
    }
    if (place.IsUsed && !isElsewhere)
    {
        pilot.Wait(0.3);
        pilot.Hands.Use();
        pilot.Wait(0.5);
    }
    pilot.MovedOn();
    if (pilot.Orders.Tell)
        pilot.Orders.Tell(Format("{0}{1} after {2} s, {3} mind transfers left",
                                 isElsewhere ? "Changed its body on the way to " : "", place.Name,
                                 static_cast<int>(Time().Now - began),
                                 GameDataManager::Instance()->GetNumConsciousnessTransfersLeft()));
    if (!isElsewhere)
        ++index;
    else if (const FirstPersonMover* robot = std::exchange(body, nullptr) ? pilot.Robot() : nullptr)
        index = std::abs(robot->Position().Z - place.Where.Z) < 25 ? index : placeAhead(*robot, index);
}
} // namespace

void FlyChapter4(Pilot& pilot)
{
    pilot.WaitFor("its body", [&] { return pilot.Robot(); });
    Ref<FirstPersonMover> body;
    for (size_t place = placeAhead(*pilot.Robot()); place < std::size(throughTheShip);)
    {
        goAboard(pilot, place, body);
        if (place == 1 && !HasStoryReached(MetagameProgress::P8_SpawnedInBattleCruiser)) // nobody passes the test
        {
            pilot.PressButton("OnContinueButtonClicked");
            pilot.WaitFor("its new body", [&] { return pilot.Robot(); });
            body = nullptr;
        }
        if (!GameFlowManager::Instance()->HasLostRound())
            continue;
        pilot.PressButton("OnRestartButtonClicked");
        pilot.WaitFor("its next body", [&] { return pilot.Robot(); });
        body = nullptr;
        place = placeAhead(*pilot.Robot());
    }
    pilot.WaitFor(
        "the captain's end", [] { return HasStoryReached(BeginOfChapter(5)); },
        [&]
        {
            const FirstPersonMover* robot = pilot.Robot();
            if (!robot || !fightWhoeverComes(pilot, *robot, pilot.SecondsSinceItMovedOn() > 20))
                pilot.Hands.Step(0, 0);
        });
}

} // namespace tarnwick
