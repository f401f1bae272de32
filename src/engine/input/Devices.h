#pragma once
#include "engine/base/Vector.h"
#include "engine/input/Controller.h"
#include "engine/input/LayoutSwitch.h"
#include "engine/input/RawMouse.h"
#include <map>

union SDL_Event;
struct SDL_Window;
struct _SDL_GameController;

namespace tarnwick
{

class Input;

/// Passes events of a window's devices to Input, and applies the settings of Input to the devices.
class Devices
{
public:
    explicit Devices(SDL_Window* window);
    ~Devices();

    void Hear(const SDL_Event& event, Input& input);
    /// Updates cursor and text input. Called once per frame, after all events.
    void Follow(Input& input);
    /// The present layout of the keyboard.
    static KeyboardLayout Layout();

private:
    void connect(int device, Input& input);
    int fingerOf(int64_t id);
    void hearKey(const SDL_Event& event, Input& input);

    struct Pad
    {
        _SDL_GameController* Device;
        Controller* Seen;
        float Sticks[4] = {}; // what was last heard of each axis
    };
    SDL_Window* _window;
    std::map<int, Pad> _pads;
    std::vector<int64_t> _fingers; // each at the index that is its number; 0 if free
    std::map<int, Key> _heldKeys;  // by their place
    LayoutSwitch _layoutSwitch;
    bool _hasSwitchedLayout = false; // SDL has yet to report it
    RawMouse _rawMouse;
    Vector2 _mouseMovement; // in this frame, while the cursor is locked
    bool _isAway = false;   // while another window has the focus
    bool _knowsTouchScreen = false;
    int _cursor = 0;
    uint64_t _cursorChangedAt = 0;
    bool _wantsText = false;
    int _framesAfterClick = 0; // how long the last click or tap may still select a text field
};

} // namespace tarnwick
