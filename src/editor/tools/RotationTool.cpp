#include "editor/tools/RotationTool.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/render/Material.h"
#include "level/objects/ObjectPlacedInLevel.h"

namespace tarnwick
{

void RotationTool::Describe(TypeOf<RotationTool>& type)
{
    type.Base<LevelEditorTool>();
    type.Field("MouseOverMaterial", &RotationTool::MouseOverMaterial);
    type.Field("RotationWheels", &RotationTool::RotationWheels);
}

void RotationAxisWheel::Describe(TypeOf<RotationAxisWheel>& type)
{
    type.Field("RotationTool", &RotationAxisWheel::RotationTool);
}

void RotationTool::OnCreated()
{
    LevelEditorTool::OnCreated();
    LevelEditorToolManager::Instance()->OnRotationToolCreated(*this);
}

void RotationTool::resetWheels()
{
    for (RotationAxisWheel* wheel : RotationWheels)
        wheel->ResetMaterials();
}

bool RotationTool::IsMouseOverTool() const
{
    return std::ranges::any_of(RotationWheels, [](const auto& wheel) { return wheel->IsMouseOverTool(); });
}

void RotationTool::StartRotation(const Vector3& axis, const Vector3& rightDirection, const Vector3& forwardDirection)
{
    if (IsPointerOverCanvas())
        return;
    _isRotating = true;
    _rotationAxis = axis;
    _rotationPlaneRightDirection = rightDirection;
    _rotationPlaneForwardDirection = forwardDirection;
    if (!selection().empty())
        _rotationCentre = getAverageWorldPosition(selection());
    _lastMouseRotation = getMouseRotation().value_or(0);
}

std::optional<float> RotationTool::getMouseRotation() const
{
    const std::optional<Vector3> point = pointOn({_rotationAxis, _rotationCentre}, pointer());
    if (!point)
        return std::nullopt;
    const Vector3 arm = *point - _rotationCentre;
    const float angle = AngleBetween(_rotationPlaneRightDirection, arm);
    return Dot(arm, _rotationPlaneForwardDirection) > 0 ? -angle : angle;
}

void RotationTool::drag()
{
    const std::optional<float> angle = _isRotating && !selection().empty() ? getMouseRotation() : std::nullopt;
    if (!angle)
        return;
    const float turned = DeltaAngle(std::exchange(_lastMouseRotation, *angle), *angle);
    if (turned == 0)
        return;
    const Quaternion turn = Quaternion::AroundAxis(turned, _rotationAxis);
    const auto rotate = [&](ObjectPlacedInLevel& placed)
    {
        Object& turned = placed.GetSelectedChildOrRootTransform();
        placed.OnRotationAboutToChange();
        turned.SetRotation((turn * turned.Rotation()).Unit());
        placed.OnRotationChanged();
    };
    // Limbs can be posed even on robots that always face the lift.
    if (ObjectPlacedInLevel& first = *selection().front(); first.HasChildTransformSelected())
    {
        rotate(first);
        return DispatchEvent(GlobalEvents::LevelEditorItemMovedScaledOrRotated);
    }
    changeSelected(
        [&](ObjectPlacedInLevel& placed)
        {
            rotate(placed);
            // An object whose origin is the centre of rotation must not drift through rounding.
            const Vector3 moved = _rotationCentre + turn * (placed.Position() - _rotationCentre);
            if (Distance(moved, placed.Position()) > 0.0001f)
                moveTo(placed, moved);
        });
}

void RotationTool::stopToolDragging()
{
    if (std::exchange(_isRotating, false))
        resetWheels();
}

} // namespace tarnwick
