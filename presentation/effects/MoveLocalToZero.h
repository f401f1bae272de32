#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

/// Slides its object into the origin of its parent, calls back, and goes.
class MoveLocalToZero : public Component
{
public:
    void StartMoving(float totalTime, Callback<> completeCallback = {});
    /// The object keeps its rotation.
    void DisableUpdatingRotation() { _updateRotationDisabled = true; }
    /// Puts something below another parent and slides it there from where it is. Without time it is there at once, and
    /// nobody is called.
    static void Into(Object& object, Object& parent, float totalTime, bool updateRotation, Callback<> completeCallback);

    void OnFrame() override;

private:
    Vector3 _moveSpeed, _rotationSpeed;
    float _timeElapsed = 0, _totalTime = 0;
    Callback<> _completeCallback;
    bool _updateRotationDisabled = false;
};

} // namespace tarnwick
