#pragma once

namespace tarnwick
{

/// What the loader asks of the mobile layer. Ask through Neighbour<MobileLayer>(); without one there is nothing to wait
/// for.
class MobileLayer
{
public:
    virtual ~MobileLayer() = default;
    /// The sound library is there.
    virtual bool CanInit() const { return true; }
    /// It will never be: the game goes on without.
    virtual bool HasFailed() const { return false; }
};

} // namespace tarnwick
