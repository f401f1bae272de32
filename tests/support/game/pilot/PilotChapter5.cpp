#include "ai/CharacterTracker.h"
#include "engine/base/Text.h"
#include "flow/GameFlowManager.h"
#include "level/props/LevelEditorDestructibleBlock.h"
#include "level/triggers/LevelEditorUseButtonTrigger.h"
#include "robot/character/FirstPersonMover.h"
#include "story/space/BattleCruiserController.h"
#include "tests/support/game/pilot/PilotClock.h"
#include "tests/support/game/pilot/PilotShip.h"
#include "tests/support/game/pilot/PilotStory.h"
#include "tests/support/game/pilot/PilotThumbs.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/WinLoseDialog.h"

namespace tarnwick
{

namespace
{
template <class T, class Fits>
T* nearestTo(const Vector3& place, float within, const Fits& fits)
{
    T* nearest = nullptr;
    for (T* thing : App::Current().World.All<T>())
        if (const float distance = Distance(thing->Position(), place); distance < within && fits(*thing))
        {
            nearest = thing;
            within = distance;
        }
    return nearest;
}

/// Walks through the flagship from door to door, fights anyone who comes near, and does what each place requires.
class OnFoot
{
public:
    void Frame(Pilot& pilot, const FirstPersonMover& robot)
    {
        constexpr double secondsBetweenSurveys = 2;
        constexpr Vector3 sight{46, 16, 46};
        if (Time().Now >= _nextSurvey)
        {
            pilot.Legs.Survey({robot.Position() - sight, robot.Position() + sight});
            _nextSurvey = Time().Now + secondsBetweenSurveys;
        }
        if (FightHunter(pilot, robot, hunters))
            return;
        if (breakWhatStandsHere(pilot, robot) || useWhatStandsHere(pilot, robot))
            return;
        const float ahead = nextDoor(robot.Position());
        if (ahead != _ahead)
            pilot.MovedOn();
        _ahead = ahead;
        if (ahead > 0)
            pilot.Legs.WalkTowards(robot, {0, robot.Position().Y, ahead});
        else if (const Character* enemy =
                     CharacterTracker::Instance()->GetClosestLivingEnemyCharacter(robot.Position());
                 enemy && enemy->IsAIEnabled())
            pilot.Legs.WalkTowards(robot, enemy->Position());
        else
            pilot.Hands.Step(0, 0);
    }

private:
    static constexpr float hall = 64, hunters = 34;

    static bool breakWhatStandsHere(Pilot& pilot, const FirstPersonMover& robot)
    {
        const auto* thing = nearestTo<LevelEditorDestructibleBlock>(
            robot.Position(), hall, [](const LevelEditorDestructibleBlock& block) { return !block.IsDestroyed(); });
        if (!thing)
            return false;
        if ((thing->Position() - robot.Position()).Flat().Length() > 10)
            pilot.Legs.WalkTowards(robot, thing->Position());
        else
            BreakThing(pilot, robot, thing->Position());
        return true;
    }

    bool useWhatStandsHere(Pilot& pilot, const FirstPersonMover& robot)
    {
        constexpr float withinReach = 4;
        constexpr double patience = 2;
        auto* thing = nearestTo<LevelEditorUseButtonTrigger>(
            robot.Position(), hall,
            [&](LevelEditorUseButtonTrigger& button)
            { return std::ranges::none_of(_used, [&](const auto& used) { return used == &button; }); });
        if (!thing)
            return false;
        if ((thing->Position() - robot.Position()).Flat().Length() > withinReach)
        {
            pilot.Legs.WalkTowards(robot, thing->Position());
            _usesAt = Time().Now + patience;
            return true;
        }
        pilot.Hands.Step(0, 0);
        // On a touch screen, the button appears a moment after the robot has come near.
        if (!pilot.Hands.Thumbs() || pilot.Hands.Thumbs()->CanPress("Use") || Time().Now > _usesAt)
        {
            pilot.Hands.Use();
            _used.emplace_back(thing);
            pilot.MovedOn();
        }
        return true;
    }

    /// The ship lies along z. Returns 0 if there is no next door, for example in somebody's mind.
    static float nextDoor(const Vector3& place)
    {
        constexpr float mindSpace = 200;
        for (const float door : {20.0f, 50.0f, 81.5f, 94.0f, 105.0f, 135.0f, 175.5f, 188.0f, 199.0f, 222.0f, 253.5f,
                                 266.0f, 277.0f, 308.0f, 347.5f, 360.0f, 372.0f, 402.0f})
            if (place.Y < mindSpace && door > place.Z + 1)
                return door;
        return 0;
    }

    std::vector<Ref<LevelEditorUseButtonTrigger>> _used;
    double _nextSurvey = 0, _usesAt = 0;
    float _ahead = -1;
};

/// A body left behind by its mind counts as a living player, so HasLostRound alone is not enough.
bool isDefeated()
{
    return GameFlowManager::Instance()->HasLostRound() || GameUIRoot::Instance()->WinLoseDialog->IsOpen();
}

bool hasWonEnough(const Pilot& pilot) { return pilot.Orders.Levels && pilot.LevelsWon >= *pilot.Orders.Levels; }

/// At a later checkpoint, there is no helm to take.
void takeHelm(Pilot& pilot)
{
    constexpr Vector3 chair{0, 0, 28};
    pilot.WaitFor("its body, or its ship", [&] { return pilot.Robot() || PilotShip::Own(); });
    pilot.Wait(0.5);
    if (!nearestTo<LevelEditorUseButtonTrigger>(chair, 8, [](const LevelEditorUseButtonTrigger&) { return true; }))
        return;
    pilot.WaitFor(
        "its ship", [] { return PilotShip::Own(); },
        [&]
        {
            const FirstPersonMover* robot = pilot.Robot();
            if (robot && (robot->Position() - chair).Flat().Length() > 2)
                return pilot.Legs.WalkTowards(*robot, chair);
            pilot.Hands.Step(0, 0);
            if (robot && IsTimeFor(1))
                pilot.Hands.Use();
        });
    pilot.MovedOn();
}
} // namespace

void FlyChapter5(Pilot& pilot)
{
    takeHelm(pilot);
    auto legs = std::make_unique<OnFoot>();
    PilotShip ship(pilot);
    using enum MetagameProgress;
    for (const auto& [what, progress] : {std::pair("the end of its lesson", P11_StartedSpaceCombat),
                                         std::pair("the end of the war", P12_DefeatedStoryMode)})
        while (!HasStoryReached(progress))
        {
            const bool isAtWar = progress != P11_StartedSpaceCombat;
            pilot.WaitFor(
                what, [&] { return HasStoryReached(progress) || isDefeated() || hasWonEnough(pilot); },
                [&]
                {
                    if (const FirstPersonMover* robot = pilot.Robot())
                        legs->Frame(pilot, *robot);
                    else
                        ship.Frame();
                    if (PilotShip::Own() && isAtWar && ship.HasBattleEnded(false))
                        pilot.MovedOn();
                });
            pilot.MovedOn();
            if (HasStoryReached(progress))
                break;
            if (isAtWar && isDefeated())
                ship.HasBattleEnded(true);
            if (pilot.Orders.Levels)
                return;
            pilot.PressButton("OnRestartButtonClicked");
            pilot.WaitFor("its next body", [&] { return pilot.Robot() || PilotShip::Own(); });
            legs = std::make_unique<OnFoot>();
        }
}

} // namespace tarnwick
