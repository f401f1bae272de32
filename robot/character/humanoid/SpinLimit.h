#pragma once
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

/// Among players nobody wins by spinning: when a weapon has turned too far in one swing, body and torso hold their
/// direction until the swing is over.
class SpinLimit : public Faculty
{
public:
    using Faculty::Faculty;

    // What its driver does in first executions.
    void NoteTurn(float turn, float seconds);
    void NoteTilt(float verticalLook, float turn);
    /// Takes hold, or lets go. The robot has a torso.
    void Update(float targetTilt, bool isFirstExecution);

    bool IsHolding() const { return _isHolding; }
    /// A moment ago: the jetpack rests so long.
    bool HasJustLetGo() const;
    float GetHeldTilt() const { return _heldTilt; }
    void HoldModel();
    /// Where it is held, or on its way back from there.
    void HoldTorso(Object& torso);

    void Listen(FirstPersonMoverState& state) override;

private:
    void onIsHoldingChanged();
    void onHeldTorsoYawChanged();

    bool _isHolding = false;
    float _heldModelYaw = 0, _heldTorsoYaw = 0, _heldTilt = 0;
    double _timeLetGo = 0;
    // Of the present swing.
    float _turned = 0, _tilted = 0;
    bool _turnedPositively = false, _tiltedPositively = false;
    bool _hasChangedDirection = false;
};

} // namespace tarnwick
