#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/PointerReceiver.h"
#include "engine/world/BoundCall.h"

namespace tarnwick
{

/// A touch button for fights. Several fingers can hold it: it reports the first touch and the last release. It never
/// takes the focus from a menu.
class TouchButton : public Component, public PointerReceiver
{
public:
    std::vector<BoundCall> Press, Release;
    /// Lit while the button is held.
    Ref<Graphic> Light;
    /// Scale while the button is held.
    float PressedScale = 0.92f;

    static void Describe(TypeOf<TouchButton>& type);

    void OnEnabled() override;
    void OnDisabled() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

private:
    void show(bool isHeld, float seconds);
    std::vector<int> _fingers;
};

} // namespace tarnwick
