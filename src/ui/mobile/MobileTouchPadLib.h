#pragma once
#include "core/foundation/Singleton.h"
#include "engine/ui/PointerReceiver.h"

namespace tarnwick
{

/// Covers the whole screen behind the controls. A finger that slides over it turns the view.
class MobileTouchPadLib : public Singleton<MobileTouchPadLib>
{
public:
    /// How far that finger has moved since the last frame, in pixels. Right and up are positive. 0 if there is no such
    /// finger, or if it only trembles.
    float Horizontal() const { return movement().X; }
    float Vertical() const { return movement().Y; }
    Vector2 GetInput(float sensitivity) const { return movement() * (sensitivity * Time().Delta); }

private:
    Vector2 movement() const;
};

/// Sits on a control. A finger that touches down there does not turn the view, wherever it slides.
class MobileTouchBloquer : public Component, public PointerReceiver
{
public:
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
};

/// While its object is active, there is something to use, and the button for it is shown.
class ShowEBtn : public Component
{
public:
    void OnEnabled() override;
    void OnDisabled() override;
};

/// Once its object has been active, the button for consciousness transfer is always available.
class ShowTsBtn : public Component
{
public:
    void OnEnabled() override;
};

} // namespace tarnwick
