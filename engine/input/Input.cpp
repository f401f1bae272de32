#include "engine/input/Input.h"
#include "engine/input/ControlMapper.h"
#include "engine/input/Devices.h"
#include "engine/input/InputTypes.h"
#include "engine/input/MappingText.h"
#include "engine/input/SkippedPresses.h"
#include "engine/input/Window.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
/// In pixels.
constexpr float trembling = 3;

/// True if the finger comes down with this change, and leaves at the same place. Other touches turn the view.
template <class Changes, class Change>
bool isTap(const Changes& changes, const Change& change)
{
    const auto last = std::find_if(changes.begin() + (&change - changes.data()), changes.end(),
                                   [&](const Change& later)
                                   { return later.Finger == change.Finger && later.Phase >= TouchPhase::Ended; });
    return change.Phase == TouchPhase::Began && last != changes.end() &&
           Distance(last->Position, change.Position) <= 4 * trembling;
}
} // namespace

void AddInputTypes(Types& types) { types.Add<ControlMapper>(); }

Input::Input()
{
    App& app = App::Current();
    if (app.Find<Window>())
        _movedKeys = Devices::MovedKeys();
    if (auto text = app.Resources.Text("input/Controls", ".json"))
    {
        try
        {
            ControlsFile file;
            ReadRecord(app.Types, *text, file, {}, "input/Controls.json");
            Actions = std::move(file.Actions);
            app.Kept<ControlRules>() = std::move(file.Rules);
            for (auto [kind, texts] : {std::pair(ControllerKind::Keyboard, &file.Keyboard),
                                       {ControllerKind::Mouse, &file.Mouse},
                                       {ControllerKind::Joystick, &file.Joystick},
                                       {ControllerKind::Custom, &file.Joystick}})
                _defaults.push_back(
                    {.Kind = kind, .Hardware = {}, .IsEnabled = true, .Mappings = ReadMappings(*this, kind, *texts)});
            for (ElementMapping& mapping : _defaults.front().Mappings)
                mapping.Element = static_cast<int>(InPlaceOf(static_cast<Key>(mapping.Element)));
        }
        catch (const DataError& error)
        {
            app.Log.Error(error.what());
        }
    }
    AddPlayer("Player0");
    _keyboard = &Connect(ControllerKind::Keyboard, "Keyboard");
    _mouse = &Connect(ControllerKind::Mouse, "Mouse");
}

Input::~Input() = default;

bool Input::WasStruck(Key key) const
{
    return WentDown(key) || std::find(_repeated.begin(), _repeated.end(), key) != _repeated.end();
}

Key Input::InPlaceOf(Key american) const
{
    const auto moved = _movedKeys.find(american);
    return moved == _movedKeys.end() ? american : moved->second;
}

std::optional<Keystroke> Input::TakeKeystroke()
{
    while (isKeystrokeDue())
    {
        Keystroke stroke = std::move(_keystrokes.front());
        _keystrokes.pop_front();
        const int key = static_cast<int>(stroke.Key);
        if (stroke.Key >= Key::LeftControl && stroke.Key <= Key::RightCommand)
        {
            if (!stroke.IsRepeated) // stays held, because it also belongs to the keys that follow
                _keyboard->SetNow(key, stroke.IsDown);
        }
        else if (stroke.Key != Key::None)
        {
            if (stroke.IsDown && !stroke.IsRepeated)
                _keyboard->SetNow(key, true);
            _keyboard->Set(key, 0);
        }
        if (!stroke.IsDown)
            continue;
        if (Player().Holds(*_keyboard))
            Player()._lastActive = _keyboard;
        return stroke;
    }
    return std::nullopt;
}

void Input::takeKeystrokes()
{
    _repeated.clear();
    if (WantsText)
        return;
    for (; isKeystrokeDue(); _keystrokes.pop_front())
        if (const Keystroke& stroke = _keystrokes.front(); stroke.IsRepeated)
            _repeated.push_back(stroke.Key);
        else if (stroke.Key != Key::None)
            _keyboard->Set(static_cast<int>(stroke.Key), stroke.IsDown);
}

bool Input::isKeystrokeDue() const
{
    return !_keystrokes.empty() && (_keystrokes.front().Clicks <= _clicksBefore || Cursor == CursorMode::Locked);
}

const InputAction* Input::FindAction(std::string_view name) const
{
    for (const InputAction& action : Actions)
        if (action.Name == name)
            return &action;
    return nullptr;
}

const InputAction* Input::FindAction(int id) const
{
    for (const InputAction& action : Actions)
        if (action.Id == id)
            return &action;
    return nullptr;
}

InputPlayer& Input::AddPlayer(std::string name)
{
    return *_players.emplace_back(
        std::make_unique<InputPlayer>(*this, static_cast<int>(_players.size()), std::move(name)));
}

bool Input::IsControllerActive() const
{
    const Controller* last = _players.front()->LastActive();
    return last && (last->Kind == ControllerKind::Joystick || last->Kind == ControllerKind::Custom);
}

Controller* Input::FindController(ControllerKind kind, int id) const
{
    for (const auto& controller : _controllers)
        if (controller->Kind == kind && controller->Id == id)
            return controller.get();
    return nullptr;
}

Controller& Input::Connect(ControllerKind kind, std::string name, std::string hardware)
{
    int id = 0;
    while (FindController(kind, id))
        ++id;
    Controller& added =
        *_controllers.emplace_back(std::make_unique<Controller>(id, kind, std::move(name), std::move(hardware)));
    Player().Take(added);
    Connected({added.Name, added.Id, added.Kind});
    return added;
}

void Input::Disconnect(Controller& controller)
{
    ControllerNotice notice{controller.Name, controller.Id, controller.Kind};
    Disconnecting(notice);
    for (const auto& player : _players)
        player->drop(controller);
    std::erase_if(_controllers, [&](const auto& known) { return known.get() == &controller; });
    Disconnected(notice);
}

void Input::SetTouch(int finger, TouchPhase phase, Vector2 position)
{
    _touchChanges.push_back({finger, phase, position});
}

void Input::Interrupt()
{
    for (const auto& controller : _controllers)
        controller->ReleaseAll();
    _keystrokes.clear();
    _mouseMoves = {};
    _mouseSteps.clear();
    _clicksTaken = _clicks;
    _mouseIsKnown = false;
    _touchChanges.clear();
    for (const Touch& touch : _touches)
        SetTouch(touch.Finger, TouchPhase::Cancelled, touch.Position);
}

void Input::advanceTouches()
{
    std::erase_if(_touches, [](const Touch& touch) { return touch.Phase >= TouchPhase::Ended; });
    for (Touch& touch : _touches)
        touch.Phase = TouchPhase::Stationary, touch.Movement = {};
    std::vector<TouchChange> later;
    for (const TouchChange& change : _touchChanges)
    {
        auto touch =
            std::find_if(_touches.begin(), _touches.end(), [&](const Touch& t) { return t.Finger == change.Finger; });
        bool isThere = touch != _touches.end();
        bool begins = change.Phase == TouchPhase::Began, ends = change.Phase >= TouchPhase::Ended;
        // Began and Ended get a frame each. Later changes of the same finger have to wait.
        if (std::any_of(later.begin(), later.end(), [&](const TouchChange& l) { return l.Finger == change.Finger; }) ||
            (isThere && (touch->Phase >= TouchPhase::Ended || touch->Phase == TouchPhase::Began)))
            later.push_back(change);
        else if (begins && !isThere)
        {
            _touches.push_back({change.Finger, TouchPhase::Began, change.Position, {}});
            if (_mainFinger < 0)
                _mainFinger = change.Finger;
        }
        else if (begins) // its end was never reported
        {
            touch->Phase = TouchPhase::Cancelled;
            later.push_back(change);
        }
        else if (isThere)
        {
            touch->Movement += change.Position - touch->Position;
            touch->Position = change.Position;
            // As with the mouse, an end after a movement has to wait, so that the movement is seen. A finger that taps
            // always trembles a little.
            const bool mustWait = ends && touch->Movement.Length() > trembling;
            touch->Phase = ends && !mustWait ? change.Phase : TouchPhase::Moved;
            if (mustWait)
                later.push_back(change);
        }
    }
    _touchChanges = std::move(later);
    if (Cursor == CursorMode::Locked)
        SkipPresses(
            _touchChanges, [](const TouchChange& change) { return change.Finger; },
            [&](const TouchChange& change) { return isTap(_touchChanges, change); });
}

/// Processes mouse events up to the first one that has to wait for the next frame. A second change of the same button
/// has to wait, and so does any movement after a change. A release after a movement has to wait as well, so that the
/// drag is seen before it ends.
void Input::takeMouseSteps()
{
    int changed = 0;
    bool hasMoved = false;
    auto step = _mouseSteps.begin();
    for (; step != _mouseSteps.end(); ++step)
        if (step->Button >= 0)
        {
            const int bit = 1 << step->Button;
            if ((changed & bit) || (hasMoved && !step->IsDown && IsMouseHeld(step->Button)))
                break;
            if (IsMouseHeld(step->Button) != step->IsDown)
                _mouse->Set(mouseButton(step->Button), step->IsDown), changed |= bit;
            ++_clicksTaken;
        }
        else if (changed)
            break;
        else
        {
            hasMoved |= step->Position != _mousePosition;
            // A mouse that returns to the window has not moved, and positions from before the cursor was locked must
            // not turn the view.
            if (_mouseIsKnown && Cursor != CursorMode::Locked)
                _mouseMovement += step->Position - _mousePosition;
            _mousePosition = step->Position;
            _mouseIsKnown = true;
        }
    _mouseSteps.erase(_mouseSteps.begin(), step);
    if (Cursor == CursorMode::Locked)
        _clicksTaken += SkipPresses(
            _mouseSteps, [](const MouseStep& each) { return each.Button; },
            [](const MouseStep& each) { return each.Button >= 0 && each.IsDown; });
}

void Input::advanceMouse()
{
    _mouseMovement = std::exchange(_mouseMoves, {});
    takeMouseSteps();

    _mouseFollowsTouch = _mainFinger >= 0;
    if (_mainFinger >= 0)
    {
        auto touch =
            std::find_if(_touches.begin(), _touches.end(), [&](const Touch& t) { return t.Finger == _mainFinger; });
        bool isDown = touch != _touches.end() && touch->Phase < TouchPhase::Ended;
        if (touch != _touches.end())
            _mousePosition = touch->Position, _mouseMovement = touch->Movement;
        if (isDown != IsMouseHeld(0))
            _mouse->Set(mouseButton(0), isDown);
        if (!isDown)
            _mainFinger = -1;
    }
    if (_mouseMovement.X != 0 || _mouseMovement.Y != 0)
    {
        _mouse->Set(static_cast<int>(MouseElement::MoveX), _mouseMovement.X / 10);
        _mouse->Set(static_cast<int>(MouseElement::MoveY), -_mouseMovement.Y / 10);
    }
    _mouse->Advance();

    if (_mouseIsDownAsFinger)
    {
        auto touch = std::find_if(_touches.begin(), _touches.end(), [](const Touch& t) { return t.Finger == 0; });
        if (touch != _touches.end() && touch->Phase != TouchPhase::Cancelled)
        {
            touch->Position = _mousePosition, touch->Movement = _mouseMovement;
            touch->Phase = !IsMouseHeld(0)               ? TouchPhase::Ended
                           : _mouseMovement == Vector2() ? TouchPhase::Stationary
                                                         : TouchPhase::Moved;
        }
        _mouseIsDownAsFinger = IsMouseHeld(0);
        _mouseFollowsTouch = true;
    }
    else if (MouseIsFinger && !_mouseFollowsTouch && MouseWentDown(0) && Cursor != CursorMode::Locked)
    {
        _touches.push_back({0, TouchPhase::Began, _mousePosition, {}});
        _mouseIsDownAsFinger = _mouseFollowsTouch = true;
    }
}

void Input::OnInput()
{
    _clicksBefore = _clicksTaken;
    takeKeystrokes();
    advanceTouches();
    advanceMouse();
    for (const auto& controller : _controllers)
        if (controller.get() != _mouse)
            controller->Advance();
    for (const auto& player : _players)
        player->advance();
    if (!_ready)
    {
        _ready = true;
        Initialised();
    }
}

} // namespace tarnwick
