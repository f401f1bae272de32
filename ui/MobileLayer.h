#pragma once

namespace tarnwick
{

/// What the loader asks of the mobile layer. Ask through Neighbour<MobileLayer>(); without one there is nothing to wait
/// for.
class MobileLayer
{
public:
    virtual ~MobileLayer() = default;
    /// The sound library is there; an empty one, should it have failed to load.
    virtual bool CanInit() const { return true; }
};

} // namespace tarnwick
