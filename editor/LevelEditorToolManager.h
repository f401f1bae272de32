#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class LevelEditorTool;
class MoveToolArrows;
class RotationTool;
class SceneViewRotator;
class ScaleTool;
class SelectTool;

enum class LevelEditorToolType : int
{
    DragFreely,
    Move,
    Scale,
    Rotate,
    Select
};

/// Knows the tool that the editor's pointer is, and the handles of each.
class LevelEditorToolManager : public Singleton<LevelEditorToolManager>
{
public:
    LevelEditorToolType GetActiveToolType() const { return _toolType; }
    void SetActiveTool(LevelEditorToolType toolType);
    /// False as well as long as a tool is missing.
    bool IsMouseOverAnyTool() const;
    /// Something is being dragged.
    bool IsAnyToolActive() const;
    std::vector<Vector3> GetNonSelectedMoveToolDirections() const;

    void OnMoveToolCreated(MoveToolArrows& moveTool);
    void OnSceneViewRotatorCreated(SceneViewRotator& sceneViewRotator);
    void OnScaleToolCreated(ScaleTool& scaleTool);
    void OnRotationToolCreated(RotationTool& rotationTool);
    void OnSelectToolCreated(SelectTool& selectTool);
    /// In each frame, when the editor's camera has found its place: shows the active tool's handles, drags by them, and
    /// keeps them over the selection.
    void RefreshTools();

    void OnStarted() override;
    void OnFrame() override;

private:
    std::vector<LevelEditorTool*> tools() const;
    void onSceneDraggingStopped();

    LevelEditorToolType _toolType = LevelEditorToolType::DragFreely;
    Ref<MoveToolArrows> _moveTool;
    Ref<SceneViewRotator> _sceneViewRotator;
    Ref<ScaleTool> _scaleTool;
    Ref<RotationTool> _rotationTool;
    Ref<SelectTool> _selectTool;
};

} // namespace tarnwick
