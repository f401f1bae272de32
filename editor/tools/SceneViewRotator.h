#pragma once
#include "editor/tools/LevelEditorTool.h"

namespace tarnwick
{

class LevelEditorCameraController;
class SceneViewRotatorSpoke;

/// Shows the axes of the world in a corner of the view. A press on one looks along it; Space looks along the nearest.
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
};

class SceneViewRotatorSpoke : public ToolHandle
{
public:
    Ref<SceneViewRotator> ViewRotator;
    /// The view that it stands for, in Euler angles; or several that are as good.
    Vector3 TargetRotation;
    std::vector<Vector3> TargetRotationAlternatives;

    static void Describe(TypeOf<SceneViewRotatorSpoke>& type);

protected:
    bool isToolDragging() const override { return false; }
    const std::shared_ptr<Material>& highlight() const override { return ViewRotator->MouseOverSpokeMaterial; }
    void take() override;
};

} // namespace tarnwick
