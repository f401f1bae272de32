#include "twitch/TwitchAudienceEmoteManager.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/settings/SettingsManager.h"
#include "core/util/DestroyPooledAfterWait.h"
#include "engine/base/Text.h"
#include "engine/ui/FollowWorldPosition.h"
#include "presentation/audience/AudienceManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "twitch/TwitchAudienceEmoteSprite.h"
#include "twitch/TwitchChatClient.h"
#include "twitch/TwitchEnemySpawnManager.h"
#include "ui/match/EnemyNameTag.h"

namespace tarnwick
{

namespace
{
constexpr size_t mostEmotesKnown = 5000;
} // namespace

void TwitchAudienceEmoteManager::Describe(TypeOf<TwitchAudienceEmoteManager>& type)
{
    using T = TwitchAudienceEmoteManager;
    type.Field("AudienceEmoteSpritePool", &T::AudienceEmoteSpritePool);
    type.Field("MostAudienceEmotes", &T::MostAudienceEmotes);
    type.Field("EmoteSpawnOffset", &T::EmoteSpawnOffset);
    type.Field("ForwardOffset", &T::ForwardOffset);
    type.Field("MinSecondsBetweenEmotes", &T::MinSecondsBetweenEmotes);
    type.Field("EmoteTimeToLive", &T::EmoteTimeToLive);
}

void TwitchAudienceEmoteManager::Initialize()
{
    TwitchChatClient* chat = TwitchChatClient::Instance();
    if (!chat || std::exchange(_hasAddedChatListener, true))
        return;
    chat->AddChatMessageListener({this, &TwitchAudienceEmoteManager::onTwitchChatMessage});
}

void TwitchAudienceEmoteManager::onTwitchChatMessage(const ChatMessage& message)
{
    if (message.Emotes.empty())
        return;
    learnEmotes(message.Emotes);
    if (LowerCase(message.PlainText).starts_with("!spawn"))
        return; // the emote is shown when the robot arrives
    TwitchEnemySpawnManager::Instance()->TrySetEmoteForLaterSpawn(message.UserName, message.Emotes.front());
    StartEmoteForUser(message.Emotes.front(), message.UserName);
}

// --- Names of emotes ---

void TwitchAudienceEmoteManager::learnEmotes(const std::vector<ChatEmote>& emotes)
{
    for (const ChatEmote& emote : emotes)
        if (_emoteNamesToIDDictionary.size() < mostEmotesKnown)
            _emoteNamesToIDDictionary.try_emplace(LowerCase(emote.Name), emote.Id);
}

std::string TwitchAudienceEmoteManager::GetEmoteID(const std::string& emoteCode) const
{
    const auto found = _emoteNamesToIDDictionary.find(LowerCase(emoteCode));
    return found == _emoteNamesToIDDictionary.end() ? std::string() : found->second;
}

// --- Name tags ---

void TwitchAudienceEmoteManager::OnEnemyNameTagCreated(const std::string& userName, EnemyNameTag& enemyNameTag)
{
    if (_hasAddedChatListener)
        _enemyNameTagDictionary[LowerCase(userName)].emplace_back(enemyNameTag);
}

void TwitchAudienceEmoteManager::OnEnemyNameTagDestroyed(const std::string& userName, EnemyNameTag& nameTag)
{
    const auto tags = _enemyNameTagDictionary.find(LowerCase(userName));
    if (tags == _enemyNameTagDictionary.end())
        return;
    std::erase_if(tags->second, [&](const Ref<EnemyNameTag>& tag) { return !tag || tag == &nameTag; });
    if (tags->second.empty())
        _enemyNameTagDictionary.erase(tags);
}

// --- Showing them ---

void TwitchAudienceEmoteManager::StartEmoteForUser(const ChatEmote& emoteData, const std::string& msgUserName)
{
    Ref<Object> robot;
    if (const auto tags = _enemyNameTagDictionary.find(LowerCase(msgUserName)); tags != _enemyNameTagDictionary.end())
        for (const Ref<EnemyNameTag>& tag : tags->second)
            if (tag)
            {
                tag->ActivateEmoteSprite(tag->EmoteSprite->LoadEmote(emoteData.Id));
                robot = tag->Find<FollowWorldTransform>()->TargetTransform;
            }
    if (robot)
        return playSound(emoteData, *robot);
    if (showAboveAudience(emoteData) && Time().UnscaledNow - _lastEmoteTime > MinSecondsBetweenEmotes)
        playSound(emoteData, Self());
}

bool TwitchAudienceEmoteManager::showAboveAudience(const ChatEmote& emote)
{
    if (AudienceEmoteSpritePool.GetNumActiveObjects() >= MostAudienceEmotes)
        return false;
    const std::optional<Matrix> seat = AudienceManager::Instance()->GetRandomAudienceMatrixInView();
    if (!seat)
        return false;
    Object& shown = *AudienceEmoteSpritePool.InstantiateNewObject();
    const Vector3 towardsArena = -seat->X.Unit();
    shown.SetPose(seat->Origin + towardsArena * ForwardOffset + EmoteSpawnOffset, Quaternion::Look(-towardsArena));
    TwitchAudienceEmoteSprite& sprite = *shown.Find<TwitchAudienceEmoteSprite>();
    sprite.OnSpriteLoaded(sprite.LoadEmote(emote.Id));
    sprite.StartAnimating();
    shown.Find<DestroyPooledAfterWait>()->StartCountdown(EmoteTimeToLive);
    return true;
}

void TwitchAudienceEmoteManager::playSound(const ChatEmote& emote, Object& place)
{
    if (SettingsManager::Instance()->AreEmotesMuted())
        return;
    _lastEmoteTime = Time().UnscaledNow;
    const std::string sequence = "TwitchEmote-" + LowerCase(emote.Name);
    SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    if (speech.HasSpeechWithNameVariant(sequence))
        speech.PlayClipAtTransform(sequence, place, 0, 3, nullptr);
    else
        AudioManager::Instance()->PlayClipAtPosition(AudioLibrary::Instance()->TwitchEmoteActivationSound,
                                                     place.Position());
}

} // namespace tarnwick
