#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Lets a player who is out watch the others.
class MultiplayerSpectateManager : public Singleton<MultiplayerSpectateManager>
{
public:
    /// The watched player's id; empty for nobody.
    std::string GetCurrentlySpectatingCharacter() const
    {
        NotYet();
        return {};
    }
    bool IsInSpectatorMode() const
    {
        NotYet();
        return false;
    }
    void EnterSpectatorMode() { NotYet(); }
    void ExitSpectatorMode() { NotYet(); }
};

} // namespace tarnwick
