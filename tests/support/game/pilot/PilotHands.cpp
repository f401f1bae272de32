#include "tests/support/game/pilot/PilotHands.h"
#include "core/input/InputManager.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Selectable.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/MenusApp.h"
#include "tests/support/game/pilot/PilotClock.h"

namespace tarnwick
{

void PilotHands::Walk(const FirstPersonMover& robot, const Vector3& direction)
{
    const Vector3 way = robot.Self().DirectionToLocal(direction.Flat().Unit());
    const auto key = [](float share) { return share > 0.38f ? 1 : share < -0.38f ? -1 : 0; };
    Step(key(way.X), key(way.Z));
}

void PilotHands::Step(int right, int forward)
{
    Input& input = _app.Get<Input>();
    const std::pair<Key, bool> keys[] = {
        {Key::D, right > 0}, {Key::A, right < 0}, {Key::W, forward > 0}, {Key::S, forward < 0}};
    for (const auto& [key, isDown] : keys)
        if (input.IsHeld(key) != isDown)
            input.SetKey(key, isDown);
}

void PilotHands::Look(const FirstPersonMover& robot, float yaw, float tilt)
{
    // In this frame: the share of the remaining angle, and the limit in degrees.
    const float share = 1 - std::pow(0.75f, SixtiethsOfFrame()), most = 9 * SixtiethsOfFrame();
    const auto step = [&](float from, float to) { return std::clamp(DeltaAngle(from, to) * share, -most, most); };
    const float lookPerPixel = 0.5f * InputManager::Instance()->GetCurrentLookSensitivity();
    _app.Get<Input>().MoveMouseBy(Vector2(step(YawOf(robot.Forward()), yaw) / robot.CursorRotationSpeedHorizontal,
                                          -step(robot.GetTotalTilt(), tilt) / robot.CursorRotationSpeedVertical) /
                                  lookPerPixel);
}

void PilotHands::Draw(bool draws)
{
    if (draws != _app.Get<Input>().IsMouseHeld(0))
        draws ? _app.HoldMouse(0) : _app.ReleaseMouse(0);
}

bool PilotHands::CanReach(const Object& element) const
{
    const Selectable* control = element.Find<Selectable>();
    if (!element.IsActive() || (control && !control->IsInteractable()))
        return false;
    const std::vector<Interface::Hit> hits = _app.Get<Interface>().At(MenusApp::MiddleOf(element));
    return !hits.empty() && hits[0].Element->IsBelow(element);
}

void PilotHands::Click(const Object& element, int button) { _app.Click(MenusApp::MiddleOf(element), button); }

void PilotHands::Scroll(const Object& element, float step)
{
    Input& input = _app.Get<Input>();
    input.MoveMouseTo(MenusApp::MiddleOf(element));
    input.TurnWheel(step), _app.Frames();
    input.TurnWheel(0);
}

} // namespace tarnwick
