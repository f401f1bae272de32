#include "editor/tools/MoveToolArrows.h"
#include "engine/render/Material.h"
#include "level/objects/ObjectPlacedInLevel.h"

namespace tarnwick
{

void MoveToolArrows::Describe(TypeOf<MoveToolArrows>& type)
{
    type.Base<LevelEditorTool>();
    type.Field("MouseOverArrowMaterial", &MoveToolArrows::MouseOverArrowMaterial);
    type.Field("Arrows", &MoveToolArrows::Arrows);
}

void MoveToolArrow::Describe(TypeOf<MoveToolArrow>& type) { type.Field("MoveTool", &MoveToolArrow::MoveTool); }

void MoveToolArrow::TurnTowardsViewer()
{
    const Vector3 way = GetPointingDirection();
    if (std::abs(way.Y) < 0.5f && Dot(way, Camera::Main()->Forward()) > 0.1f)
        Self().SetLocalRotation(Self().LocalRotation() * Quaternion::AroundAxis(180, Vector3::Up()));
}

void MoveToolArrows::OnCreated()
{
    LevelEditorTool::OnCreated();
    LevelEditorToolManager::Instance()->OnMoveToolCreated(*this);
}

void MoveToolArrows::Show()
{
    LevelEditorTool::Show();
    synchPositionToSelectedItems();
    if (!_isDragging)
        resetArrows();
}

void MoveToolArrows::resetArrows()
{
    for (MoveToolArrow* arrow : Arrows)
        arrow->ResetMaterials();
}

bool MoveToolArrows::IsMouseOverTool() const
{
    return std::ranges::any_of(Arrows, [](const auto& arrow) { return arrow->IsMouseOverTool(); });
}

std::vector<Vector3> MoveToolArrows::GetNonSelectedMoveToolDirections() const
{
    std::vector<Vector3> directions;
    for (const MoveToolArrow* arrow : Arrows)
        if (!arrow->IsMouseOverTool())
            directions.push_back(arrow->GetPointingDirection());
    return directions;
}

void MoveToolArrows::StartDraggingInDirection(const Vector3& direction)
{
    if (IsPointerOverCanvas())
        return;
    _isDragging = true;
    _dragDirection = direction;
    if (selection().empty())
        return;
    const Vector3 place = Camera::Main()->ToPixels(selection().front()->GetGlobalMoveCenterPosition());
    _draggingMouseOffset = Vector2(place.X, place.Y) - pointer();
}

LevelEditorTool::DragPlane MoveToolArrows::getPlaneForDirectionalDragging(const ObjectPlacedInLevel& placed) const
{
    return {mostFacing(GetNonSelectedMoveToolDirections()), placed.GetGlobalMoveCenterPosition()};
}

void MoveToolArrows::drag()
{
    if (!_isDragging || selection().empty())
        return;
    const DragPlane plane = getPlaneForDirectionalDragging(*selection().front());
    const std::optional<Vector3> goal = pointOn(plane, pointer() + _draggingMouseOffset);
    if (!goal)
        return;
    const Vector3 way = Project(*goal - plane.Point, _dragDirection);
    if (way.Length() > 0.0001f)
        changeSelected([&](ObjectPlacedInLevel& placed) { moveTo(placed, placed.Position() + way); });
}

void MoveToolArrows::stopToolDragging()
{
    if (std::exchange(_isDragging, false))
        resetArrows();
}

void MoveToolArrows::synchPositionToSelectedItems()
{
    LevelEditorTool::synchPositionToSelectedItems();
    if (_isDragging)
        return;
    for (MoveToolArrow* arrow : Arrows)
    {
        arrow->TurnTowardsViewer();
        arrow->RefreshVisibility();
    }
}

} // namespace tarnwick
