#pragma once
#include "tools/levels/Layout.h"

namespace tarnwick
{

/// A block as somebody sees it.
struct Slab
{
    const LaidOutThing* Laid = nullptr;
    /// What is painted on it; empty for glass, which hides nothing.
    std::string Look;
    bool HasPattern = true;
    std::vector<std::string> Sections;
};

/// Two surfaces in one plane flicker, wherever something else is painted on them. Fails at the line of the first block
/// that shows this.
void RefuseSharedPlanes(const std::vector<Slab>& slabs);

} // namespace tarnwick
