#pragma once
#include "engine/navigation/NavigationTiles.h"
#include "tests/support/game/pilot/PilotHands.h"

namespace tarnwick
{

/// Takes the robot somewhere: round walls by a map of its own, which the game knows nothing of, and with a jump or a
/// step aside where it is stuck all the same. It goes round lava, too.
class PilotLegs
{
public:
    PilotLegs(PilotHands& hands, Random& chance) : _hands(hands), _chance(chance) {}

    /// Looks at what stands there now. Without a map it walks straight.
    void Survey(const Bounds& region);
    /// One frame of the way.
    void WalkTowards(const FirstPersonMover& robot, const Vector3& goal);
    /// There is a way, as far as the map knows.
    bool CanReach(const Vector3& from, const Vector3& to) const;
    /// Nothing is in the way, and there is no edge.
    bool CanWalkStraight(const Vector3& from, const Vector3& to) const;
    /// The same to somebody, who may hover above the way, but not stand on a roof over it.
    bool CanCharge(const Vector3& from, const Vector3& enemy) const;

private:
    void noticeStandstill(const Vector3& position);

    PilotHands& _hands;
    Random& _chance;
    Bounds _region;
    std::optional<NavigationTiles> _map;

    Vector3 _lastPosition;
    double _lastWalked = 0, _nextCheck = 0;
    /// Degrees beside its way, until then.
    float _swerve = 0;
    double _swerveUntil = 0;
};

} // namespace tarnwick
