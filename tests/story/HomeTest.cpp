#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "flow/GameFlowManager.h"
#include "flow/lift/ArenaLift.h"
#include "flow/records/MetagameProgressManager.h"
#include "robot/character/FirstPersonMover.h"
#include "story/space/BattleCruiserController.h"
#include "story/space/SpaceCombatManager.h"
#include "story/space/SpaceCombatStarter.h"
#include "tests/support/game/Gameplay.h"
#include <gtest/gtest.h>

namespace tarnwick
{

/// The arena is hidden there, but whatever destroys robots that fall out of it is still active.
TEST(HomeTest, ShipsFlyWhereRobotsWouldFallOutOfTheArena)
{
    Gameplay game;
    MetagameProgressManager::Instance()->ResetToChapter5();
    GameFlowManager::Instance()->StartStoryModeGame(true);
    game.WaitFor("the captain", [&] { return CharacterTracker::Instance()->GetPlayerRobot(); });
    EXPECT_FALSE(ArenaLiftManager::Instance()->Lift->LiftFloorCollider->Self().IsActive());

    game.World.First<SpaceCombatStarter>()->ActivateFromTrigger("");
    const Ref<BattleCruiserController> ship = SpaceCombatManager::Instance()->GetLastPlayerShipSpawned();
    game.WaitFor("the ship", [&] { return ship->HasInitializedCharacterModel(); });
    const auto spawn = [](EnemyType type) {
        return Ref<Character>(
            EnemyFactory::Instance()->SpawnEnemyWithRotation(type, {90, -8, 60}, {})->Find<Character>());
    };
    const Ref<Character> enemy = spawn(EnemyType::BattleCruiser), robot = spawn(EnemyType::Swordsman1);
    game.RunFor(1);
    EXPECT_TRUE(enemy->IsAlive());
    EXPECT_FALSE(robot && robot->IsAlive());

    for (const auto& [key, way] : {std::pair(Key::W, Vector3::Forward()),
                                   {Key::D, Vector3::Right()},
                                   {Key::A, -Vector3::Right()},
                                   {Key::S, -Vector3::Forward()}})
    {
        ship->SetVelocity({});
        ship->Self().SetPosition({0, -8, 0});
        game.Hold(key);
        game.RunFor(1);
        game.Release(key);
        EXPECT_GT(Dot(ship->Position(), way), 8);
    }
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

} // namespace tarnwick
