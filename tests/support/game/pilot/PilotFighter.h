#pragma once
#include "combat/WeaponType.h"
#include "tests/support/game/pilot/PilotLegs.h"
#include <deque>

namespace tarnwick
{

class Character;

/// Fights about as well as somebody who has played for an hour. It goes for the nearest enemy, strikes while stepping
/// past them, and backs away until it can strike again. It sees everything a little late and misjudges distances, so
/// fast and erratic enemies get the better of it, as they would of a person. With a bow it keeps its distance, and aims
/// at where its enemy is going.
class PilotFighter
{
public:
    PilotFighter(PilotHands& hands, PilotLegs& legs, Random& chance, WeaponType weapon)
        : _hands(hands), _legs(legs), _chance(chance), _weapon(weapon)
    {
    }

    /// Fights for one frame. Returns false if there is nobody to fight.
    bool Fight(const FirstPersonMover& robot);
    /// Fights a particular enemy for one frame.
    void FightWith(const FirstPersonMover& robot, Character& enemy);

private:
    /// Returns where it believes the enemy to be: extrapolated from what it saw a moment ago.
    Vector3 watch(Character& enemy);
    /// In metres per second, as it saw a moment ago.
    Vector3 speedOfEnemy() const;
    /// Steps in that direction, or in a similar one where the robot can stand.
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
    struct Sight
    {
        double When = 0;
        Vector3 Where;
    };
    /// The enemy in each of the last frames, oldest first.
    std::deque<Sight> _seen;
    // For its next stroke.
    int _side = 1;
    float _misjudgement = 0;
    double _struckAt = -10, _readyAt = 0;
    // For its next arrow.
    int _enemies = 0;
    double _killedAt = 0, _aimedAt = 0, _drawnAt = -1, _turnsAt = 0;
};

} // namespace tarnwick
