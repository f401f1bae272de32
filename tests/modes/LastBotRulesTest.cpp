#include "engine/base/Text.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/session/Session.h"
#include "flow/LevelManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "flow/records/GameDataManager.h"
#include "level/hazards/LavaFloor.h"
#include "modes/BattleRoyaleManager.h"
#include "modes/BattleRoyaleUpgradeDropManager.h"
#include "modes/lastbot/BattleRoyaleFinalZone.h"
#include "modes/lastbot/BattleRoyaleGarbageBotCustomizationManager.h"
#include "modes/lastbot/BattleRoyalePlaces.h"
#include "modes/lastbot/UpgradeDropRobotStation.h"
#include "modes/lastbot/UpgradeDropRobotStationSpawner.h"
#include "net/schema/EntityTemplateTable.h"
#include "tests/support/game/GameApp.h"
#include "upgrades/Ability.h"
#include "upgrades/UpgradeManager.h"
#include <gtest/gtest.h>
#include <set>

namespace tarnwick
{

namespace
{
/// A match without any players.
struct LastBotRulesTest : testing::Test
{
    GameApp App;
    BattleRoyaleManager* Match = nullptr;

    LastBotRulesTest()
    {
        App.SetMode(GameMode::BattleRoyale);
        TheSession().StartSinglePlayer();
        App.Frames(2);
        Match = TheSession().Instantiate(EntityTemplateTable::BattleRoyaleManager).Find<BattleRoyaleManager>();
        Match->State()->MatchProgress = BattleRoyaleMatchProgress::FightingStarted;
    }
};
} // namespace

TEST_F(LastBotRulesTest, UpgradesFallInTurnAndWaitForAFreePlace)
{
    BattleRoyaleUpgradeDropManager& drops = *BattleRoyaleUpgradeDropManager::Instance();
    drops.WaitBeforeFirstDrop = drops.WaitAfterFirstAndSecondDrop = drops.WaitBetweenDrops =
        drops.WaitAfterDropLimitReached = 0.2f;
    const auto place = [&](float x) {
        App.World.Instantiate(*App.Resources.Template("LevelObjects/LastBot/UpgradeDrop"), Placement({x, 0, 0}));
    };
    const auto fallen = [&] { return drops.GetAllUpgradeDrops().size(); };
    place(0), place(30);
    App.Frames(2);
    drops.StartSpawningUpgrades();
    App.RunFor(2);
    EXPECT_EQ(fallen(), 2u);
    drops.GetAllUpgradeDrops()[0]->Self().DestroyNow();
    App.RunFor(1);
    EXPECT_EQ(fallen(), 2u) << "the next one was only put off";

    const size_t kinds = drops.UpgradeAlternatives.size();
    for (size_t i = 0; i + 3 < kinds; ++i)
        place(60 + 30 * static_cast<float>(i));
    App.RunFor(6);
    std::multiset<std::string> seen;
    for (const UpgradeDropRobotStation* station : drops.GetAllUpgradeDrops())
        seen.insert(station->State()->UpgradeDescriptionText);
    EXPECT_EQ(seen.size(), kinds - 1);
    EXPECT_EQ(std::set<std::string>(seen.begin(), seen.end()).size(), seen.size())
        << "each once before any comes again";

    Match->State()->MatchProgress = BattleRoyaleMatchProgress::CombatAreaShrinking;
    place(-30);
    App.RunFor(2);
    EXPECT_EQ(fallen(), kinds - 1) << "none in the last fight";

    drops.IncreaseDropClaimCount("ada", "BOW"), drops.IncreaseDropClaimCount("ada", "BOW");
    drops.IncreaseDropClaimCount("bob", "BOW");
    EXPECT_TRUE(drops.HasMostUpgradeDrops("ada", 2));
    EXPECT_FALSE(drops.HasMostUpgradeDrops("bob", 1));
    EXPECT_EQ(drops.GetDropClaimCount(""), 0);
}

TEST_F(LastBotRulesTest, WhoeverWinsTheLaserHasTheEnergyToFireIt)
{
    const auto& bundles = BattleRoyaleUpgradeDropManager::Instance()->UpgradeAlternatives;
    const auto bundle = std::ranges::find(bundles, "LASER", &UpgradeTypeAndLevelList::Description);
    ASSERT_NE(bundle, bundles.end());
    float cost = 0;
    int energy = 0;
    for (const UpgradeTypeAndLevel& one : bundle->Upgrades)
    {
        const UpgradeDescription* upgrade = UpgradeManager::Instance()->GetUpgrade(one.UpgradeType, one.Level);
        if (const auto* laser = dynamic_cast<const EnergyLaserUpgrade*>(upgrade))
            cost = laser->EnergyCost;
        if (const auto* capacity = dynamic_cast<const SingleValueUpgrade*>(upgrade))
            energy = std::max(energy, capacity->Value);
    }
    EXPECT_GT(cost, 0);
    EXPECT_GE(static_cast<float>(energy), cost);
}

TEST_F(LastBotRulesTest, TheBorderClosesEvenly)
{
    Object& mark = App.World.Instantiate(*App.Resources.Template("LevelObjects/LastBot/FinalZone"));
    mark.SetLocalScale({40, 20, 30});
    BattleRoyaleFinalZone& zone =
        *TheSession().Instantiate(EntityTemplateTable::BattleRoyaleFinalZone).Find<BattleRoyaleFinalZone>();
    zone.Initialize(*mark.Find<BattleRoyaleFinalZoneSpawner>());
    App.RunFor(15);
    EXPECT_NEAR(zone.BorderScaleRoot->LocalScale().X, 5.5f, 0.02f);
    EXPECT_NEAR(zone.BorderScaleRoot->WorldScale().Z, 30 * 5.5f, 1);
    App.RunFor(16);
    EXPECT_TRUE(zone.HasClosed());
    EXPECT_EQ(zone.BorderScaleRoot->LocalScale(), Vector3(1, 1, 1));
}

TEST_F(LastBotRulesTest, NobodyIsLetDownOnLavaOrARoof)
{
    App.World.Create("Level").Add<LevelSpecificWorldRoot>();
    for (const char* level : {"Breakers", "Lanterns", "Caldera"})
    {
        LevelManager::Instance()->CleanUpLevelThisFrame();
        App.Frames();
        GameDataManager::Instance()->SetCurrentLevelID(level);
        LevelManager::Instance()->SpawnCurrentLevelNow();
        App.Frames(2);
        const std::vector<BattleRoyaleSpawnTarget*> places = App.World.All<BattleRoyaleSpawnTarget>();
        EXPECT_EQ(places.size(), 16u) << level;
        for (const BattleRoyaleSpawnTarget* place : places)
        {
            const Vector3 at = place->Position();
            const std::string where = Format("{0} {1} {2} {3}", level, at.X, at.Y, at.Z);
            const Hit hit =
                App.Get<Physics>().First(Cast::Along(at + Vector3(0, 30, 0), -Vector3::Up()).Ball(0.8f).WithTriggers());
            ASSERT_TRUE(hit.Who) << level;
            EXPECT_FALSE(hit.Who->FindAbove<LavaFloor>()) << where;
            EXPECT_LT(hit.Point.Y, at.Y + 0.5f) << where << " " << hit.Who->Self().Name;
        }
    }
}

TEST_F(LastBotRulesTest, VictoriesEarnBetterTransport)
{
    BattleRoyaleGarbageBotCustomizationManager& bodies = *BattleRoyaleGarbageBotCustomizationManager::Instance();
    const int last = bodies.GarbageBotPerWinList.back().MinWins;
    for (const BattleRoyaleGarbageBotPerWin& one : bodies.GarbageBotPerWinList)
        EXPECT_EQ(bodies.GetGarbageBotInfo(one.MinWins), &one);
    EXPECT_EQ(bodies.GetGarbageBotInfo(last - 1), &bodies.GarbageBotPerWinList.end()[-2]);
    EXPECT_EQ(bodies.GetUpcomingGarbageBotInfo(last - 1), &bodies.GarbageBotPerWinList.back());
    EXPECT_EQ(bodies.GetUpcomingGarbageBotInfo(last), nullptr);
}

} // namespace tarnwick
