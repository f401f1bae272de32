#pragma once
#include <set>

namespace tarnwick
{

/// The types of events that no client pays for with its Share, whatever makes the server send them.
struct UnchargedEvents
{
    std::set<int> Types;
};

} // namespace tarnwick
