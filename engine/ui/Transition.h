#pragma once

#include "engine/ui/Interface.h"
#include "engine/world/App.h"

namespace tarnwick
{

/// Lets an element and all below it slide and fade in when it becomes active, and out again when it is switched off.
/// Only the picture moves: for code, layout and pointer the element is there, or gone, at once. Runs in real time.
class Transition final : public Component
{
public:
    /// Where it comes from and goes to, in units from its place.
    Vector2 From;
    float Delay = 0;
    float Seconds = 0.28f;
    float LeavingSeconds = 0.12f;

    static void Describe(TypeOf<Transition>& type);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Interface;

    /// It was switched off, and is still to be seen.
    static bool isLeaving(const Object& element, double now);
    /// How much of it shows, 0..1.
    float draw(double now);

    double _changedAt = 0;
    float _shown = 0;
};

} // namespace tarnwick
