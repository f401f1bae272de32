/*
 * Keeps a number within a range and shows it by moving the anchors of a fill and a handle.
 * Presses, drags and direction keys all end in SetValue, which raises the events. The parts are
 * not moved there but in OnFrame, which compares the portion with the one shown last and so also
 * notices a changed range.
 */
#include "engine/ui/Slider.h"

namespace tarnwick
{

void Slider::Describe(TypeOf<Slider>& type)
{
    type.Base<Selectable>();
    type.Field("Minimum", &Slider::Minimum);
    type.Field("Maximum", &Slider::Maximum);
    type.Field("WholeNumbers", &Slider::WholeNumbers);
    type.Field("Vertical", &Slider::Vertical);
    type.Field("Value", &Slider::_value);
    type.Field("Filled", &Slider::Filled);
    type.Field("Handle", &Slider::Handle);
    type.Field("OnChanged", &Slider::OnChanged);
    type.Method("SetValue", &Slider::SetValue);
}

float Slider::fitting(float value) const
{
    if (WholeNumbers)
        value = std::round(value);
    // The bounds are sorted first because std::clamp needs the lower one first, so Minimum may be
    // above Maximum. With whole numbers in 0..3, 3.6 rounds to 4 and ends as 3.
    return std::clamp(value, std::min(Minimum, Maximum), std::max(Minimum, Maximum));
}

void Slider::SetValue(float value)
{
    float before = Value();
    // The value is stored before the events, so a listener already reads the new one. A listener
    // that sets the same value again ends at the comparison below and causes no loop.
    _value = fitting(value);
    if (_value == before)
        return;
    CallAll(OnChanged, WholeNumbers ? Node::Of(static_cast<int64_t>(_value)) : Node::OfFloat(_value));
    Changed(_value);
}

void Slider::OnEnabled()
{
    Selectable::OnEnabled();
    // No portion is -1, so the call below places the parts at once, even if the value has not
    // changed.
    _shown = -1;
    OnFrame();
}

void Slider::OnFrame()
{
    float portion = Portion();
    if (portion == _shown)
        return;
    _shown = portion;
    // Moves only the anchors along the track and keeps the others. At 3 in a range of 0..10, the
    // fill spans 0 to 0.3, and both anchors of the handle are at 0.3.
    auto put = [&](Rectangle* part, float from)
    {
        if (part)
            part->SetAnchors(Vertical ? Vector2(part->AnchorMin().X, from) : Vector2(from, part->AnchorMin().Y),
                             Vertical ? Vector2(part->AnchorMax().X, portion) : Vector2(portion, part->AnchorMax().Y));
    };
    put(Filled, 0);
    put(Handle, portion);
}

void Slider::OnPointerDown(const PointerEvent& event)
{
    Selectable::OnPointerDown(event);
    if (event.Button != 0)
        return;
    // If the handle itself is grabbed, it does not jump. If the track is pressed elsewhere, the handle moves there.
    _grip = {};
    if (Handle && Handle->ContainsScreenPoint(event.Position))
    {
        Rect handle = Handle->OnScreen();
        // follow subtracts this offset during the whole drag. If the handle is held 5 pixels right
        // of its centre, the centre stays 5 pixels left of the pointer.
        _grip = event.Position - Vector2(handle.X + handle.Width / 2, handle.Y + handle.Height / 2);
    }
    follow(event.Position);
}

void Slider::follow(Vector2 screenPoint)
{
    const Rectangle* part = Handle ? Handle.Get() : Filled.Get();
    // The track is the parent of the handle, or of the fill if there is no handle. Without either,
    // the control's own rectangle serves.
    const Rectangle* way = part && part->Self().Parent() ? part->Self().Parent()->Find<Rectangle>() : Find<Rectangle>();
    if (!way || !IsInteractable())
        return;
    if (std::optional<Vector2> point = way->FromScreen(screenPoint - _grip))
    {
        Rect area = way->Area();
        SetPortion(Vertical ? InverseLerp(area.Y, area.Y + area.Height, point->Y)
                            : InverseLerp(area.X, area.X + area.Width, point->X));
    }
}

bool Slider::OnMove(Direction direction)
{
    bool isAcross = direction == Direction::Left || direction == Direction::Right;
    if (isAcross == Vertical || !IsInteractable())
        return false;
    // A twentieth of the range, but at least 1 for whole numbers: 0..100 gives 5, while 0..5 would
    // round 0.25 to 0 and never move.
    float step = WholeNumbers ? std::max(1.0f, std::round((Maximum - Minimum) / 20)) : (Maximum - Minimum) / 20;
    SetValue(Value() + (direction == Direction::Right || direction == Direction::Up ? step : -step));
    return true;
}

} // namespace tarnwick
