#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/PointerReceiver.h"
#include "engine/world/BoundCall.h"

namespace tarnwick
{

/// A button for thumbs in a fight: any number of fingers may hold it, it calls when the first comes down and when the
/// last has left, and it never takes the focus from a menu.
class TouchButton : public Component, public PointerReceiver
{
public:
    std::vector<BoundCall> Press, Release;
    /// Shines while it is held.
    Ref<Graphic> Light;
    /// Its size while it is held.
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
