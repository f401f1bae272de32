#pragma once
#include "editor/tools/LevelEditorTool.h"

namespace tarnwick
{

class RotationAxisWheel;

/// Turns the selection about its middle, or the selected part of a robot in its joint.
class RotationTool : public LevelEditorTool
{
public:
    std::shared_ptr<Material> MouseOverMaterial;
    std::vector<Ref<RotationAxisWheel>> RotationWheels;

    static void Describe(TypeOf<RotationTool>& type);
    void OnCreated() override;

    void StartRotation(const Vector3& axis, const Vector3& rightDirection, const Vector3& forwardDirection);
    bool IsRotating() const { return _isRotating; }
    bool IsMouseOverTool() const;

protected:
    void drag() override;
    void stopToolDragging() override;
    void onToolDisabled() override { resetWheels(); }

private:
    void resetWheels();
    /// Of the pointer round the axis, in -180..180; none where the pointer misses the wheel's plane.
    std::optional<float> getMouseRotation() const;

    bool _isRotating = false;
    Vector3 _rotationAxis, _rotationPlaneRightDirection, _rotationPlaneForwardDirection;
    /// What turns may move, and the gizmo with it.
    Vector3 _rotationCentre;
    float _lastMouseRotation = 0;
};

/// Round its own y.
class RotationAxisWheel : public ToolHandle
{
public:
    Ref<tarnwick::RotationTool> RotationTool;

    static void Describe(TypeOf<RotationAxisWheel>& type);

protected:
    bool isToolDragging() const override { return RotationTool->IsRotating(); }
    const std::shared_ptr<Material>& highlight() const override { return RotationTool->MouseOverMaterial; }
    void take() override { RotationTool->StartRotation(Up(), Right(), Forward()); }
};

} // namespace tarnwick
