#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Rectangle;

/// Makes its element as high as the tallest of some others.
class LayoutCopyBiggestHeight : public Component
{
public:
    /// Added to the height.
    float offset = 0;
    std::vector<Ref<Rectangle>> rectSources;

    static void Describe(TypeOf<LayoutCopyBiggestHeight>& type);

    void Resize();

    void OnCreated() override;
    void OnStarted() override { Resize(); }
    void OnEnabled() override { Start(resizeAtEndOfFrame()); }

private:
    Routine resizeAtEndOfFrame();
};

/// Keeps its object's size in the world along some axes, regardless of the parent's scale.
class DivideScaleByParent : public Component
{
public:
    Ref<Object> ParentTransform;
    bool MatchX = false, MatchY = false, MatchZ = false;

    static void Describe(TypeOf<DivideScaleByParent>& type);

    void OnFrame() override;

private:
    Vector3 _lastParentScale;
};

/// Hides details of a placed object that is stretched too much.
class DisableForScaleRatios : public Component
{
public:
    /// The ratio between two sides.
    float RatioToDisable = 10;
    std::vector<Ref<Object>> ObjectsToDisable;

    static void Describe(TypeOf<DisableForScaleRatios>& type);

    void OnStarted() override;
    /// Checks once a second, and only in the editor.
    void OnFrame() override;

private:
    void refreshVisibility();

    double _timeLastChecked = 0;
};

} // namespace tarnwick
