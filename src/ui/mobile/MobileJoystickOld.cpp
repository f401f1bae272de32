/*
 * Turns one finger on a pad into a direction and moves the knob to match. The first finger to
 * touch down owns the stick through `_lastId`, and drags and lifts of others are ignored until it
 * lets go. A touch runs through the drag code at once, so a tap already steers. Lifting that
 * finger and disabling the component both end in the same reset.
 */
#include "ui/mobile/MobileJoystickOld.h"
#include "engine/input/Input.h"

namespace tarnwick
{

void MobileJoystickOld::Describe(TypeOf<MobileJoystickOld>& type)
{
    type.Field("StickRect", &MobileJoystickOld::StickRect);
    type.Field("EdgeWidth", &MobileJoystickOld::EdgeWidth);
    type.Field("NormalColor", &MobileJoystickOld::NormalColor);
    type.Field("PressColor", &MobileJoystickOld::PressColor);
    type.Field("Duration", &MobileJoystickOld::Duration);
}

void MobileJoystickOld::OnStarted()
{
    if (!StickRect)
    {
        TheLog().Error("Please add the stick for joystick work!.");
        SetEnabled(false);
        return;
    }
    fade(NormalColor, 0.1f);
}

void MobileJoystickOld::OnDisabled()
{
    // OnStarted disables the component when the stick is missing, and rest() needs the stick.
    if (StickRect)
        rest();
}

int MobileJoystickOld::GetTouchID() const
{
    const std::vector<Touch>& touches = App::Current().Get<Input>().Touches();
    auto held =
        std::find_if(touches.begin(), touches.end(), [this](const Touch& touch) { return touch.Finger == _lastId; });
    return held == touches.end() ? -1 : static_cast<int>(held - touches.begin());
}

void MobileJoystickOld::OnPointerDown(const PointerEvent& event)
{
    if (_lastId != NoFinger)
        return;
    _lastId = event.Pointer;
    OnDrag(event);
    fade(PressColor, Duration);
}

void MobileJoystickOld::OnDrag(const PointerEvent& event)
{
    const Rectangle& pad = *Find<Rectangle>();
    const std::optional<Vector2> point = pad.FromScreen(event.Position);
    if (event.Pointer != _lastId || !point)
        return;
    const Vector2 size = pad.Size();
    // Maps each axis to -1..1 with 0 in the middle: on a pad 200 wide, x = 150 gives 0.5. A corner
    // would have length 1.41, so longer vectors are cut to 1.
    _inputVector = {2 * point->X / size.X - 1, 0, 2 * point->Y / size.Y - 1};
    if (_inputVector.Length() > 1)
        _inputVector = _inputVector.Unit();
    StickRect->SetAnchoredPosition({_inputVector.X * size.X * EdgeWidth, _inputVector.Z * size.Y * EdgeWidth});
}

void MobileJoystickOld::OnPointerUp(const PointerEvent& event)
{
    if (event.Pointer != _lastId)
        return;
    rest();
    fade(NormalColor, Duration);
}

void MobileJoystickOld::rest()
{
    _lastId = NoFinger;
    _inputVector = {};
    StickRect->SetAnchoredPosition({});
}

void MobileJoystickOld::fade(const Colour& colour, float seconds)
{
    for (Image* image : {static_cast<Image*>(Find<Image>()), static_cast<Image*>(StickRect->Find<Image>())})
        if (image)
            image->FadeTo(colour, seconds);
}

} // namespace tarnwick
