#pragma once
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

/// Prevents players from winning against each other by spinning. If a weapon has turned too far in one swing, body and
/// torso keep their direction until the swing is over.
class SpinLimit : public Faculty
{
public:
    using Faculty::Faculty;

    // Records look input. Only called for first executions.
    void NoteTurn(float turn, float seconds);
    void NoteTilt(float verticalLook, float turn);
    /// Starts or ends the hold. The robot must have a torso.
    void Update(float targetTilt, bool isFirstExecution);

    bool IsHolding() const { return _isHolding; }
    /// True for a moment after the hold has ended. The jetpack cannot start during that time.
    bool HasJustLetGo() const;
    float GetHeldTilt() const { return _heldTilt; }
    void HoldModel();
    /// Turns the torso to where it is held, or on its way back from there.
    void HoldTorso(Object& torso);

    void Listen(FirstPersonMoverState& state) override;

private:
    void onIsHoldingChanged();
    void onHeldTorsoYawChanged();

    bool _isHolding = false;
    float _heldModelYaw = 0, _heldTorsoYaw = 0, _heldTilt = 0;
    double _timeLetGo = 0;
    // For the current swing.
    float _turned = 0, _tilted = 0;
    bool _turnedPositively = false, _tiltedPositively = false;
    bool _hasChangedDirection = false;
};

} // namespace tarnwick
