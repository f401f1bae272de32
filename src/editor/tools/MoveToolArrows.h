#pragma once
#include "editor/tools/LevelEditorTool.h"

namespace tarnwick
{

class MoveToolArrow;

/// Moves the selection along an axis.
class MoveToolArrows : public LevelEditorTool
{
public:
    std::shared_ptr<Material> MouseOverArrowMaterial;
    std::vector<Ref<MoveToolArrow>> Arrows;

    static void Describe(TypeOf<MoveToolArrows>& type);
    void OnCreated() override;

    void Show() override;
    void StartDraggingInDirection(const Vector3& direction);
    bool IsDragging() const { return _isDragging; }
    const Vector3& GetDragDirection() const { return _dragDirection; }
    bool IsMouseOverTool() const;
    std::vector<Vector3> GetNonSelectedMoveToolDirections() const;

protected:
    void drag() override;
    void stopToolDragging() override;
    void onToolDisabled() override { resetArrows(); }
    void synchPositionToSelectedItems() override;

private:
    void resetArrows();
    DragPlane getPlaneForDirectionalDragging(const ObjectPlacedInLevel& placed) const;

    bool _isDragging = false;
    Vector3 _dragDirection;
    /// Offset in pixels from the pointer to the first object.
    Vector2 _draggingMouseOffset;
};

/// Points along its own negative x axis.
class MoveToolArrow : public ToolHandle
{
public:
    Ref<MoveToolArrows> MoveTool;

    static void Describe(TypeOf<MoveToolArrow>& type);
    /// For arrows along the ground. Pointing away from the viewer, such an arrow would overlap the upright one.
    void TurnTowardsViewer();
    Vector3 GetPointingDirection() const { return -Right(); }
    void RefreshVisibility() { hideIfSeenAlong(GetPointingDirection()); }

protected:
    bool isToolDragging() const override { return MoveTool->IsDragging(); }
    const std::shared_ptr<Material>& highlight() const override { return MoveTool->MouseOverArrowMaterial; }
    void take() override { MoveTool->StartDraggingInDirection(GetPointingDirection()); }
};

} // namespace tarnwick
