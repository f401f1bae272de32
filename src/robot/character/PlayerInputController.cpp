#include "robot/character/PlayerInputController.h"
#include "core/input/InputManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/render/Environment.h"
#include "engine/ui/Canvas.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/PlayerInputReader.h"
#include "ui/mobile/JoystickLib.h"
#include "ui/mobile/MobileCtrLib.h"
#include "ui/mobile/MobileTouchPadLib.h"

namespace tarnwick
{

namespace
{
/// A finger that moves this many pixels turns the view as far as ten pixels of a mouse, or a stick in a sixtieth of a
/// second.
constexpr float lookPerAxis = 5;
/// Factors for a stick near its centre and at its rim, for precise aim and still quick turns.
constexpr float gentleStick = 0.4f, fullStick = 1.3f;
/// A stick turns the view by at most this many seconds' worth per frame. Otherwise the view would jump after a stall.
constexpr float longestLook = 0.1f;

const InputPlayer& player() { return App::Current().Get<Input>().Player(); }

bool isCursorEnabled()
{
    const InputManager* devices = InputManager::Instance();
    return devices && devices->IsCursorEnabled();
}

/// State of a button on the screen, or of any other input for the same action.
int stateOf(const MobileCtrLib& controls, std::string_view action)
{
    if (const int touched = controls.StateOf(action); touched != ButtonState::None)
        return touched;
    return player().WentDown(action) ? ButtonState::Pressed
           : player().WentUp(action) ? ButtonState::Released
           : player().IsHeld(action) ? ButtonState::Held
                                     : ButtonState::None;
}
/// A press counts as held at once, because a long frame has further ticks after the one that sees the press.
bool isDown(int state) { return state == ButtonState::Held || state == ButtonState::Pressed; }
bool take(bool& flag, std::string_view action) { return std::exchange(flag, false) || player().WentDown(action); }
} // namespace

void PlayerInputController::initialize()
{
    if (std::exchange(_isInitialized, true))
        return;
    _character = Find<Character>();
    _firstPersonMover = Find<FirstPersonMover>();
    _timeToActivate = Time().Now + 0.5;
}

void PlayerInputController::OnEnabled()
{
    initialize();
    if (PlayerInputReader* reader = App::Current().Find<PlayerInputReader>())
        reader->Add(*this);
    if (Environment* environment = Environment::Current())
        environment->FogDensity = 0.003f;
    _joystick = App::Current().World.First<JoystickLib>();
    MobileCtrLib& controls = *MobileCtrLib::Instance();
    if (controls.CtrUI)
        controls.CtrUI->SetEnabled(true);
    if (controls.TsBtn && controls.NowMode == "Story Mode" && App::Current().Preferences.Int("ShowTsBtn") == 1)
        controls.TsBtn->SetActive(true);
}

void PlayerInputController::OnDisabled()
{
    if (PlayerInputReader* reader = App::Current().Find<PlayerInputReader>())
        reader->Remove(*this);
    const auto isAnother = [this](const PlayerInputController* one)
    { return one != this && one->IsActiveAndEnabled(); };
    if (const MobileCtrLib* controls = MobileCtrLib::Instance(); controls && controls->CtrUI)
        controls->CtrUI->SetEnabled(std::ranges::any_of(App::Current().World.All<PlayerInputController>(), isAnother));
    if (_character)
        _character->ResetInputKeys();
}

bool PlayerInputController::listens() const { return Time().Now >= _timeToActivate && !isCursorEnabled(); }

void PlayerInputController::ReadKeys()
{
    if (isCursorEnabled())
        _character->ResetInputKeys();
    if (!listens())
        return;
    MobileCtrLib& controls = *MobileCtrLib::Instance();
    auto axis = [](float touched, std::string_view action) { return touched != 0 ? touched : player().Axis(action); };
    const float sideways = axis(_joystick ? _joystick->Horizontal() : 0, "Move Sideways");
    _character->SetHorizontalMovement(sideways);
    _character->SetVerticalMovement(axis(_joystick ? _joystick->Vertical() : 0, "Move Forward"));
    press(controls);
    steerShip(controls, sideways);
}

void PlayerInputController::ReadLook()
{
    if (!listens())
        return;
    Vector2 movement = Vector2(player().Axis("Look Sideways"), player().Axis("Look Up"));
    if (App::Current().Get<Input>().IsControllerActive())
        movement = movement * Lerp(gentleStick, fullStick, movement.Length());
    movement = movement * lookPerAxis;
    if (const MobileTouchPadLib* pad = MobileTouchPadLib::Instance())
        movement += Vector2(pad->Horizontal(), pad->Vertical());
    if (const InputManager* devices = InputManager::Instance())
    {
        movement = movement * devices->GetCurrentLookSensitivity();
        if (devices->IsControllerActive())
            movement = movement *
                       (std::min(Time().UnscaledDelta, longestLook) * InputManager::NORMALIZE_CONTROLLER_LOOK_TO_FPS);
        if (devices->GetCurrentLookInvert())
            movement.Y = -movement.Y;
    }
    if (const SettingsManager* settings = SettingsManager::Instance(); settings && _firstPersonMover)
        movement.Y *= settings->GetVerticalLookFactor();
    _character->SetVerticalCursorMovement(movement.Y * _character->GetLookMultiplierVertical());
    _character->SetHorizontalCursorMovement(movement.X * _character->GetLookMultiplierHorizontal());
}

void PlayerInputController::press(MobileCtrLib& controls)
{
    const int attack = stateOf(controls, "Attack");
    const int secondAttack = stateOf(controls, "Second Attack");
    const int ability = stateOf(controls, "Ability");
    _character->SetAttackKeyHeld(isDown(attack));
    _character->SetSecondAttackKeyHeld(isDown(secondAttack));
    _character->SetUseAbilityButtonHeld(isDown(ability));
    const int quickMove = stateOf(controls, "Sprint");
    _character->SetJetPackKeyHeld(isDown(quickMove));
    _character->SetEmoteKeyHeld(stateOf(controls, "Emote") == ButtonState::Held);

    // These stay set until a command has read them.
    if (take(controls.isJump, "Jump"))
        _character->SetJumpKeyDown(true);
    if (controls.isQuickMove.WentDown() || quickMove == ButtonState::Pressed)
        _character->SetJetPackKeyDown(true);
    if (attack == ButtonState::Pressed)
        _character->SetAttackKeyDown(true);
    if (attack == ButtonState::Released)
        _character->SetAttackKeyUp(true);
    if (secondAttack == ButtonState::Pressed)
        _character->SetSecondAttackKeyDown(true);
    if (secondAttack == ButtonState::Released)
        _character->SetSecondAttackKeyUp(true);
    if (take(controls.isUse, "Use"))
        _character->SetUseKeyDown(true);
    if (ability == ButtonState::Pressed)
        _character->SetUseAbilityButtonDown(true);
    if (take(controls.isNextAbility, "Next Ability"))
        _character->SetNextAbilityButtonDown(true);
    if (take(controls.isTs, "Transfer"))
        _character->SetTransferConciousnessButtonDown(true);
    controls.isChangeWp |= player().WentDown("Next Weapon");
    if (controls.isChangeWp && !(_firstPersonMover && _firstPersonMover->IsWaitingToSwitchWeapon()))
    {
        controls.isChangeWp = false;
        _character->SetNextWeaponButtonDown(true);
    }
}

void PlayerInputController::steerShip(MobileCtrLib& controls, float sideways)
{
    const int laser = stateOf(controls, "Ship Fire Laser");
    int rocket = stateOf(controls, "Ability");
    if (rocket == ButtonState::None) // ships cannot kick
        rocket = stateOf(controls, "Second Attack");
    _character->SetShipRollLeftHeld(sideways == -1);
    _character->SetShipRollRightHeld(sideways == 1);
    _character->SetAttackShipLaserKeyHeld(isDown(laser));
    _character->SetAttackShipRocketKeyHeld(isDown(rocket));
    if (laser == ButtonState::Pressed)
        _character->SetAttackShipLaserKeyDown(true);
    if (laser == ButtonState::Released)
        _character->SetAttackShipLaserKeyUp(true);
    if (rocket == ButtonState::Pressed)
        _character->SetAttackShipRocketKeyDown(true);
    if (rocket == ButtonState::Released)
        _character->SetAttackShipRocketKeyUp(true);
}

} // namespace tarnwick
