#pragma once

namespace tarnwick
{

/// What the loader asks of the mobile layer. Ask through Neighbour<MobileLayer>(); without one there is nothing to wait
/// for.
class MobileLayer
{
public:
    virtual ~MobileLayer() = default;
    /// The sound library is there, or will never be.
    virtual bool CanInit() const { return true; }
};

} // namespace tarnwick
