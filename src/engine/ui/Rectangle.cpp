/*
 * Computes where an element lies and how large it is at the moment someone asks. Setters store
 * only the inputs and call Forget on the shared LayoutMemory. Readers go through extent, which
 * reuses a result while its stamp equals the memory's and otherwise derives it from the canvas, a
 * layout group, a fitter or the anchors. put writes the place to the object and keeps it in
 * _written, so that a later difference reveals a direct move. A new setter must also call Forget,
 * or readers may get old values.
 */
#include "engine/ui/Canvas.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/LayoutSize.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
float& part(Vector2& v, int axis) { return axis == 0 ? v.X : v.Y; }
float part(const Vector2& v, int axis) { return axis == 0 ? v.X : v.Y; }
} // namespace

LayoutReading::LayoutReading() : LayoutReading(App::Current().Kept<LayoutMemory>()) {}

void Rectangle::Describe(TypeOf<Rectangle>& type)
{
    type.Field("AnchorMin", &Rectangle::_anchorMin);
    type.Field("AnchorMax", &Rectangle::_anchorMax);
    type.Field("Pivot", &Rectangle::_pivot);
    type.Field("Position", &Rectangle::_position);
    type.Field("Size", &Rectangle::_size);
    type.Field("Alpha", &Rectangle::Alpha).Range(0, 1);
    type.Field("Written", &Rectangle::_written).RunTimeOnly();
}

LayoutMemory& Rectangle::memory() const
{
    if (!_memory)
        _memory = &App::Current().Kept<LayoutMemory>();
    return *_memory;
}

// --- Reading ---

Found<Canvas> Rectangle::OnCanvas() const { return FindAbove<Canvas>(); }

Vector2 Rectangle::AnchoredPosition() const
{
    LayoutReading reading(memory());
    extent(0), extent(1); // the object may have been moved
    return _position;
}

Vector2 Rectangle::Size() const
{
    LayoutReading reading(memory());
    return {extent(0).Length, extent(1).Length};
}

Rect Rectangle::Area() const
{
    Vector2 size = Size();
    return {-_pivot.X * size.X, -_pivot.Y * size.Y, size.X, size.Y};
}

const Matrix& Rectangle::ToCanvas() const
{
    LayoutReading reading(memory());
    // ToWorld is built from the local positions, so those of this element and the rectangles above
    // it are brought up to date first. The walk ends at the first parent without a Rectangle.
    for (const Rectangle* above = this; above; above = above->parent())
        above->extent(0), above->extent(1);
    return Self().ToWorld();
}

Vector3 Rectangle::Position() const { return ToCanvas().Origin; }

std::optional<Vector2> Rectangle::FromScreen(Vector2 screenPoint) const
{
    const Canvas* canvas = OnCanvas();
    if (!canvas)
        return {};
    Vector2 position = canvas->FromScreen(screenPoint);
    const Matrix& toCanvas = ToCanvas();
    // The determinant of the two axes, used to invert them. It is 0 if the element is scaled flat,
    // and then there is no answer. With axes (2, 0) and (0, 2) it is 4, and a way of (10, 6) gives
    // (5, 3).
    float area = toCanvas.X.X * toCanvas.Y.Y - toCanvas.X.Y * toCanvas.Y.X;
    if (area == 0)
        return {};
    Vector2 way(position.X - toCanvas.Origin.X, position.Y - toCanvas.Origin.Y);
    return Vector2((way.X * toCanvas.Y.Y - way.Y * toCanvas.Y.X) / area,
                   (way.Y * toCanvas.X.X - way.X * toCanvas.X.Y) / area);
}

bool Rectangle::ContainsScreenPoint(Vector2 screenPoint) const
{
    std::optional<Vector2> point = FromScreen(screenPoint);
    return point && Area().Contains(*point);
}

Rect Rectangle::OnScreen() const
{
    const Canvas* canvas = OnCanvas();
    if (!canvas)
        return {};
    Rect area = Area();
    const Matrix& toCanvas = ToCanvas();
    Bounds box;
    // In a turned element, any corner can be the outermost one, so all four go into the box.
    for (Vector2 corner : {Vector2(0, 0), Vector2(1, 0), Vector2(0, 1), Vector2(1, 1)})
    {
        Vector3 at = toCanvas.Point({area.X + area.Width * corner.X, area.Y + area.Height * corner.Y, 0});
        Vector2 pixel = canvas->ToScreen({at.X, at.Y});
        box.Add({pixel.X, pixel.Y, 0});
    }
    return {box.Min.X, box.Min.Y, box.Size().X, box.Size().Y};
}

// --- Writing ---

void Rectangle::SetAnchors(Vector2 min, Vector2 max)
{
    _anchorMin = min, _anchorMax = max;
    memory().Forget();
}

void Rectangle::SetPivot(Vector2 pivot)
{
    _pivot = pivot;
    memory().Forget();
}

void Rectangle::SetAnchoredPosition(Vector2 position)
{
    _position = position;
    _written = {Self().LocalPosition().X, Self().LocalPosition().Y}; // overrules any earlier move of the object
    memory().Forget();
}

void Rectangle::SetSizeBeyondAnchors(Vector2 size)
{
    _size = size;
    memory().Forget();
}

void Rectangle::setLength(int axis, float length)
{
    LayoutReading reading(memory());
    const Rectangle* above = parent();
    // The anchors already span a part of the parent, so only the rest is stored. With anchors 0.25
    // and 0.75, a parent of 400 and a length of 250, the span is 200 and _size becomes 50.
    float span = above ? (part(_anchorMax, axis) - part(_anchorMin, axis)) * above->extent(axis).Length : 0;
    part(_size, axis) = length - span;
    memory().Forget();
}

void Rectangle::SetInsets(float left, float bottom, float right, float top)
{
    _anchorMin = {0, 0}, _anchorMax = {1, 1};
    _size = {-left - right, -bottom - top};
    // The position counts from the point between the anchors that the pivot selects. With left 10,
    // right 30 and pivot 0.5 it is -10. This call also forgets the old layout.
    SetAnchoredPosition({Lerp(left, -right, _pivot.X), Lerp(bottom, -top, _pivot.Y)});
}

void Rectangle::SetPosition(const Vector3& position)
{
    // The parents are laid out first, because the new local position depends on their transforms.
    // extent later finds it different from _written and adopts it.
    if (const Rectangle* above = parent())
        above->ToCanvas();
    Self().SetPosition(position);
}

// --- Layout ---

void Rectangle::put(int axis, float place, float length) const
{
    Extent& extent = _extents[axis];
    extent.Place = place, extent.Length = length, extent.Stamp = memory().Stamp;
    Vector3 local = Self().LocalPosition();
    if (local[axis] != place)
    {
        local[axis] = place;
        Self().SetLocalPosition(local);
    }
    // Must match the local position, or extent would take the layout's own write for a direct
    // move.
    part(_written, axis) = place;
}

const Rectangle::Extent& Rectangle::extent(int axis) const
{
    Extent& extent = _extents[axis];
    if (extent.Stamp == memory().Stamp || extent.Busy) // busy: ends the recursion of sizes that depend on each other
        return extent;
    extent.Busy = true;
    const Object* above = Self().Parent();
    const Rectangle* parent = nullptr;
    if (const Canvas* canvas = Find<Canvas>(); canvas && canvas->StandsInWorld)
        extent.Length = part(_size, axis), extent.Stamp = memory().Stamp; // the layout does not move its object
    else if (canvas)
        put(axis, 0, part(canvas->Size(), axis));
    else
    {
        parent = above ? above->Find<Rectangle>() : nullptr;
        const LayoutGroup* group = parent ? above->Find<LayoutGroup>() : nullptr;
        if (group && group->IsEnabled())
            group->Arrange(axis);
    }
    // If the group has set this extent, its stamp is current and the anchors are skipped.
    // Otherwise they still apply.
    if (extent.Stamp != memory().Stamp)
    {
        float from = part(_anchorMin, axis), to = part(_anchorMax, axis), pivot = part(_pivot, axis);
        float room = parent ? parent->extent(axis).Length : 0;
        // The anchor point relative to the parent's pivot. With both anchors 0, a parent's pivot
        // of 0.5 and a room of 800 it is -400, so a _position of 30 puts the element at -370.
        float anchor = parent ? (LerpUnclamped(from, to, pivot) - part(parent->_pivot, axis)) * room : 0;
        const SizeFitter* fitter = Find<SizeFitter>();
        bool fits = fitter && fitter->IsEnabled() && fitter->Fits(axis) != Fit::Unconstrained;
        float length = fits ? ownLength(axis) : (to - from) * room + part(_size, axis);
        if (float local = Self().LocalPosition()[axis]; local != part(_written, axis))
            part(_position, axis) = local - anchor; // the object was moved directly
        put(axis, anchor + part(_position, axis), length);
    }
    extent.Busy = false;
    return extent;
}

float Rectangle::ownLength(int axis) const
{
    const SizeFitter* fitter = Find<SizeFitter>();
    switch (fitter && fitter->IsEnabled() ? fitter->Fits(axis) : Fit::Unconstrained)
    {
    case Fit::Minimum:
        return minimum(axis);
    case Fit::Preferred:
        return preferred(axis);
    default:
        return part(_size, axis);
    }
}

float Rectangle::minimum(int axis) const
{
    const LayoutSize* said = Find<LayoutSize>();
    // A negative minimum counts as not given; the enabled components are asked instead.
    if (said && part(said->Minimum, axis) >= 0)
        return part(said->Minimum, axis);
    float length = 0;
    for (Component* component : Self().Components())
        if (const Sized* sized = component->As<Sized>(); sized && component->IsEnabled())
            length = std::max(length, sized->MinimumLength(axis));
    return length;
}

float Rectangle::preferred(int axis) const
{
    LayoutReading reading(memory());
    const LayoutSize* said = Find<LayoutSize>();
    float least = said ? part(said->Minimum, axis) : 0;
    // A minimum of 120 overrules a preferred length of 80.
    if (said && part(said->Preferred, axis) >= 0)
        return std::max(least, part(said->Preferred, axis));
    // Stays negative if no component answers, so that a requested length of 0 is kept and only a
    // missing answer falls back to _size.
    float length = -1;
    for (Component* component : Self().Components())
        if (const Sized* sized = component->As<Sized>(); sized && component->IsEnabled())
            length = std::max(length, sized->PreferredLength(axis));
    return std::max(least, length < 0 ? part(_size, axis) : length);
}

} // namespace tarnwick
