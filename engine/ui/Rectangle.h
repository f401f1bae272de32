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

/// Makes its object an element of the interface: a rectangle that hangs on its parent's.
///
/// Anchors are points of the parent's rectangle, 0..1 from its lower left corner. Where both are the same, the element
/// has a size of its own; where they differ, it stretches with the parent, and its size is what it is larger. The pivot
/// is the element's own point that is placed, and about which it turns and scales. All lengths are units of the canvas,
/// y up.
///
/// Layout is worked out when it is asked for: whatever was changed, what is read next is right. The object's local
/// position follows; writing that instead (tweens, clips, SetPosition) moves the element too.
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

    /// Of the pivot, from the anchor. On the canvas itself with anchor (0, 0): from its lower left corner.
    Vector2 AnchoredPosition() const;
    void SetAnchoredPosition(Vector2 position);
    /// How much larger than the span of its anchors.
    Vector2 SizeBeyondAnchors() const { return _size; }
    void SetSizeBeyondAnchors(Vector2 size);

    /// The size it has now, whoever decides it.
    float Width() const { return Size().X; }
    float Height() const { return Size().Y; }
    Vector2 Size() const;
    void SetWidth(float width) { setLength(0, width); }
    void SetHeight(float height) { setLength(1, height); }
    void SetSize(Vector2 size) { SetWidth(size.X), SetHeight(size.Y); }
    /// Stretches over the parent, this far inside its edges.
    void SetInsets(float left, float bottom, float right, float top);

    /// Own rectangle as seen from the pivot.
    Rect Area() const;
    /// Of the pivot, in units of the canvas from its lower left corner: the same for all elements, whatever they hang
    /// on.
    Vector3 Position() const;
    void SetPosition(const Vector3& position);
    /// From the element's own units, as seen from the pivot, to those of the canvas.
    const Matrix& ToCanvas() const;

    /// A point of the screen as seen from the pivot, whether inside or not. None while it is on no canvas.
    std::optional<Vector2> FromScreen(Vector2 screenPoint) const;
    bool ContainsScreenPoint(Vector2 screenPoint) const;
    /// The smallest upright rectangle around it, in pixels of the screen from its upper left corner: for whoever draws
    /// there himself.
    Rect OnScreen() const;

    /// What it would like to have: what its LayoutSize says, or its text, picture or layout, or the size it was given.
    float PreferredWidth() const { return preferred(0); }
    float PreferredHeight() const { return preferred(1); }

    /// The canvas it is on, or none.
    Found<Canvas> OnCanvas() const;
    /// What is drawn on this element alone; what lies below it is drawn all the same. 0 hides it while the object stays
    /// active.
    float Alpha = 1;

    /// Width or height are others than in the last frame.
    Signal<> SizeChanged;

private:
    friend class Canvas;
    friend class Interface;
    friend class LayoutGroup;
    friend class StackLayout;
    /// One direction, 0 across and 1 up; both are worked out apart, because heights hang on widths.
    struct Extent
    {
        float Place = 0; // of the pivot, from the parent's pivot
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
    /// Without regard to anchors.
    float ownLength(int axis) const;
    const Rectangle* parent() const { return Self().Parent() ? Self().Parent()->Find<Rectangle>() : nullptr; }

    Vector2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f};
    mutable Vector2 _position;
    Vector2 _size{100, 100};
    mutable Vector2 _written; // the local position that the object was given
    mutable Extent _extents[2];
    mutable LayoutMemory* _memory = nullptr;
    Vector2 _lastSize{-1, -1};
    float _lastScale = 1;
    double _scaledAt = 0;
};

} // namespace tarnwick
