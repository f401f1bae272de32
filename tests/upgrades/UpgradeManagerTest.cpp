#include "core/localization/LocalizationManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/ui/Sprite.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "tests/support/game/GameApp.h"
#include "upgrades/UpgradeCollection.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// The game's own upgrades.
struct UpgradeManagerTest : testing::Test
{
    using enum UpgradeType;
    GameApp App;
    UpgradeManager& Shop = *UpgradeManager::Instance();

    UpgradeManagerTest() { App.SetMode(GameMode::Endless); }
    void TearDown() override { EXPECT_EQ(App.Errors, std::vector<std::string>()); }
    UpgradeDescription& upgrade(UpgradeType kind, int level = 1) { return *Found(Shop.GetUpgrade(kind, level)); }
    bool buy(UpgradeType kind, int level = 1) { return Shop.TryUpgradeAbility(upgrade(kind, level), false); }
    template <class T>
    void expectClass(std::initializer_list<UpgradeType> kinds)
    {
        for (const UpgradeDescription* one : Shop.UpgradeDescriptions)
            EXPECT_TRUE(std::ranges::count(kinds, one->UpgradeType) == 0 || dynamic_cast<const T*>(one)) << one->Name();
    }
};
} // namespace

TEST_F(UpgradeManagerTest, EveryKindIsDefinedAsRobotsAskForIt)
{
    for (const EnumEntry& kind : EnumEntries<UpgradeType>().subspan(1))
        EXPECT_TRUE(Shop.GetUpgrade(static_cast<UpgradeType>(kind.Value), 1)) << kind.Name;
    const LocalizationManager& texts = *LocalizationManager::Instance();
    for (const UpgradeDescription* one : Shop.UpgradeDescriptions)
    {
        SCOPED_TRACE(one->Name());
        EXPECT_EQ(Shop.GetUpgrade(one->UpgradeType, one->Level), one);
        EXPECT_TRUE(one->Icon && texts.HasTranslatedString(one->UpgradeName) &&
                    texts.HasTranslatedString(one->Description));
        // Otherwise players could buy a higher level first, and the tree would have icons that nobody can reach.
        EXPECT_TRUE(one->Level == 1 || one->Requirement == Shop.GetUpgrade(one->UpgradeType, one->Level - 1));
        EXPECT_TRUE(!one->IsUpgradeVisible || !one->Requirement || one->Requirement->IsUpgradeVisible);
    }
    expectClass<SingleValueUpgrade>({EnergyCapacity});
    expectClass<SingleValueFloatUpgrade>({EnergyRecharge, GoodForm, ArrowWidth, GetUp, SeekingArrows, Hammer});
    expectClass<FireUpgrade>({FireSword, FireHammer, FireSpear});
    expectClass<EMPUpgrade>({EmpHammer, EMPSpear});
    expectClass<DashUpgrade>({Dash, ShieldBash});
    expectClass<UnbalanceOpponentUpgrade>({UnbalanceOpponentSword, UnbalanceOpponentSpear});
    expectClass<AbilityUpgrade>({FlameBreath, GiveArmor, ShootDownArrows, EnergyLaser, SummonAlly, SmashJump});
    expectClass<JetpackUpgrade>({Jetpack});
    expectClass<PowerKickUpgrade>({KickPower});
    expectClass<BlockSwordsUpgrade>({BlockSwords});
    expectClass<BlockProjectilesUpgrade>({BlockArrows});
    expectClass<FireResistanceUpgrade>({FireResistance});
    expectClass<ShieldSizeUpgrade>({ShieldSize});
    expectClass<SizeUpgrade>({Size});
    expectClass<AimTimeUpgrade>({AimTime});
    expectClass<GrenadeUpgrade>({FireGrenade});
    EXPECT_TRUE(Shop.IsAbilityUpgrade(FlameBreath) && !Shop.IsAbilityUpgrade(Dash));
}

TEST_F(UpgradeManagerTest, APurchaseNeedsPointsAndBothRequirements)
{
    EXPECT_FALSE(Shop.HasAnyUpgradesAvailable());
    Shop.IncreaseSkillPoints();
    EXPECT_FALSE(buy(FireSword)) << "costs two";
    EXPECT_FALSE(buy(SwordUnlock)) << "is owned";
    Shop.SetAvailableSkillPoints(20);
    EXPECT_FALSE(buy(Jetpack));
    EXPECT_TRUE(buy(Dash) && buy(Dash, 2) && buy(Jetpack) && buy(FireSword));
    EXPECT_EQ(Shop.GetAvailableSkillPoints(), 15);
    EXPECT_FALSE(buy(Jetpack, 2));
    EXPECT_TRUE(buy(EnergyCapacity) && buy(EnergyRecharge) && buy(Jetpack, 2));
    EXPECT_FALSE(buy(Jetpack)) << "would be a step back";
    EXPECT_EQ(Shop.GetNumNonCloneUpgrades(), 8);

    EXPECT_FALSE(Shop.AreAllNonRepeatableUpgradesUnlocked());
    upgrade(Clone).IsUpgradeVisible = false;
    Shop.SetAvailableSkillPoints(200);
    Shop.TryUpgradeAll();
    EXPECT_FALSE(Shop.IsUnlocked(SeekingArrows, 1)) << "the prize of a challenge";
    EXPECT_FALSE(Shop.IsUnlocked(Hammer, 1)) << "comes with the story";
    ChallengeManager::Instance()->MarkAllChallengesComplete();
    MetagameProgressManager::Instance()->SetProgress(MetagameProgress::P5_DestroyedAlphaCentauri);
    Shop.TryUpgradeAll();
    EXPECT_TRUE(Shop.AreAllNonRepeatableUpgradesUnlocked());
    Shop.ResetPlayerUpgrades(3);
    EXPECT_EQ(*Shop.GetPlayerUpgradeDictionary(), (UpgradeLevels{{SwordUnlock, 1}, {BlockSwords, 1}}));
    EXPECT_TRUE(GameDataManager::Instance()->GetPlayerArmorList().empty());
}

TEST_F(UpgradeManagerTest, ClonesAreLimitedAndEachEndsTheVisit)
{
    upgrade(Clone).MaxRepetitions = 2, upgrade(Clone).MaxRepetitionsTwitch = 3;
    for (const auto& [mode, limit] : {std::pair(GameMode::Endless, 2), {GameMode::Twitch, 3}})
    {
        App.SetMode(mode);
        Shop.SetAvailableSkillPoints(9);
        for (int i = 0; i < limit; ++i)
        {
            EXPECT_TRUE(buy(Clone));
            EXPECT_FALSE(buy(Dash)) << "while the screen closes";
            App.RunFor(Shop.CloseUIDelay + 0.05);
        }
        EXPECT_FALSE(buy(Clone));
        EXPECT_EQ(GameDataManager::Instance()->GetNumClones(), limit);
    }
}

TEST_F(UpgradeManagerTest, CostsAndOffersDifferByMode)
{
    UpgradeDescription& kick = upgrade(KickUnlock);
    kick.SkillPointCostDefault = 2, kick.SkillPointCostMultiplayer = 3, kick.SkillPointCostBattleRoyale = 4;
    kick.IsUpgradeVisible = kick.IsAvailableInDuels = false;
    kick.RequiredChallengeID = "Unbeaten";
    const struct
    {
        GameMode Mode;
        int Cost;
        bool IsOffered, IsLocked;
    } cases[] = {{GameMode::Endless, 2, false, true},
                 {GameMode::EndlessCoop, 2, true, false},
                 {GameMode::MultiplayerDuel, 3, false, false},
                 {GameMode::BattleRoyale, 4, true, false}};
    for (const auto& one : cases)
    {
        SCOPED_TRACE(EnumName(one.Mode));
        App.SetMode(one.Mode);
        EXPECT_EQ(kick.GetSkillPointCost(), one.Cost);
        EXPECT_EQ(kick.IsUpgradeCurrentlyVisible(), one.IsOffered);
        EXPECT_EQ(Shop.IsUpgradeLockedByChallengeCompletion(kick), one.IsLocked);
    }
    kick.SkillPointCostBattleRoyale = 0;
    EXPECT_EQ(kick.GetSkillPointCost(), 3);
    EXPECT_FALSE(Shop.IsUnlocked(SwordUnlock, 1)) << "the server has said nothing of this player";
}

TEST_F(UpgradeManagerTest, TheStoryHidesWhatIsAheadAndLocksWhatWasNeverReached)
{
    MetagameProgressManager& story = *MetagameProgressManager::Instance();
    for (const auto& [kind, progress] : {std::pair(Hammer, MetagameProgress::P2_FirstHumanEscaped),
                                         {SpearUnlock, MetagameProgress::P5_DestroyedAlphaCentauri}})
    {
        const UpgradeDescription& weapon = upgrade(kind);
        SCOPED_TRACE(weapon.Name());
        App.SetMode(GameMode::Endless);
        Shop.SetAvailableSkillPoints(1);
        EXPECT_TRUE(weapon.IsUpgradeCurrentlyVisible());
        EXPECT_FALSE(Shop.CanUpgrade(weapon));
        EXPECT_TRUE(LocalizationManager::Instance()->HasTranslatedString(weapon.ProgressLockedMessage));
        story.SetProgress(progress);
        story.SetProgress(MetagameProgress::P0_None);
        EXPECT_TRUE(Shop.CanUpgrade(weapon));
        App.SetMode(GameMode::Story);
        EXPECT_FALSE(weapon.IsUpgradeCurrentlyVisible());
        story.SetProgress(progress);
        EXPECT_TRUE(weapon.IsUpgradeCurrentlyVisible());
    }
}

TEST_F(UpgradeManagerTest, ACollectionKnowsDefinitionsOfExactlyItsLevelAndClass)
{
    auto& has = App.World.Create("Robot").Add<PreconfiguredUpgradeCollection>();
    has.Upgrades = {{Hammer, 1}, {Hammer, 3}, {GetUp, 7}, {EnergyCapacity, 1}};
    EXPECT_TRUE(has.CheckHasUpgradeBeforeInitialized(Hammer) && !has.HasUpgrade(Hammer));
    has.InitializeUpgrades();
    has.AddUpgradeIfMissing(Hammer, 2);
    EXPECT_EQ(has.GetUpgrade<SingleValueFloatUpgrade>(Hammer), &upgrade(Hammer, 3));
    EXPECT_EQ(has.GetUpgradedFloat(GetUp, -1), -1);
    EXPECT_EQ(has.GetUpgradedFloat(EnergyCapacity, -1), -1);
    EXPECT_EQ(has.GetUpgradedInt(EnergyCapacity, -1), 2);
}

TEST_F(UpgradeManagerTest, RequirementsInACircleAreReported)
{
    upgrade(Dash).Requirement = upgrade(Dash, 2);
    Shop.Initialize();
    EXPECT_FALSE(App.Errors.empty());
    App.Errors.clear();
}

} // namespace tarnwick
