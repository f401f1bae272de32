#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Shows the emotes of the chat in the arena.
class TwitchAudienceEmoteManager : public Singleton<TwitchAudienceEmoteManager>
{
public:
    void Initialize() { NotYet(); }
};

} // namespace tarnwick
