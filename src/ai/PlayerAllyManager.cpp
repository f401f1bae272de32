#include "ai/PlayerAllyManager.h"
#include "ai/CharacterTracker.h"
#include "ai/HumanFactsManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/util/PhysicsManager.h"
#include "engine/physics/Physics.h"
#include "engine/session/Entity.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "match/EmoteManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "story/CutSceneManager.h"
#include "story/OutsideArenaSpawnPoint.h"
#include "story/Story3_IntroCutScene.h"
#include "ui/GameUIRoot.h"
#include "ui/story/StoryAllyNameTag.h"
#include "upgrades/ArmorManager.h"
#include "upgrades/UpgradeCollection.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
const EscapedHumanData& dataOf(bool isFirstHuman)
{
    const MetagameProgressManager& story = *MetagameProgressManager::Instance();
    return isFirstHuman ? story.GetFirstEscapedHumanData() : story.GetSecondEscapedHumanData();
}

bool isThere(const FirstPersonMover* human) { return human && human->IsAlive(); }

/// If the level has no spawn point for the player, they start at that of their ally, or at the origin of the level.
const Object* placeFor(bool isFirstHuman, bool isMainPlayer, OutsideArenaSpawnPoint*& spawnPoint)
{
    const LevelManager& levels = *LevelManager::Instance();
    if (!spawnPoint)
        spawnPoint = levels.GetOutsideArenaSpawnPointForInitialSpawn(isFirstHuman);
    if (!spawnPoint)
    {
        TheLog().Warning("The level has no spawn point for one of the two humans.");
        if (isMainPlayer)
            spawnPoint = levels.GetOutsideArenaSpawnPointForInitialSpawn(!isFirstHuman);
    }
    if (spawnPoint)
        return spawnPoint->SpawnPoint ? spawnPoint->SpawnPoint.Get() : &spawnPoint->Self();
    return isMainPlayer ? LevelSpecificWorldRoot::Root() : nullptr;
}

/// Moves the human out of the booth. Otherwise, the player's camera would be inside its walls.
void stepOutOfBooth(FirstPersonMover& human)
{
    constexpr float door = 3, farEnough = 10, body = 1.2f; // the booth may still be growing, so it is ignored
    const Vector3 breast = human.Position() + Vector3(0, 2, 0) + human.Forward() * door;
    const Hit obstacle =
        PhysicsManager::FindWallOrFloor(Cast::Along(breast, human.Forward(), farEnough - door).Ball(body));
    const float way = obstacle ? door + std::max(0.0f, obstacle.Distance - body) : farEnough;
    human.Self().SetPosition(human.Position() + human.Forward() * way);
}

/// The run has one list of armour, for the player's body. When a new body is built, it still describes the last one, or
/// what was chosen last in the hideout.
void giveOwnArmour(const EscapedHumanData& human)
{
    GameDataManager::Instance()->ClearPlayerArmorData();
    if (human.Upgrades.contains(UpgradeType::Armor))
        ArmorManager::Instance()->AddArmorToPlayerData();
}
} // namespace

void PlayerAllyManager::Describe(TypeOf<PlayerAllyManager>& type)
{
    type.Field("StoryAllyNameTagPool", &PlayerAllyManager::StoryAllyNameTagPool);
    type.Field("TimeBeforeAllyRespawn", &PlayerAllyManager::TimeBeforeAllyRespawn);
    type.Field("LevelEditorAllyNameTagColor", &PlayerAllyManager::LevelEditorAllyNameTagColor);
}

void PlayerAllyManager::Initialize()
{
    if (std::exchange(_hasAddedEventListeners, true))
        return;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::CharacterPlayedEmote, this, &PlayerAllyManager::onCharacterPlayedEmote);
    events.AddEventListener(GlobalEvents::CharacterKilled, this, &PlayerAllyManager::onCharacterKilled);
    events.AddEventListener(GlobalEvents::GameRestarted, this, &PlayerAllyManager::onGameRestarted);
}

// --- The two humans ---

FirstPersonMover* PlayerAllyManager::SpawnPreviousHuman(const HumanToSpawn& wanted)
{
    auto [isFirstHuman, isMainPlayer, spawnPoint] = wanted;
    const Object* place = placeFor(isFirstHuman, isMainPlayer, spawnPoint);
    if (!place)
        return nullptr;
    const EscapedHumanData& data = dataOf(isFirstHuman);
    const HumanFactSet& facts = data.HumanFacts;
    if (isMainPlayer)
        giveOwnArmour(data);
    FirstPersonMover* human = GameFlowManager::Instance()->SpawnPlayer(
        *place, {.DestroyConstructionProps = false, .AssignMainPlayer = isMainPlayer},
        HumanFactsManager::Instance()->GetFavColorValue(facts.FavouriteColorIndex),
        spawnPoint ? spawnPoint->CharacterModelOverride.Get() : nullptr);
    if (!human)
        return nullptr;
    if (!isMainPlayer)
    {
        human->DisableMainPlayerInput();
        human->SetCameraHolderEnabled(false);
        human->Find<Entity>()->TakeControl();
    }
    CreateStoryAllyNameTag(*human, facts);
    human->Self().Name += isFirstHuman ? " 1" : " 2";
    (isFirstHuman ? _firstHuman : _secondHuman) = human;
    RefreshPlayerUpgrades(*human);
    return human;
}

void PlayerAllyManager::BuildAlly(bool isFirstHuman, OutsideArenaSpawnPoint* spawnPoint)
{
    if (FirstPersonMover* ally = SpawnPreviousHuman({.IsFirstHuman = isFirstHuman, .SpawnPoint = spawnPoint}))
        CutSceneManager::Instance()->StartConstructionSequence(*ally, true);
}

void PlayerAllyManager::CompleteAlly()
{
    _timeToRespawnAlly = NotScheduled;
    if (const std::optional<bool> isFirst = missingHuman())
        BuildAlly(*isFirst, nullptr);
    if (auto* ally = dynamic_cast<FirstPersonMover*>(CharacterTracker::Instance()->GetPlayerAlly()))
        CutSceneManager::Instance()->FinishBusinessConstruction(*ally);
}

void PlayerAllyManager::SetHumansFree()
{
    CharacterTracker& everybody = *CharacterTracker::Instance();
    FirstPersonMover* player = everybody.GetPlayerRobot();
    auto* ally = dynamic_cast<FirstPersonMover*>(everybody.GetPlayerAlly());
    for (FirstPersonMover* human : {player, ally})
        if (human && human->HasCharacterModel() && human->GetCharacterModel()->ConstructionProps)
        {
            human->GetCharacterModel()->DestroyConstructionProps();
            stepOutOfBooth(*human);
        }
    if (ally)
        ally->EnableAI();
    if (GameFlowManager& game = *GameFlowManager::Instance(); !game.HasRoundStarted())
        game.StartCombat();
    if (GameUIRoot* panels = GameUIRoot::Instance())
        panels->SetPlayerHUDVisible(true);
}

void PlayerAllyManager::onGameRestarted()
{
    _keeper.Forget();
    if (GameModeManager::IsStoryChapter3() && !Story3_IntroCutScene::Instance())
        SetHumansFree();
}

void PlayerAllyManager::DestroyAllPlayerAllies()
{
    if (!GameModeManager::ShouldDestroyFirstPersonmoverGarbageThatIsDetached())
        return;
    _timeToRespawnAlly = NotScheduled;
    for (Ref<FirstPersonMover>* human : {&_firstHuman, &_secondHuman})
        if (const FirstPersonMover* robot = std::exchange(*human, nullptr))
            robot->Self().Destroy();
}

// --- Rebuilding ---

std::optional<bool> PlayerAllyManager::missingHuman() const
{
    if (isThere(_firstHuman) == isThere(_secondHuman))
        return {};
    return !isThere(_firstHuman);
}

void PlayerAllyManager::onCharacterKilled(Character* character)
{
    if (GameModeManager::IsStoryChapter3() && (character == _firstHuman || character == _secondHuman) &&
        !CutSceneManager::Instance()->ShouldGameIgnoreCharactersDying())
        ScheduleRespawnOfAlly();
}

void PlayerAllyManager::ScheduleRespawnOfAlly() { _timeToRespawnAlly = Time().Now + TimeBeforeAllyRespawn; }

void PlayerAllyManager::RespawnAllyAt(OutsideArenaSpawnPoint& outsideArenaSpawnPoint)
{
    if (const std::optional<bool> isFirst = missingHuman())
    {
        _timeToRespawnAlly = NotScheduled;
        BuildAlly(*isFirst, &outsideArenaSpawnPoint);
    }
}

void PlayerAllyManager::OnFrame()
{
    if (_timeToRespawnAlly > 0 && Time().Now > _timeToRespawnAlly)
    {
        _timeToRespawnAlly = NotScheduled;
        if (const std::optional<bool> isFirst = missingHuman())
            BuildAlly(*isFirst, nullptr);
    }
    FirstPersonMover* player = GameModeManager::IsStoryChapter3() && !CutSceneManager::Instance()->IsInCutscene()
                                   ? CharacterTracker::Instance()->GetPlayerRobot()
                                   : nullptr;
    FirstPersonMover* ally = player == _firstHuman ? _secondHuman : _firstHuman;
    if (isThere(player) && isThere(ally))
        _keeper.Keep(*player, *ally);
}

// --- Identity ---

void PlayerAllyManager::SetSecondHumanAndCreateNametag(FirstPersonMover& firstPersonMover)
{
    _secondHuman = firstPersonMover;
    CreateStoryAllyNameTag(firstPersonMover, dataOf(false).HumanFacts);
}

void PlayerAllyManager::RefreshPlayerUpgrades(FirstPersonMover& humanCharacter) const
{
    PlayerUpgradeCollection* collection = humanCharacter.Find<PlayerUpgradeCollection>();
    if (!collection)
        return;
    UpgradeLevels upgrades = dataOf(IsFirstEscapedHuman(humanCharacter)).Upgrades;
    UpgradeManager::Instance()->AddStartUpgradesIfMissing(upgrades); // humans in old saves have none
    collection->SetUpgradeCollectionOverride(upgrades);
}

bool PlayerAllyManager::IsFirstEscapedHuman(const Character& character) const { return _firstHuman == &character; }

bool PlayerAllyManager::IsSecondHumanAlive() const { return isThere(_secondHuman); }

bool PlayerAllyManager::IsStoryModeAlly(const Character& character) const
{
    return !character.IsMainPlayer() && (_firstHuman == &character || _secondHuman == &character);
}

std::string PlayerAllyManager::GetHumanFullName(const Character& playerCharacter) const
{
    return dataOf(IsFirstEscapedHuman(playerCharacter)).HumanFacts.GetFullName();
}

// --- Name tags ---

void PlayerAllyManager::CreateStoryAllyNameTag(Character& playerCharacter, const HumanFactSet& humanFacts)
{
    const HumanFactsManager& humans = *HumanFactsManager::Instance();
    createNameTag(playerCharacter, humanFacts.GetFullName(),
                  humans.GetTextColorForColor(humans.GetFavColor(humanFacts.FavouriteColorIndex)));
}

void PlayerAllyManager::CreateLevelEditorAllyNameTag(Character& playerCharacter)
{
    const LocalizationManager* texts = LocalizationManager::Instance();
    if (texts && !CutSceneManager::Instance()->IsInCutscene())
        createNameTag(playerCharacter, texts->GetTranslatedString("Ally"), LevelEditorAllyNameTagColor);
}

void PlayerAllyManager::createNameTag(Character& character, const std::string& name, const Colour& color)
{
    GameUIRoot* panels = GameUIRoot::Instance();
    if (!panels || !StoryAllyNameTagPool.Template)
        return;
    Object& tag = *StoryAllyNameTagPool.InstantiateNewObject();
    tag.SetParent(&panels->Self(), Keep::LocalPose);
    tag.MakeFirst();
    tag.Find<StoryAllyNameTag>()->Initialize(character, name, color);
}

// --- Emotes ---

void PlayerAllyManager::onCharacterPlayedEmote(FirstPersonMover* character)
{
    constexpr double delay = 1;
    if (!GameModeManager::IsStoryChapter3() || character == CharacterTracker::Instance()->GetPlayerAlly())
        return;
    if (const EmoteDefinition* emote = character->GetEmotePlaying())
        After(delay,
              [emote]
              {
                  EmoteManager::Instance()->TriggerEmoteForPlayer(
                      dynamic_cast<FirstPersonMover*>(CharacterTracker::Instance()->GetPlayerAlly()), *emote);
              });
}

} // namespace tarnwick
