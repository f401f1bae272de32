#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

class EnemyNameTag;

/// Shows the emotes of the chat in the arena.
class TwitchAudienceEmoteManager : public Singleton<TwitchAudienceEmoteManager>
{
public:
    void Initialize() { NotYet(); }
    // Emotes of a viewer appear at the name tags of his robots.
    void OnEnemyNameTagCreated(const std::string& /*userName*/, EnemyNameTag&) { NotYet(); }
    void OnEnemyNameTagDestroyed(const std::string& /*userName*/, EnemyNameTag&) { NotYet(); }
};

} // namespace tarnwick
