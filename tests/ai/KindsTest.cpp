#include "ai/EnemyFactory.h"
#include "combat/weapons/WeaponModel.h"
#include "engine/describe/EnumNames.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "story/garbage/GarbageTarget.h"
#include "story/space/BattleCruiserController.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/SparringFloor.h"
#include "voxel/Volume.h"
#include "voxel/VoxelMaterialManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
EACH_TEST_RUNS_APART;

bool fightsThePlayer(EnemyType kind)
{
    using enum EnemyType;
    constexpr EnemyType peaceful[] = {
        PlayerDummy, EmperorNonCombat, CheerBot, HappyGarbageRobot, AngryGarbageRobot, EscapeGarbageRobot, SummonWalker,
    };
    return std::ranges::find(peaceful, kind) == std::end(peaceful);
}

bool hasBlueWeapon(const FirstPersonMover& robot)
{
    const WeaponModel* weapon = robot.GetCharacterModel()->GetWeaponModel(robot.GetEquippedWeaponType());
    const Volume* volume = weapon ? weapon->GetPrimaryVolume() : nullptr;
    const Colour32 blue = VoxelMaterialManager::Instance()->PlayerEyeColor.Bytes();
    return volume && std::ranges::count(volume->GetCurrentFrame().Voxels, blue, &Voxel::Color) > 0;
}

/// All kinds that can be spawned, divided among several tests that run in parallel.
class KindsTest : public testing::TestWithParam<int>
{
};
constexpr int shares = 8;

TEST_P(KindsTest, EachComesFightsAndDiesAndLeavesOnlyWhatIsCarriedOff)
{
    for (auto row = static_cast<size_t>(GetParam());; row += shares)
    {
        SparringFloor floor;
        if (row >= EnemyFactory::Instance()->Enemies.size())
            break;
        const EnemyType kind = EnemyFactory::Instance()->Enemies[row].EnemyType;
        SCOPED_TRACE(EnumName(kind));
        Object* robot = EnemyFactory::Instance()->SpawnEnemy(kind, {0, 0, 25}, {});
        ASSERT_TRUE(robot);
        const Ref<Character> enemy = robot->Find<Character>();
        floor.Frames(10); // a garbage robot with nothing to do soon leaves
        EXPECT_TRUE(enemy && enemy->IsInitialized() && enemy->IsAttachedAndAlive());

        const auto* fighter = dynamic_cast<FirstPersonMover*>(enemy.Get());
        EXPECT_FALSE(fighter && fightsThePlayer(kind) && hasBlueWeapon(*fighter)) << "it looks like the player's ally";
        EXPECT_FALSE(fighter && fighter->IsPlayerTeam && !hasBlueWeapon(*fighter)) << "it looks like an enemy";

        const bool isShip = enemy->FindBelow<BattleCruiserController>() != nullptr; // ships only fight other ships
        if (fightsThePlayer(kind) && !isShip)
        {
            const auto hasHurt = [&]
            {
                return !floor.Player || !floor.Player->IsAlive() || floor.Player->HasTakenDamage() ||
                       floor.Player->IsOnFloorFromKick();
            };
            EXPECT_TRUE(floor.RunUntil(hasHurt, 40)) << "the player stands there, and nothing happens to him";
        }
        // Burns all their joints, including those of any robots they have summoned.
        for (Character* other : floor.World.All<Character>())
            if (other != floor.Player)
                other->ExplodeCharacter();
        EXPECT_TRUE(floor.RunUntil([&] { return !enemy || !enemy->IsAlive(); }, 4)) << "it cannot be killed";

        floor.RunFor(8);
        for (const Object* left : LevelSpecificWorldRoot::Root()->Children())
            EXPECT_TRUE(!left->IsActive() || left->Find<GarbageTarget>() || left->Name == "CameraHolder" ||
                        left->Find<Character>() == floor.Player)
                << left->Name << " stays for good";
        EXPECT_EQ(floor.Errors, std::vector<std::string>());
        floor.Errors.clear();
    }
}
INSTANTIATE_TEST_SUITE_P(Shares, KindsTest, testing::Range(0, shares));
} // namespace

} // namespace tarnwick
