/*
 * Moves Content inside its parent, the viewport, in answer to drags, the wheel, the scrollbars and
 * the selection. Movement goes through setOffset, in units from the left or upper end, while
 * position expresses the same as 0 to 1 for bars and listeners. A drag records a speed, which
 * glide uses up after the release. OnFrame also updates the bars and raises Changed, so the drag
 * and wheel handlers leave that to it.
 */
#include "engine/ui/ScrollView.h"
#include "engine/ui/Interface.h"

namespace tarnwick
{

namespace
{
/// The fraction of the speed that is left after a second, and how fast content returns from beyond its end.
constexpr float slowDown = 0.08f, comeBack = 14;
/// A finger that has rested for this long before it lifts does not throw the content.
constexpr double restSeconds = 0.1;
} // namespace

void ScrollView::Describe(TypeOf<ScrollView>& type)
{
    type.Field("Content", &ScrollView::Content);
    type.Field("Horizontal", &ScrollView::Horizontal);
    type.Field("Vertical", &ScrollView::Vertical);
    type.Field("HorizontalBar", &ScrollView::HorizontalBar);
    type.Field("VerticalBar", &ScrollView::VerticalBar);
    type.Field("WheelStep", &ScrollView::WheelStep);
    type.Field("FollowsSelection", &ScrollView::FollowsSelection);
    type.Method("SetVerticalPosition", &ScrollView::SetVerticalPosition);
    type.Method("SetHorizontalPosition", &ScrollView::SetHorizontalPosition);
}

const Rectangle* ScrollView::viewport() const
{
    return Content && Content->Self().Parent() ? Content->Self().Parent()->Find<Rectangle>() : nullptr;
}

float ScrollView::surplus(int axis) const
{
    const Rectangle* frame = viewport();
    if (!frame)
        return 0;
    return std::max(0.0f, axis == 0 ? Content->Width() - frame->Width() : Content->Height() - frame->Height());
}

float ScrollView::offset(int axis) const
{
    const Rectangle* frame = viewport();
    if (!frame)
        return 0;
    // Area computes the layout and thereby updates the local position, so it must come before the
    // next line.
    Rect own = Content->Area(), shown = frame->Area();
    Vector3 place = Content->Self().LocalPosition();
    // A viewport with its top at 150 and content with its top at 350 give a vertical offset of
    // 200. It is negative if the content was pulled beyond its start.
    return axis == 0 ? shown.X - (place.X + own.X) : place.Y + own.Y + own.Height - (shown.Y + shown.Height);
}

void ScrollView::setOffset(int axis, float offset)
{
    float change = offset - this->offset(axis);
    if (!Content || change == 0)
        return;
    Vector2 position = Content->AnchoredPosition();
    // Only the difference is applied, so the content's anchors and pivot do not matter. A larger
    // offset moves it left or up.
    Content->SetAnchoredPosition(axis == 0 ? Vector2(position.X - change, position.Y)
                                           : Vector2(position.X, position.Y + change));
}

float ScrollView::position(int axis) const
{
    LayoutReading reading;
    float way = surplus(axis);
    // Beyond the ends, the portion stays at 0 or 1. An offset of 175 out of 700 gives 0.25, which
    // is a vertical position of 0.75.
    float portion = way <= 0 ? 0 : Clamp01(offset(axis) / way);
    return axis == 0 ? portion : 1 - portion;
}

void ScrollView::setPosition(int axis, float position)
{
    _speed[axis] = 0;
    setOffset(axis, surplus(axis) * (axis == 0 ? position : 1 - position));
    leadBar(axis);
}

void ScrollView::Show(const Rectangle& element)
{
    LayoutReading reading;
    const Rectangle* frame = viewport();
    if (!frame)
        return;
    const Rect area = element.Area(), shown = frame->Area();
    const Matrix inFrame = frame->ToCanvas().Inverse() * element.ToCanvas();
    const Vector3 low = inFrame.Point({area.X, area.Y, 0}),
                  high = inFrame.Point({area.X + area.Width, area.Y + area.Height, 0});
    for (int axis = 0; axis < 2; ++axis)
    {
        // How far the element sticks out at the start and at the end. With a viewport from 150
        // down to -150 and an element from -190 to -230, after is 80. If it sticks out at both,
        // the start wins.
        float before = axis == 0 ? shown.X - low.X : high.Y - shown.Y - shown.Height;
        float after = axis == 0 ? high.X - shown.X - shown.Width : shown.Y - low.Y;
        float way = before > 0 ? -before : after > 0 ? after : 0;
        if (!moves(axis) || way == 0)
            continue;
        _speed[axis] = 0;
        setOffset(axis, std::clamp(offset(axis) + way, 0.0f, surplus(axis)));
    }
}

void ScrollView::OnStarted()
{
    if (HorizontalBar)
        HorizontalBar->Changed.Add({*this, [this](float value) { followBar(0, value); }});
    if (VerticalBar)
        VerticalBar->Changed.Add({*this, [this](float value) { followBar(1, value); }});
}

void ScrollView::followBar(int axis, float value)
{
    if (!_leads)
        setPosition(axis, value);
}

void ScrollView::leadBar(int axis)
{
    Scrollbar* bar = axis == 0 ? HorizontalBar : VerticalBar;
    const Rectangle* frame = viewport();
    if (!bar || !frame)
        return;
    float length = axis == 0 ? frame->Width() : frame->Height();
    // A viewport of 300 and content of 1000 give 0.3. The lower bound of 1 avoids a division by
    // zero.
    float shown = length / std::max(length + surplus(axis), 1.0f), value = position(axis);
    // SetValue raises Changed, which reaches followBar. Without the flag, setPosition would then
    // stop a throw.
    _leads = true;
    bar->SetSize(shown);
    bar->SetValue(value);
    _leads = false;
    bar->Self().SetActive(surplus(axis) > 0.5f); // hidden if everything fits
}

void ScrollView::glide(int axis, float seconds)
{
    LayoutReading reading;
    float now = offset(axis), nearest = std::clamp(now, 0.0f, surplus(axis));
    if (std::abs(now - nearest) > 0.01f)
    {
        _speed[axis] = 0;
        // The decay does not depend on the frame rate: after 0.05 seconds, about half of the
        // distance is left. The last half unit is skipped, as the decay alone only approaches the
        // end.
        float back = nearest + (now - nearest) * std::exp(-comeBack * seconds);
        setOffset(axis, std::abs(back - nearest) < 0.5f ? nearest : back);
    }
    else if (std::abs(_speed[axis]) > 5)
    {
        _speed[axis] *= std::pow(slowDown, seconds);
        setOffset(axis, now + _speed[axis] * seconds);
    }
}

void ScrollView::OnFrame()
{
    if (!Content)
        return;
    for (int axis = 0; axis < 2; ++axis)
        if (moves(axis))
        {
            if (!_isDragged)
                glide(axis, Time().UnscaledDelta);
            leadBar(axis);
        }
    Vector2 position(this->position(0), this->position(1));
    // _lastPosition starts outside the range of position, so the first frame with content raises
    // Changed too.
    if (position != _lastPosition)
    {
        _lastPosition = position;
        Changed(position);
    }
    auto* interface = App::Current().Find<Interface>();
    Object* selected = interface && FollowsSelection && interface->ShowsFocus() ? interface->Selected() : nullptr;
    // Only a new selection is shown, so the user can scroll away from it afterwards.
    if (_followed.Get() != selected)
    {
        _followed = selected;
        if (selected && Content && selected->IsBelow(Content->Self()))
            if (const Rectangle* element = selected->Find<Rectangle>())
                Show(*element);
    }
}

void ScrollView::OnDragBegin(const PointerEvent&)
{
    _isDragged = true;
    _speed[0] = _speed[1] = 0;
}

void ScrollView::OnDrag(const PointerEvent& event)
{
    LayoutReading reading;
    const Rectangle* frame = viewport();
    const std::optional<Vector2> to = frame ? frame->FromScreen(event.Position) : std::nullopt;
    if (!to)
        return;
    // Converting both points turns pixels into viewport units. The second has a value if the first
    // has, because failure depends on the viewport and not on the point.
    const Vector2 movement = *to - *frame->FromScreen(event.Position - event.Movement);
    _movedAt = Time().UnscaledNow;
    float seconds = std::max(Time().UnscaledDelta, 0.001f);
    for (int axis = 0; axis < 2; ++axis)
    {
        if (!moves(axis))
            continue;
        float way = axis == 0 ? -movement.X : movement.Y;
        float now = offset(axis);
        if (now < 0 || now > surplus(axis))
            way *= 0.4f; // content resists being dragged beyond its end
        setOffset(axis, now + way);
        // Blending keeps one uneven frame from deciding the throw: from rest, 10 units in 0.02
        // seconds give a speed of 200, not 500.
        _speed[axis] = Lerp(_speed[axis], way / seconds, 0.4f);
    }
}

void ScrollView::OnDragEnd(const PointerEvent&)
{
    _isDragged = false;
    if (Time().UnscaledNow - _movedAt > restSeconds)
        _speed[0] = _speed[1] = 0;
}

void ScrollView::OnWheel(const PointerEvent& event)
{
    LayoutReading reading;
    int axis = Vertical ? 1 : 0;
    _speed[axis] = 0;
    // Turning the wheel up lowers the offset. Unlike a drag, it cannot pass the ends.
    setOffset(axis, std::clamp(offset(axis) - event.Wheel.Y * WheelStep, 0.0f, surplus(axis)));
}

} // namespace tarnwick
