#pragma once
#include "editor/tools/LevelEditorTool.h"

namespace tarnwick
{

class RotationAxisWheel;

/// Rotates the selection around its centre, or the selected part of a robot around its joint.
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
    /// The pointer's angle around the axis, from -180 to 180. Empty if the pointer misses the plane of the wheel.
    std::optional<float> getMouseRotation() const;

    bool _isRotating = false;
    Vector3 _rotationAxis, _rotationPlaneRightDirection, _rotationPlaneForwardDirection;
    /// Stored at the start, because rotating may move the selection's centre and the handles with it.
    Vector3 _rotationCentre;
    float _lastMouseRotation = 0;
};

/// Rotates around its own y axis.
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
