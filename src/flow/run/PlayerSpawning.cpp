#include "flow/run/PlayerSpawning.h"
#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "ai/HumanFactsManager.h"
#include "ai/PlayerAllyManager.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "editor/WorkshopLevelManager.h"
#include "engine/session/Session.h"
#include "flow/ArenaLiftManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "flow/records/GameDataManager.h"
#include "match/MultiplayerSpawnPointInstantiator.h"
#include "modes/lastbot/BattleRoyalePlaces.h"
#include "net/schema/EntityTemplateTable.h"
#include "robot/body/DamageSerializationManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "story/CutSceneManager.h"
#include "story/OutsideArenaSpawnPoint.h"
#include "story/StoryCheckpoint.h"
#include "story/StoryModeMusicMonitor.h"
#include "story/garbage/GarbageManager.h"

namespace tarnwick
{

namespace
{
void beginWithNewHuman()
{
    // A player who continues at a story checkpoint stays the same human, even if this is the first level of the run.
    if (!GameModeManager::ShouldPersistSectionData() || GameDataManager::Instance()->GetSectionsVisible().empty())
        HumanFactsManager::Instance()->GenerateNewHumanFacts();
    DamageSerializationManager::Instance()->ClearPlayerDamageData();
    if (GameModeManager::IsEndlessTransferChallenge())
    {
        GameDataManager::Instance()->SetEnemyTypeOfTransferTarget(EnemyType::Swordsman1);
        GameDataManager::Instance()->TryResetNumTransfersToTransferChallengeStart();
    }
}

void spawnInUpgradeRoom(GameFlowManager& game)
{
    ArenaLiftManager::Instance()->SetToUpgradeRoom();
    if (FirstPersonMover* player = game.SpawnPlayer(*game.UpgradeRoomSpawnPoint))
        player->PlayCloneActivationAnimation();
    AudioManager::Instance()->PlayMusicClip(AudioLibrary::Instance()->UpgradeRoomMusic);
}

void spawnInStartArea(GameFlowManager& game)
{
    ArenaLiftManager::Instance()->SetToStartArea();
    if (FirstPersonMover* player = game.SpawnPlayer(*game.StartRoomSpawnPoint, {.DestroyConstructionProps = false}))
        CutSceneManager::Instance()->StartConstructionSequence(*player, false);
    if (AudioManager& audio = *AudioManager::Instance(); !audio.IsMusicPlaying()) // as after a defeat
        audio.PlayMusicClip(game.TitleScreenMusic);
}

void spawnAtCheckpoint(GameFlowManager& game, StoryCheckpoint& checkpoint)
{
    checkpoint.OnPlayerAboutToSpawn();
    if (const StoryCheckpoint* ofAlly = LevelManager::Instance()->GetActiveStoryCheckPointInLevel(true))
        PlayerSpawning::SpawnAlly(ofAlly->Self());
    if (!checkpoint.DontSpawnPlayer)
        game.SpawnPlayer(checkpoint.Self());
    else if (checkpoint.MindTransferToNearestEnemy)
        checkpoint.TriggerMindTransferToNearestEnemy();
    checkpoint.OnPlayerSpawned();
}

void constructOutsideArena(GameFlowManager& game, const OutsideArenaSpawnPoint& point)
{
    if (FirstPersonMover* player =
            game.SpawnPlayer(*point.SpawnPoint, {.DestroyConstructionProps = false}, point.CharacterModelOverride))
        CutSceneManager::Instance()->StartConstructionSequence(*player, true);
    StoryModeMusicMonitor::Instance()->PlayChapter3NonElevatorMusic();
}

void spawnInLevelWithoutArena(GameFlowManager& game)
{
    const World& world = App::Current().World;
    const LevelManager& levels = *LevelManager::Instance();
    const WorkshopLevelManager& workshop = *WorkshopLevelManager::Instance();
    if (const Object* chosen = workshop.IsPlaytestActive() ? workshop.GetPlaytestOverrideSpawnPoint() : nullptr)
        game.SpawnPlayer(*chosen);
    else if (StoryCheckpoint* checkpoint = levels.GetActiveStoryCheckPointInLevel(false))
        spawnAtCheckpoint(game, *checkpoint);
    else if (const OutsideArenaSpawnPoint* point = levels.GetOutsideArenaSpawnPointForInitialSpawn(true))
        return constructOutsideArena(game, *point); // the fight starts when the robot has been assembled
    else if (const MultiplayerSpawnPointInstantiator* station = world.First<MultiplayerSpawnPointInstantiator>())
        game.SpawnPlayer(*station->SpawnLocation);
    else if (const BattleRoyaleSpawnTarget* target = world.First<BattleRoyaleSpawnTarget>())
        game.SpawnPlayer(target->Self());
    if (!game.HasRoundStarted())
        game.StartCombat();
}
} // namespace

void PlayerSpawning::CreatePlayerAndSetLift()
{
    GameFlowManager& game = *GameFlowManager::Instance();
    ArenaLiftManager::Instance()->ClearAllPlayersReachedUpgradeRoomCallback();
    GarbageManager::Instance()->ResetGarbageDoors();
    const bool goesOn = LevelManager::Instance()->HasPassedFirstLevel();
    const bool hasPointsToSpend = GameModeManager::SpawnsInUpgradeRoomForFirstSpawnIfHasPoints() &&
                                  GameDataManager::Instance()->GetAvailableSkillPoints() > 0;
    if (!goesOn)
        beginWithNewHuman();

    if (GameModeManager::ShouldSpawnTwoEscapedHumans())
    {
        PlayerAllyManager::Instance()->SpawnPreviousHuman({.IsFirstHuman = true, .IsMainPlayer = true});
        PlayerAllyManager::Instance()->SpawnPreviousHuman({.IsFirstHuman = false});
    }
    else if (GameModeManager::IsCurrentLevelHidingTheArena())
        spawnInLevelWithoutArena(game);
    else if (goesOn || hasPointsToSpend)
        spawnInUpgradeRoom(game);
    else
        spawnInStartArea(game);
}

FirstPersonMover* PlayerSpawning::SpawnPlayer(const Object& spawnPoint, const PlayerSpawnOptions& options,
                                              const Colour& favouriteColor,
                                              const CharacterModel* characterModelTemplateOverride)
{
    Session& session = TheSession();
    if (!session.IsServer())
    {
        TheLog().Error("Only the server may spawn players!");
        return nullptr;
    }
    const EnemyType bodyType = characterModelTemplateOverride || !options.AssignMainPlayer
                                   ? EnemyType::None
                                   : GameDataManager::Instance()->GetTransferredToEnemyType();
    // The save can contain any type. If it is not a valid body, the player gets their own one back.
    const auto* takenBody =
        bodyType == EnemyType::None
            ? nullptr
            : dynamic_cast<const FirstPersonMover*>(EnemyFactory::Instance()->GetEnemyTemplate(bodyType));
    const Placement place(spawnPoint.Position(), spawnPoint.Rotation());
    Entity& entity = takenBody ? session.Instantiate(takenBody->Self(), place)
                               : session.Instantiate(EntityTemplateTable::Mech_Player, place);
    FirstPersonMover& player = *entity.Find<FirstPersonMover>();
    if (options.AssignMainPlayer)
    {
        CharacterTracker::Instance()->SetPlayer(&player);
        if (!GameModeManager::IsMultiplayer())
            entity.TakeControl();
    }
    player.CreateCharacterModel(characterModelTemplateOverride ? *characterModelTemplateOverride
                                                               : *player.CharacterModelTemplate);
    if (options.DestroyConstructionProps)
        player.GetCharacterModel()->DestroyConstructionProps();
    if (!takenBody)
        player.GetCharacterModel()->OverridePatternColor(favouriteColor, false);
    player.SetPlayerCameraEnabled(true);
    if (takenBody)
    {
        player.SetToBeMainPlayer();
        player.WaitThenMatchSpeedAndUpgradesToPlayerTemplate();
        player.ReplaceEyeColorWithPlayerColor(false);
    }
    return &player;
}

void PlayerSpawning::SpawnAlly(const Object& spawnPoint)
{
    const EnemyType taken = GameDataManager::Instance()->GetAllyTransferredToEnemyType();
    const Object* body =
        EnemyFactory::Instance()->SpawnEnemy(taken == EnemyType::None ? EnemyType::Swordsman5 : taken,
                                             spawnPoint.Position(), spawnPoint.Position() + spawnPoint.Forward());
    if (body)
        body->Find<FirstPersonMover>()->MindTransferSecondHumanIntoCharacter();
}

} // namespace tarnwick
