#include "tests/support/game/pilot/PilotHands.h"
#include "core/input/InputManager.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Selectable.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/MenusApp.h"
#include "tests/support/game/pilot/PilotClock.h"
#include "tests/support/game/pilot/PilotThumbs.h"

namespace tarnwick
{

PilotHands::PilotHands(TestApp& app, bool usesThumbs, uint64_t seed)
    : _app(app), _chance(seed), _thumbs(usesThumbs ? std::make_unique<PilotThumbs>(app, _chance) : nullptr)
{
}
PilotHands::~PilotHands() = default;

void PilotHands::Move()
{
    if (_clicks && Time().UnscaledNow >= _clicksUntil)
        _app.ReleaseMouse(*std::exchange(_clicks, std::nullopt));
    if (_thumbs)
        _thumbs->Move();
}

void PilotHands::Walk(const FirstPersonMover& robot, const Vector3& direction)
{
    const Vector3 way = robot.Self().DirectionToLocal(direction.Flat().Unit());
    const auto key = [](float share) { return share > 0.38f ? 1 : share < -0.38f ? -1 : 0; };
    Step(key(way.X), key(way.Z));
}

void PilotHands::Step(int right, int forward)
{
    if (_thumbs)
        return _thumbs->PushStick(right, forward);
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
    Turn({step(YawOf(robot.Forward()), yaw), -step(robot.GetTotalTilt(), tilt)},
         {robot.CursorRotationSpeedHorizontal, robot.CursorRotationSpeedVertical});
}

void PilotHands::Turn(Vector2 angles, Vector2 speeds)
{
    const float unitsPerPixel = (_thumbs ? 1 : 0.5f) * InputManager::Instance()->GetCurrentLookSensitivity();
    const Vector2 pixels = Vector2(angles.X / speeds.X, angles.Y / speeds.Y) / unitsPerPixel;
    _thumbs ? _thumbs->Turn(pixels) : _app.Get<Input>().MoveMouseBy(pixels);
}

void PilotHands::Draw(bool draws)
{
    if (_thumbs)
        _thumbs->Hold("Attack", draws);
    else if (draws != _app.Get<Input>().IsMouseHeld(0))
        draws ? _app.HoldMouse(0) : _app.ReleaseMouse(0);
}

void PilotHands::Dash(bool dashes)
{
    if (_thumbs)
        _thumbs->MoveQuickly(dashes);
    else if (_app.Get<Input>().IsHeld(Key::LeftShift) != dashes)
        _app.Get<Input>().SetKey(Key::LeftShift, dashes);
}

void PilotHands::ListPlayers(bool lists)
{
    if (std::exchange(_listsPlayers, lists) == lists)
        return;
    if (!_thumbs)
        _app.Get<Input>().SetKey(Key::Tab, lists);
    else if (lists)
        _thumbs->Tap("PlayerList");
}

void PilotHands::tap(const std::string& button)
{
    static const std::map<std::string, Key> keys = {
        {"NextWeapon", Key::R}, {"Jump", Key::Space}, {"Use", Key::E}, {"Ability", Key::Q}, {"Transfer", Key::F}};
    static const std::map<std::string, int> mouseButtons = {{"Attack", 0}, {"SecondAttack", 1}};
    if (_thumbs)
        _thumbs->Tap(button);
    else if (const auto key = keys.find(button); key != keys.end())
        _app.Press(key->second);
    else
        _app.HoldMouse(mouseButtons.at(button)), _app.ReleaseMouse(mouseButtons.at(button));
}

void PilotHands::Cancel()
{
    if (_thumbs && _thumbs->CanPress("Pause"))
        _thumbs->Tap("Pause");
    else
        _app.Press(_thumbs ? Key::Back : Key::Escape);
}

bool PilotHands::CanReach(const Object& element) const
{
    const Selectable* control = element.Find<Selectable>();
    if (!element.IsActive() || (control && !control->IsInteractable()))
        return false;
    const std::vector<Interface::Hit> hits = _app.Get<Interface>().At(MenusApp::MiddleOf(element));
    return !hits.empty() && hits[0].Element->IsBelow(element);
}

void PilotHands::Click(const Object& element, int button) { Click(MenusApp::MiddleOf(element), button); }

void PilotHands::Click(Vector2 place, int button)
{
    if (_thumbs)
        return _thumbs->TapAt(place);
    _app.MoveMouse(place), _app.HoldMouse(button);
    _clicks = button;
    _clicksUntil = Time().UnscaledNow + SecondsOfPress(_chance);
}

bool PilotHands::IsClicking() const { return _thumbs ? _thumbs->IsTapping() : _clicks.has_value(); }

void PilotHands::Scroll(const Object& element, float step)
{
    const Vector2 place = MenusApp::MiddleOf(element);
    if (_thumbs)
        return _thumbs->Drag(place, {0, step * 100});
    Input& input = _app.Get<Input>();
    input.MoveMouseTo(place);
    input.TurnWheel(step), _app.Frames();
    input.TurnWheel(0);
}

} // namespace tarnwick
