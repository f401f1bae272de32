#pragma once
#include "tools/levels/Facets.h"
#include "tools/levels/Layout.h"

namespace tarnwick
{

/// A block or a prop as somebody sees it.
struct Seen
{
    const LaidOutThing* Laid = nullptr;
    std::vector<std::string> Sections;
    /// A block: what is painted on it. Empty for glass, which hides nothing.
    std::string Look;
    bool HasPattern = false;
    /// A prop: its surface, in its own measure.
    const Facets* Surface = nullptr;
};

/// Two surfaces in one plane flicker, wherever something else is painted on them. Fails at the line of the first thing
/// that shows this.
void RefuseSharedPlanes(const std::vector<Seen>& things);

} // namespace tarnwick
