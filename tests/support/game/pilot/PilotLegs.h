#pragma once
#include "engine/navigation/NavigationTiles.h"
#include "tests/support/game/pilot/PilotHands.h"

namespace tarnwick
{

/// Walks the robot to a place. It goes around walls, lava, spikes and fire with a map of its own, which the game
/// does not know, and jumps or steps aside if it still gets stuck.
class PilotLegs
{
public:
    PilotLegs(PilotHands& hands, Random& chance) : _hands(hands), _chance(chance) {}

    /// Maps what is there now. Without a map it walks straight.
    void Survey(const Bounds& region);
    /// Walks for one frame.
    void WalkTowards(const FirstPersonMover& robot, const Vector3& goal);
    /// True if the map has a way.
    bool CanReach(const Vector3& from, const Vector3& to) const;
    /// True if there are no obstacles or edges in between. Without a map, it does not notice edges.
    bool CanWalkStraight(const Vector3& from, const Vector3& to) const;
    /// The same for an enemy, who may hover above the way, but must not stand on a roof above it.
    bool CanCharge(const Vector3& from, const Vector3& enemy) const;

private:
    void noticeStandstill(const Vector3& position);

    PilotHands& _hands;
    Random& _chance;
    Bounds _region;
    std::optional<NavigationTiles> _map;

    Vector3 _lastPosition;
    double _lastWalked = 0, _nextCheck = 0;
    /// Degrees by which it deviates from its way until `_swerveUntil`.
    float _swerve = 0;
    double _swerveUntil = 0;
};

} // namespace tarnwick
