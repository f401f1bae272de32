#include "ai/CharacterTracker.h"
#include "combat/effects/ExplodeWhenCut.h"
#include "core/input/InputManager.h"
#include "flow/GameFlowManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "story/space/Asteroid.h"
#include "story/space/BattleCruiserController.h"
#include "story/space/SpaceCombatManager.h"
#include "tests/support/game/pilot/PilotStory.h"

namespace tarnwick
{

namespace
{
BattleCruiserController* ownShip()
{
    Character* player = CharacterTracker::Instance()->GetPlayer();
    auto* ship = player ? player->As<BattleCruiserController>() : nullptr;
    return ship && ship->IsAttachedAndAlive() ? ship : nullptr;
}

/// Turns the nose towards a place by the mouse. The answer is by how many degrees it still misses.
float steerTo(Pilot& pilot, const BattleCruiserController& ship, const Vector3& place)
{
    // In a frame: a share of what is missing, and so many degrees at the most.
    static constexpr float share = 0.2f, most = 5;
    const float degreesPerPixel =
        0.5f * InputManager::Instance()->GetCurrentLookSensitivity() * ship.RotationPerCursorMovement;
    const Vector3 way = ship.Self().PointToLocal(place);
    const float right = DeltaAngle(0, YawOf(way)), down = DeltaAngle(0, PitchOf(way));
    const auto step = [](float degrees) { return std::clamp(degrees * share, -most, most); };
    pilot.Game.Get<Input>().MoveMouseBy(Vector2(step(right), step(down)) / degreesPerPixel);
    return AngleBetween(ship.Forward(), place - ship.Position());
}

/// With whatever is allowed: a click cuts with the lasers, and Q launches a missile.
void shootAt(Pilot& pilot, BattleCruiserController& ship, const Vector3& place, float near)
{
    const bool mayCut = !SpaceCombatManager::Instance()->IsLaserDisabledForTutorial();
    const float miss = steerTo(pilot, ship, place), distance = Distance(ship.Position(), place);
    pilot.Hands.Step(0, distance > near ? 1 : distance < near / 2 ? -1 : 0);
    if (mayCut && miss < 3 && Time().FrameCount % 20 == 0)
        pilot.Hands.Strike();
    if (miss < 25 && Time().FrameCount % 90 == 0)
        pilot.Game.Press(Key::Q);
}

/// A bare ship's nearest weak spot, else its middle.
Vector3 whereToHit(const Character& enemy, const Vector3& from)
{
    const auto* ship = dynamic_cast<const BattleCruiserController*>(&enemy);
    std::optional<Vector3> nearest;
    if (ship && !ship->HasShields())
        for (const ExplodeWhenCut* spot : ship->Self().AllBelow<ExplodeWhenCut>())
        {
            const Vector3 place = spot->Find<MechBodyPart>()->GetVolumeWorldCenterPosition();
            if (!spot->HasExploded() && (!nearest || Distance(place, from) < Distance(*nearest, from)))
                nearest = place;
        }
    return nearest.value_or(enemy.Position());
}

/// Rocks that are marked, then the nearest enemy; else it lets the ship drift.
void flyAndFight(Pilot& pilot)
{
    BattleCruiserController* ship = ownShip();
    if (!ship)
        return pilot.Hands.Step(0, 0);
    constexpr float allAround = 181, nearRocks = 170, nearShips = 190;
    if (const Asteroid* rock = SpaceCombatManager::Instance()->GetTargetableAsteroidAtClosestAngleInDirection(
            ship->Self(), allAround))
        return shootAt(pilot, *ship, rock->Position(), nearRocks);
    if (const Character* enemy = CharacterTracker::Instance()->GetClosestLivingEnemyCharacter(ship->Position()))
        return shootAt(pilot, *ship, whereToHit(*enemy, ship->Position()), nearShips);
    pilot.Hands.Step(0, 0);
}

/// Through the flagship: from door to door, past whoever comes near.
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
        if (isHunted(pilot, robot) && pilot.Fighter.Fight(robot))
            return;
        const float ahead = nextDoor(robot.Position());
        if (ahead != _ahead)
            pilot.MovedOn();
        _ahead = ahead;
        if (ahead > 0)
            pilot.Legs.WalkTowards(robot, {0, robot.Position().Y, ahead});
        else
            pilot.Hands.Step(0, 0);
    }

private:
    static bool isHunted(const Pilot& pilot, const FirstPersonMover& robot)
    {
        constexpr float near = 34;
        const Character* enemy = CharacterTracker::Instance()->GetClosestLivingEnemyCharacter(robot.Position());
        return enemy && enemy->IsAIEnabled() && Distance(enemy->Position(), robot.Position()) < near &&
               pilot.Legs.CanWalkStraight(robot.Position(), enemy->Position());
    }

    /// The ship lies along z; 0 where there is none, as in somebody's mind.
    static float nextDoor(const Vector3& place)
    {
        constexpr float mindSpace = 200;
        for (const float door : {20.0f, 50.0f, 81.5f, 94.0f, 105.0f, 135.0f, 159.5f, 172.0f, 184.0f, 215.0f})
            if (place.Y < mindSpace && door > place.Z + 1)
                return door;
        return 0;
    }

    double _nextSurvey = 0;
    float _ahead = -1;
};
} // namespace

void FlyChapter5(Pilot& pilot)
{
    pilot.WaitFor("its body on the bridge", [&] { return pilot.Robot(); });
    pilot.WalkTo("the captain's chair", {0, 0, 28}, 2);
    pilot.WaitFor(
        "its ship", [] { return ownShip(); },
        [&]
        {
            if (pilot.Robot() && Time().FrameCount % 60 == 0)
                pilot.Hands.Use();
        });
    pilot.MovedOn();
    OnFoot legs;
    using enum MetagameProgress;
    for (const auto& [what, progress] : {std::pair("the end of its lesson", P11_StartedSpaceCombat),
                                         std::pair("the end of the war", P12_DefeatedStoryMode)})
    {
        pilot.WaitFor(
            what, [&] { return HasStoryReached(progress) || GameFlowManager::Instance()->HasLostRound(); },
            [&]
            {
                if (const FirstPersonMover* robot = pilot.Robot())
                    legs.Frame(pilot, *robot);
                else
                    flyAndFight(pilot);
            });
        pilot.MovedOn();
    }
}

} // namespace tarnwick
