#pragma once

#include "engine/ui/Interface.h"
#include "engine/world/App.h"

namespace tarnwick
{

/// Makes an element and everything below it slide and fade in when it becomes active, and out again when it is
/// deactivated. Only the picture is animated: for code, layout and pointer, the element appears and disappears at once.
/// Runs in real time.
class Transition final : public Component
{
public:
    /// Where the element slides in from and out to, in units relative to its place.
    Vector2 From;
    float Delay = 0;
    float Seconds = 0.28f;
    float LeavingSeconds = 0.12f;

    static void Describe(TypeOf<Transition>& type);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Interface;

    /// True if the element was deactivated but is still visible.
    static bool isLeaving(const Object& element, double now);
    /// Returns how visible the element is, 0..1.
    float draw(double now);

    double _changedAt = 0;
    float _shown = 0;
};

} // namespace tarnwick
