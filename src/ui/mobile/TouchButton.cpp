/*
 * Merges the fingers on a button into one hold. `_fingers` lists those that are down: Press runs
 * when the first one lands, Release when the last one lifts. Disabling a held button releases it
 * too.
 */
#include "ui/mobile/TouchButton.h"

namespace tarnwick
{

void TouchButton::Describe(TypeOf<TouchButton>& type)
{
    type.Field("Press", &TouchButton::Press);
    type.Field("Release", &TouchButton::Release);
    type.Field("Light", &TouchButton::Light);
    type.Field("PressedScale", &TouchButton::PressedScale);
}

void TouchButton::OnEnabled() { show(false, 0); }

void TouchButton::OnDisabled()
{
    // Emptied before the Release calls, so a finger that is lifted later finds no entry and cannot
    // release twice.
    if (std::exchange(_fingers, {}).empty())
        return;
    CallAll(Release);
    show(false, 0);
}

void TouchButton::OnPointerDown(const PointerEvent& event)
{
    _fingers.push_back(event.Pointer);
    if (_fingers.size() > 1)
        return;
    CallAll(Press);
    show(true, 0.03f);
}

void TouchButton::OnPointerUp(const PointerEvent& event)
{
    if (std::erase(_fingers, event.Pointer) == 0 || !_fingers.empty())
        return;
    CallAll(Release);
    show(false, 0.15f);
}

void TouchButton::show(bool isHeld, float seconds)
{
    const float scale = isHeld ? PressedScale : 1;
    Self().SetLocalScale({scale, scale, 1});
    if (Light)
        Light->FadeTo(isHeld ? Colour::White() : Colour(1, 1, 1, 0), seconds);
}

} // namespace tarnwick
