#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "core/util/PhysicsManager.h"
#include "engine/render/Camera.h"
#include "engine/ui/Image.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "story/space/BattleCruiserLocationUIMarker.h"
#include "story/space/Chapter5SpaceTutorialController.h"
#include "story/space/PlanetCollider.h"
#include "tests/story/space/SpaceTest.h"
#include "tests/support/game/Gameplay.h"
#include "ui/story/Chapter5SpaceTutorialUI.h"

namespace tarnwick
{

namespace
{
using SpaceCombatTest = SpaceTest;

TEST_F(SpaceCombatTest, APlayerGoesBackIntoARobotAndWaitsForAnotherShip)
{
    SpaceCombatManager& manager = *SpaceCombatManager::Instance();
    const CharacterTracker& everybody = *CharacterTracker::Instance();
    const Physics& physics = space.Get<Physics>();
    EXPECT_EQ(physics.Gravity, Vector3());
    Object& ground = *space.World.FindNamed("Start");
    manager.SpawnPlayerRobotAndStopSpaceCombat(ground, true);
    space.Frames(3);
    const Ref<FirstPersonMover> robot = everybody.GetPlayerRobot();
    ASSERT_TRUE(robot);
    EXPECT_LT(physics.Gravity.Y, 0);

    manager.SpawnPlayerBattleCruiser(space.World.Create("Berth"), false);
    space.Frames(3);
    EXPECT_EQ(everybody.GetPlayer(), robot.Get());
    BattleCruiserController& next = *manager.GetLastPlayerShipSpawned();
    EXPECT_FALSE(next.HasLocalControl());
    manager.ActivateSpawnedPlayerShip(0);
    space.RunFor(1);
    EXPECT_TRUE(next.IsMainPlayer() && next.HasLocalControl());
    space.Hold(Key::W);
    space.RunFor(0.5);
    EXPECT_GT(next.GetVelocity().Z, 10);
}

TEST_F(SpaceCombatTest, TheLessonLocksLasersAndEndsAfterTenSecondsOfItsLastPanel)
{
    SpaceCombatManager& manager = *SpaceCombatManager::Instance();
    const Ref<Chapter5SpaceTutorialController> lesson =
        space.World.Instantiate(*space.Resources.Template("LevelObjects/SpaceCombat/SpaceTutorial"))
            .Find<Chapter5SpaceTutorialController>();
    int ends = 0;
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::SpaceCombatTutorialFinished,
                                                     Callback<>([&] { ++ends; }));
    space.Frames(2);
    lesson->ShowTutorialUI2_Missiles();
    EXPECT_TRUE(manager.IsLaserDisabledForTutorial());
    lesson->ShowTutorialUI3_EvasiveManeuvers();
    EXPECT_TRUE(manager.IsLaserDisabledForTutorial());
    space.RunFor(6);
    lesson->HideUI();
    EXPECT_FALSE(manager.IsLaserDisabledForTutorial());
    space.RunFor(6);
    EXPECT_TRUE(lesson && ends == 0);
    lesson->ShowTutorialUI3_EvasiveManeuvers();
    space.RunFor(3.5);
    EXPECT_TRUE(lesson && ends == 0);
    space.RunFor(1);
    EXPECT_TRUE(!lesson && ends > 0);
    EXPECT_FALSE(space.World.First<Chapter5SpaceTutorialUI>(Look::Everywhere));
}

TEST_F(SpaceCombatTest, APlanetIsAsLargeAsItsLongestSide)
{
    Object& ball = space.World.Create("Planet");
    ball.SetPosition({0, 0, 5000});
    ball.SetLocalScale({2, 5, 3});
    PlanetCollider& planet = ball.Add<PlanetCollider>();
    planet.UnscaledRadius = 10;
    space.Frames(2);
    EXPECT_EQ(planet.GetCollisionRadius(), 50);
    EXPECT_EQ(SpaceCombatManager::Instance()->GetPlanetColliders().size(), 1u);
    ball.SetActive(false);
    EXPECT_TRUE(SpaceCombatManager::Instance()->GetPlanetColliders().empty());
}

TEST(ShipMarkerTest, ShowsWhoeverSpeaksFromThereButNoAlly)
{
    Gameplay game;
    game.StartEndless();
    const auto spawn = [](EnemyType kind) {
        return Found<Object>(EnemyFactory::Instance()->SpawnEnemyWithRotation(kind, {0, 60, 300}, {}));
    };
    Object& enemy = *spawn(EnemyType::BattleCruiserRam);
    spawn(EnemyType::BattleCruiserRam)->Find<Character>()->IsPlayerTeam = true;
    game.Frames(3);
    const auto markers = game.World.All<BattleCruiserLocationUIMarker>(Look::Everywhere);
    ASSERT_EQ(markers.size(), 1u);
    const Object& portrait = markers[0]->CharacterPortrait->Self();
    SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    speech.PlaySequence("HomeAdmiral", false, 0);
    EXPECT_FALSE(portrait.IsActiveSelf());
    speech.PlaySequence("HomeRam", false, 0);
    EXPECT_TRUE(portrait.IsActiveSelf());

    const Camera& camera = *Camera::Main();
    enemy.SetPosition(camera.Position() + camera.Forward() * 60);
    game.Frames(3);
    const float growth = markers[0]->Self().LocalScale().X;
    EXPECT_GT(growth, 1.5f);
    EXPECT_NEAR(growth * portrait.LocalScale().X, 1, 0.1f) << "the face hides a ship that is near";
}

} // namespace

} // namespace tarnwick
