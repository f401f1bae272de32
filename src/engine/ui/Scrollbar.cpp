/*
 * Keeps a value and a handle size, both 0 to 1, and shows them through the anchors of Handle. A
 * press runs the other way: OnPointerDown notes where the handle is held, follow turns the
 * pointer's place into a value, and SetValue moves the handle and tells the listeners.
 */
#include "engine/ui/Scrollbar.h"

namespace tarnwick
{

namespace
{
constexpr float shortestHandle = 0.08f;
}

void Scrollbar::Describe(TypeOf<Scrollbar>& type)
{
    type.Base<Selectable>();
    type.Field("Vertical", &Scrollbar::Vertical);
    type.Field("Handle", &Scrollbar::Handle);
    type.Field("Value", &Scrollbar::_value).Range(0, 1);
    type.Field("Size", &Scrollbar::_size).Range(0, 1);
    type.Field("OnChanged", &Scrollbar::OnChanged);
}

void Scrollbar::SetValue(float value)
{
    value = Clamp01(value);
    // Stops here for an equal value, so a listener that sets the same value again causes no
    // endless exchange.
    if (value == _value)
        return;
    _value = value;
    show();
    CallAll(OnChanged, Node::OfFloat(value));
    Changed(value);
}

void Scrollbar::SetSize(float size)
{
    size = Clamp01(size);
    if (size == _size)
        return;
    _size = size;
    show();
}

void Scrollbar::OnEnabled()
{
    Selectable::OnEnabled();
    show();
}

void Scrollbar::show()
{
    if (!Handle)
        return;
    // The handle travels only over the part it leaves free: size 0.3 and value 0.5 give anchors
    // 0.35 and 0.65.
    float size = std::max(_size, shortestHandle), from = _value * (1 - size);
    Handle->SetAnchors(Vertical ? Vector2(0, from) : Vector2(from, 0),
                       Vertical ? Vector2(1, from + size) : Vector2(from + size, 1));
}

void Scrollbar::OnPointerDown(const PointerEvent& event)
{
    Selectable::OnPointerDown(event);
    if (!Handle || event.Button != 0)
        return;
    float size = std::max(_size, shortestHandle);
    // A press beside the handle grips its middle, so the handle centres on the pointer as far as
    // the ends allow.
    _grip = size / 2;
    if (Handle->ContainsScreenPoint(event.Position))
    {
        Rect area = Handle->Area();
        Vector2 point = *Handle->FromScreen(event.Position);
        _grip = size * (Vertical ? (point.Y - area.Y) / area.Height : (point.X - area.X) / area.Width);
    }
    follow(event.Position);
}

void Scrollbar::follow(Vector2 screenPoint)
{
    const Object* way = Handle ? Handle->Self().Parent() : nullptr;
    const Rectangle* frame = way ? way->Find<Rectangle>() : nullptr;
    float free = 1 - std::max(_size, shortestHandle);
    if (!frame || free <= 0 || !IsInteractable())
        return;
    if (std::optional<Vector2> point = frame->FromScreen(screenPoint))
    {
        Rect area = frame->Area();
        float portion = Vertical ? (point->Y - area.Y) / area.Height : (point->X - area.X) / area.Width;
        // With a portion of 0.6, a grip of 0.15 and 0.7 free, the value is about 0.64.
        SetValue((portion - _grip) / free);
    }
}

} // namespace tarnwick
