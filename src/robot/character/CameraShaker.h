#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Shakes the player's camera for a moment, even while the game is paused. Its glow has the colour of the human whose
/// mind looks through it.
class CameraShaker : public Component
{
public:
    /// `amount` is in units, and five times as many degrees. The shaking fades out over the duration.
    void ShakeCamera(float amount, float duration);

    void OnEnabled() override;
    void OnDisabled() override { _temporaryShakeStartTime = -1; }
    void OnFrame() override;

private:
    float _temporaryShakeAmount = 0, _temporaryShakeDuration = 0;
    /// Real time; -1 while it is not shaking.
    double _temporaryShakeStartTime = -1;
};

} // namespace tarnwick
