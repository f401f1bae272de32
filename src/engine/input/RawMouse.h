#pragma once
#include "engine/base/Vector.h"
#include <memory>
#include <optional>

namespace tarnwick
{

/// Reads the movements of mice from the X server, because SDL before 2.28 loses some: it drops a movement that equals
/// the one before and comes within the same millisecond. A mouse that reports quickly would then turn the view too
/// little, and unevenly.
class RawMouse
{
public:
    RawMouse();
    ~RawMouse();

    /// Returns the movement since the last call, in pixels, or nothing if SDL's own count holds. It does with a newer
    /// SDL, on other systems, and for tablets and the mice of some virtual machines, which report positions.
    std::optional<Vector2> Take();

private:
    struct Listener;
    std::unique_ptr<Listener> _listener;
};

} // namespace tarnwick
