/*
 * Works out on each frame whether the player is using a controller or the keyboard and mouse, and
 * keeps the cursor and the selected element in line with that. OnFrame notes when each side was
 * last used, updateMode compares the two times, and the result decides whether updateCursor or the
 * controller branch runs. _currentControllerTarget is the element to select, and
 * applyControllerTarget hands it to the Interface. OnFrame does nothing until Initialize has been
 * called. The look settings depend on the mode as well, while key mappings belong to the Input
 * players and are saved through BindingDataStore.
 */
#include "core/input/InputManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/TextInput.h"

namespace tarnwick
{

namespace
{
Input& input() { return App::Current().Get<Input>(); }

void loadDefaults(InputPlayer& player)
{
    // Custom controllers are not in this list, so a reset loads no defaults for them.
    for (ControllerKind kind : {ControllerKind::Joystick, ControllerKind::Keyboard, ControllerKind::Mouse})
        player.LoadDefaults(kind);
}

/// Returns the middle of the control's rectangle.
Vector3 placeOf(const Selectable& control)
{
    const Rectangle* element = control.Self().Find<Rectangle>();
    if (!element)
        return control.Position();
    const Rect area = element->Area();
    return element->ToCanvas().Point({area.X + area.Width / 2, area.Y + area.Height / 2, 0});
}
} // namespace

void InputManager::Describe(TypeOf<InputManager>& type)
{
    type.Field("BindingDataStore", &InputManager::BindingDataStore);
}

void InputManager::OnStarted()
{
    const Resources& resources = App::Current().Resources;
    // A missing table reads as an empty text and leaves its map empty, so lookups return null and
    // callers can show text instead.
    auto table = [&](const char* name)
    { return resources.Text(std::string("Data/ControllerIcons/") + name).value_or(""); };
    _controllerButtonToIcons = GlyphTables::ReadControllers(table("Controllers"));
    _keyboardKeysToIcons = GlyphTables::ReadKeyboard(table("Keyboard"));
    _mouseButtonsToIcons = GlyphTables::ReadMouse(table("Mouse"));
}

void InputManager::OnFrame()
{
    if (!_isInitialized)
        return;
    const Input& devices = input();
    const InputPlayer& player = input().Player();
    const float y = input().Mouse().Value(static_cast<int>(MouseElement::MoveY));
    const float x = input().Mouse().Value(static_cast<int>(MouseElement::MoveX));
    const bool mouseMoved = std::max(std::abs(_lastMouseX - x), std::abs(_lastMouseY - y)) > MOUSE_MOVE_THRESHOLD;
    _lastMouseX = x, _lastMouseY = y;
    const bool keyWentDown = player.Holds(input().Keyboard()) && devices.AnyKeyWentDown();
    if (mouseMoved || keyWentDown || devices.MouseWentDown(0) || devices.MouseWentDown(1) || devices.MouseWentDown(2))
        _keyboardMouseTime = Time().RealNow();
    // The time is renewed on each frame in which LastActive returns such a controller, so the
    // keyboard and mouse win only once it returns something else.
    if (const Controller* last = player.LastActive();
        last && (last->Kind == ControllerKind::Joystick || last->Kind == ControllerKind::Custom))
        _gamepadTime = Time().RealNow();

    const bool modeChanged = updateMode();
    // In keyboard and mouse mode the target is only remembered. The change back to the controller
    // selects it below.
    if (!IsControllerActive())
        return updateCursor();
    if (modeChanged)
        applyControllerTarget();
    if (_gamepadTime > 0 && !_cursorEnabled && !input().MouseIsFinger)
        input().Cursor = CursorMode::Locked; // so that no pointer from a menu stays over the fight
    if (_gamepadTime == 0 && _cursorEnabled)
        input().Cursor = CursorMode::Shown; // after a fight, the first click in the new scene would be lost otherwise
}

bool InputManager::updateMode()
{
    // The controller wins a tie. Without any input both times are 0, so the first frame after
    // Initialize already turns the initial KeyboardMouse into Controller and dispatches the event.
    const InterfaceInputMode mode =
        _gamepadTime >= _keyboardMouseTime ? InterfaceInputMode::Controller : InterfaceInputMode::KeyboardMouse;
    // The new mode is stored before the event goes out, so listeners that ask for it get the new
    // one.
    if (std::exchange(_interfaceInputMode, mode) == mode)
        return false;
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::InterfaceInputModeChanged);
    return true;
}

void InputManager::updateCursor()
{
    CursorMode& cursor = input().Cursor;
    const bool isShown = _cursorEnabled || input().MouseIsFinger;
    if (isShown == (cursor == CursorMode::Shown))
        return;
    cursor = isShown ? CursorMode::Shown : CursorMode::Locked;
    Interface* toolkit = App::Current().Find<Interface>();
    // Reached only when the cursor has just changed. A free pointer needs no selected element, but
    // a field that the player is typing in keeps its selection.
    if (_cursorEnabled && toolkit && GetKeyMode() != KeyMode::EditingInputField)
        toolkit->Select(nullptr);
}

bool InputManager::IsControllerActive() const
{
    // On a Switch build outside the editor this is true even while the mode is KeyboardMouse.
    return (GameVersionManager::IsSwitchBuild() && !GameVersionManager::IsEditorBuild()) ||
           _interfaceInputMode == InterfaceInputMode::Controller;
}

void InputManager::SetCursorEnabled(bool value)
{
    // Only the flag changes here; OnFrame adjusts the real cursor later. Setting the same value
    // again does nothing, so listeners get one event per change.
    if (std::exchange(_cursorEnabled, value) == value)
        return;
    if (!value) // the button press that closed the last panel must not reach the robot
        input().Player().MutePresses();
    GlobalEventManager::Instance()->Dispatch(value ? GlobalEvents::CursorEnabled : GlobalEvents::CursorDisabled);
}

KeyMode InputManager::GetKeyMode()
{
    const Object* selected = GetControllerSelectTarget();
    // The keys of this frame were typed into a field, even if one of them has ended that.
    const Interface* toolkit = App::Current().Find<Interface>();
    const bool isText =
        (toolkit && toolkit->TookKeys()) || (selected && (selected->Find<Label>() || selected->Find<TextInput>()));
    return _keyMode = isText ? KeyMode::EditingInputField : KeyMode::GeneralCommands;
}

bool InputManager::IsControlOrAppleDown()
{
    const Input& keys = input();
    return keys.IsHeld(Key::LeftControl) || keys.IsHeld(Key::RightControl) || keys.IsHeld(Key::LeftCommand) ||
           keys.IsHeld(Key::RightCommand);
}

bool InputManager::IsAltKeyDown() { return input().IsHeld(Key::LeftAlt); }

bool InputManager::IsHoldingMultiSelectKey()
{
    const Input& keys = input();
    return keys.IsHeld(Key::LeftCommand) || keys.IsHeld(Key::LeftControl) || keys.IsHeld(Key::LeftShift);
}

bool InputManager::GetButtonDown(const std::string& actionName) const { return input().Player().WentDown(actionName); }

// The element that the controller has selected.

Object* InputManager::GetControllerSelectTarget() const
{
    const Interface* toolkit = App::Current().Find<Interface>();
    return toolkit ? toolkit->Selected() : nullptr;
}

void InputManager::SetControllerSelectTarget(Object* selectObject)
{
    _currentControllerTarget = selectObject;
    if (IsControllerActive())
        applyControllerTarget();
}

void InputManager::SetControllerSelectTargetDelayed(Object* selectObject)
{
    _currentControllerTarget = selectObject;
    if (!IsControllerActive())
        return;
    // The lambda takes `self` as a parameter because a coroutine keeps its parameters, while
    // captures would be gone with the lambda. The target is read after the wait, so a call made
    // during these two frames decides what gets selected.
    auto wait = [](InputManager& self) -> Routine
    {
        co_await NextFrame();
        co_await NextFrame();
        self.applyControllerTarget();
    };
    Start(wait(*this));
}

void InputManager::SetControllerSelectTargetDelayedByTime(Object* selectObject, float delayTime)
{
    // Drops the old target first, so that it does not stay selected during the wait. Another
    // control may be selected meanwhile.
    UnselectControllerTarget();
    if (!IsControllerActive())
        return;
    auto wait = [](InputManager& self, Ref<Object> target, float delayTime) -> Routine
    {
        co_await RealSeconds(delayTime);
        self._currentControllerTarget = target;
        self.applyControllerTarget();
    };
    Start(wait(*this, selectObject, delayTime));
}

void InputManager::UnselectControllerTarget()
{
    if (!_currentControllerTarget)
        return;
    // Applying a null target starts a search, so a controller gets a substitute if there is one,
    // not an empty selection.
    _currentControllerTarget = nullptr;
    applyControllerTarget();
}

void InputManager::applyControllerTarget()
{
    // The search comes back here through SetControllerSelectTarget if a controller is active, this
    // time with the control it has found.
    if (!_currentControllerTarget || !_currentControllerTarget->IsActive())
        FindSelectableObjectForController();
    else if (Interface* toolkit = App::Current().Find<Interface>())
        toolkit->Select(_currentControllerTarget);
}

void InputManager::FindSelectableObjectForController()
{
    const Interface* toolkit = App::Current().Find<Interface>();
    if (!toolkit || toolkit->Selectables().empty())
    {
        if (_cursorEnabled && _gamepadTime > 0) // in a fight, or without a controller, nothing needs to be selected
            TheLog().Warning("There is no selectable objects on at this time on scene");
        return;
    }
    const std::vector<Selectable*>& all = toolkit->Selectables();
    const auto canRestOn = [](const Selectable* each) { return each->Navigation != NavigationMode::None; };
    // Prefers a control that is interactable. If there is none, a disabled one still gives the
    // controller a place to move from.
    auto best =
        std::ranges::find_if(all, [&](const Selectable* each) { return canRestOn(each) && each->IsInteractable(); });
    if (best == all.end())
        best = std::ranges::find_if(all, canRestOn);
    if (best != all.end())
        SetControllerSelectTarget(&(*best)->Self());
}

void InputManager::IfCurrentSelectedInactiveFindNew()
{
    // Checks what the Interface has really selected, which can differ from
    // _currentControllerTarget.
    const Object* selected = GetControllerSelectTarget();
    if (!selected || !selected->IsActive())
        FindSelectableObjectForController();
}

Found<Selectable> InputManager::FindFirstSelectableInDirection(const Vector3& direction) const
{
    // Looks at the controls from a point this far back, against the direction, and scores each
    // with ahead / distance², so the nearest to that point wins. For downwards, (0, -1, 0), a
    // control at Y 100 is 9,999,900 ahead and one at Y 50 is 9,999,950 ahead, so the upper one
    // scores higher. Sideways offsets hardly matter: 1000 units count like 0.1 units of depth.
    constexpr double farAway = 10'000'000;
    const Interface* toolkit = App::Current().Find<Interface>();
    const Vector3 way = direction.Unit();
    Selectable* best = nullptr;
    double bestScore = 0;
    for (Selectable* each : toolkit ? toolkit->Selectables() : std::vector<Selectable*>())
    {
        if (!each->Interactable || each->Navigation == NavigationMode::None)
            continue;
        const Vector3 place = placeOf(*each);
        // Uses doubles: from this far away, the elements are too close together for floats.
        const double x = place.X + way.X * farAway, y = place.Y + way.Y * farAway, z = place.Z + way.Z * farAway;
        const double ahead = way.X * x + way.Y * y + way.Z * z;
        const double score = ahead / (x * x + y * y + z * z);
        if (ahead > 0 && score > bestScore)
            best = each, bestScore = score;
    }
    // Null if there is no Interface or no control qualifies.
    return best;
}

// For the device in use.

float InputManager::GetCurrentLookSensitivity() const
{
    const SettingsManager& settings = *SettingsManager::Instance();
    return IsControllerActive() ? settings.GetControllerSensitivity() : settings.GetMouseSensitivity();
}

bool InputManager::GetCurrentLookInvert() const
{
    const SettingsManager& settings = *SettingsManager::Instance();
    return IsControllerActive() ? settings.GetInvertController() : settings.GetInvertMouse();
}

bool InputManager::IsGyroInverted() const { return SettingsManager::Instance()->IsGyroInverted(); }

float InputManager::GetGyroSensitivity() const
{
    // Outside controller mode the result is 0, whatever the setting says.
    return IsControllerActive() ? SettingsManager::Instance()->GetGyroSensitivity() : 0;
}

// Mappings.

void InputManager::LoadControllerSettings()
{
    if (BindingDataStore)
        BindingDataStore->Load();
}

void InputManager::MigrateInputMappings()
{
    if (GameVersionManager::IsConsoleBuild())
        return;
    bool hasChanged = false;
    // `|=` calls MapLostActions for every map, even after the first change. With `||` the
    // remaining maps would be skipped.
    for (const std::unique_ptr<InputPlayer>& player : input().Players())
        for (ControlMap& map : player->Maps)
            hasChanged |= player->MapLostActions(map);
    if (!hasChanged)
        return;
    if (BindingDataStore)
        BindingDataStore->Save();
    TheLog().Message("Nothing fired the ship's laser, or the same control did something else, too. It has a new one.");
}

void InputManager::ResetAllKeyBindings()
{
    // Must come before Save, or the store would write the old mappings.
    for (const std::unique_ptr<InputPlayer>& player : input().Players())
        loadDefaults(*player);
    if (BindingDataStore)
        BindingDataStore->Save();
}

bool InputManager::HasMouseOrKeyboardBindingFor(const std::string& actionName) const
{
    // An unknown action name counts as having no mapping.
    const InputAction* action = input().FindAction(actionName);
    const InputPlayer& player = input().Player();
    return action && (!player.MappingsOf(action->Id, input().Mouse()).empty() ||
                      !player.MappingsOf(action->Id, input().Keyboard()).empty());
}

// Pictures of buttons.

std::string InputManager::GuidIdentifierTuple(std::string_view joystickGuid, int elementIdentifierId)
{
    return GlyphTables::GuidIdentifierTuple(joystickGuid, elementIdentifierId);
}

namespace
{
template <class Map, class Key>
std::shared_ptr<Sprite> pictureIn(const Map& icons, const Key& key)
{
    auto icon = icons.find(key);
    return icon == icons.end() ? nullptr : App::Current().Resources.Load<Sprite>(icon->second.PathUnderResources);
}
} // namespace

std::shared_ptr<Sprite> InputManager::GetControllerIcon(std::string_view joystickGuid, int elementIdentifierId,
                                                        AxisRange) const
{
    // The axis range is ignored, so both ends of an axis share one picture.
    return pictureIn(_controllerButtonToIcons, GuidIdentifierTuple(joystickGuid, elementIdentifierId));
}

std::shared_ptr<Sprite> InputManager::GetKeyboardIcon(int keyCode) const
{
    return pictureIn(_keyboardKeysToIcons, keyCode);
}

std::shared_ptr<Sprite> InputManager::GetMouseIcon(int elementIdentifierId) const
{
    return pictureIn(_mouseButtonsToIcons, elementIdentifierId);
}

} // namespace tarnwick
