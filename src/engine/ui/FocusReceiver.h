#pragma once

namespace tarnwick
{

enum class Direction
{
    Left,
    Right,
    Up,
    Down
};

/// Receives the focus events of the selected element. Every component of the element that implements it is called.
class FocusReceiver
{
public:
    virtual ~FocusReceiver() = default;
    virtual void OnSelected() {}
    virtual void OnDeselected() {}
    virtual void OnSubmit() {}
    /// Returns true if it handled the event. Otherwise, the objects further up are tried.
    virtual bool OnCancel() { return false; }
    /// Returns true if it used the direction itself, as a slider does. Otherwise, the selection moves on.
    virtual bool OnMove(Direction) { return false; }
};

} // namespace tarnwick
