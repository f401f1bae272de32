#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class LevelEditorTool;
class MoveToolArrows;
class ObjectPlacedInLevel;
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
    /// Ends it, and puts all back to where it was.
    void CancelDrag();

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
    void OnLateFrame() override;

private:
    /// What may be dragged: an object, or the part of it that is selected.
    struct Held
    {
        Ref<ObjectPlacedInLevel> Placed;
        Ref<Object> Part;
        Vector3 Position;
        Quaternion Rotation;
        Vector3 Scale;
    };

    std::vector<LevelEditorTool*> tools() const;
    void onSceneDraggingStopped();

    LevelEditorToolType _toolType = LevelEditorToolType::DragFreely;
    Ref<MoveToolArrows> _moveTool;
    Ref<SceneViewRotator> _sceneViewRotator;
    Ref<ScaleTool> _scaleTool;
    Ref<RotationTool> _rotationTool;
    Ref<SelectTool> _selectTool;
    /// As it was when the button went down.
    std::vector<Held> _held;
};

} // namespace tarnwick
