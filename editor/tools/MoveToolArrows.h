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
    /// In pixels, from the pointer to where the first object stands.
    Vector2 _draggingMouseOffset;
};

/// Points along its own -x.
class MoveToolArrow : public ToolHandle
{
public:
    Ref<MoveToolArrows> MoveTool;

    static void Describe(TypeOf<MoveToolArrow>& type);
    /// Along the ground: away from the viewer it would lie over the upright one.
    void TurnTowardsViewer();
    Vector3 GetPointingDirection() const { return -Right(); }
    void RefreshVisibility() { hideIfSeenAlong(GetPointingDirection()); }

protected:
    bool isToolDragging() const override { return MoveTool->IsDragging(); }
    const std::shared_ptr<Material>& highlight() const override { return MoveTool->MouseOverArrowMaterial; }
    void take() override { MoveTool->StartDraggingInDirection(GetPointingDirection()); }
};

} // namespace tarnwick
