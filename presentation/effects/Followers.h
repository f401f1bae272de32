#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/Camera.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Holds its object at these angles in the world, however its parent turns.
class KeepRotation : public Component
{
public:
    Vector3 TargetEulerAngles;

    static void Describe(TypeOf<KeepRotation>& type);
    void OnFrame() override { Self().SetEuler(TargetEulerAngles); }
};

/// Points its object at the main camera, and stays with that one while it is active.
class FaceTowardsCamera : public Component
{
public:
    bool FlipDirection = false;

    static void Describe(TypeOf<FaceTowardsCamera>& type);
    void OnFrame() override;

private:
    Ref<Camera> _mainCamera;
};

/// Points its object at whichever camera is the main one.
class Billboard_LookAtCamera : public Component
{
public:
    bool Always_UpRight = false, Face_Backwards = false;

    static void Describe(TypeOf<Billboard_LookAtCamera>& type);
    void OnFrame() override;
};

/// Points its object, a jet, to where it has come from; downwards while it stands.
class RocketPositionDiffRotator : public Component
{
public:
    void OnStarted() override { _positionLastFrame = Position(); }
    void OnFrame() override;

private:
    Vector3 _positionLastFrame;
};

/// Keeps its object where another one is.
class SynchTransformPosition : public Component
{
public:
    Ref<Object> TransformToFollow;

    static void Describe(TypeOf<SynchTransformPosition>& type);
    void OnFrame() override;
};

/// Gives one camera the field of view of another.
class SynchCameraFieldOfView : public Component
{
public:
    Ref<Camera> OurCamera, TargetCamera;

    static void Describe(TypeOf<SynchCameraFieldOfView>& type);
    void OnFrame() override { OurCamera->FieldOfView = TargetCamera->FieldOfView; }
};

} // namespace tarnwick
