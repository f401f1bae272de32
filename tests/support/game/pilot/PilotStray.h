#pragma once
#include "tests/support/game/pilot/PilotEdges.h"
#include "tests/support/game/pilot/PilotShip.h"

namespace tarnwick
{

class Asteroid;

/// The carelessness of a pilot who strays: now and then, and for some seconds, it does something else than what its way
/// needs. It turns back, backs away, steps aside, runs on or stands, jumps, and presses keys at a wrong moment. In a
/// ship, it shoots at rocks that nobody has marked.
class PilotStray
{
public:
    explicit PilotStray(Pilot& pilot) : _pilot(pilot), _chance(pilot.Orders.Seed + 1000) {}

    /// Call it in each frame in which the pilot would steer. Returns false if the pilot should do so.
    bool Frame();
    /// Reports edges over nothing near the robot.
    void LookForEdges(const FirstPersonMover& robot);

private:
    bool leaveShop();
    void setOut();
    void walk(const FirstPersonMover& robot);
    void shootAtRock();
    void tell(const std::string& line) const;

    Pilot& _pilot;
    /// Its own, so that the same seed strays in the same way whatever the pilot does in between.
    Random _chance;
    PilotShip _ship{_pilot};
    PilotEdges _edges;
    bool _isAstray = false;
    double _secondsLeft = 0;
    /// The view it turns to, in degrees, and the movement key it holds.
    float _yaw = 0;
    int _forward = 0;
    Ref<Asteroid> _rock;
};

} // namespace tarnwick
