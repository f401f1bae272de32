#include "twitch/TwitchCheeringManager.h"
#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/base/Text.h"
#include "engine/ui/Sprite.h"
#include "flow/CloneManager.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "flow/records/GameDataManager.h"
#include "presentation/audience/AudienceRoot.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "twitch/TwitchAudienceEmoteManager.h"
#include "twitch/TwitchChatClient.h"
#include "twitch/TwitchCheerAwardPresentation.h"
#include "twitch/TwitchEnemySpawnManager.h"
#include "twitch/TwitchSpawnRequestReference.h"
#include "upgrades/ArmorManager.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
/// The chat service sells no more bits at once. This keeps false claims from filling the memory with bots.
constexpr int mostBitsAtOnce = 100000;

/// For cheers such as "Hurray100", with which viewers give 100 bits and show that emote.
std::string potentialEmoteCode(const std::string& word)
{
    return word.substr(0, word.find_last_not_of("0123456789") + 1);
}

std::optional<ChatEmote> knownEmoteIn(const std::string& text)
{
    const TwitchAudienceEmoteManager& emotes = *TwitchAudienceEmoteManager::Instance();
    for (const std::string& word : Split(LowerCase(text)))
        if (const std::string code = potentialEmoteCode(word); word.size() > 1 && emotes.HasEmoteID(code))
            return ChatEmote{.Id = emotes.GetEmoteID(code), .Name = code};
    return std::nullopt;
}
} // namespace

void TwitchCheerAward::Describe(TypeOf<TwitchCheerAward>& type)
{
    type.Field("AwardType", &TwitchCheerAward::AwardType);
    type.Field("ImageSprite", &TwitchCheerAward::ImageSprite);
    type.Field("DefaultWeight", &TwitchCheerAward::DefaultWeight).AtLeast(0);
    type.Field("ReducedWeight", &TwitchCheerAward::ReducedWeight).AtLeast(0);
    type.Field("DialogueID", &TwitchCheerAward::DialogueID);
}

int TwitchCheerAward::GetWeight() const
{
    const TwitchCheeringManager& cheers = *TwitchCheeringManager::Instance();
    if (cheers.ShouldWeightBeZero(AwardType))
        return 0;
    return cheers.ShouldWeightBeReduced(AwardType) ? ReducedWeight : DefaultWeight;
}

void TwitchCheeringManager::Describe(TypeOf<TwitchCheeringManager>& type)
{
    using T = TwitchCheeringManager;
    type.Field("AwardData", &T::AwardData);
    type.Field("AwardPresentationTemplate", &T::AwardPresentationTemplate);
    type.Field("AllySpawns", &T::AllySpawns);
    type.Field("MinBitsForCheerBot", &T::MinBitsForCheerBot).AtLeast(1);
    type.Field("MaxCheerBotsPerRound", &T::MaxCheerBotsPerRound).AtLeast(1);
    type.Field("ReduceCloneWeightIfMoreThan", &T::ReduceCloneWeightIfMoreThan);
    type.Field("ZeroCloneWeightIfMoreThan", &T::ZeroCloneWeightIfMoreThan);
}

void TwitchCheeringManager::Initialize()
{
    TwitchChatClient* chat = TwitchChatClient::Instance();
    if (!chat || std::exchange(_hasAddedChatListener, true))
        return;
    chat->AddChatMessageListener({this, &TwitchCheeringManager::onTwitchChatMessage});
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::LevelSpawned, this, &TwitchCheeringManager::onLevelSpawned);
    events.AddEventListener(GlobalEvents::LevelDefeated, this, &TwitchCheeringManager::onLevelDefeated);
}

// --- From bits to bots ---

void TwitchCheeringManager::onTwitchChatMessage(const ChatMessage& message)
{
    if (message.CheerBits <= 0)
        return;
    std::optional<ChatEmote> emote = knownEmoteIn(message.PlainText);
    if (!emote && !message.Emotes.empty())
        emote = message.Emotes.front();
    AudienceRoot::Instance()->LetSomebodyCheer(message.CheerBits, message.UserName, emote ? emote->Id : "");

    int bits = std::min(message.CheerBits, mostBitsAtOnce);
    for (; bits >= MinBitsForCheerBot; bits -= MinBitsForCheerBot)
        enqueueCheerBot(message.UserName, emote);
    if (bits == 0)
        return;
    GameDataManager& run = *GameDataManager::Instance();
    bits += run.GetTwitchCheerPoolBits();
    if (bits >= MinBitsForCheerBot)
    {
        enqueueCheerBot(message.UserName, emote);
        bits -= MinBitsForCheerBot;
    }
    run.SetTwitchCheerPoolBits(bits);
    DispatchEvent(GlobalEvents::TwitchCheerPoolChanged);
}

TwitchSpawnRequest TwitchCheeringManager::makeCheerBot(const std::string& userName,
                                                       const std::optional<ChatEmote>& emoteData) const
{
    auto request = std::make_shared<TwitchSpawnRequestData>();
    request->UserName = userName;
    request->EnemyTemplate = EnemyFactory::Instance()->GetEnemyTemplate(EnemyType::CheerBot);
    request->IsAlliedWithPlayer = request->IsCheerBot = true;
    request->MaxDistanceFromPlayer = 15;
    request->BitsSpent = MinBitsForCheerBot;
    request->EmoteData = emoteData;
    return request;
}

void TwitchCheeringManager::SendWithLaterLevel(const std::string& userName)
{
    _cheerBotsToSpawnInFutureRounds.push_back(makeCheerBot(userName, {}));
    TwitchEnemySpawnManager::Instance()->MarkWaitingRobotsChanged();
}

void TwitchCheeringManager::SendAgain(const std::vector<TwitchSpawnRequest>& bots)
{
    auto& waiting = _cheerBotsToSpawnInFutureRounds;
    std::ranges::transform(bots, std::inserter(waiting, waiting.begin()),
                           [](const TwitchSpawnRequest& bot) { return bot->ForAnotherFight(); });
    TwitchEnemySpawnManager::Instance()->MarkWaitingRobotsChanged();
}

void TwitchCheeringManager::enqueueCheerBot(const std::string& userName, const std::optional<ChatEmote>& emoteData)
{
    TwitchEnemySpawnManager& spawner = *TwitchEnemySpawnManager::Instance();
    const TwitchSpawnRequest request = makeCheerBot(userName, emoteData);
    if (_numCheerBotsQueuedThisRound < MaxCheerBotsPerRound)
        spawner.EnqueueEnemy(request);
    else
    {
        _cheerBotsToSpawnInFutureRounds.push_back(request);
        spawner.MarkWaitingRobotsChanged();
        if (_numCheerBotsQueuedThisRound == MaxCheerBotsPerRound)
            SpeechAudioManager::Instance()->PlaySequence("TooManyCheerBots", true, 0);
    }
    ++_numCheerBotsQueuedThisRound;
}

void TwitchCheeringManager::onLevelSpawned()
{
    _numCheerBotsQueuedThisRound = 0;
    SendAgain(std::exchange(_botsWithUnfinishedAward, {})); // their awards have vanished with the old level
    auto& waiting = _cheerBotsToSpawnInFutureRounds;
    const auto end = waiting.begin() + std::min(std::ssize(waiting), std::ptrdiff_t(MaxCheerBotsPerRound));
    for (auto request = waiting.begin(); request != end; ++request)
        TwitchEnemySpawnManager::Instance()->EnqueueEnemy(*request);
    waiting.erase(waiting.begin(), end);
}

/// Bots that are still alive vanish with the level, so they leave their awards now.
void TwitchCheeringManager::onLevelDefeated()
{
    for (const Character* robot : CharacterTracker::Instance()->GetAllLivingCharacters())
        if (const auto sent = robot->Find<TwitchSpawnRequestReference>(); sent && sent->Request->IsCheerBot)
            CreateCheerAwardPresentation(robot->Position(), sent->Request);
}

void TwitchCheeringManager::DebugEnqueueCheerBot() { enqueueCheerBot("CheeryFakeUser", knownEmoteIn("KappaPride")); }

// --- Awards ---

bool TwitchCheeringManager::ShouldWeightBeZero(TwitchCheerAwardType awardType) const
{
    if (awardType == TwitchCheerAwardType::Ally)
        return GameFlowManager::Instance()->HasWonRound(); // it would vanish with the level
    if (awardType == TwitchCheerAwardType::Armor)
    {
        const FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot();
        return !player || !player->IsAlive(); // the next clone would not get it
    }
    return awardType == TwitchCheerAwardType::Clone &&
           CloneManager::Instance()->GetNumClones() >= ZeroCloneWeightIfMoreThan;
}

bool TwitchCheeringManager::ShouldWeightBeReduced(TwitchCheerAwardType awardType) const
{
    if (awardType == _previousCheerAward)
        return true;
    switch (awardType)
    {
    case TwitchCheerAwardType::SkillPoint:
        return !UpgradeManager::Instance()->HasAnyUpgradesAvailable();
    case TwitchCheerAwardType::Clone:
        return CloneManager::Instance()->GetNumClones() >= ReduceCloneWeightIfMoreThan;
    case TwitchCheerAwardType::Armor:
        return ArmorManager::Instance()->HasFullArmor(CharacterTracker::Instance()->GetPlayerRobot());
    default:
        return false;
    }
}

std::vector<std::shared_ptr<Sprite>> TwitchCheeringManager::GetAllCheerRewardSprites() const
{
    std::vector<std::shared_ptr<Sprite>> sprites;
    for (const TwitchCheerAward& award : AwardData)
        sprites.push_back(award.ImageSprite);
    return sprites;
}

void TwitchCheeringManager::CreateCheerAwardPresentation(const Vector3& worldPosition,
                                                         const TwitchSpawnRequest& spawnRequest)
{
    const TwitchCheerAward* award = WeightedRandomPicker::PickFromList(AwardData);
    if (!award)
        return;
    _previousCheerAward = award->AwardType;
    if (spawnRequest)
    {
        _botsWithUnfinishedAward.push_back(spawnRequest);
        TwitchEnemySpawnManager::Instance()->MarkWaitingRobotsChanged();
    }
    App::Current()
        .World.Instantiate(*AwardPresentationTemplate, {worldPosition, {}, LevelSpecificWorldRoot::Root()})
        .StartPresentation(award->ImageSprite, award->AwardType, spawnRequest, award->DialogueID,
                           spawnRequest ? spawnRequest->EmoteData : std::nullopt);
}

bool TwitchCheeringManager::FinishAward(const TwitchSpawnRequest& spawnRequest)
{
    if (!spawnRequest)
        return true;
    if (GameFlowManager::Instance()->HasLostRound() || std::erase(_botsWithUnfinishedAward, spawnRequest) == 0)
        return false;
    TwitchEnemySpawnManager::Instance()->MarkWaitingRobotsChanged();
    return true;
}

void TwitchCheeringManager::ApplyCheerAward(TwitchCheerAwardType awardType, const Vector3& spawnPosition,
                                            const std::string& cheerUserName, const std::optional<ChatEmote>& emoteData)
{
    switch (awardType)
    {
    case TwitchCheerAwardType::Armor:
        if (FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot(); player && player->IsAlive())
        {
            ArmorManager::Instance()->AddArmorToPlayerData();
            ArmorManager::Instance()->ApplyArmorTo(*player, false);
        }
        return;
    case TwitchCheerAwardType::Clone:
        return CloneManager::Instance()->CreateClone(false);
    case TwitchCheerAwardType::SkillPoint:
        return UpgradeManager::Instance()->IncreaseSkillPoints();
    case TwitchCheerAwardType::Ally:
    {
        const auto request = std::make_shared<TwitchSpawnRequestData>();
        request->UserName = cheerUserName;
        request->EnemyTemplate = EnemyFactory::Instance()->GetEnemyTemplate(Chance().Pick(AllySpawns));
        request->IsAlliedWithPlayer = true;
        request->EmoteData = emoteData;
        TwitchEnemySpawnManager::Instance()->SpawnEnemy(request, spawnPosition);
        return;
    }
    case TwitchCheerAwardType::None:
    case TwitchCheerAwardType::Bombs:
        return;
    }
}

} // namespace tarnwick
