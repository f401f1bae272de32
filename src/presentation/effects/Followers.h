#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/Camera.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Keeps its object at these angles in the world, however its parent rotates.
class KeepRotation : public Component
{
public:
    Vector3 TargetEulerAngles;

    static void Describe(TypeOf<KeepRotation>& type);
    void OnFrame() override { Self().SetEuler(TargetEulerAngles); }
};

/// Turns its object towards the camera that is the main one when the object becomes active.
class FaceTowardsCamera : public Component
{
public:
    bool FlipDirection = false;

    static void Describe(TypeOf<FaceTowardsCamera>& type);
    void OnFrame() override;

private:
    Ref<Camera> _mainCamera;
};

/// Turns its object towards the current main camera.
class Billboard_LookAtCamera : public Component
{
public:
    bool Always_UpRight = false, Face_Backwards = false;

    static void Describe(TypeOf<Billboard_LookAtCamera>& type);
    void OnFrame() override;
};

/// Turns its object, a jet, towards where it has come from, or downwards if it does not move.
class RocketPositionDiffRotator : public Component
{
public:
    void OnStarted() override { _positionLastFrame = Position(); }
    void OnFrame() override;

private:
    Vector3 _positionLastFrame;
};

/// Keeps its object at the position of another one.
class SynchTransformPosition : public Component
{
public:
    Ref<Object> TransformToFollow;

    static void Describe(TypeOf<SynchTransformPosition>& type);
    void OnFrame() override;
};

/// Copies the field of view of one camera to another.
class SynchCameraFieldOfView : public Component
{
public:
    Ref<Camera> OurCamera, TargetCamera;

    static void Describe(TypeOf<SynchCameraFieldOfView>& type);
    void OnFrame() override { OurCamera->FieldOfView = TargetCamera->FieldOfView; }
};

} // namespace tarnwick
