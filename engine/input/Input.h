#pragma once
#include "engine/base/Vector.h"
#include "engine/input/InputPlayer.h"
#include "engine/input/MappingStore.h"
#include "engine/world/System.h"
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

/// A finger on the screen. Ended and cancelled ones show for one frame.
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
    Locked ///< hidden and held in place; only its movement counts
};

/// What a notice of a controller that comes or goes tells.
struct ControllerNotice
{
    std::string Name;
    int Id;
    ControllerKind Kind;
};

/// All that a player touches, sampled once a frame; without a window too. "Went down" and "went up" hold for one frame.
/// A frame may have no tick or three: whoever acts in ticks keeps a press until one has read it. Devices are fed by
/// Window; code feeds them by the same calls, which take effect in the next frame.
class Input : public System
{
public:
    Input();
    ~Input() override;

    // Keys.
    bool IsHeld(Key key) const { return _keyboard->IsHeld(static_cast<int>(key)); }
    bool WentDown(Key key) const { return _keyboard->WentDown(static_cast<int>(key)); }
    bool WentUp(Key key) const { return _keyboard->WentUp(static_cast<int>(key)); }
    /// Went down, or repeats because it is held: for editing text.
    bool WasStruck(Key key) const;
    bool AnyKeyWentDown() const { return _keyboard->ButtonThatWentDown() >= 0; }
    /// What was typed in this frame, as UTF-8.
    const std::string& Typed() const { return _typed; }
    /// Somebody edits text. A phone shows its keyboard meanwhile.
    bool WantsText = false;

    // Mouse. Buttons are 0 left, 1 right, 2 middle. A finger also counts as the mouse with its left button down.
    /// In pixels from the upper left of the window.
    Vector2 MousePosition() const { return _mousePosition; }
    /// In pixels since the last frame, down above zero like the position; also while the cursor is locked.
    Vector2 MouseMovement() const { return _mouseMovement; }
    float Wheel() const { return _mouse->Value(static_cast<int>(MouseElement::Wheel)); }
    bool IsMouseHeld(int button) const { return _mouse->IsHeld(mouseButton(button)); }
    bool MouseWentDown(int button) const { return _mouse->WentDown(mouseButton(button)); }
    bool MouseWentUp(int button) const { return _mouse->WentUp(mouseButton(button)); }
    CursorMode Cursor = CursorMode::Shown;

    // Touches.
    /// In the order in which they were put down.
    const std::vector<Touch>& Touches() const { return _touches; }
    /// Forgets them all; a finger that still lies on the screen counts again once it was lifted.
    void ClearTouches();
    bool HasTouchScreen = false;
    /// For on-screen controls where there is no touch screen: the left mouse button presses as finger 0.
    bool MouseIsFinger = false;
    /// The left mouse button is the same thing as a touch in this frame. Whoever handles both skips it then.
    bool MouseFollowsTouch() const { return _mouseFollowsTouch; }

    // Haptics.
    /// Shakes the phone, or the game controller that was used last. Strength in 0..1.
    void Rumble(float strength, float seconds);
    /// Turning speed of the device. Zero: nothing reads the sensor yet.
    Vector3 Gyro() const { return {}; }

    // Actions.
    /// What the game's data names; see data/input/Controls.json.
    std::vector<InputAction> Actions;
    const InputAction* FindAction(std::string_view name) const;
    const InputAction* FindAction(int id) const;
    /// Player 0, "Player0": the one at this machine.
    InputPlayer& Player() { return *_players.front(); }
    const std::vector<std::unique_ptr<InputPlayer>>& Players() const { return _players; }
    InputPlayer& AddPlayer(std::string name);
    InputPlayer* FindPlayer(std::string_view name) const;
    /// Set in the first frame; until then nothing reads as pressed.
    bool IsReady() const { return _ready; }
    Signal<> Initialised;
    /// The player's last input came from a game controller: prompts show its buttons.
    bool IsControllerActive() const;

    // Controllers.
    Controller& Keyboard() { return *_keyboard; }
    Controller& Mouse() { return *_mouse; }
    const std::vector<std::unique_ptr<Controller>>& Controllers() const { return _controllers; }
    Controller* FindController(ControllerKind kind, int id) const;
    /// Player 0 takes it. The next free id of its kind.
    Controller& Connect(ControllerKind kind, std::string name, std::string hardware = {});
    void Disconnect(Controller& controller);
    Signal<const ControllerNotice&> Connected;
    /// It can still be found.
    Signal<const ControllerNotice&> Disconnecting;
    Signal<const ControllerNotice&> Disconnected;

    /// Where mappings are kept; set by MappingStore::Load.
    Ref<MappingStore> Store;

    // What devices and tests say. It shows in the next frame; a press and its release in one go show in two.
    void SetKey(Key key, bool isDown) { _keyboard->Set(static_cast<int>(key), isDown); }
    void RepeatKey(Key key) { _repeating.push_back(key); }
    void Type(std::string_view text) { _typing += text; }
    void SetMouseButton(int button, bool isDown) { _mouseSteps.push_back({.Button = button, .IsDown = isDown}); }
    void MoveMouseTo(Vector2 position) { _mouseSteps.push_back({.Position = position}); }
    void MoveMouseBy(Vector2 movement) { _mouseMoves += movement; }
    void TurnWheel(float steps) { _mouse->Set(static_cast<int>(MouseElement::Wheel), steps); }
    /// Began, moved, ended or cancelled.
    void SetTouch(int finger, TouchPhase phase, Vector2 position);
    /// The game loses its focus: everything is let go, touches end as cancelled.
    void Interrupt();

    /// What is to shake; taken by whoever drives the devices.
    struct Shake
    {
        float Strength, Seconds;
    };
    std::optional<Shake> TakeShake() { return std::exchange(_shake, std::nullopt); }

    void OnInput() override;

private:
    friend class InputPlayer;
    struct TouchChange
    {
        int Finger;
        TouchPhase Phase;
        Vector2 Position;
    };
    /// In the order in which they came: a press counts where the pointer was.
    struct MouseStep
    {
        int Button = -1; ///< -1: it moved
        bool IsDown = false;
        Vector2 Position;
    };
    static int mouseButton(int button) { return static_cast<int>(MouseElement::Left) + button; }
    void advanceTouches();
    void advanceMouse();
    void takeMouseSteps();

    std::vector<std::unique_ptr<Controller>> _controllers;
    Controller* _keyboard;
    Controller* _mouse;
    std::vector<std::unique_ptr<InputPlayer>> _players;
    std::vector<ControlMap> _defaults;
    std::vector<Touch> _touches;
    std::vector<TouchChange> _touchChanges;
    std::vector<Key> _struck, _repeating;
    std::string _typed, _typing;
    Vector2 _mousePosition, _mouseMovement, _mouseMoves;
    std::vector<MouseStep> _mouseSteps;
    std::optional<Shake> _shake;
    int _mainFinger = -1; // the one that also is the mouse
    bool _mouseFollowsTouch = false;
    bool _mouseIsKnown = false;
    bool _mouseIsDownAsFinger = false;
    bool _ready = false;
};

} // namespace tarnwick
