#pragma once
#include "robot/character/AttackDirection.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/GameApp.h"

namespace tarnwick
{

class WeaponModel;

/// A bare floor with all that a fight needs, and whole robots whose keys the caller presses.
class DuelGround : public GameApp
{
public:
    /// Without `isAlone` the caller starts the session.
    explicit DuelGround(bool isAlone = true);

    /// Standing ready, the first of its weapons in its hand.
    FirstPersonMover& Spawn(const Vector3& position, float yaw, const std::vector<UpgradeTypeAndLevel>& upgrades);
    /// The same without waiting for it.
    FirstPersonMover& Place(const Vector3& position, float yaw, const std::vector<UpgradeTypeAndLevel>& upgrades);
    Object& Wall(const Vector3& centre, const Vector3& size);
    /// Takes one frame.
    void Strike(FirstPersonMover& robot, AttackDirection direction = AttackDirection::Forward);

    static WeaponModel& WeaponOf(const FirstPersonMover& robot, WeaponType type);
    /// Of the state that its upper body plays.
    static std::string PoseOf(const FirstPersonMover& robot);
};

/// Counts the hits that the parts of a robot take from now on, wherever they have fallen.
class Wounds
{
public:
    explicit Wounds(const FirstPersonMover& robot);

    int OfBody() const { return _hits->Body; }
    int OfShield() const { return _hits->Shield; }

private:
    struct Hits
    {
        int Body = 0, Shield = 0;
    };
    std::shared_ptr<Hits> _hits = std::make_shared<Hits>();
};

} // namespace tarnwick
