#pragma once
#include "robot/character/AttackDirection.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/GameApp.h"

namespace tarnwick
{

class WeaponModel;

/// A bare floor with everything that a fight needs, and complete robots that the caller controls.
class DuelGround : public GameApp
{
public:
    /// If not `isAlone`, the caller starts the session.
    explicit DuelGround(bool isAlone = true);

    /// Returns a robot that is ready to fight, with its first weapon in hand.
    FirstPersonMover& Spawn(const Vector3& position, float yaw, const std::vector<UpgradeTypeAndLevel>& upgrades);
    /// The same, but does not wait until the robot is ready.
    FirstPersonMover& Place(const Vector3& position, float yaw, const std::vector<UpgradeTypeAndLevel>& upgrades);
    Object& Wall(const Vector3& centre, const Vector3& size);
    /// Runs one frame.
    void Strike(FirstPersonMover& robot, AttackDirection direction = AttackDirection::Forward);

    static WeaponModel& WeaponOf(const FirstPersonMover& robot, WeaponType type);
    /// Returns the name of the state that the robot's upper body plays.
    static std::string PoseOf(const FirstPersonMover& robot);
};

/// Counts the hits that a robot's parts take from now on, even after they have fallen off.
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
