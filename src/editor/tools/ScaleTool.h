#pragma once
#include "editor/tools/LevelEditorTool.h"

namespace tarnwick
{

class ScaleToolControlCube;
class ScaleToolLine;

/// A box around the selection. Its sides stretch a single object; the cube in its centre scales everything.
class ScaleTool : public LevelEditorTool
{
public:
    static constexpr float SmallestSize = 0.1f;

    std::vector<Ref<ScaleToolLine>> ScaleToolLines;
    std::vector<Ref<ScaleToolControlCube>> ControlCubes;
    std::shared_ptr<Material> MouseOverMaterial;
    /// Growth per unit that the pointer moves up or to the right.
    float UniformScaleMultiplier = 1;

    static void Describe(TypeOf<ScaleTool>& type);
    void OnCreated() override;

    void Show() override;
    void StartScaling(const Vector3& directionFromCenter);
    bool IsScaling() const { return _isScaling; }
    bool IsMouseOverTool() const;

protected:
    void drag() override;
    void stopToolDragging() override;
    void onToolDisabled() override { resetCubes(); }
    void synchPositionToSelectedItems() override;

private:
    struct Start
    {
        Ref<ObjectPlacedInLevel> Placed;
        Vector3 Scale, Position;
    };
    void resetCubes();
    DragPlane getPlaneForScaling() const;
    void pullSide(const Vector3& goal);
    void growAll(const Vector3& goal);

    bool _isScaling = false, _isUniformScale = false;
    /// The direction of the grabbed cube, in the box's own axes.
    Vector3 _localScaleDirectionFromCenter;
    Vector2 _draggingMouseOffset;
    /// A point on the side that does not move.
    Vector3 _oppositePoint;
    Vector3 _originalCenterOfAllObjects, _originalPoint;
    float _originalLength = 1;
    std::vector<Start> _starts;
};

/// A handle that keeps its size when the box grows.
class ScaleToolControlCube : public ToolHandle
{
public:
    Ref<tarnwick::ScaleTool> ScaleTool;

    static void Describe(TypeOf<ScaleToolControlCube>& type);
    void Initialize();
    void UpdateScale(const Vector3& parentScale);
    void Disable();
    void Enable();
    /// Each component is -1, 0 or 1. All are 0 for the cube in the centre.
    const Vector3& GetDirectionFromCenter() const { return _directionFromCenter; }
    void RefreshVisibility();

protected:
    bool isToolDragging() const override { return ScaleTool->IsScaling(); }
    const std::shared_ptr<Material>& highlight() const override { return ScaleTool->MouseOverMaterial; }
    void take() override { ScaleTool->StartScaling(_directionFromCenter); }

private:
    bool _isDisabled = false;
    Vector3 _targetScale, _directionFromCenter;
};

/// An edge that only grows in length when the box grows.
class ScaleToolLine : public Component
{
public:
    void Initialize();
    void UpdateScale(const Vector3& parentScale);

private:
    Vector3 _targetScale;
    int _length = -1; // the axis that is longer than the others, or -1
};

} // namespace tarnwick
