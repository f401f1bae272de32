#pragma once
#include "engine/base/Vector.h"
#include "engine/input/InputPlayer.h"
#include "engine/input/MappingStore.h"
#include "engine/world/System.h"
#include <algorithm>
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <utility>

namespace tarnwick
{

enum class TouchPhase
{
    Began,
    Moved,
    Stationary,
    Ended,
    Cancelled
};

/// A finger on the screen. Touches that have ended or were cancelled remain in the list for one frame.
struct Touch
{
    int Finger = 0;
    TouchPhase Phase = TouchPhase::Began;
    /// In pixels from the upper left of the screen.
    Vector2 Position;
    /// Since the last frame.
    Vector2 Movement;
};

enum class CursorMode
{
    Shown,
    Hidden,
    Locked ///< hidden and held in place; only its movement is reported
};

/// A key that went down or repeats, or text that was typed.
struct Keystroke
{
    tarnwick::Key Key = tarnwick::Key::None;
    /// As UTF-8.
    std::string Text;
};

/// Something that the player has done. All changes wait in one queue, in the order in which they happened. Each frame
/// takes as many as it has room for: a press and its release get a frame each, so that no press is lost.
struct InputChange
{
    enum class Kind : uint8_t
    {
        Value,   ///< a button, stick or wheel has this value now
        Repeat,  ///< a key is still held
        Text,    ///< was typed
        Pointer, ///< the mouse is at this position
        Finger
    };
    Kind What = Kind::Value;
    /// Null for a finger.
    Controller* Device = nullptr;
    /// Of the device, or the number of the finger.
    int Element = 0;
    float Value = 0;
    TouchPhase Phase = TouchPhase::Began;
    Vector2 Position;
    std::string Text;
};

/// The content of a notification that a controller was connected or disconnected.
struct ControllerNotice
{
    std::string Name;
    int Id;
    ControllerKind Kind;
};

/// All input of the player, sampled once per frame; also works without a window. "Went down" and "went up" are true for
/// one frame. A frame may contain no tick or several, so code that runs in ticks must remember a press until a tick has
/// handled it. Window reports the input of the devices. Code can simulate input with the same calls, which take effect
/// in the next frame.
class Input : public System
{
public:
    Input();
    ~Input() override;

    // Keys.
    bool IsHeld(Key key) const { return _keyboard->IsHeld(static_cast<int>(key)); }
    bool WentDown(Key key) const { return _keyboard->WentDown(static_cast<int>(key)); }
    bool WentUp(Key key) const { return _keyboard->WentUp(static_cast<int>(key)); }
    /// True if the key went down, or repeats because it is held. Meant for editing text.
    bool WasStruck(Key key) const;
    bool AnyKeyWentDown() const { return _keyboard->ButtonThatWentDown() >= 0; }
    /// Keys to move with must lie under the fingers, whatever is printed on them. Returns the key that is in the place
    /// where American keyboards have this letter or digit: on a French one, Z for W.
    Key InPlaceOf(Key american) const;
    const KeyboardLayout& Layout() const { return _layout; }
    /// The usual controls stay in their places, and those that the player has chosen keep their keys. If the keyboard
    /// is still the same one, and has only been switched to another layout, all controls stay in their places.
    void SetLayout(KeyboardLayout layout, bool isSameKeyboard = false);
    /// Does the same with a map that was made for another layout.
    void FollowLayout(ControlMap& map, const KeyboardLayout& before, bool isSameKeyboard = false) const;
    Signal<> LayoutChanged;
    /// True while the player edits text. Phones then show their on-screen keyboard, and keys wait until TakeKeystroke
    /// is called.
    bool WantsText = false;
    /// For text fields: returns the next key that went down or repeats, or the next text, in the order in which they
    /// were typed. What is taken counts as pressed in this frame only, however often it was typed. What is not taken
    /// becomes ordinary input once nobody edits text any more.
    std::optional<Keystroke> TakeKeystroke();

    // Mouse. The buttons are 0 for left, 1 for right, 2 for middle. A finger also counts as the mouse with its left
    // button down.
    /// In pixels from the upper left corner of the window.
    Vector2 MousePosition() const { return _mousePosition; }
    /// In pixels since the last frame. Like the position, it is positive downwards. Also reported while the cursor is
    /// locked.
    Vector2 MouseMovement() const { return _mouseMovement; }
    float Wheel() const { return _mouse->Value(static_cast<int>(MouseElement::Wheel)); }
    bool IsMouseHeld(int button) const { return _mouse->IsHeld(mouseButton(button)); }
    bool MouseWentDown(int button) const { return _mouse->WentDown(mouseButton(button)); }
    bool MouseWentUp(int button) const { return _mouse->WentUp(mouseButton(button)); }
    CursorMode Cursor = CursorMode::Shown;

    // Touches.
    /// In the order in which the fingers were put down.
    const std::vector<Touch>& Touches() const { return _touches; }
    /// True while the player uses a touch screen: from the start if there is one, until a key or the mouse is used, and
    /// again once a finger comes down.
    bool HasTouchScreen = false;
    /// For on-screen controls on a device without a touch screen: the left mouse button acts as finger 0.
    bool MouseIsFinger = false;
    /// True if the left mouse button and a touch are the same input in this frame. Code that handles both must then
    /// ignore the mouse.
    bool MouseFollowsTouch() const { return _mouseFollowsTouch; }

    // Actions.
    /// Defined by the game's data; see data/input/Controls.json.
    std::vector<InputAction> Actions;
    const InputAction* FindAction(std::string_view name) const;
    const InputAction* FindAction(int id) const;
    /// Player 0, named "Player0": the player at this machine.
    InputPlayer& Player() { return *_players.front(); }
    const std::vector<std::unique_ptr<InputPlayer>>& Players() const { return _players; }
    InputPlayer& AddPlayer(std::string name);
    /// Set in the first frame. Until then, nothing is reported as pressed.
    bool IsReady() const { return _ready; }
    Signal<> Initialised;
    /// True if the player's last input came from a game controller. Prompts then show its buttons.
    bool IsControllerActive() const;

    // Controllers.
    Controller& Keyboard() { return *_keyboard; }
    Controller& Mouse() { return *_mouse; }
    const std::vector<std::unique_ptr<Controller>>& Controllers() const { return _controllers; }
    Controller* FindController(ControllerKind kind, int id) const;
    /// Assigns the controller to player 0, with the next free id of its kind.
    Controller& Connect(ControllerKind kind, std::string name, std::string hardware = {});
    void Disconnect(Controller& controller);
    Signal<const ControllerNotice&> Connected;
    /// Raised while the controller can still be found.
    Signal<const ControllerNotice&> Disconnecting;
    Signal<const ControllerNotice&> Disconnected;

    /// Where mappings are stored. Set by MappingStore::Load.
    Ref<MappingStore> Store;

    // Called by devices and tests. Takes effect in the next frame that has room for it; see InputChange.
    void SetKey(Key key, bool isDown) { _keyboard->Set(static_cast<int>(key), isDown); }
    void RepeatKey(Key key);
    void Type(std::string_view text);
    void SetMouseButton(int button, bool isDown) { _mouse->Set(mouseButton(button), isDown); }
    void MoveMouseTo(Vector2 position);
    void MoveMouseBy(Vector2 movement) { _mouseMoves += movement; }
    void TurnWheel(float steps) { _mouse->Set(static_cast<int>(MouseElement::Wheel), steps); }
    /// The phase is Began, Moved, Ended or Cancelled.
    void SetTouch(int finger, TouchPhase phase, Vector2 position);
    /// Called when the game loses the focus. Releases all buttons and cancels all touches.
    void Interrupt();

    void OnInput() override;

private:
    friend class Controller;
    friend class InputPlayer;
    static int mouseButton(int button) { return static_cast<int>(MouseElement::Left) + button; }
    auto touchOf(int finger) { return std::ranges::find(_touches, finger, &Touch::Finger); }
    void report(InputChange change) { _coming.push_back(std::move(change)); }
    void takeChanges();
    bool mustWait(const InputChange& change, const std::vector<InputChange>& waiting);
    void take(const InputChange& change);
    void takeTouch(const InputChange& change);
    void skipPresses();
    void joinMouseAndTouches();

    std::vector<std::unique_ptr<Controller>> _controllers;
    Controller* _keyboard;
    Controller* _mouse;
    KeyboardLayout _layout;
    std::vector<ElementMapping> _americanKeys; // the defaults
    std::vector<std::unique_ptr<InputPlayer>> _players;
    std::vector<ControlMap> _defaults;
    std::vector<Touch> _touches;
    std::vector<InputChange> _coming;
    std::deque<InputChange> _typed; // what a text field may take
    std::vector<int> _taken;        // the keys that it has taken in this frame
    std::vector<Key> _repeated;
    Vector2 _mousePosition, _mouseMovement, _mouseMoves;
    bool _hasClicked = false; // or tapped, in this frame
    int _mainFinger = -1;     // the finger that also acts as the mouse
    bool _mouseFollowsTouch = false;
    bool _mouseIsKnown = false;
    bool _mouseIsDownAsFinger = false;
    bool _ready = false;
};

} // namespace tarnwick
