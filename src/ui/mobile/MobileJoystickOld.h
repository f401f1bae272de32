#pragma once
#include "core/foundation/Singleton.h"
#include "engine/ui/Image.h"
#include "engine/ui/PointerReceiver.h"

namespace tarnwick
{

/// A joystick at a fixed position. It points to wherever the finger is on its pad. The pad's pivot must be its lower
/// left corner.
class MobileJoystickOld : public Singleton<MobileJoystickOld>, public PointerReceiver, public DragReceiver
{
public:
    Ref<Rectangle> StickRect;
    /// How far the knob can move, relative to the size of the pad.
    float EdgeWidth = 0.5f;
    Colour NormalColor = Colour::White(), PressColor = Colour::White();
    /// Seconds for a change from one colour to the other.
    float Duration = 1;

    static void Describe(TypeOf<MobileJoystickOld>& type);

    /// x is sideways, z is forward. The length is at most 1.
    const Vector3& InputVector() const { return _inputVector; }
    float Horizontal() const { return digit(_inputVector.X); }
    float Vertical() const { return digit(_inputVector.Z); }
    /// Index of the finger that holds the joystick in the list of touches, or -1.
    int GetTouchID() const;

    void OnStarted() override;
    void OnDisabled() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    bool DragsAtOnce() const override { return true; }

private:
    static constexpr int NoFinger = -2;
    static float digit(float value) { return value > 0.4f ? 1.0f : value < -0.4f ? -1.0f : 0.0f; }
    void fade(const Colour& colour, float seconds);
    void rest();

    int _lastId = NoFinger;
    Vector3 _inputVector;
};

} // namespace tarnwick
