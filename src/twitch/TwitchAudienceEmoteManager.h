#pragma once
#include "core/foundation/Singleton.h"
#include "core/util/PooledTemplate.h"
#include "engine/base/Vector.h"
#include "twitch/ChatMessage.h"
#include <map>

namespace tarnwick
{

class EnemyNameTag;

/// Shows and plays the chat's emotes: above the robots that a viewer has sent or, if there are none, above the
/// audience.
class TwitchAudienceEmoteManager : public Singleton<TwitchAudienceEmoteManager>
{
public:
    /// The objects need a TwitchAudienceEmoteSprite and a DestroyPooledAfterWait.
    PooledTemplate AudienceEmoteSpritePool;
    /// Maximum number shown at once, however busy the chat is.
    int MostAudienceEmotes = 30;
    /// Offsets from the seat: one in world space, and one towards the arena.
    Vector3 EmoteSpawnOffset;
    float ForwardOffset = 0;
    /// Seconds. The minimum between sounds applies only to emotes above the audience.
    float MinSecondsBetweenEmotes = 0, EmoteTimeToLive = 0;

    static void Describe(TypeOf<TwitchAudienceEmoteManager>& type);
    void Initialize();

    void StartEmoteForUser(const ChatEmote& emoteData, const std::string& msgUserName);

    // Called for the robots that the viewer has sent. `userName` has the capitalization that the chat uses.
    void OnEnemyNameTagCreated(const std::string& userName, EnemyNameTag& enemyNameTag);
    void OnEnemyNameTagDestroyed(const std::string& userName, EnemyNameTag& nameTag);

    // The emotes that have appeared in the chat so far, looked up by the text that viewers type. Letter case does not
    // matter.
    bool HasEmoteID(const std::string& emoteCode) const { return !GetEmoteID(emoteCode).empty(); }
    /// Empty if the emote is unknown.
    std::string GetEmoteID(const std::string& emoteCode) const;

private:
    void onTwitchChatMessage(const ChatMessage& message);
    void learnEmotes(const std::vector<ChatEmote>& emotes);
    /// False if there are too many emotes above the audience already, or if nobody is there.
    bool showAboveAudience(const ChatEmote& emote);
    void playSound(const ChatEmote& emote, Object& place);

    /// Keyed by viewer in lower case.
    std::map<std::string, std::vector<Ref<EnemyNameTag>>> _enemyNameTagDictionary;
    std::map<std::string, std::string> _emoteNamesToIDDictionary;
    double _lastEmoteTime = -1e9;
    bool _hasAddedChatListener = false;
};

} // namespace tarnwick
