#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

class Character;
class FirstPersonMover;
class JoystickLib;
class MobileCtrLib;

/// Hands what the player does to the keys of the robot on its object, while it is enabled. Fingers, keyboard and mouse,
/// and controllers press the same buttons, and may all do so at once. While a menu wants the cursor, the keys are let
/// go.
class PlayerInputController : public Component
{
public:
    void OnStarted() override { initialize(); }
    void OnEnabled() override;
    void OnDisabled() override;
    // Each once a frame; see PlayerInputReader.
    void ReadKeys();
    void ReadLook();

private:
    void initialize();
    bool listens() const;
    void press(MobileCtrLib& controls);
    void steerShip(MobileCtrLib& controls, float sideways);

    Ref<Character> _character;
    /// The same robot, when it has legs.
    Ref<FirstPersonMover> _firstPersonMover;
    Ref<JoystickLib> _joystick;
    /// Whoever pressed a button to get here does not want it to count here too.
    double _timeToActivate = 0;
    bool _isInitialized = false;
};

} // namespace tarnwick
