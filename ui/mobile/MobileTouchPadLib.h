#pragma once
#include "core/foundation/Singleton.h"
#include "engine/ui/PointerReceiver.h"

namespace tarnwick
{

/// The whole screen behind the controls: a finger that slides there turns the view.
class MobileTouchPadLib : public Singleton<MobileTouchPadLib>
{
public:
    /// How far that finger has moved since the last frame, in pixels: right and up are above zero. 0 while there is
    /// none, and while it only trembles.
    float Horizontal() const { return movement().X; }
    float Vertical() const { return movement().Y; }
    Vector2 GetInput(float sensitivity) const { return movement() * (sensitivity * Time().Delta); }

private:
    Vector2 movement() const;
};

/// On a control: a finger that went down there does not turn the view, wherever it slides.
class MobileTouchBloquer : public Component, public PointerReceiver
{
public:
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
};

/// While its object is active there is something to use, and a button for it.
class ShowEBtn : public Component
{
public:
    void OnEnabled() override;
    void OnDisabled() override;
};

/// From the first time that its object is active, there is a button for the transfer of the mind.
class ShowTsBtn : public Component
{
public:
    void OnEnabled() override;
};

} // namespace tarnwick
