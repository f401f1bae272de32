#pragma once
#include "engine/base/Vector.h"
#include "engine/world/Object.h"

namespace tarnwick
{

class Camera;

/// What a mouse button or a finger does.
struct PointerEvent
{
    /// The finger's number; -1 for the left mouse button, -2 right, -3 middle.
    int Pointer = -1;
    /// 0 left or finger, 1 right, 2 middle.
    int Button = 0;
    /// In pixels from the upper left of the screen.
    Vector2 Position;
    Vector2 Movement;
    Vector2 PressedAt;
    /// What was pressed, and what the pointer is over now.
    Ref<Object> Pressed;
    Ref<Object> Over;
    /// The camera through which the world lies behind that point, or none.
    Ref<Camera> Eye;
    bool IsDragging = false;
    /// Of the wheel, in steps; up is positive.
    Vector2 Wheel;

    bool IsMouse() const { return Pointer < 0; }
};

/// Implemented by components of interface elements. The element that the pointer finds hears it or, when none of its
/// components does, the nearest further up. Once pressed, it keeps the pointer until that goes up.
class PointerReceiver
{
public:
    virtual ~PointerReceiver() = default;
    virtual void OnPointerEnter(const PointerEvent&) {}
    virtual void OnPointerExit(const PointerEvent&) {}
    virtual void OnPointerDown(const PointerEvent&) {}
    virtual void OnPointerUp(const PointerEvent&) {}
    /// Pressed and let go over the same element, without a drag between.
    virtual void OnPointerClick(const PointerEvent&) {}
};

/// Hears drags that begin on its element or on one below that does not drag itself.
class DragReceiver
{
public:
    virtual ~DragReceiver() = default;
    virtual void OnDragBegin(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent&) {}
    virtual void OnDragEnd(const PointerEvent&) {}
    /// True: the first pixel is a drag, and letting go is a click all the same, as for sliders and joysticks.
    virtual bool DragsAtOnce() const { return false; }
};

/// Something else was dropped on its element.
class DropReceiver
{
public:
    virtual ~DropReceiver() = default;
    virtual void OnDrop(const PointerEvent&) {}
};

/// For components that scroll.
class WheelReceiver
{
public:
    virtual ~WheelReceiver() = default;
    virtual void OnWheel(const PointerEvent&) {}
};

/// For components of objects in the world that have a collider. What stands in front on the interface does not keep
/// these away: ask for it.
class WorldPointerReceiver
{
public:
    virtual ~WorldPointerReceiver() = default;
    virtual void OnPointerEnter() {}
    /// Every frame while the pointer is over it.
    virtual void OnPointerOver() {}
    virtual void OnPointerExit() {}
    virtual void OnPointerDown() {}
    virtual void OnPointerUp() {}
};

} // namespace tarnwick
