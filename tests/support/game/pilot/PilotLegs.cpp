#include "tests/support/game/pilot/PilotLegs.h"
#include "core/input/InputManager.h"
#include "core/util/WorldQueries.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "level/hazards/LavaFloor.h"
#include "level/hazards/fire/FireTrap.h"
#include "level/hazards/fire/SetFireOnTrigger.h"
#include "level/hazards/spikes/FloorSpikePanel.h"
#include "robot/character/FirstPersonMover.h"
#include <ranges>

namespace tarnwick
{

namespace
{
uint32_t ground() { return App::Current().Layers.Mask({"Environment", "CharacterOnlyCollider", "StationBack"}); }

Hit groundBelow(const Vector3& point)
{
    return App::Current().Get<Physics>().First(Cast::Along(point + Vector3::Up(), -Vector3::Up(), 20).In(ground()));
}

bool isAboveLava(const Vector3& point)
{
    const Hit below = groundBelow(point);
    return below.Who && below.Who->Find<LavaFloor>();
}

/// Leads all ways around these hazards, since players see them as well.
template <class Hazard>
void avoid(NavigationTiles& map)
{
    constexpr float margin = 1; // its steps are not exact
    for (const Hazard* hazard : App::Current().World.All<Hazard>())
        if (const Collider* surface = hazard->template Find<Collider>())
        {
            Bounds area = surface->Box();
            area.Grow(margin);
            map.Avoid(area);
        }
}
} // namespace

void PilotLegs::Survey(const Bounds& region)
{
    _region = region;
    _map.emplace(NavigationWalker(), ground(), region);
    avoid<LavaFloor>(*_map);
    avoid<FloorSpikePanel>(*_map);
    avoid<FireTrap>(*_map);
    avoid<SetFireOnTrigger>(*_map);
    for (Routine building = _map->Build(region); building.Advance();)
        ;
}

bool PilotLegs::CanReach(const Vector3& from, const Vector3& to) const
{
    const std::vector<NavigationPath::Point> way =
        _map ? _map->FindWay(from, to) : std::vector<NavigationPath::Point>();
    return !way.empty() && (way.back().Position - to).Flat().Length() < 2;
}

bool PilotLegs::CanWalkStraight(const Vector3& from, const Vector3& to) const
{
    if (!_map)
    {
        const Vector3 chest(0, 3, 0);
        return !App::Current().Get<Physics>().First(Cast::Between(from + chest, to + chest).In(ground()));
    }
    const std::vector<NavigationPath::Point> way = _map->FindWay(from, to);
    float length = 0;
    for (size_t i = 1; i < way.size(); ++i)
        length += (way[i].Position - way[i - 1].Position).Flat().Length();
    return !way.empty() && (way.back().Position - to).Flat().Length() < 1 && length < (to - from).Flat().Length() + 1;
}

bool PilotLegs::CanCharge(const Vector3& from, const Vector3& enemy) const
{
    constexpr float step = 2;
    if (!CanWalkStraight(from, enemy))
        return false;
    const Hit below = groundBelow(enemy);
    return !_map || !below.Who || below.Point.Y < _map->FindWay(from, enemy).back().Position.Y + step;
}

void PilotLegs::WalkTowards(const FirstPersonMover& robot, const Vector3& goal)
{
    const Vector3 here = robot.Position();
    Vector3 next = goal;
    // If the map ends before the goal, it continues straight from there: down a ledge, or up with a jump.
    const std::vector<NavigationPath::Point> way =
        _map ? _map->FindWay(here, goal) : std::vector<NavigationPath::Point>();
    if (!way.empty() && (way.back().Position - goal).Flat().Length() < (here - goal).Flat().Length())
        for (const NavigationPath::Point& point : way | std::views::drop(1))
            if ((point.Position - here).Flat().Length() > 1.2f)
            {
                next = point.Position;
                break;
            }
    noticeStandstill(here);
    // Stops at the edge of lava, until it has ebbed away or the map shows another way. If the robot is already in it,
    // any direction is allowed.
    if (isAboveLava(here + (next - here).Flat().Unit() * 2.5f) && !isAboveLava(here))
    {
        _hands.Look(robot, YawOf(next - here));
        return _hands.Step(0, 0);
    }
    const float yaw = YawOf(next - here) + (Time().Now < _swerveUntil ? _swerve : 0);
    _hands.Look(robot, yaw);
    _hands.Walk(robot, WorldQueries::GetDirectionFromYRotation(yaw));
}

void PilotLegs::noticeStandstill(const Vector3& position)
{
    const double now = Time().Now;
    const bool isHeldUp = InputManager::Instance()->IsCursorEnabled(); // a panel takes its keys
    const bool hasJustSetOut = now - std::exchange(_lastWalked, now) > 0.2 || isHeldUp;
    if (!hasJustSetOut && now < _nextCheck)
        return;
    if (!hasJustSetOut && (position - _lastPosition).Flat().Length() < 2)
    {
        // Something may have moved into its way.
        if (_map)
            Survey(_region);
        _hands.Jump();
        if (_chance.Int(0, 2) == 0)
        {
            _swerve = _chance.Float(-140, 140);
            _swerveUntil = now + _chance.Float(0.5f, 2);
        }
    }
    _lastPosition = position;
    _nextCheck = now + 0.8;
}

} // namespace tarnwick
