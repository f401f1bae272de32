#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

class Character;
class FirstPersonMover;
class JoystickLib;
class MobileCtrLib;

/// While enabled, passes the player's input to the keys of the robot on its object. Touch, keyboard, mouse and
/// controllers press the same buttons, and can be used at the same time. While a menu needs the cursor, all keys are
/// released.
class PlayerInputController : public Component
{
public:
    void OnStarted() override { initialize(); }
    void OnEnabled() override;
    void OnDisabled() override;
    // Both are called once per frame; see PlayerInputReader.
    void ReadKeys();
    void ReadLook();

private:
    void initialize();
    bool listens() const;
    void press(MobileCtrLib& controls);
    void steerShip(MobileCtrLib& controls, float sideways);

    Ref<Character> _character;
    /// The same robot if it has legs, otherwise null.
    Ref<FirstPersonMover> _firstPersonMover;
    Ref<JoystickLib> _joystick;
    /// Ignores input until then, so that the button press that led here does not count here too.
    double _timeToActivate = 0;
    bool _isInitialized = false;
};

} // namespace tarnwick
