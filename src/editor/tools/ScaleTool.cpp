#include "editor/tools/ScaleTool.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "engine/render/Material.h"
#include "level/objects/ObjectPlacedInLevel.h"

namespace tarnwick
{

namespace
{
Vector3 divided(const Vector3& a, const Vector3& by) { return {a.X / by.X, a.Y / by.Y, a.Z / by.Z}; }
Vector3 sizeOf(const ObjectPlacedInLevel& placed)
{
    return Scale(placed.GetLocalBounds().Size(), placed.Self().LocalScale());
}
} // namespace

void ScaleTool::Describe(TypeOf<ScaleTool>& type)
{
    type.Base<LevelEditorTool>();
    type.Field("ScaleToolLines", &ScaleTool::ScaleToolLines);
    type.Field("ControlCubes", &ScaleTool::ControlCubes);
    type.Field("MouseOverMaterial", &ScaleTool::MouseOverMaterial);
    type.Field("UniformScaleMultiplier", &ScaleTool::UniformScaleMultiplier);
}

void ScaleToolControlCube::Describe(TypeOf<ScaleToolControlCube>& type)
{
    type.Field("ScaleTool", &ScaleToolControlCube::ScaleTool);
}

void ScaleTool::OnCreated()
{
    LevelEditorTool::OnCreated();
    LevelEditorToolManager::Instance()->OnScaleToolCreated(*this);
    for (ScaleToolLine* line : ScaleToolLines)
        line->Initialize();
    for (ScaleToolControlCube* cube : ControlCubes)
        cube->Initialize();
}

void ScaleTool::Show()
{
    LevelEditorTool::Show();
    resetCubes();
}

void ScaleTool::resetCubes()
{
    for (ScaleToolControlCube* cube : ControlCubes)
        cube->ResetMaterials();
}

bool ScaleTool::IsMouseOverTool() const
{
    return std::ranges::any_of(ControlCubes, [](const auto& cube) { return cube->IsMouseOverTool(); });
}

LevelEditorTool::DragPlane ScaleTool::getPlaneForScaling() const
{
    const Vector3 middle = selection().front()->GetCenterOfBoundsPosition();
    if (_isUniformScale)
        return {Camera::Main()->Forward(), middle};
    std::vector<Vector3> axes;
    const Vector3 own[] = {Right(), Up(), Forward()};
    for (int axis : {0, 1, 2})
        if (std::abs(_localScaleDirectionFromCenter[axis]) < 0.1f)
            axes.push_back(own[axis]);
    return {mostFacing(axes), middle};
}

void ScaleTool::StartScaling(const Vector3& directionFromCenter)
{
    if (IsPointerOverCanvas())
        return;
    _isScaling = true;
    _localScaleDirectionFromCenter = directionFromCenter;
    _isUniformScale = directionFromCenter.Length() < 0.1f;
    _starts.clear();
    if (selection().empty())
        return;
    const ObjectPlacedInLevel& first = *selection().front();
    const Vector3 handle =
        first.GetCenterOfBoundsPosition() + first.Rotation() * Scale(sizeOf(first), directionFromCenter) / 2;
    const Vector3 pixel = Camera::Main()->ToPixels(handle);
    _draggingMouseOffset = _isUniformScale ? Vector2() : Vector2(pixel.X, pixel.Y) - pointer();
    _oppositePoint = first.GetWorldPositionOfLocalPointOpposite(directionFromCenter);
    _originalCenterOfAllObjects =
        LevelEditorObjectPlacementManager::Instance()->CalculateSelectedObjectsBounds().Centre();
    _originalPoint = pointOn(getPlaneForScaling(), pointer()).value_or(handle);
    _originalLength = SmallestSize;
    for (ObjectPlacedInLevel* placed : selection())
    {
        _starts.push_back({placed, placed->Self().LocalScale(), placed->Position()});
        _originalLength = std::max(_originalLength, placed->GetCrossSectionWorldLength());
    }
}

void ScaleTool::drag()
{
    if (!_isScaling || selection().empty() || _starts.empty())
        return;
    if (const std::optional<Vector3> goal = pointOn(getPlaneForScaling(), pointer() + _draggingMouseOffset))
        _isUniformScale ? growAll(*goal) : pullSide(*goal);
}

void ScaleTool::pullSide(const Vector3& goal)
{
    changeSelected(
        [&](ObjectPlacedInLevel& placed)
        {
            const Vector3 reach = placed.Rotation().Inverse() * (goal - _oppositePoint);
            const Vector3 size = placed.GetLocalBounds().Size();
            Vector3 scale = placed.Self().LocalScale();
            for (int axis : {0, 1, 2})
                if (const float way = _localScaleDirectionFromCenter[axis]; way != 0 && size[axis] > 0)
                    scale[axis] = std::max(reach[axis] * way, SmallestSize) / size[axis];
            if (scale == placed.Self().LocalScale())
                return;
            placed.OnScaleAboutToChange();
            placed.Self().SetLocalScale(scale);
            placed.OnScaleChanged();
            const Vector3 slipped = placed.GetWorldPositionOfLocalPointOpposite(_localScaleDirectionFromCenter);
            moveTo(placed, placed.Position() + _oppositePoint - slipped);
        });
}

void ScaleTool::growAll(const Vector3& goal)
{
    const Camera& eye = *Camera::Main();
    const float way = Dot(goal - _originalPoint, eye.Right() + eye.Up()) * UniformScaleMultiplier;
    const float factor = std::max((_originalLength + way) / _originalLength, 0.02f);
    const bool areSeveral = _starts.size() > 1;
    changeSelected(
        [&](ObjectPlacedInLevel& placed)
        {
            const auto start = std::ranges::find(_starts, Ref(placed), &Start::Placed);
            if (start == _starts.end())
                return;
            placed.OnScaleAboutToChange();
            placed.Self().SetLocalScale(start->Scale * factor);
            placed.OnScaleChanged();
            if (areSeveral)
                moveTo(placed, _originalCenterOfAllObjects + (start->Position - _originalCenterOfAllObjects) * factor);
        });
}

void ScaleTool::stopToolDragging()
{
    if (std::exchange(_isScaling, false))
        resetCubes();
}

void ScaleTool::synchPositionToSelectedItems()
{
    LevelEditorTool::synchPositionToSelectedItems();
    const Objects& selected = selection();
    if (selected.empty())
        return;
    const bool isOne = selected.size() == 1;
    const Bounds box = LevelEditorObjectPlacementManager::Instance()->CalculateSelectedObjectsBounds();
    if (!isOne)
        standOver(box.Centre());
    const Vector3 size = isOne ? sizeOf(*selected.front()) : box.Size();
    const Vector3 scale = Max(size * (ToolCamera->HalfHeight / Camera::Main()->HalfHeight), Vector3::One() * 0.001f);
    Self().SetLocalScale(scale);
    for (ScaleToolLine* line : ScaleToolLines)
        line->UpdateScale(scale);
    for (ScaleToolControlCube* cube : ControlCubes)
    {
        cube->UpdateScale(scale);
        if (_isScaling)
            continue;
        // Several objects can only be scaled uniformly.
        isOne || cube->GetDirectionFromCenter() == Vector3() ? cube->Enable() : cube->Disable();
        cube->RefreshVisibility();
    }
}

// --- Parts ---

void ScaleToolControlCube::Initialize()
{
    _targetScale = Self().LocalScale();
    const Vector3 way = Self().LocalPosition().Unit();
    _directionFromCenter = {std::rint(way.X), std::rint(way.Y), std::rint(way.Z)};
}

void ScaleToolControlCube::UpdateScale(const Vector3& parentScale)
{
    // On small and flat objects, the cubes are beside the object. On its sides, they would cover the one in the centre.
    const Vector3 reach = Max(parentScale / 2, _targetScale * 2.7f);
    Self().SetLocalPosition(divided(Scale(_directionFromCenter, reach), parentScale));
    Self().SetLocalScale(divided(_targetScale, parentScale));
}

void ScaleToolControlCube::Disable()
{
    if (std::exchange(_isDisabled, true))
        return;
    ResetMaterials();
    Self().SetActive(false);
}

void ScaleToolControlCube::Enable()
{
    if (std::exchange(_isDisabled, false))
        Self().SetActive(true);
}

void ScaleToolControlCube::RefreshVisibility()
{
    if (!_isDisabled && _directionFromCenter != Vector3())
        hideIfSeenAlong(Position() - ScaleTool->Position());
}

void ScaleToolLine::Initialize()
{
    _targetScale = Self().LocalScale();
    for (int axis : {0, 1, 2})
        if (_targetScale[axis] > _targetScale[(axis + 1) % 3] && _targetScale[axis] > _targetScale[(axis + 2) % 3])
            _length = axis;
}

void ScaleToolLine::UpdateScale(const Vector3& parentScale)
{
    Vector3 scale = divided(_targetScale, parentScale);
    if (_length >= 0)
        scale[_length] = Self().LocalScale()[_length];
    Self().SetLocalScale(scale);
}

} // namespace tarnwick
