#pragma once

namespace tarnwick
{

/// Implemented by components that request a size for their element. Axis 0 is horizontal, 1 is vertical.
class Sized
{
public:
    virtual ~Sized() = default;
    /// No layout makes the element smaller than this.
    virtual float MinimumLength(int) const { return 0; }
    /// Below zero if the component requests no size.
    virtual float PreferredLength(int) const { return -1; }
};

} // namespace tarnwick
