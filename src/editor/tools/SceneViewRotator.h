#pragma once
#include "editor/tools/LevelEditorTool.h"

namespace tarnwick
{

class LevelEditorCameraController;
class SceneViewRotatorSpoke;

/// Shows the world's axes in a corner of the view. Clicking one looks along it; Space looks along the nearest.
class SceneViewRotator : public Component
{
public:
    Ref<LevelEditorCameraController> CameraController;
    std::shared_ptr<Material> MouseOverSpokeMaterial;
    std::vector<Ref<SceneViewRotatorSpoke>> Spokes;

    static void Describe(TypeOf<SceneViewRotator>& type);
    bool IsMouseOverTool() const;

    void OnCreated() override;
    void OnFrame() override;
    void OnLateFrame() override { Self().SetRotation({}); }

private:
    bool _turnsOnRelease = false;
};

class SceneViewRotatorSpoke : public ToolHandle
{
public:
    Ref<SceneViewRotator> ViewRotator;
    /// The view that it switches to, in Euler angles. If there are several equivalent ones, the closest is used.
    Vector3 TargetRotation;
    std::vector<Vector3> TargetRotationAlternatives;

    static void Describe(TypeOf<SceneViewRotatorSpoke>& type);

protected:
    bool isToolDragging() const override { return false; }
    const std::shared_ptr<Material>& highlight() const override { return ViewRotator->MouseOverSpokeMaterial; }
    void take() override;
};

} // namespace tarnwick
