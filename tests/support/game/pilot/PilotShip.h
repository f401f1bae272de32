#pragma once
#include "tests/support/game/pilot/Pilot.h"

namespace tarnwick
{

class BattleCruiserController;

/// Flies a ship about as well as somebody who has played for an hour: it never keeps its course for long, turns away
/// from missiles and from who dives at it, and burns energy for that. Its hand is not quite steady.
class PilotShip
{
public:
    /// That of the player, while it lives.
    static BattleCruiserController* Own();

    explicit PilotShip(Pilot& pilot) : _pilot(pilot) {}

    /// Rocks that are marked, then the nearest enemy; else it lets the ship drift.
    void Frame();
    /// It has just won a battle, or lost its ship. Tells of it.
    bool HasBattleEnded(bool isDefeated);

private:
    /// Turns the nose towards a place by the mouse. The answer is by how many degrees it still misses.
    float steerTo(const BattleCruiserController& ship, const Vector3& place);
    void shootAt(const BattleCruiserController& ship, const Vector3& place, float near);
    /// Near to a place, now on this side and then on that, and out of the reach of guns.
    void moveTo(const BattleCruiserController& ship, const Vector3& place, float near);
    /// False when nothing comes at it.
    bool evade(const BattleCruiserController& ship);
    /// Once its shields are gone, until most of their power is back.
    bool isRunning(const BattleCruiserController& ship);
    void run(const BattleCruiserController& ship, const Vector3& from);
    /// Chooses a side now and then.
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
