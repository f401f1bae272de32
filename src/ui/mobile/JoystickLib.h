#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/PointerReceiver.h"
#include <climits>
#include <map>

namespace tarnwick
{

struct Touch;

/// The joystick for the left thumb. Its object is the area in which a thumb may touch down; the pad jumps to that
/// point. A thumb can come down early, during a pause, a cutscene or the loading screen. It steers as soon as the
/// controls are back.
class JoystickLib : public Component, public PointerReceiver, public DragReceiver
{
public:
    enum class Direction
    {
        Both = 0,
        Horizontal = 1,
        Vertical = 2
    };

    /// How far the knob can move from the centre, in canvas units.
    float maxRadius = 38;
    /// The directions in which it can be pushed.
    Direction activatedAxis = Direction::Both;
    Ref<Rectangle> handle, backGround, directionArrow;
    /// Shows the thumb where to touch. Hidden while the joystick is held.
    Ref<Object> Hint;
    /// Shown only while it is held.
    Ref<Image> LogoQ;
    // Tinted by the quick-move zone.
    Ref<Image> QuickMoveBox, QuickMoveIcon, DirIcon;
    Colour DefaultColor = Colour::White(), HColor = Colour::White();
    /// Called in each physics step with the position of the knob, from -1 to 1 on each axis.
    Signal<Vector2> OnValueChanged;
    /// Called with the position on the screen.
    Signal<Vector2> Pressed, Released;

    static void Describe(TypeOf<JoystickLib>& type);

    /// -1, 0 or 1. Follows the finger without waiting for a physics step.
    float Horizontal() const { return digit(value().X); }
    float Vertical() const { return digit(value().Y); }
    bool IsDraging() const { return _fingerId != NoFinger; }
    bool ShowDirectionArrow() const { return _showDirectionArrow; }
    void SetShowDirectionArrow(bool value) { _showDirectionArrow = value; }
    bool IsDynamic() const { return _dynamic; }
    /// If false, the pad stays where it is now.
    void SetIsDynamic(bool value);
    /// Releases the joystick.
    void RestJoystick();

    void OnCreated() override;
    void OnStarted() override;
    void OnFrame() override;
    void OnPhysicsStep() override { OnValueChanged(value()); }
    void OnDisabled() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    bool DragsAtOnce() const override { return true; }

private:
    static constexpr int NoFinger = INT_MIN;
    static float digit(float value) { return value > 0.4f ? 1.0f : value < -0.4f ? -1.0f : 0.0f; }
    Vector2 value() const { return _offset / maxRadius; }
    void show(bool isHeld);

    bool _dynamic = true, _showDirectionArrow = true;
    /// Offset of the knob from the centre.
    Vector2 _offset;
    Vector2 _restPosition;
    Vector2 _pointerDownPosition;
    int _fingerId = NoFinger;

    /// True if the controls are shown, and nothing is in front of them there.
    bool isWithinReach(Vector2 place) const;
    void noteIfEarly(const Touch& touch);
    void takeEarlyFinger();
    /// Fingers that came down where no control was within reach, and where that was.
    std::map<int, Vector2> _earlyFingers;
    /// True if such a finger holds the joystick. The interface does not report its movements.
    bool _isHeldByEarlyFinger = false;
};

/// A zone that the thumb can reach from the joystick. The robot flies or dashes while the thumb is there.
class IsEnterLib : public Component, public PointerReceiver
{
public:
    Ref<JoystickLib> joy;

    static void Describe(TypeOf<IsEnterLib>& type);
    void OnPointerEnter(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;
    void OnDisabled() override;

private:
    void tint(bool isEntered);
    std::vector<int> _fingers;
};

/// An attack button that follows the finger that holds it.
class BtnJoystick : public Component, public PointerReceiver, public DragReceiver
{
public:
    void OnStarted() override { _oldPoint = Find<Rectangle>()->AnchoredPosition(); }
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    bool DragsAtOnce() const override { return true; }

private:
    Vector2 _offsetPos; // of the finger, relative to the button
    Vector2 _oldPoint;
};

} // namespace tarnwick
