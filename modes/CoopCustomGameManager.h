#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

class ClientCustomizeCoopGameEvent;

/// Keeps the rules that the host of a private co-op run has chosen.
class CoopCustomGameManager : public Singleton<CoopCustomGameManager>
{
public:
    void Initialize() { NotYet(); }
    /// On the server: from the host.
    void ProcessClientCustomizationEvent(const ClientCustomizeCoopGameEvent&) { NotYet(); }
};

} // namespace tarnwick
