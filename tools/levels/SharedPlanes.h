#pragma once
#include "tools/levels/Facets.h"
#include "tools/levels/Layout.h"

namespace tarnwick
{

/// The visible side of a block or a prop.
struct Seen
{
    const LaidOutThing* Laid = nullptr;
    std::vector<std::string> Sections;
    /// For a block: its texture. Empty for glass, which hides nothing.
    std::string Look;
    bool HasPattern = false;
    /// For a prop: its surface, in its own space.
    const Facets* Surface = nullptr;
};

/// Two surfaces in the same plane flicker if they look different. Throws at the line of the first thing with such a
/// surface.
void RefuseSharedPlanes(const std::vector<Seen>& things);

} // namespace tarnwick
