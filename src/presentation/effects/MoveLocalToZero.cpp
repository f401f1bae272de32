/*
 * Into attaches an object to its new parent and, if there is time to spend, adds a component that
 * moves it at constant speed. StartMoving turns the current local pose into speeds, which OnFrame
 * applies until the time is up. It then sets the exact origin, removes the component and calls
 * back.
 */
#include "presentation/effects/MoveLocalToZero.h"

namespace tarnwick
{

void MoveLocalToZero::StartMoving(float totalTime, Callback<> completeCallback)
{
    const Vector3 angles = Self().LocalEuler();
    _timeElapsed = 0;
    _totalTime = totalTime = std::max(totalTime, 0.001f); // without any time, it arrives in the next frame
    _completeCallback = std::move(completeCallback);
    _moveSpeed = Self().LocalPosition() * (-1 / totalTime);
    // DeltaAngle gives the shorter way, so 350 degrees turn on by 10 instead of back by 350.
    _rotationSpeed =
        Vector3(DeltaAngle(angles.X, 0), DeltaAngle(angles.Y, 0), DeltaAngle(angles.Z, 0)) * (1 / totalTime);
}

void MoveLocalToZero::Into(Object& object, Object& parent, float totalTime, bool updateRotation,
                           Callback<> completeCallback)
{
    // An earlier movement that has not finished would also change the position.
    for (MoveLocalToZero* earlier : object.All<MoveLocalToZero>())
        earlier->DestroyNow();
    // The parent must change first, since StartMoving reads the position relative to it.
    object.SetParent(&parent);
    if (totalTime > 0)
    {
        auto& move = object.Add<MoveLocalToZero>();
        move._updateRotationDisabled = !updateRotation;
        move.StartMoving(totalTime, std::move(completeCallback));
        return;
    }
    object.SetLocalPosition({});
    if (updateRotation)
        object.SetLocalRotation({});
}

void MoveLocalToZero::OnFrame()
{
    if (_totalTime <= 0)
        return; // not started
    const float delta = Time().Delta;
    _timeElapsed += delta;
    const bool isThere = _timeElapsed > _totalTime;
    Self().SetLocalPosition(isThere ? Vector3() : Self().LocalPosition() + _moveSpeed * delta);
    if (!_updateRotationDisabled)
        Self().SetLocalEuler(isThere ? Vector3() : Self().LocalEuler() + _rotationSpeed * delta);
    if (!isThere)
        return;
    // Marks the movement as finished before the callback runs, so a further frame would do
    // nothing.
    _totalTime = 0;
    Destroy();
    _completeCallback();
}

} // namespace tarnwick
