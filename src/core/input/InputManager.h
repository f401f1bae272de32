#pragma once
#include "core/foundation/Singleton.h"
#include "core/input/GlyphTables.h"
#include "engine/input/Input.h"
#include "engine/ui/Selectable.h"

namespace tarnwick
{

class Interface;
class Sprite;

/// How the player operates the interface. Touch counts as the mouse.
enum class InterfaceInputMode
{
    KeyboardMouse = 0,
    Controller = 1
};

enum class KeyMode
{
    GeneralCommands = 0,
    EditingInputField = 1 ///< the player is typing, so hotkeys are off
};

/// Knows which device the player is using, and dispatches "InterfaceInputModeChanged" when that changes. Also manages
/// the element that a controller has selected, the cursor, and the player's key mappings.
class InputManager : public Singleton<InputManager>
{
public:
    /// The mouse counts as used if its movement differs from that of the last frame by more than this.
    static constexpr float MOUSE_MOVE_THRESHOLD = 0.2f;
    /// Sticks turn the view at the same speed at any frame rate: their look delta is multiplied by the frame time and
    /// this.
    static constexpr float NORMALIZE_CONTROLLER_LOOK_TO_FPS = 60;

    Ref<MappingStore> BindingDataStore;

    static void Describe(TypeOf<InputManager>& type);
    void Initialize() { _isInitialized = true; }
    /// Loads the player's saved mappings.
    void LoadControllerSettings();
    /// Earlier versions saved mappings in which nothing fired the ship's laser, or a control that also fired missiles.
    /// They get a free control for it. Everything else stays.
    void MigrateInputMappings();
    void ResetAllKeyBindings();
    bool HasMouseOrKeyboardBindingFor(const std::string& actionName) const;

    InterfaceInputMode GetInterfaceMode() const { return _interfaceInputMode; }
    bool IsControllerActive() const;
    /// True while something is open that needs a free mouse pointer.
    bool IsCursorEnabled() const { return _cursorEnabled; }
    void SetCursorEnabled(bool value);
    KeyMode GetKeyMode();
    bool HotKeysEnabled() { return GetKeyMode() == KeyMode::GeneralCommands; }
    static bool IsControlOrAppleDown();
    static bool IsAltKeyDown();
    static bool IsHoldingMultiSelectKey();
    bool GetButtonDown(const std::string& actionName) const;

    // Selects this element for the controller. It is remembered while the player uses another device. If it is null or
    // inactive, any other control is selected instead.
    void SetControllerSelectTarget(Object* selectObject);
    /// For elements that are still opening: selects after two frames, or after `delayTime` real seconds.
    void SetControllerSelectTargetDelayed(Object* selectObject);
    void SetControllerSelectTargetDelayedByTime(Object* selectObject, float delayTime);
    void UnselectControllerTarget();
    Object* GetCurrentControllerTarget() const { return _currentControllerTarget; }
    Object* GetControllerSelectTarget() const;
    Object* GetNativeControllerSelectTarget() const { return GetControllerSelectTarget(); }
    void FindSelectableObjectForController();
    void IfCurrentSelectedInactiveFindNew();
    /// Returns the element at which a movement in this direction would start; for downwards, the topmost one.
    Found<Selectable> FindFirstSelectableInDirection(const Vector3& direction) const;

    // For the device in use.
    float GetCurrentLookSensitivity() const;
    bool GetCurrentLookInvert() const;
    bool IsGyroInverted() const;
    float GetGyroSensitivity() const;

    // The picture of a button, or null.
    static std::string GuidIdentifierTuple(std::string_view joystickGuid, int elementIdentifierId);
    std::shared_ptr<Sprite> GetControllerIcon(std::string_view joystickGuid, int elementIdentifierId,
                                              AxisRange axisRange) const;
    std::shared_ptr<Sprite> GetKeyboardIcon(int keyCode) const;
    std::shared_ptr<Sprite> GetMouseIcon(int elementIdentifierId) const;

    void OnStarted() override;
    void OnFrame() override;

private:
    bool updateMode();
    void applyControllerTarget();
    void updateCursor();

    bool _cursorEnabled = false;
    KeyMode _keyMode = KeyMode::GeneralCommands;
    InterfaceInputMode _interfaceInputMode = InterfaceInputMode::KeyboardMouse;
    Ref<Object> _currentControllerTarget;
    double _keyboardMouseTime = 0, _gamepadTime = 0; // when each was last used
    bool _isInitialized = false;
    float _lastMouseY = 0, _lastMouseX = 0;
    std::map<std::string, ControllerIconEntry> _controllerButtonToIcons;
    std::map<int, KeyboardIconEntry> _keyboardKeysToIcons;
    std::map<int, MouseIconEntry> _mouseButtonsToIcons;
};

} // namespace tarnwick
