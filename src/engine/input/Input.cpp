#include "engine/input/Input.h"
#include "engine/input/ControlMapper.h"
#include "engine/input/Devices.h"
#include "engine/input/InputTypes.h"
#include "engine/input/MappingText.h"
#include "engine/input/Window.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
/// In pixels.
constexpr float trembling = 3;

int keyIn(const KeyboardLayout& layout, int american)
{
    const auto moved = layout.find(static_cast<Key>(american));
    return moved == layout.end() ? american : static_cast<int>(moved->second);
}

int americanOf(const KeyboardLayout& layout, int key)
{
    const auto moved = std::ranges::find(layout, static_cast<Key>(key), &KeyboardLayout::value_type::second);
    return moved == layout.end() ? key : static_cast<int>(moved->first);
}

/// These stay held, because they also belong to the keys that follow.
bool isModifier(int key)
{
    return key >= static_cast<int>(Key::LeftControl) && key <= static_cast<int>(Key::RightCommand);
}
} // namespace

void AddInputTypes(Types& types) { types.Add<ControlMapper>(); }

Input::Input()
{
    App& app = App::Current();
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
            _americanKeys = _defaults.front().Mappings;
        }
        catch (const DataError& error)
        {
            app.Log.Error(error.what());
        }
    }
    if (app.Find<Window>())
        SetLayout(Devices::Layout());
    AddPlayer("Player0");
    _keyboard = &Connect(ControllerKind::Keyboard, "Keyboard");
    _mouse = &Connect(ControllerKind::Mouse, "Mouse");
}

Input::~Input() = default;

bool Input::WasStruck(Key key) const
{
    return WentDown(key) || std::find(_repeated.begin(), _repeated.end(), key) != _repeated.end();
}

Key Input::InPlaceOf(Key american) const { return static_cast<Key>(keyIn(_layout, static_cast<int>(american))); }

void Input::SetLayout(KeyboardLayout layout, bool isSameKeyboard)
{
    if (layout == _layout)
        return;
    const KeyboardLayout before = std::exchange(_layout, std::move(layout));
    for (ControlMap& map : _defaults)
        FollowLayout(map, before, isSameKeyboard);
    for (const auto& player : _players)
        for (ControlMap& map : player->Maps)
            FollowLayout(map, before, isSameKeyboard);
    LayoutChanged();
}

void Input::FollowLayout(ControlMap& map, const KeyboardLayout& before, bool isSameKeyboard) const
{
    if (map.Kind != ControllerKind::Keyboard)
        return;
    const auto stay = [&](ElementMapping& mapping)
    { mapping.Element = keyIn(_layout, americanOf(before, mapping.Element)); };
    std::vector<ElementMapping*> chosen;
    for (ElementMapping& mapping : map.Mappings)
    {
        ElementMapping american = mapping;
        american.Element = americanOf(before, mapping.Element);
        isSameKeyboard || std::ranges::count(_americanKeys, american) > 0 ? stay(mapping) : chosen.push_back(&mapping);
    }
    // A chosen control also keeps its place if this keyboard lacks its key, or if a usual control now needs that key.
    const auto isLacking = [&](int key)
    {
        const int place = americanOf(_layout, key);
        return keyIn(_layout, place) != key || (place == key && key > EnumRange<Key>::Highest);
    };
    const auto clash = [&](const ElementMapping& mapping, const ElementMapping& other)
    {
        const InputAction *one = FindAction(mapping.Action), *two = FindAction(other.Action);
        return &mapping != &other && mapping.Element == other.Element && one && two &&
               App::Current().Kept<ControlRules>().Clash(*one, *two);
    };
    for (ElementMapping* own : chosen)
        if (isLacking(own->Element) ||
            std::ranges::any_of(map.Mappings, [&](const ElementMapping& other) { return clash(*own, other); }))
            stay(*own);
}

std::optional<Keystroke> Input::TakeKeystroke()
{
    while (!_typed.empty())
    {
        const InputChange stroke = std::move(_typed.front());
        _typed.pop_front();
        const Key key = static_cast<Key>(stroke.Element);
        const auto at = static_cast<size_t>(stroke.Element);
        const bool isDown = stroke.Value != 0;
        if (stroke.What == InputChange::Kind::Value && (isDown || isModifier(stroke.Element)))
            _keyboard->_before[at] = isDown ? 0 : _keyboard->_now[at], _keyboard->_now[at] = isDown;
        if (!isModifier(stroke.Element))
            _taken.push_back(stroke.Element);
        if (!isDown)
            continue;
        if (Player().Holds(*_keyboard))
            Player()._lastActive = _keyboard;
        return Keystroke{key, stroke.Text};
    }
    return std::nullopt;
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
    added._input = this;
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
    std::erase_if(_coming, [&](const InputChange& change) { return change.Device == &controller; });
    std::erase_if(_controllers, [&](const auto& known) { return known.get() == &controller; });
    Disconnected(notice);
}

void Input::RepeatKey(Key key)
{
    report({.What = InputChange::Kind::Repeat, .Device = _keyboard, .Element = static_cast<int>(key), .Value = 1});
}

void Input::Type(std::string_view text)
{
    report({.What = InputChange::Kind::Text, .Device = _keyboard, .Value = 1, .Text = std::string(text)});
}

void Input::MoveMouseTo(Vector2 position)
{
    report({.What = InputChange::Kind::Pointer, .Device = _mouse, .Position = position});
}

void Input::SetTouch(int finger, TouchPhase phase, Vector2 position)
{
    const auto add = [&](TouchPhase each)
    { report({.What = InputChange::Kind::Finger, .Element = finger, .Phase = each, .Position = position}); };
    if (phase == TouchPhase::Began)
        add(TouchPhase::Cancelled); // in case that its end was never reported
    else if (phase != TouchPhase::Moved)
        add(TouchPhase::Moved);
    add(phase);
}

void Input::Interrupt()
{
    _coming.clear();
    _typed.clear();
    _mouseMoves = {};
    _mouseIsKnown = false;
    for (const auto& controller : _controllers)
        for (int i = 0; i < controller->ElementCount(); ++i)
            if (controller->Value(i) != 0 && !controller->isMovement(i))
                controller->Set(i, 0);
    for (const Touch& touch : _touches)
        SetTouch(touch.Finger, TouchPhase::Cancelled, touch.Position);
}

// --- The queue ---

void Input::takeChanges()
{
    for (const int key : std::exchange(_taken, {}))
        _keyboard->_now[static_cast<size_t>(key)] = 0;
    if (!WantsText)
        _coming.insert(_coming.begin(), _typed.begin(), _typed.end()), _typed.clear();
    std::vector<InputChange> waiting;
    for (InputChange& change : std::exchange(_coming, {}))
    {
        if (!mustWait(change, waiting))
        {
            take(change);
            continue;
        }
        // A stick that is held halfway trembles, and can cross the limit hundreds of times a second. If each of its
        // values waited, the player would steer with values that are seconds old. The latest one is enough.
        if (change.Device && !change.Device->IsButton(change.Element) && !change.Device->isMovement(change.Element))
            std::erase_if(waiting, [&](const InputChange& one)
                          { return one.Device == change.Device && one.Element == change.Element; });
        waiting.push_back(std::move(change));
    }
    _coming = std::move(waiting);
    if (Cursor == CursorMode::Locked)
        skipPresses();
}

/// Decides what waits for the next frame. `waiting` are the earlier changes that do.
bool Input::mustWait(const InputChange& change, const std::vector<InputChange>& waiting)
{
    const Controller* device = change.Device;
    const bool isKey = device == _keyboard, isMouse = device == _mouse;
    // Outside fights, a click or a tap can change what keys, wheel and pointer are meant for.
    const bool minds = Cursor != CursorMode::Locked && (isKey || (isMouse && device->isMovement(change.Element)));
    // There, Ctrl+V must not become a V, nor the key before it or the click after it a shortcut. So a modifier key
    // waits while an earlier press counts, and later presses wait for it. Releases do not, or the view would fly on.
    const bool isForShortcuts = minds && isKey && !WantsText && isModifier(change.Element);
    const bool isPress =
        Cursor != CursorMode::Locked && device && device->IsButton(change.Element) && change.Value != 0;
    if (minds && _hasClicked)
        return true;
    const auto isFollowed = [&](const InputChange& earlier)
    {
        return (earlier.Device == device && (earlier.Element == change.Element || isMouse || isForShortcuts)) ||
               (minds && (earlier.Device == _mouse || !earlier.Device)) ||
               (isPress && earlier.Device == _keyboard && isModifier(earlier.Element));
    };
    if (std::ranges::any_of(waiting, isFollowed))
        return true;
    if (!device)
    {
        // The beginning and the end of a touch get a frame each. An end also waits until a movement has been seen, but
        // a finger that taps always trembles a little.
        const auto touch = touchOf(change.Element);
        return touch != _touches.end() && (touch->Phase == TouchPhase::Began || touch->Phase >= TouchPhase::Ended ||
                                           (change.Phase >= TouchPhase::Ended && touch->Movement.Length() > trembling));
    }
    if ((isKey && WantsText) || device->isMovement(change.Element))
        return false;
    // A press and its release get a frame each, also those of triggers and sticks, or nobody would see them. What the
    // mouse pulls is let go a frame after it has moved.
    const int now = Controller::end(device->Value(change.Element)),
              before = Controller::end(device->before(change.Element)), next = Controller::end(change.Value);
    const bool isPulling = isMouse && Cursor != CursorMode::Locked && _mouseMovement != Vector2();
    return (now != before && next == before) || (isPulling && now != 0 && next == 0) ||
           (isForShortcuts && AnyKeyWentDown());
}

void Input::take(const InputChange& change)
{
    if (change.What == InputChange::Kind::Finger)
        takeTouch(change);
    else if (change.What == InputChange::Kind::Pointer)
    {
        // A mouse that returns to the window has not moved, and positions from before the cursor was locked must not
        // turn the view.
        if (_mouseIsKnown && Cursor != CursorMode::Locked)
            _mouseMovement += change.Position - _mousePosition;
        _mousePosition = change.Position;
        _mouseIsKnown = true;
    }
    else if (change.Device == _keyboard && WantsText)
        _typed.push_back(change);
    else if (change.What == InputChange::Kind::Repeat)
        _repeated.push_back(static_cast<Key>(change.Element));
    else if (change.What == InputChange::Kind::Value)
    {
        float& now = change.Device->_now[static_cast<size_t>(change.Element)];
        _hasClicked |= change.Device == _mouse && change.Device->IsButton(change.Element) && now != change.Value;
        now = change.Device->isMovement(change.Element) ? now + change.Value : change.Value;
    }
}

void Input::takeTouch(const InputChange& change)
{
    const auto touch = touchOf(change.Element);
    const bool begins = change.Phase == TouchPhase::Began;
    if (touch == _touches.end() && !begins)
        return;
    _hasClicked |= change.Phase != TouchPhase::Moved;
    if (begins)
    {
        _touches.push_back({change.Element, TouchPhase::Began, change.Position, {}});
        if (_mainFinger < 0)
            _mainFinger = change.Element;
        return;
    }
    touch->Phase = change.Phase;
    if (change.Phase == TouchPhase::Moved)
        touch->Movement += change.Position - touch->Position, touch->Position = change.Position;
}

/// If somebody hammers on a button while frames are long, more and more presses wait, and the robot would go on
/// striking for seconds. In a fight, only the last one of each button stays, with its release.
void Input::skipPresses()
{
    const auto isPress = [&](const InputChange& change)
    {
        if (change.Device)
            return change.What == InputChange::Kind::Value && !change.Device->isMovement(change.Element) &&
                   Controller::end(change.Value) != 0;
        // A finger that leaves at another place turns the view.
        const auto end = std::find_if(_coming.begin() + (&change - _coming.data()), _coming.end(),
                                      [&](const InputChange& later) {
                                          return !later.Device && later.Element == change.Element &&
                                                 later.Phase >= TouchPhase::Ended;
                                      });
        return change.Phase == TouchPhase::Began && end != _coming.end() &&
               Distance(end->Position, change.Position) <= 4 * trembling;
    };
    for (size_t i = _coming.size(); i-- > 0;)
    {
        const auto isSame = [device = _coming[i].Device, element = _coming[i].Element](const InputChange& one)
        { return one.Device == device && one.Element == element; };
        const auto press = _coming.begin() + static_cast<std::ptrdiff_t>(i);
        const auto next =
            std::find_if(press + 1, _coming.end(), [&](const InputChange& one) { return isSame(one) && isPress(one); });
        if (next != _coming.end() && isPress(*press))
            _coming.erase(std::remove_if(press, next, isSame), next);
    }
}

/// A finger also acts as the mouse. Where there is no touch screen, the mouse can act as a finger.
void Input::joinMouseAndTouches()
{
    _mouseFollowsTouch = _mainFinger >= 0;
    if (_mainFinger >= 0)
    {
        const auto touch = touchOf(_mainFinger);
        const bool isDown = touch != _touches.end() && touch->Phase < TouchPhase::Ended;
        if (touch != _touches.end())
            _mousePosition = touch->Position, _mouseMovement = touch->Movement;
        _mouse->_now[static_cast<size_t>(mouseButton(0))] = isDown;
        if (!isDown)
            _mainFinger = -1;
    }
    _mouse->_now[static_cast<size_t>(MouseElement::MoveX)] = _mouseMovement.X / 10;
    _mouse->_now[static_cast<size_t>(MouseElement::MoveY)] = -_mouseMovement.Y / 10;

    if (_mouseIsDownAsFinger)
    {
        const auto touch = touchOf(0);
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
    for (const auto& controller : _controllers)
        controller->beginFrame();
    std::erase_if(_touches, [](const Touch& touch) { return touch.Phase >= TouchPhase::Ended; });
    for (Touch& touch : _touches)
        touch.Phase = TouchPhase::Stationary, touch.Movement = {};
    _mouseMovement = {};
    _repeated.clear();
    _hasClicked = false;
    takeChanges();
    _mouseMovement += std::exchange(_mouseMoves, {}); // pulls nothing, so that no release waits for its end
    joinMouseAndTouches();
    for (const auto& player : _players)
        player->advance();
    if (!_ready)
    {
        _ready = true;
        Initialised();
    }
}

} // namespace tarnwick
