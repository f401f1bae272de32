#pragma once
#include "tests/support/game/pilot/Pilot.h"
#include <set>

namespace tarnwick
{

class BattleCruiserController;

/// Flies a ship about as well as somebody who has played for an hour. It never keeps its course for long, and spends
/// energy on evading missiles and enemies that ram it. Its aim is not quite steady.
class PilotShip
{
public:
    /// Returns the player's ship, or null if it is dead.
    static BattleCruiserController* Own();

    explicit PilotShip(Pilot& pilot) : _pilot(pilot) {}

    /// Attacks marked asteroids first, then the nearest enemy. Otherwise it lets the ship drift.
    void Frame();
    /// Flies and shoots at a place for one frame, from that distance.
    void ShootAt(const BattleCruiserController& ship, const Vector3& place, float near);
    /// True if it has just won a battle or lost its ship. Reports the result.
    bool HasBattleEnded(bool isDefeated);

private:
    /// Turns the nose towards a place with the mouse. Returns the remaining angle in degrees.
    float steerTo(const BattleCruiserController& ship, const Vector3& place);
    /// Approaches a place, alternating between its sides, and stays out of range of guns.
    void moveTo(const BattleCruiserController& ship, const Vector3& place, float near);
    /// Returns false if nothing is coming at the ship.
    bool evade(const BattleCruiserController& ship);
    /// True while the ship flees: from when its shields are gone until most of their power is back, for a limited time.
    bool isRunning(const BattleCruiserController& ship);
    void run(const BattleCruiserController& ship, const Vector3& from);
    /// Changes sides now and then.
    void weave();
    void dash(bool isHeld);
    void letGo();

    Pilot& _pilot;
    int _side = 1;
    bool _isDashing = false;
    double _changesCourseAt = 0, _evadesUntil = 0, _runsUntil = -100, _launchedAt = -100;
    Vector3 _wayOut;
    std::set<std::string> _enemies;
    double _began = 0;
};

} // namespace tarnwick
