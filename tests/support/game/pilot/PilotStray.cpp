#include "tests/support/game/pilot/PilotStray.h"
#include "core/input/InputManager.h"
#include "engine/base/Text.h"
#include "robot/character/FirstPersonMover.h"
#include "story/space/Asteroid.h"
#include "story/space/BattleCruiserController.h"
#include "tests/support/game/pilot/PilotClock.h"
#include "ui/upgrades/UpgradeUI.h"

namespace tarnwick
{

namespace
{
struct Whimsy
{
    const char* What;
    /// Relative to the robot's view, in degrees.
    float Turn;
    int Forward;
};
constexpr Whimsy whimsies[] = {{"turns back", 180, 1}, {"backs away", 0, -1},          {"leaves to the left", -90, 1},
                               {"runs on", 0, 1},      {"leaves to the right", 90, 1}, {"stands", 0, 0}};
} // namespace

bool PilotStray::Frame()
{
    if (leaveShop())
        return true;
    const FirstPersonMover* robot = _pilot.Robot();
    if ((!robot && !PilotShip::Own()) || Time().Scale == 0 || InputManager::Instance()->IsCursorEnabled())
        return false;
    if ((_secondsLeft -= Time().UnscaledDelta) <= 0)
    {
        _isAstray = !_isAstray;
        // Ships recover quickly. If it forgot them for longer, it would never win.
        const float soonest = 1, latest = 15, shortest = 0.4f, longest = robot ? 7 : 2;
        _secondsLeft = _isAstray ? _chance.Float(shortest, longest) : _chance.Float(soonest, latest);
        if (_isAstray)
            setOut();
        _pilot.Hands.Step(0, 0);
        _pilot.Hands.Draw(false);
    }
    if (_isAstray)
        robot ? walk(*robot) : shootAtRock();
    return _isAstray;
}

/// A key that was pressed in passing can also start a visit to the upgrade station.
bool PilotStray::leaveShop()
{
    const UpgradeUI* shop = UpgradeUI::OfScene();
    if (!shop || !shop->IsVisible())
        return false;
    if (IsTimeFor(1) && _pilot.Hands.CanReach(*shop->ExitButton))
        _pilot.Hands.Click(*shop->ExitButton);
    return true;
}

void PilotStray::setOut()
{
    const std::string seconds = Format(" for {0} s", std::round(_secondsLeft * 10) / 10);
    if (const FirstPersonMover* robot = _pilot.Robot())
    {
        const Whimsy& chosen = _chance.Pick(whimsies);
        _yaw = YawOf(robot->Forward()) + chosen.Turn + _chance.Float(-20, 20);
        _forward = chosen.Forward;
        return tell("Astray at " + Pilot::PlaceOf(robot->Position()) + ": " + chosen.What + seconds);
    }
    std::vector<Asteroid*> rocks = App::Current().World.All<Asteroid>();
    _rock = rocks.empty() ? nullptr : _chance.Pick(rocks);
    tell((_rock ? "Astray: shoots at the rock at " + Pilot::PlaceOf(_rock->Position()) : "Astray: drifts") + seconds);
}

void PilotStray::walk(const FirstPersonMover& robot)
{
    _pilot.Hands.Look(robot, _yaw);
    _pilot.Hands.Step(0, _forward);
    if (!IsTimeFor(0.5))
        return;
    switch (_chance.Int(0, 6))
    {
    case 0:
        return _pilot.Hands.Jump();
    case 1:
        return _pilot.Hands.Use();
    case 2:
        return _pilot.Hands.ChangeBody();
    case 3:
        return _pilot.Hands.Strike();
    case 4:
        return _pilot.Hands.Kick();
    default:
        return;
    }
}

void PilotStray::shootAtRock()
{
    constexpr float near = 170;
    if (_rock)
        _ship.ShootAt(*PilotShip::Own(), _rock->Position(), near);
}

void PilotStray::LookForEdges(const FirstPersonMover& robot)
{
    for (const PilotEdges::Edge& edge : _edges.FindMore(robot.Position()))
        tell(Format("Edge over nothing: from {0} to {1}{2}, seen from {3}", Pilot::PlaceOf(edge.Ground),
                    Pilot::PlaceOf(edge.Ground + edge.Way), edge.IsByJump ? " with a jump" : "",
                    Pilot::PlaceOf(robot.Position())));
}

void PilotStray::tell(const std::string& line) const
{
    if (_pilot.Orders.Tell)
        _pilot.Orders.Tell(line);
}

} // namespace tarnwick
