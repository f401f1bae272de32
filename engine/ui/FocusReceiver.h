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

/// Hears what happens to the selected element; every component of it does.
class FocusReceiver
{
public:
    virtual ~FocusReceiver() = default;
    virtual void OnSelected() {}
    virtual void OnDeselected() {}
    virtual void OnSubmit() {}
    /// Returns whether it had a use for it; otherwise those further up are asked.
    virtual bool OnCancel() { return false; }
    /// Returns whether it used the direction itself, as a slider does; otherwise the selection moves on.
    virtual bool OnMove(Direction) { return false; }
};

} // namespace tarnwick
