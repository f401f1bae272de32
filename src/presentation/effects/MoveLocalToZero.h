#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

/// Moves its object to the origin of its parent, calls back, and then removes itself.
class MoveLocalToZero : public Component
{
public:
    void StartMoving(float totalTime, Callback<> completeCallback = {});
    /// Keeps the object's rotation unchanged.
    void DisableUpdatingRotation() { _updateRotationDisabled = true; }
    /// Moves an object below another parent, from its current position to the parent's origin. If `totalTime` is 0, it
    /// arrives at once and the callback is not called.
    static void Into(Object& object, Object& parent, float totalTime, bool updateRotation, Callback<> completeCallback);

    void OnFrame() override;

private:
    Vector3 _moveSpeed, _rotationSpeed;
    float _timeElapsed = 0, _totalTime = 0;
    Callback<> _completeCallback;
    bool _updateRotationDisabled = false;
};

} // namespace tarnwick
