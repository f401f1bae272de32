#pragma once
#include "engine/session/EntityBehaviour.h"
#include "net/schema/MoveCommand.h"
#include "net/schema/TestStates.h"

namespace tarnwick
{

/// A ball with a camera. Whoever controls it moves it with W, A, S and D and turns it with the mouse. No game has one:
/// it is there for trying how commands travel, are predicted and corrected.
class TestSphereEntityBehaviour : public EntityBehaviourOf<TestBallState>
{
public:
    Ref<Object> Camera;
    /// Units a second.
    float MoveSpeed = 0;
    /// Degrees for what the mouse moves: Y to the sides, X up and down.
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
