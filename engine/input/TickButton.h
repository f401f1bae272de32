#pragma once
#include <utility>

namespace tarnwick
{

/// A button that frames press and ticks read. "Went down" holds for one frame, which may have no tick or three: here a
/// press waits for the next tick, and that tick alone gets it.
///
///     void OnFrame() override { _jump.Feed(_player.IsHeld("Jump")); }
///     void OnPhysicsStep() override { if (_jump.TakePress()) Leap(); }
class TickButton
{
public:
    /// Once a frame.
    void Feed(bool isHeld)
    {
        _pressed |= isHeld && !_held;
        _released |= !isHeld && _held;
        _held = isHeld;
    }
    /// Also for a press that was over before a tick came.
    bool IsHeld() const { return _held || _pressed; }
    bool TakePress() { return std::exchange(_pressed, false); }
    bool TakeRelease() { return !_pressed && std::exchange(_released, false); }
    void Clear() { *this = {}; }

private:
    bool _held = false, _pressed = false, _released = false;
};

} // namespace tarnwick
