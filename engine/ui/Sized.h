#pragma once

namespace tarnwick
{

/// Implemented by components that know how large their element would like to be. Axis 0 is across, 1 up.
class Sized
{
public:
    virtual ~Sized() = default;
    /// No layout makes it smaller.
    virtual float MinimumLength(int) const { return 0; }
    /// Below zero: no opinion.
    virtual float PreferredLength(int) const { return -1; }
};

} // namespace tarnwick
