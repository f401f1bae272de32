#pragma once

namespace tarnwick
{

class Volume;

/// Eyes among the voxels of a body part, which flash and go out when its robot dies. Whoever does that stands on the
/// part's object and implements this.
class DyingEyes
{
public:
    virtual ~DyingEyes() = default;
    /// Until then the part's material is theirs.
    virtual bool IsPlayingDeathAnimation() const { return false; }
    /// What is cut off has dead eyes at once.
    virtual void PutOutIn(Volume& /*severedPiece*/) const {}
};

} // namespace tarnwick
