#include "match/TestSphereEntityBehaviour.h"
#include "engine/describe/TypeOf.h"
#include "engine/input/Controller.h"
#include "engine/input/Input.h"
#include "engine/world/App.h"

namespace tarnwick
{

void TestSphereEntityBehaviour::Describe(TypeOf<TestSphereEntityBehaviour>& type)
{
    using T = TestSphereEntityBehaviour;
    type.Field("Camera", &T::Camera);
    type.Field("MoveSpeed", &T::MoveSpeed);
    type.Field("MouseRotationSpeedY", &T::MouseRotationSpeedY);
    type.Field("MouseRotationSpeedX", &T::MouseRotationSpeedX);
}

void TestSphereEntityBehaviour::Attached()
{
    Camera->SetActive(false);
    State()->Transform.Bind(&Self());
    _nextMoveCommand = MoveCommand::Create();
}

void TestSphereEntityBehaviour::ControlGained()
{
    Camera->SetActive(true);
    TheLog().Message("Control gained!!!!");
}

void TestSphereEntityBehaviour::OnFrame()
{
    if (HasControl())
        pollKeys(true);
}

void TestSphereEntityBehaviour::SimulateController()
{
    pollKeys(false);
    Net().QueueInput(*_nextMoveCommand);
    _nextMoveCommand = MoveCommand::Create();
}

void TestSphereEntityBehaviour::pollKeys(bool withMouse)
{
    TheLog().Message("Polling inputs: ");
    Input& input = App::Current().Get<Input>();
    MoveCommandInput& next = *_nextMoveCommand;
    next.Up = input.IsHeld(Key::W);
    next.Down = input.IsHeld(Key::S);
    next.Left = input.IsHeld(Key::A);
    next.Right = input.IsHeld(Key::D);
    if (input.WentDown(Key::Space))
        next.Jump = true;
    if (withMouse)
    {
        next.MouseX = next.MouseX + input.Mouse().Value(static_cast<int>(MouseElement::MoveX));
        next.MouseY = next.MouseY + input.Mouse().Value(static_cast<int>(MouseElement::MoveY));
    }
}

void TestSphereEntityBehaviour::ExecuteCommand(Command& command, bool resetState)
{
    MoveCommand& move = command.As<MoveCommand>();
    if (resetState)
    {
        Self().SetPosition(move.Result.Position);
        Self().SetLocalEuler(move.Result.Rotation);
        return;
    }
    execute(move.Input);
    move.Result.Position = Position();
    move.Result.Rotation = Self().LocalEuler();
}

void TestSphereEntityBehaviour::execute(const MoveCommandInput& input)
{
    const float ahead = input.Down ? -1.0f : input.Up ? 1.0f : 0.0f;
    const float aside = input.Left ? -1.0f : input.Right ? 1.0f : 0.0f;
    const Vector3 way = Vector3(aside, 0, ahead).Unit();
    Self().SetPosition(Position() + (Forward() * way.Z + Right() * way.X) * (MoveSpeed * Time().Step));
    Self().SetLocalEuler(Self().LocalEuler() +
                         Vector3(input.MouseY * MouseRotationSpeedX, input.MouseX * MouseRotationSpeedY, 0));
}

} // namespace tarnwick
