#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "twitch/ChatMessage.h"

namespace tarnwick
{

class EnemyNameTag;

/// Shows the emotes of the chat in the arena.
class TwitchAudienceEmoteManager : public Singleton<TwitchAudienceEmoteManager>
{
public:
    void Initialize() { NotYet(); }
    /// At his robots, or above the audience when he has none.
    void StartEmoteForUser(const ChatEmote& /*emoteData*/, const std::string& /*msgUserName*/) { NotYet(); }
    // Emotes of a viewer appear at the name tags of his robots.
    void OnEnemyNameTagCreated(const std::string& /*userName*/, EnemyNameTag&) { NotYet(); }
    void OnEnemyNameTagDestroyed(const std::string& /*userName*/, EnemyNameTag&) { NotYet(); }
};

} // namespace tarnwick
