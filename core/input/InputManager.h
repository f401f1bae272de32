#pragma once
#include "core/foundation/Singleton.h"
#include "core/input/GlyphTables.h"
#include "engine/input/Input.h"
#include "engine/ui/Selectable.h"

namespace tarnwick
{

class Interface;
class Sprite;

/// With what the player operates the interface. A finger counts as the mouse.
enum class InterfaceInputMode
{
    KeyboardMouse = 0,
    Controller = 1
};

enum class KeyMode
{
    GeneralCommands = 0,
    EditingInputField = 1 ///< somebody types: hot keys rest
};

/// Knows how the player operates the game at this moment, and says "InterfaceInputModeChanged" when that changes. Keeps
/// the element on which a controller rests, the cursor, and the player's mappings.
class InputManager : public Singleton<InputManager>
{
public:
    /// By how much a mouse must move, more or less than in the last frame, to count as used.
    static constexpr float MOUSE_MOVE_THRESHOLD = 0.2f;
    /// Sticks turn the view as fast at any rate of frames: their look deltas times the frame's length and this.
    static constexpr float NORMALIZE_CONTROLLER_LOOK_TO_FPS = 60;

    Ref<MappingStore> BindingDataStore;

    static void Describe(TypeOf<InputManager>& type);
    void Initialize() { _isInitialized = true; }
    /// Gives the player the mappings that he saved.
    void LoadControllerSettings();
    /// Mappings from before there were ships get the default for the ship's laser, and keep everything else.
    void MigrateInputMappings();
    void ResetAllKeyBindings();
    bool HasMouseOrKeyboardBindingFor(const std::string& actionName) const;

    InterfaceInputMode GetInterfaceMode() const { return _interfaceInputMode; }
    bool IsControllerActive() const;
    /// Something open wants a free pointer.
    bool IsCursorEnabled() const { return _cursorEnabled; }
    void SetCursorEnabled(bool value);
    KeyMode GetKeyMode();
    bool HotKeysEnabled() { return GetKeyMode() == KeyMode::GeneralCommands; }
    static bool IsControlOrAppleDown();
    static bool IsAltKeyDown();
    static bool IsHoldingMultiSelectKey();
    bool GetButtonDown(const std::string& actionName) const;

    // The element on which a controller rests. It is remembered while the player uses something else; when it is none,
    // or switched off, any other control takes its place.
    void SetControllerSelectTarget(Object* selectObject);
    /// For what is still opening: two frames later, or after so many real seconds.
    void SetControllerSelectTargetDelayed(Object* selectObject);
    void SetControllerSelectTargetDelayedByTime(Object* selectObject, float delayTime);
    void UnselectControllerTarget();
    Object* GetCurrentControllerTarget() const { return _currentControllerTarget; }
    Object* GetControllerSelectTarget() const;
    Object* GetNativeControllerSelectTarget() const { return GetControllerSelectTarget(); }
    void FindSelectableObjectForController();
    void IfCurrentSelectedInactiveFindNew();
    /// The first that one meets who comes from far away and goes that way: downwards it is the topmost.
    Found<Selectable> FindFirstSelectableInDirection(const Vector3& direction) const;

    // Of the device in use.
    float GetCurrentLookSensitivity() const;
    bool GetCurrentLookInvert() const;
    bool IsGyroInverted() const;
    float GetGyroSensitivity() const;

    // The picture of a button, or none.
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
    double _keyboardMouseTime = 0, _gamepadTime = 0; // of their last use
    bool _isInitialized = false;
    float _lastMouseY = 0, _lastMouseX = 0;
    std::map<std::string, ControllerIconEntry> _controllerButtonToIcons;
    std::map<int, KeyboardIconEntry> _keyboardKeysToIcons;
    std::map<int, MouseIconEntry> _mouseButtonsToIcons;
};

} // namespace tarnwick
