#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

/// The state of a button on the screen. It stays Pressed or Released for the rest of the frame in which that was
/// reported, and becomes Held or None in the next frame, whatever happens to the button's object in the meantime.
class ButtonState
{
public:
    enum : int
    {
        None = 0,
        Pressed = 1,
        Held = 2,
        Released = 3
    };

    ButtonState& operator=(int reported)
    {
        const int before = *this;
        if ((reported == Pressed || reported == Held) && (before == None || before == Released))
            _wentDown = Time().FrameCount;
        _reported = reported;
        _frame = Time().FrameCount;
        return *this;
    }
    operator int() const
    {
        if (_frame == Time().FrameCount)
            return _reported;
        return _reported == Pressed ? Held : _reported == Released ? None : _reported;
    }

    /// True if the button was pressed in this frame, even if it has already been released.
    bool WentDown() const { return _wentDown == Time().FrameCount; }

private:
    int _reported = None;
    int64_t _frame = -1, _wentDown = -1;
};

} // namespace tarnwick
