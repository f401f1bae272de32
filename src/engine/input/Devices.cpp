#include "engine/input/Devices.h"
#include "engine/base/Guid.h"
#include "engine/input/Input.h"
#include <SDL.h>
#include <algorithm>
#include <utility>

namespace tarnwick
{

namespace
{
/// What American keyboards have in the places from SDL_SCANCODE_A to SDL_SCANCODE_SLASH.
constexpr std::string_view americanKeys = "abcdefghijklmnopqrstuvwxyz1234567890\r\x1b\b\t -=[]\\\\;'`,./";

/// Returns the key by what is printed on it.
Key keyOf(const SDL_Keysym& symbol)
{
    const SDL_Scancode place = symbol.scancode;
    if (place == SDL_SCANCODE_GRAVE)
        return Key::Backquote;
    const auto isLatin = [](SDL_Keycode code) { return code <= static_cast<int>(LastLetter); };
    int code = symbol.sym;
    const bool isNamed = code & SDLK_SCANCODE_MASK;
    const bool isAccent = code == SDLK_SCANCODE_MASK; // the library does not tell which accent a key adds
    // Keyboards with another alphabet also have American letters and signs, in their usual places. French ones have
    // digits below é, è, ç and à.
    const bool hasOtherAlphabet = !isLatin(SDL_GetKeyFromScancode(SDL_SCANCODE_S)) || (!isNamed && !isLatin(code));
    const bool isDigit = code >= 128 && (!isNamed || isAccent) && place >= SDL_SCANCODE_1 && place <= SDL_SCANCODE_0;
    if ((hasOtherAlphabet || isDigit) && place >= SDL_SCANCODE_A && place <= SDL_SCANCODE_SLASH)
        return static_cast<Key>(americanKeys[static_cast<size_t>(place - SDL_SCANCODE_A)]);
    if (!isNamed && code >= 128)
        return isLatin(code) ? KeyWith(static_cast<char32_t>(code)) : Key::None;
    if (isNamed)
        code = 128 + (isAccent ? place : code & ~SDLK_SCANCODE_MASK);
    return code <= EnumRange<Key>::Highest ? static_cast<Key>(code) : Key::None;
}

int mouseButtonOf(uint8_t button)
{
    return button == SDL_BUTTON_LEFT ? 0 : button == SDL_BUTTON_RIGHT ? 1 : button == SDL_BUTTON_MIDDLE ? 2 : -1;
}

/// Applies a dead zone, because a worn stick never rests at exactly zero.
float withoutRest(float push)
{
    constexpr float rest = 0.15f;
    return std::copysign(std::clamp((std::abs(push) - rest) / (1 - rest), 0.0f, 1.0f), push);
}

/// Beyond the dead zone, even a gentle push goes where the stick points. Only one that is nearly level or upright goes
/// exactly so, because no thumb is exact.
Vector2 withoutRest(Vector2 push)
{
    const float strongest = std::max({std::abs(push.X), std::abs(push.Y), 0.01f});
    return Vector2(withoutRest(push.X / strongest), withoutRest(push.Y / strongest)) * withoutRest(strongest);
}

constexpr std::pair<SDL_GameControllerButton, PadElement> Buttons[] = {
    {SDL_CONTROLLER_BUTTON_A, PadElement::South},
    {SDL_CONTROLLER_BUTTON_B, PadElement::East},
    {SDL_CONTROLLER_BUTTON_X, PadElement::West},
    {SDL_CONTROLLER_BUTTON_Y, PadElement::North},
    {SDL_CONTROLLER_BUTTON_BACK, PadElement::Select},
    {SDL_CONTROLLER_BUTTON_GUIDE, PadElement::Guide},
    {SDL_CONTROLLER_BUTTON_START, PadElement::Start},
    {SDL_CONTROLLER_BUTTON_LEFTSTICK, PadElement::LeftStick},
    {SDL_CONTROLLER_BUTTON_RIGHTSTICK, PadElement::RightStick},
    {SDL_CONTROLLER_BUTTON_LEFTSHOULDER, PadElement::LeftShoulder},
    {SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, PadElement::RightShoulder},
    {SDL_CONTROLLER_BUTTON_DPAD_UP, PadElement::Up},
    {SDL_CONTROLLER_BUTTON_DPAD_DOWN, PadElement::Down},
    {SDL_CONTROLLER_BUTTON_DPAD_LEFT, PadElement::Left},
    {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, PadElement::Right},
};
} // namespace

KeyboardLayout Devices::Layout()
{
    KeyboardLayout moved;
    for (int place = SDL_SCANCODE_A; place <= SDL_SCANCODE_SLASH; ++place)
    {
        if (place == SDL_SCANCODE_NONUSHASH) // American keyboards lack it
            continue;
        SDL_Keysym there{};
        there.scancode = static_cast<SDL_Scancode>(place);
        there.sym = SDL_GetKeyFromScancode(there.scancode);
        const Key american = static_cast<Key>(americanKeys[static_cast<size_t>(place - SDL_SCANCODE_A)]);
        if (const Key key = keyOf(there); key != american && key != Key::None)
            moved[american] = key;
    }
    return moved;
}

Devices::Devices(SDL_Window* window) : _window(window)
{
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"); // Input does that itself, also for simulated touches
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_GAMECONTROLLER_USE_BUTTON_LABELS, "0"); // buttons are named after their position
    SDL_InitSubSystem(
        SDL_INIT_GAMECONTROLLER); // a failure is ignored, because the game can be played with other devices
    SDL_StopTextInput();
}

Devices::~Devices()
{
    for (auto& [id, pad] : _pads)
        SDL_GameControllerClose(pad.Device);
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

int Devices::fingerOf(int64_t id)
{
    auto known = std::find(_fingers.begin(), _fingers.end(), id + 1);
    if (known == _fingers.end())
    {
        known = std::find(_fingers.begin(), _fingers.end(), 0);
        if (known == _fingers.end())
            known = _fingers.insert(known, 0);
        *known = id + 1;
    }
    return static_cast<int>(known - _fingers.begin());
}

void Devices::connect(int device, Input& input)
{
    SDL_GameController* opened = SDL_GameControllerOpen(device);
    if (!opened)
        return;
    SDL_Joystick* joystick = SDL_GameControllerGetJoystick(opened);
    int id = SDL_JoystickInstanceID(joystick);
    if (_pads.contains(id))
    {
        SDL_GameControllerClose(opened);
        return;
    }
    // Uses only vendor and product. The library's own id of a model changes with the library's version and the type of
    // connection.
    char hex[33];
    std::snprintf(hex, sizeof(hex), "%04x%04x%024d", SDL_JoystickGetVendor(joystick), SDL_JoystickGetProduct(joystick),
                  0);
    const char* name = SDL_GameControllerName(opened);
    _pads[id] = {opened, &input.Connect(ControllerKind::Joystick, name ? name : "Controller", ReadGuid(hex))};
}

void Devices::hearKey(const SDL_Event& event, Input& input)
{
    const SDL_Scancode place = event.key.keysym.scancode;
    Key& key = _heldKeys[place]; // the layout may change before it is released
    if (event.type == SDL_KEYDOWN && !event.key.repeat)
        key = keyOf(event.key.keysym);
    // Phones have keys, too: for going back and for the volume, and those of the keyboard on the screen.
    if (event.type == SDL_KEYDOWN && place <= SDL_SCANCODE_KP_PERIOD && !input.WantsText)
        input.HasTouchScreen = false;
    if (event.key.repeat)
        input.RepeatKey(key);
    else if (key != Key::None)
        input.SetKey(key, event.type == SDL_KEYDOWN);
}

void Devices::Hear(const SDL_Event& event, Input& input)
{
    const auto noticeMouse = [&]
    {
        // When the cursor is locked or freed, the pointer moves by itself.
        const bool isMovedByPlayer =
            event.type != SDL_MOUSEMOTION || _cursorChangedAt == 0 || SDL_GetTicks64() > _cursorChangedAt + 300;
        if (isMovedByPlayer && std::ranges::all_of(_fingers, [](int64_t finger) { return finger == 0; }))
            input.HasTouchScreen = false;
    };
    const auto noticeClick = [&]
    {
        if (!SDL_GetRelativeMouseMode())
            _framesAfterClick = 3;
    };
    switch (event.type)
    {
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST || event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED)
            _isAway = event.window.event == SDL_WINDOWEVENT_FOCUS_LOST;
        break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        hearKey(event, input);
        break;
    case SDL_KEYMAPCHANGED:
        input.SetLayout(Layout(), _hasSwitchedLayout);
        break;
    case SDL_TEXTINPUT:
        input.Type(event.text.text);
        break;
    case SDL_MOUSEMOTION:
        noticeMouse();
        if (SDL_GetRelativeMouseMode())
            _mouseMovement += {static_cast<float>(event.motion.xrel), static_cast<float>(event.motion.yrel)};
        else
            input.MoveMouseTo({static_cast<float>(event.motion.x), static_cast<float>(event.motion.y)});
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (int button = mouseButtonOf(event.button.button); button >= 0)
        {
            noticeMouse();
            if (!SDL_GetRelativeMouseMode())
                input.MoveMouseTo({static_cast<float>(event.button.x), static_cast<float>(event.button.y)});
            input.SetMouseButton(button, event.type == SDL_MOUSEBUTTONDOWN);
            if (button == 0)
                noticeClick();
        }
        break;
    case SDL_MOUSEWHEEL:
        input.TurnWheel(event.wheel.preciseY);
        break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
    {
        if (event.tfinger.touchId == SDL_MOUSE_TOUCHID)
            break;
        input.HasTouchScreen = true;
        int width, height;
        SDL_GetWindowSizeInPixels(_window, &width, &height);
        int finger = fingerOf(event.tfinger.fingerId);
        TouchPhase phase = event.type == SDL_FINGERDOWN ? TouchPhase::Began
                           : event.type == SDL_FINGERUP ? TouchPhase::Ended
                                                        : TouchPhase::Moved;
        input.SetTouch(finger, phase,
                       {event.tfinger.x * static_cast<float>(width), event.tfinger.y * static_cast<float>(height)});
        if (phase == TouchPhase::Ended)
            _fingers[static_cast<size_t>(finger)] = 0, noticeClick();
        break;
    }
    case SDL_CONTROLLERDEVICEADDED:
        connect(event.cdevice.which, input);
        break;
    case SDL_CONTROLLERDEVICEREMOVED:
        if (auto pad = _pads.find(event.cdevice.which); pad != _pads.end())
        {
            SDL_GameControllerClose(pad->second.Device);
            Controller& gone = *pad->second.Seen;
            _pads.erase(pad);
            input.Disconnect(gone);
        }
        break;
    case SDL_CONTROLLERAXISMOTION:
        if (auto pad = _pads.find(event.caxis.which); pad != _pads.end())
        {
            // The library's axes are in the same order as those of PadElement, but upright ones are positive downwards.
            const int axis = event.caxis.axis, across = axis / 2 * 2, up = across + 1;
            const float value = std::max(static_cast<float>(event.caxis.value) / 32767, -1.0f); // the lowest is -32768
            Controller& seen = *pad->second.Seen;
            if (axis >= SDL_CONTROLLER_AXIS_TRIGGERLEFT)
                return seen.Set(axis, withoutRest(value));
            float* sticks = pad->second.Sticks;
            sticks[axis] = axis == up ? -value : value;
            const Vector2 push = withoutRest(Vector2(sticks[across], sticks[up]));
            seen.Set(across, push.X), seen.Set(up, push.Y);
        }
        break;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
        if (auto pad = _pads.find(event.cbutton.which); pad != _pads.end())
            for (auto [button, element] : Buttons)
                if (button == event.cbutton.button)
                    pad->second.Seen->Set(static_cast<int>(element), event.cbutton.state);
        break;
    }
}

void Devices::Follow(Input& input)
{
    _hasSwitchedLayout = _layoutSwitch.Follow(_window);
    if (!std::exchange(_knowsTouchScreen, true))
        input.HasTouchScreen |= SDL_GetNumTouchDevices() > 0;
    const Vector2 heard = std::exchange(_mouseMovement, {});
    if (const std::optional<Vector2> way = _rawMouse.Take(); SDL_GetRelativeMouseMode() && !_isAway)
        input.MoveMouseBy(way.value_or(heard));
    if (int cursor = static_cast<int>(input.Cursor); cursor != _cursor)
    {
        _cursor = cursor;
        _cursorChangedAt = SDL_GetTicks64();
        SDL_SetRelativeMouseMode(input.Cursor == CursorMode::Locked ? SDL_TRUE : SDL_FALSE);
        SDL_ShowCursor(input.Cursor == CursorMode::Shown ? SDL_ENABLE : SDL_DISABLE);
    }
    if (input.WantsText != _wantsText)
    {
        _wantsText = input.WantsText;
        _wantsText ? SDL_StartTextInput() : SDL_StopTextInput();
    }
    // Letters that are typed right after a click belong to the field that it selects. At other times, an input method
    // must not get the keys.
    if (_framesAfterClick > 0 && !input.IsMouseHeld(0))
        --_framesAfterClick;
    SDL_EventState(SDL_TEXTINPUT, _wantsText || _framesAfterClick > 0 ? SDL_ENABLE : SDL_DISABLE);
}

} // namespace tarnwick
