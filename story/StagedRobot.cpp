/*
 * Stills a robot step by step: first the player's input, then the rigid body, then the mover's own
 * velocity and simulation, and last the capsule. A robot without a body or capsule skips that
 * step.
 */
#include "story/StagedRobot.h"
#include "engine/physics/CharacterCapsule.h"
#include "engine/physics/RigidBody.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void StageRobot(FirstPersonMover& robot)
{
    robot.DisableMainPlayerInput();
    robot.ResetInputKeys();
    robot.PauseRotationSmoothing();
    robot.MakeImmuneToDamage(); // the robot may still be on fire
    if (RigidBody* body = robot.Find<RigidBody>())
    {
        // Both speeds are cleared before the body turns kinematic and frozen, so that none is left
        // over in it.
        body->SetVelocity({});
        body->SetAngularVelocity({});
        body->SetKinematic(true);
        body->SetFrozen(RigidBody::FreezesAll);
    }
    robot.ResetKnockbackVelocity();
    robot.SetVelocity({});
    robot.SetMovementSimulationDisabled(true);
    if (CharacterCapsule* capsule = robot.Find<CharacterCapsule>())
        capsule->SetEnabled(false);
}

} // namespace tarnwick
