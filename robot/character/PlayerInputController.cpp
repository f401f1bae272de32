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
/// So many pixels of a finger turn the view as far as ten pixels of a mouse, or as a stick in a sixtieth of a second.
constexpr float lookPerAxis = 5;
/// What a stick's push counts, near its middle and at its rim: fine aim, and yet a quick turn.
constexpr float gentleStick = 0.4f, fullStick = 1.3f;
/// Up and down count less than to the sides, unless the player wants them equal.
constexpr float lookRatio = 4 / 1.4f;
/// A stick turns the view for no longer than this in one frame: after a stall it would be a jump.
constexpr float longestLook = 0.1f;

const InputPlayer& player() { return App::Current().Get<Input>().Player(); }

bool isCursorEnabled()
{
    const InputManager* devices = InputManager::Instance();
    return devices && devices->IsCursorEnabled();
}

/// Of a button on the screen, or of whatever else does the same.
int stateOf(int touched, std::string_view action)
{
    if (touched != ButtonState::None)
        return touched;
    return player().WentDown(action) ? ButtonState::Pressed
           : player().WentUp(action) ? ButtonState::Released
           : player().IsHeld(action) ? ButtonState::Held
                                     : ButtonState::None;
}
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
    if (const SettingsManager* settings = SettingsManager::Instance(); settings && settings->GetEqualLookRatio())
        movement.Y *= lookRatio;
    _character->SetVerticalCursorMovement(movement.Y * _character->GetLookMultiplierVertical());
    _character->SetHorizontalCursorMovement(movement.X * _character->GetLookMultiplierHorizontal());
}

void PlayerInputController::press(MobileCtrLib& controls)
{
    const int attack = stateOf(controls.isAttack, "Attack");
    const int secondAttack = stateOf(controls.IsTAttack, "Second Attack");
    const int ability = stateOf(controls.IsFAttack, "Ability");
    _character->SetAttackKeyHeld(attack == ButtonState::Held);
    _character->SetSecondAttackKeyHeld(secondAttack == ButtonState::Held);
    _character->SetUseAbilityButtonHeld(ability == ButtonState::Held);
    const int quickMove = stateOf(controls.isQuickMove, "Sprint");
    _character->SetJetPackKeyHeld(quickMove == ButtonState::Held || quickMove == ButtonState::Pressed);
    _character->SetEmoteKeyHeld(stateOf(controls.isEmote, "Emote") == ButtonState::Held);

    // These stay set until a command has seen them.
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
    controls.ShowNextAbilityBtn(_firstPersonMover && _firstPersonMover->HasSeveralAbilities());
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
    const int laser = stateOf(controls.isAttack, "Ship Fire Laser");
    int rocket = stateOf(controls.IsFAttack, "Ability");
    if (rocket == ButtonState::None) // nobody kicks in a ship
        rocket = stateOf(controls.IsTAttack, "Second Attack");
    _character->SetShipRollLeftHeld(sideways == -1);
    _character->SetShipRollRightHeld(sideways == 1);
    _character->SetAttackShipLaserKeyHeld(laser == ButtonState::Held);
    _character->SetAttackShipRocketKeyHeld(rocket == ButtonState::Held);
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
