#include "ai/AISwordsmanController.h"
#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/describe/EnumNames.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "level/document/LevelEditorLevelData.h"
#include "level/movers/SlidingDoor.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/PlayChallenge.h"
#include "tests/support/game/SparringFloor.h"
#include "upgrades/Ability.h"
#include "upgrades/UpgradeCollection.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// Bodies of enemies in which players continue after their death.
TEST(TakenBodiesTest, EachPaysForItsAbilities)
{
    SparringFloor floor;
    PlayChallenge({.GameplayModifiers = {GameplayModifierType::TransferConsciousnessToKiller}});
    GameFlowManager::Instance()->SetGameMode(GameMode::Challenge);
    GameDataManager& run = *GameDataManager::Instance();
    run.IntializeChallengeData("Bodies");
    bool isTooWeak = false;
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::InsufficientEnergyAttempt,
                                                     Callback<float>([&](float) { isTooWeak = true; }));
    int tried = 0;
    for (const EnemyConfiguration& row : EnemyFactory::Instance()->Enemies)
    {
        auto* kind = dynamic_cast<FirstPersonMover*>(EnemyFactory::Instance()->GetEnemyTemplate(row.EnemyType));
        if (!kind || kind->DisableMindTransfers)
            continue;
        SCOPED_TRACE(EnumName(row.EnemyType));
        FirstPersonMover& body = floor.Spawn(row.EnemyType, {0, 0, 40.0f * static_cast<float>(tried % 2)});
        body.DisableAI();
        floor.Frames(5);
        const size_t abilities = body.Find<PreconfiguredUpgradeCollection>()->GetAllAbilityUpgrades().size();
        if (abilities == 0)
        {
            body.Self().DestroyNow();
            continue;
        }
        ++tried;
        run.SetNumConsciousnessTransfersLeft(1);
        CharacterTracker::Instance()->GetPlayerRobot()->Kill(&body, DamageSourceType::Sword, -1);
        ASSERT_TRUE(floor.RunUntil([&] { return body.IsPlayerInputEnabled(); }, 3));
        for (size_t i = 0; i < abilities; ++i)
        {
            body.MaxOutCurrentEnergy();
            body.SetUseAbilityButtonDown(true);
            floor.Frames(3);
            EXPECT_FALSE(std::exchange(isTooWeak, false)) << EnumName(body.GetCurrentAbility()->GetUpgradeType());
            floor.RunUntil([&] { return !body.IsUsingAnyAbility(); }, 6);
            body.SetNextAbilityButtonDown(true);
            floor.Frames(3);
        }
    }
    EXPECT_GT(tried, 8);
}

TEST(TakenBodiesTest, AnArcherWhoRolledItsArrowsHoldsThemStillForThePlayer)
{
    SparringFloor floor;
    PlayChallenge({.GameplayModifiers = {GameplayModifierType::TransferConsciousnessToKiller}});
    GameFlowManager::Instance()->SetGameMode(GameMode::Challenge);
    GameDataManager::Instance()->IntializeChallengeData("Bodies");
    GameDataManager::Instance()->SetNumConsciousnessTransfersLeft(1);
    FirstPersonMover& archer = floor.Spawn(EnemyType::Bowman4, {0, 0, 40});
    MinMaxRange& rolls = archer.Find<AISwordsmanController>()->ScrollSpeedRange;
    rolls.Min = rolls.Max;
    floor.Player->MakeImmuneToDamage();
    floor.RunFor(4);
    floor.Player->Kill(&archer, DamageSourceType::Sword, -1);
    ASSERT_TRUE(floor.RunUntil([&] { return archer.IsPlayerInputEnabled(); }, 3));
    archer.SetEquippedWeaponType(WeaponType::Bow, false);
    floor.HoldMouse();
    ASSERT_TRUE(floor.RunUntil([&] { return archer.IsAimingBow(); }, 3));
    EXPECT_FALSE(floor.RunUntil([&] { return archer.GetNockedArrowRotation() != 0; }, 1));
}

TEST(TakenBodiesTest, EachInTheFourthChapterFitsThroughItsDoors)
{
    SparringFloor floor;
    std::set<EnemyType> kinds;
    const auto cruiser = LevelEditorLevelData::LoadBuiltIn("story/Cruiser");
    for (const LevelEditorDifficultyData& difficulty : cruiser->DifficultyConfigurations)
        for (const EnemyCount& enemies : difficulty.EnemiesInLevel)
            kinds.insert(enemies.EnemyType);
    EXPECT_TRUE(kinds.contains(EnemyType::LaserRaptor));
    Object& door = floor.World.Instantiate(*floor.Resources.Template("LevelObjects/Moving/SlidingDoor"));
    door.SetPosition({0, 0, 38});
    floor.Frames(2);
    door.Find<SlidingDoor>()->OpenDoor();
    floor.RunFor(1);
    for (const EnemyType kind : kinds)
    {
        FirstPersonMover& body = floor.Spawn(kind, {0, 0, 46});
        body.DisableAI();
        floor.Frames(5);
        const auto isThrough = [&]
        {
            body.SetUpKeyDown(true);
            return body.Position().Z < 30;
        };
        EXPECT_TRUE(floor.RunUntil(isThrough, 5)) << EnumName(kind) << " stops at " << body.Position().Z;
        body.Self().DestroyNow();
    }
}
} // namespace

} // namespace tarnwick
