#include "flow/FlowTypes.h"
#include "flow/ArenaLiftManager.h"
#include "flow/CloneManager.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameplayAchievementManager.h"
#include "flow/LevelHazard.h"
#include "flow/LevelManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "flow/SpawnPoint.h"
#include "flow/TimeAttackManager.h"
#include "flow/WorldRoot.h"
#include "flow/achievements/AchievementKinds.h"
#include "flow/achievements/TrophyShelf.h"
#include "flow/levels/LevelLoader.h"
#include "flow/lift/ArenaLift.h"
#include "flow/lift/FalloutCatcher.h"
#include "flow/lift/ReturnToElevatorManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "level/triggers/LevelLoaderFinishedTrigger.h"

namespace tarnwick
{

void AddFlowTypes(Types& types)
{
    types.Add<ArenaLift, FalloutCatcher, ReturnToElevatorManager, LevelLoader, LevelLoaderFinishedTrigger,
              LevelUnloader>();
    types.Add<ArenaLiftManager, LevelHazard, SpawnPoint, WorldRoot>();
    types.Add<GameplayAchievementManager, TrophyShelf, TimeAttackManager>();
    types.Add<WinLastBotStandingGame, WinLevelWithOneLegAchievement, ReachEndlessModeTierAchievement,
              FoundWarCubesAchievement, KillAllGarbageBotsAchievement, KillCloneAchievement,
              KillEnemiesWithWeaponAchievement, KillEnemyInMidAirAchievement, GetEveryUpgradeAchievement,
              GetRepeatableUpgradeAchievement, DieInEndlessModeAchievement, SimpleEventAchievement,
              CompleteChallengeAchievement, BeatLevelWithoutKillingAnyone, BeatStoryChaperOnDifficultyAchievement,
              MindTransferIntoEnemyAchievement, SecondPlaceInLastBotStandingAchievement, OneAttackManyDeathsAchievement,
              HitGarbageOnGroundAchievement, EmoteResponseAchievement>();
    types.Add<CloneManager, EndlessModeManager, GameFlowManager, LevelManager, LevelSpecificWorldRoot, GameDataManager,
              MetagameProgressManager>();
}

} // namespace tarnwick
