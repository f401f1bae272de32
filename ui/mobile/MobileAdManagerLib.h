#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// The phone's side of the game, one for the whole program. It brings the library of sounds into being, which outlives
/// all scenes; the loader waits for that.
class MobileAdManagerLib : public Singleton<MobileAdManagerLib>
{
public:
    /// The library of sounds is there; an empty one, should it have failed to load.
    bool CanInit() const { return _canInit; }
    void OnStarted() override;

private:
    bool _canInit = false;
};

} // namespace tarnwick
