#pragma once
#include "engine/session/EntityBehaviour.h"
#include "net/schema/MoveCommand.h"
#include "net/schema/TestStates.h"

namespace tarnwick
{

/// A ball with a camera, controlled with W, A, S, D and the mouse. It is not used in the game. It exists to test how
/// commands are sent, predicted and corrected.
class TestSphereEntityBehaviour : public EntityBehaviourOf<TestBallState>
{
public:
    Ref<Object> Camera;
    /// In units per second.
    float MoveSpeed = 0;
    /// In degrees per unit of mouse movement: Y for sideways, X for up and down.
    float MouseRotationSpeedY = 0, MouseRotationSpeedX = 0;

    static void Describe(TypeOf<TestSphereEntityBehaviour>& type);

    void Attached() override;
    void SimulateController() override;
    void ControlGained() override;
    void ExecuteCommand(Command& command, bool resetState) override;
    void OnFrame() override;

private:
    void pollKeys(bool withMouse);
    void execute(const MoveCommandInput& input);

    /// For the next tick.
    Hold<MoveCommandInput> _nextMoveCommand;
};

} // namespace tarnwick
