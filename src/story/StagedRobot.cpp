#include "story/StagedRobot.h"
#include "engine/physics/CharacterCapsule.h"
#include "engine/physics/RigidBody.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void HoldRobot(FirstPersonMover& robot)
{
    robot.ResetInputKeys();
    robot.StopJetpackingAndAimingBow();
    robot.SetIsJumpingBools(false);
    robot.ResetKnockbackVelocity(); // otherwise, a robot that lies on the floor would lie there until it is released
    robot.SetVelocity({});
    robot.SetMovementSimulationDisabled(true);
    robot.PauseRotationSmoothing();
}

void ReleaseRobot(FirstPersonMover& robot)
{
    robot.SetMovementSimulationDisabled(false);
    robot.ResumeRotationSmoothing();
}

void StageRobot(FirstPersonMover& robot)
{
    robot.DisableMainPlayerInput();
    robot.MakeImmuneToDamage(); // the robot may still be on fire
    if (RigidBody* body = robot.Find<RigidBody>())
    {
        body->SetVelocity({});
        body->SetAngularVelocity({});
        body->SetKinematic(true);
        body->SetFrozen(RigidBody::FreezesAll);
    }
    HoldRobot(robot);
    if (CharacterCapsule* capsule = robot.Find<CharacterCapsule>())
        capsule->SetEnabled(false);
}

} // namespace tarnwick
