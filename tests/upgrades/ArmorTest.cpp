#include "ai/CharacterTracker.h"
#include "engine/physics/RigidBody.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "flow/records/GameDataManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/model/CharacterModel.h"
#include "tests/support/game/DuelGround.h"
#include "upgrades/ArmorManager.h"
#include "upgrades/ArmorPiece.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
struct ArmorTest : testing::Test
{
    using enum MechBodyPartType;
    DuelGround Ground;
    ArmorManager& Armourer = *ArmorManager::Instance();

    void TearDown() override { EXPECT_EQ(Ground.Errors, std::vector<std::string>()); }
};
} // namespace

TEST_F(ArmorTest, ItTakesTheFirstStrokeAndFliesOff)
{
    FirstPersonMover& attacker = Ground.Spawn({0, 0, 0}, 0, {{UpgradeType::SwordUnlock}});
    attacker.IsPlayerTeam = true;
    FirstPersonMover& victim = Ground.Spawn({0, 0, 3.5f}, 0, {{UpgradeType::KickUnlock}, {UpgradeType::Armor}});
    ASSERT_TRUE(Armourer.HasFullArmor(&victim));
    const Wounds wounds(victim);
    Ground.Strike(attacker, AttackDirection::Left);
    ASSERT_TRUE(Ground.RunUntil([&] { return victim.HasLostAnyArmor(); }, 1));
    const Object& level = *LevelSpecificWorldRoot::Root();
    const Ref<RigidBody> plate = level.FindBelow<RigidBody>();
    const Vector3 was = plate->Position();
    Ground.RunFor(1);
    EXPECT_EQ(wounds.OfBody(), 0);
    EXPECT_TRUE(Armourer.HasAnyArmor(&victim) && !Armourer.HasFullArmor(&victim));
    EXPECT_GT(Distance(plate->Position(), was), 2);
    EXPECT_GT(plate->Position().Y, -1.5f) << "the floor holds it";
    Ground.RunFor(1.7);
    EXPECT_FALSE(plate);
}

TEST_F(ArmorTest, ThePlayerGetsWhatHeHasLeft)
{
    FirstPersonMover& player = Ground.Spawn({}, 0, {{UpgradeType::SwordUnlock}});
    CharacterTracker::Instance()->SetPlayer(&player);
    std::vector<MechBodyPartType>& left = GameDataManager::Instance()->GetPlayerArmorList();
    left = {Head, LeftArm};
    player.RefreshUpgrades();
    EXPECT_EQ(player.GetBodyPartTypesCoveredByArmor(), (std::set{Head, LeftArm}));

    player.GetBodyPart("HandL", LeftArm)->DestroyArmor(Vector3::Up());
    EXPECT_FALSE(player.GetBodyPart("UpperArmL", LeftArm)->IsProtectedByArmor()) << "all of one limb go together";
    EXPECT_EQ(left, std::vector{Head});
    player.RefreshUpgrades();
    EXPECT_EQ(player.GetArmorPieces().size(), 1u);

    Armourer.ApplyArmorTo(player, true);
    EXPECT_TRUE(Armourer.HasFullArmor(&player));
    player.Kill(nullptr, DamageSourceType::Sword, 1);
    EXPECT_TRUE(left.empty() && !Armourer.HasAnyArmor(&player));
}

TEST_F(ArmorTest, OthersWearItWhenTheyHaveTheUpgradeAndAreNoClones)
{
    FirstPersonMover& bare = Ground.Spawn({}, 0, {{UpgradeType::SwordUnlock}});
    FirstPersonMover& clone = Ground.Place({9, 0, 0}, 0, {{UpgradeType::SwordUnlock}, {UpgradeType::Armor}});
    clone.IsPlayerTeam = clone.IsNeutral = true;
    FirstPersonMover& robot = Ground.Spawn({-9, 0, 0}, 0, {{UpgradeType::SwordUnlock}, {UpgradeType::Armor}});
    EXPECT_FALSE(Armourer.HasAnyArmor(&bare) || Armourer.HasAnyArmor(&clone));

    // All robots are refreshed when the player buys an upgrade.
    Armourer.RemoveArmorFrom(robot);
    for (const GameMode mode : {GameMode::Endless, GameMode::BattleRoyale})
    {
        Ground.SetMode(mode);
        robot.RefreshUpgrades();
        EXPECT_FALSE(Armourer.HasAnyArmor(&robot));
    }
}

TEST_F(ArmorTest, KindByKindItCoversEveryBodyAndLiesAroundIt)
{
    float x = 0;
    for (const char* model : {"robots/PlayerModel", "robots/enemies/Hammer5Model", "robots/enemies/Sprinter1Model"})
    {
        SCOPED_TRACE(model);
        FirstPersonMover& robot = Ground.Place({x += 9, 0, 0}, 0, {{UpgradeType::SwordUnlock}});
        robot.CreateCharacterModel(*Ground.Resources.Template(model)->Find<CharacterModel>());
        Ground.Frames(2);
        for (const MechBodyPartType kind : {Torso, Head, RightArm, LeftArm, RightLeg, LeftLeg})
        {
            EXPECT_EQ(Armourer.GetNextBodyPartTypeLackingArmor(robot), kind);
            EXPECT_FALSE(Armourer.AddOneArmorPieceTo(robot).empty());
        }
        EXPECT_TRUE(Armourer.AddOneArmorPieceTo(robot).empty());
        for (const MechBodyPart* part : robot.GetAllBodyParts())
            EXPECT_TRUE(part->IsProtectedByArmor() || part->PartType == None || part->PartType > Spine)
                << part->GetBodyPartID().Name;
        const Bounds head = robot.GetBodyPart(Head)->GetMyVolume().Hitbox->Box();
        const Bounds helmet = robot.GetArmorPiecesShieldingPart(Head)[0]->FindBelow<Volume>()->Hitbox->Box();
        EXPECT_GT(helmet.Size().X, head.Size().X);
        EXPECT_LT(helmet.Size().X, head.Size().X * 1.3f);
    }
}

} // namespace tarnwick
