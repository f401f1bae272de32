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

/// Knows the editor's active tool, and the handles of all tools.
class LevelEditorToolManager : public Singleton<LevelEditorToolManager>
{
public:
    LevelEditorToolType GetActiveToolType() const { return _toolType; }
    void SetActiveTool(LevelEditorToolType toolType);
    /// Also false while any of the tools does not exist yet.
    bool IsMouseOverAnyTool() const;
    /// True while something is being dragged.
    bool IsAnyToolActive() const;
    std::vector<Vector3> GetNonSelectedMoveToolDirections() const;
    /// Ends the drag and restores everything to its state before the drag.
    void CancelDrag();

    void OnMoveToolCreated(MoveToolArrows& moveTool);
    void OnSceneViewRotatorCreated(SceneViewRotator& sceneViewRotator);
    void OnScaleToolCreated(ScaleTool& scaleTool);
    void OnRotationToolCreated(RotationTool& rotationTool);
    void OnSelectToolCreated(SelectTool& selectTool);
    /// Called in each frame after the editor's camera has moved. Shows the handles of the active tool, applies their
    /// drags, and keeps them at the selection.
    void RefreshTools();

    void OnStarted() override;
    void OnFrame() override;
    void OnLateFrame() override;

private:
    /// The state of an object that may be dragged, or of its selected part.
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
    /// The state when the mouse button was pressed.
    std::vector<Held> _held;
};

} // namespace tarnwick
