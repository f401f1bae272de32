/*
 * Computes an element's visibility from the time since it was last enabled or disabled; isLeaving
 * tells whether a disabled one still has to be drawn.
 */
#include "engine/ui/Transition.h"

namespace tarnwick
{

void Transition::Describe(TypeOf<Transition>& type)
{
    using T = Transition;
    type.Field("From", &T::From);
    type.Field("Delay", &T::Delay);
    type.Field("Seconds", &T::Seconds);
    type.Field("LeavingSeconds", &T::LeavingSeconds);
}

void Transition::OnEnabled()
{
    _changedAt = Time().UnscaledNow;
    _shown = 0;
}

void Transition::OnDisabled() { _changedAt = Time().UnscaledNow; }

bool Transition::isLeaving(const Object& element, double now)
{
    const Transition* transition = element.Find<Transition>();
    return transition && transition->_shown > 0 && now - transition->_changedAt < transition->LeavingSeconds;
}

float Transition::draw(double now)
{
    const auto passed = static_cast<float>(now - _changedAt);
    // Fades from the last visibility reached while active, so leaving halfway through an entrance
    // does not jump.
    if (!Self().IsActive())
        return LeavingSeconds > 0 ? _shown * Clamp01(1 - passed / LeavingSeconds) : 0;
    const float left = Seconds > 0 ? Clamp01(1 - (passed - Delay) / Seconds) : 0;
    // Fast at first, then slowing: halfway through, visibility is already 0.875.
    return _shown = 1 - left * left * left;
}

} // namespace tarnwick
