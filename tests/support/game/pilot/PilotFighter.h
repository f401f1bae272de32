#pragma once
#include "combat/WeaponType.h"
#include "tests/support/game/pilot/PilotLegs.h"
#include <deque>

namespace tarnwick
{

class Character;

/// Fights about as well as somebody who has played for an hour: it goes for the nearest enemy, cuts across as it steps
/// past him, and backs away until its arm is ready again. It sees everything a little late and misjudges distances,
/// so that quick and crooked enemies get the better of it, as they would of a person. With a bow it stays away, and
/// shoots where its enemy is going.
class PilotFighter
{
public:
    PilotFighter(PilotHands& hands, PilotLegs& legs, Random& chance, WeaponType weapon)
        : _hands(hands), _legs(legs), _chance(chance), _weapon(weapon)
    {
    }

    /// One frame of it. False when there is nobody to fight.
    bool Fight(const FirstPersonMover& robot);
    /// The same against that one.
    void FightWith(const FirstPersonMover& robot, Character& enemy);

private:
    /// Where it believes him to be: where he was a moment ago, and would have gone since.
    Vector3 watch(Character& enemy);
    /// Where that robot can stand, of a step that way and the others.
    void step(const FirstPersonMover& robot, int right, int forward);
    void takeWeapon(const FirstPersonMover& robot);
    void fence(const FirstPersonMover& robot, const Vector3& way);
    void planNextStroke();
    float rangeOfBow();
    void shoot(const FirstPersonMover& robot, const Character& enemy, const Vector3& there, float range);

    PilotHands& _hands;
    PilotLegs& _legs;
    Random& _chance;
    const WeaponType _weapon;

    Ref<Character> _enemy;
    /// One a frame, the oldest first.
    std::deque<Vector3> _seen;
    // Of its next stroke.
    int _side = 1;
    float _misjudgement = 0;
    double _struckAt = -10, _readyAt = 0;
    // Of its next arrow.
    int _enemies = 0;
    double _killedAt = 0, _aimedAt = 0, _drawnAt = -1, _turnsAt = 0;
};

} // namespace tarnwick
