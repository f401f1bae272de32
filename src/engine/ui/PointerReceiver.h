#pragma once
#include "engine/base/Vector.h"
#include "engine/world/Object.h"

namespace tarnwick
{

class Camera;

/// An event of a mouse button or a finger.
struct PointerEvent
{
    /// The finger's id, or -1 for the left mouse button, -2 for the right and -3 for the middle one.
    int Pointer = -1;
    /// 0 for the left button or a finger, 1 for the right button, 2 for the middle one.
    int Button = 0;
    /// In pixels from the upper left of the screen.
    Vector2 Position;
    Vector2 Movement;
    Vector2 PressedAt;
    /// The element that was pressed, and the element under the pointer now.
    Ref<Object> Pressed;
    Ref<Object> Over;
    /// The camera that shows the world behind this point, or null.
    Ref<Camera> Eye;
    /// True for a press that soon follows another one in the same place, like the second one of a double click.
    bool IsRepeated = false;
    bool IsDragging = false;
    /// Movement of the wheel in steps; up is positive.
    Vector2 Wheel;

    bool IsMouse() const { return Pointer < 0; }
};

/// Implemented by components of interface elements. Events go to the element under the pointer or, if none of its
/// components implements this, to the nearest object above that does. A pressed element keeps the pointer until it is
/// released.
class PointerReceiver
{
public:
    virtual ~PointerReceiver() = default;
    virtual void OnPointerEnter(const PointerEvent&) {}
    virtual void OnPointerExit(const PointerEvent&) {}
    virtual void OnPointerDown(const PointerEvent&) {}
    virtual void OnPointerUp(const PointerEvent&) {}
    /// Called if the pointer was pressed and released over the same element, without a drag in between.
    virtual void OnPointerClick(const PointerEvent&) {}
};

/// Receives drags that begin on its element, or on an element below that does not handle drags itself.
class DragReceiver
{
public:
    virtual ~DragReceiver() = default;
    virtual void OnDragBegin(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent&) {}
    virtual void OnDragEnd(const PointerEvent&) {}
    /// If true, the drag starts with the first pixel of movement, and releasing the pointer still counts as a click.
    /// Meant for sliders and joysticks.
    virtual bool DragsAtOnce() const { return false; }
};

/// Called when something else is dropped on its element.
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

/// For components of world objects that have a collider. They receive events even if an interface element is in front;
/// check Interface::At if that matters.
class WorldPointerReceiver
{
public:
    virtual ~WorldPointerReceiver() = default;
    virtual void OnPointerEnter() {}
    /// Called every frame while the pointer is over the object.
    virtual void OnPointerOver() {}
    virtual void OnPointerExit() {}
    virtual void OnPointerDown() {}
    virtual void OnPointerUp() {}
};

} // namespace tarnwick
