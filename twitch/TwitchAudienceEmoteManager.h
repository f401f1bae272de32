#pragma once
#include "core/foundation/Singleton.h"
#include "core/util/PooledTemplate.h"
#include "engine/base/Vector.h"
#include "twitch/ChatMessage.h"
#include <map>

namespace tarnwick
{

class EnemyNameTag;

/// Shows and sounds the emotes of the chat: over the robots that a viewer has sent, or above the audience when he has
/// none.
class TwitchAudienceEmoteManager : public Singleton<TwitchAudienceEmoteManager>
{
public:
    /// Of TwitchAudienceEmoteSprite and DestroyPooledAfterWait.
    PooledTemplate AudienceEmoteSpritePool;
    /// More are not shown at once, however busy the chat is.
    int MostAudienceEmotes = 30;
    /// From who sits there: in the world, and towards the arena.
    Vector3 EmoteSpawnOffset;
    float ForwardOffset = 0;
    /// Seconds. Only emotes above the audience keep silent in between.
    float MinSecondsBetweenEmotes = 0, EmoteTimeToLive = 0;

    static void Describe(TypeOf<TwitchAudienceEmoteManager>& type);
    void Initialize();

    void StartEmoteForUser(const ChatEmote& emoteData, const std::string& msgUserName);

    // Of the robots that were sent in his name, as the chat writes it.
    void OnEnemyNameTagCreated(const std::string& userName, EnemyNameTag& enemyNameTag);
    void OnEnemyNameTagDestroyed(const std::string& userName, EnemyNameTag& nameTag);

    // The emotes that the chat has used so far, by what one types for them, in any letter case.
    bool HasEmoteID(const std::string& emoteCode) const { return !GetEmoteID(emoteCode).empty(); }
    /// Empty for an unknown one.
    std::string GetEmoteID(const std::string& emoteCode) const;

private:
    void onTwitchChatMessage(const ChatMessage& message);
    void learnEmotes(const std::vector<ChatEmote>& emotes);
    /// False when the audience has enough of them, or nobody is there.
    bool showAboveAudience(const ChatEmote& emote);
    void playSound(const ChatEmote& emote, Object& place);

    std::map<std::string, std::vector<Ref<EnemyNameTag>>> _enemyNameTagDictionary;
    std::map<std::string, std::string> _emoteNamesToIDDictionary;
    double _lastEmoteTime = -1e9;
    bool _hasAddedChatListener = false;
};

} // namespace tarnwick
