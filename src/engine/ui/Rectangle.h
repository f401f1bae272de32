#pragma once
#include "engine/base/Bounds.h"
#include "engine/describe/TypeOf.h"
#include "engine/ui/LayoutMemory.h"
#include "engine/world/Callback.h"
#include "engine/world/Component.h"
#include <array>
#include <optional>

namespace tarnwick
{

class Canvas;

/// Makes its object an element of the interface: a rectangle that is placed relative to its parent's.
///
/// Anchors are points of the parent's rectangle, 0..1 from its lower left corner. If both anchors are equal, the
/// element has a fixed size. If they differ, the element stretches with the parent, and its size is what it has beyond
/// the anchors. The pivot is the point of the element that is placed, and around which it turns and scales. All lengths
/// are in units of the canvas, y up.
///
/// The layout is computed when it is read, so reads are correct after any change. The object's local position follows
/// the layout. Writing the local position directly (tweens, clips, SetPosition) moves the element too.
class Rectangle final : public Component
{
public:
    static void Describe(TypeOf<Rectangle>& type);

    Vector2 AnchorMin() const { return _anchorMin; }
    Vector2 AnchorMax() const { return _anchorMax; }
    void SetAnchors(Vector2 min, Vector2 max);
    void SetAnchor(Vector2 point) { SetAnchors(point, point); }
    Vector2 Pivot() const { return _pivot; }
    void SetPivot(Vector2 pivot);

    /// The pivot's position relative to the anchor. Directly on the canvas with anchor (0, 0), that is relative to the
    /// canvas's lower left corner.
    Vector2 AnchoredPosition() const;
    void SetAnchoredPosition(Vector2 position);
    /// How much larger the element is than the span between its anchors.
    Vector2 SizeBeyondAnchors() const { return _size; }
    void SetSizeBeyondAnchors(Vector2 size);

    /// The current size, no matter what determines it.
    float Width() const { return Size().X; }
    float Height() const { return Size().Y; }
    Vector2 Size() const;
    void SetWidth(float width) { setLength(0, width); }
    void SetHeight(float height) { setLength(1, height); }
    void SetSize(Vector2 size) { SetWidth(size.X), SetHeight(size.Y); }
    /// Stretches the element over its parent, with these distances from the parent's edges.
    void SetInsets(float left, float bottom, float right, float top);

    /// The element's own rectangle, relative to its pivot.
    Rect Area() const;
    /// The pivot's position in units of the canvas, from its lower left corner. It does not depend on the parent.
    Vector3 Position() const;
    void SetPosition(const Vector3& position);
    /// Transforms from the element's own units, relative to the pivot, to those of the canvas.
    const Matrix& ToCanvas() const;

    /// Converts a screen point to a position relative to the pivot. The point may be outside the element. Returns null
    /// while the element is on no canvas.
    std::optional<Vector2> FromScreen(Vector2 screenPoint) const;
    bool ContainsScreenPoint(Vector2 screenPoint) const;
    /// The smallest upright rectangle around the element, in pixels from the upper left corner of the screen. Meant for
    /// code that draws directly on the screen.
    Rect OnScreen() const;

    /// The size that the element requests: from its LayoutSize or, without one, from its text, picture or layout.
    /// Otherwise, it is the size that was set.
    float PreferredWidth() const { return preferred(0); }
    float PreferredHeight() const { return preferred(1); }

    /// The canvas that the element is on, or null.
    Found<Canvas> OnCanvas() const;
    /// Fades only what is drawn on this element; the elements below it are not affected. 0 hides it while the object
    /// stays active.
    float Alpha = 1;

    /// Raised when the width or height differs from the last frame.
    Signal<> SizeChanged;

private:
    friend class Canvas;
    friend class Interface;
    friend class LayoutGroup;
    friend class StackLayout;
    /// The layout along one axis: 0 is horizontal, 1 is vertical. The axes are computed separately, because heights
    /// depend on widths.
    struct Extent
    {
        float Place = 0; // of the pivot, relative to the parent's pivot
        float Length = 0;
        uint64_t Stamp = 0;
        bool Busy = false;
    };
    LayoutMemory& memory() const;
    const Extent& extent(int axis) const;
    void put(int axis, float place, float length) const;
    void setLength(int axis, float length);
    float preferred(int axis) const;
    float minimum(int axis) const;
    /// Ignores the anchors.
    float ownLength(int axis) const;
    const Rectangle* parent() const { return Self().Parent() ? Self().Parent()->Find<Rectangle>() : nullptr; }

    Vector2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f};
    mutable Vector2 _position;
    Vector2 _size{100, 100};
    mutable Vector2 _written; // the local position that the layout last gave to the object
    mutable Extent _extents[2];
    mutable LayoutMemory* _memory = nullptr;
    Vector2 _lastSize{-1, -1};
    float _lastScale = 1;
    double _scaledAt = 0;
};

} // namespace tarnwick
