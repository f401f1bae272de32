#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

class ClientCustomize1v1GameEvent;

/// Keeps the rules that the host of a private duel has chosen.
class Multiplayer1v1CustomGameManager : public Singleton<Multiplayer1v1CustomGameManager>
{
public:
    void Initialize() { NotYet(); }
    /// On the server: from the host.
    void ProcessClientCustomizationEvent(const ClientCustomize1v1GameEvent&) { NotYet(); }
};

} // namespace tarnwick
