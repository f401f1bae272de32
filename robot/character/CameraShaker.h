#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Shakes the player's camera for a moment, also while the game stands still. Its glow has the colour of the human
/// whose mind looks through it.
class CameraShaker : public Component
{
public:
    /// By so many units, and five times as many degrees; it calms down over the time.
    void ShakeCamera(float amount, float duration);

    void OnEnabled() override;
    void OnDisabled() override { _temporaryShakeStartTime = -1; }
    void OnFrame() override;

private:
    float _temporaryShakeAmount = 0, _temporaryShakeDuration = 0;
    /// Real time; -1 while nothing shakes.
    double _temporaryShakeStartTime = -1;
};

} // namespace tarnwick
