#include "combat/ProjectileManager.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/CharacterCapsule.h"
#include "engine/render/Camera.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerSpawnPoint.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/PlayerInputController.h"
#include "robot/model/CharacterModel.h"
#include "tests/match/StageMatch.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// One station, created from its marker in the level.
struct SpawnStationTest : testing::Test
{
    StageMatch Match{1, GameMode::Endless}; // in a match, robots would wait for their players' records
    MultiplayerSpawnPoint *OnServer = nullptr, *OnClient = nullptr;

    SpawnStationTest()
    {
        for (int peer : {0, 1})
            Match.In(peer,
                     [&]
                     {
                         TestApp& app = Match[peer].Own;
                         for (const char* managers : {"robots/Animations", "effects/Combat"})
                             app.World.Instantiate(*app.Resources.Template(managers));
                     });
        Match.In(0,
                 [&]
                 {
                     Stage& server = Match[0];
                     server.Own.World.Instantiate(*server.Own.Resources.Template("LevelObjects/Special/SpawnStation"),
                                                  Placement({12, 0, 5}));
                 });
        Match.Until([&] { return (OnClient = only(1)) != nullptr; });
        OnServer = only(0);
    }
    void TearDown() override
    {
        for (int peer : {0, 1})
            EXPECT_EQ(Match[peer].Own.Errors, std::vector<std::string>());
    }
    void serveAda()
    {
        Match.In(0,
                 [&]
                 {
                     MultiplayerPlayerInfoManager& players = *MultiplayerPlayerInfoManager::Instance();
                     players.AddPlayer(*TheSession().Connections()[0], {"ada", "Ada"});
                     OnServer->SetCurrentlySpawningTeamIndex(players.GetTeamIndex("ada"));
                     OnServer->State()->IsAntiCampingSphereActive = true;
                 });
    }
    Found<MultiplayerSpawnPoint> only(int peer)
    {
        return Match.In(peer,
                        []
                        {
                            const auto& all = MultiplayerSpawnPoint::multiplayerSpawnPoints();
                            return all.size() == 1 ? all[0] : nullptr;
                        });
    }
};
} // namespace

TEST_F(SpawnStationTest, ServesOneTeamAtATimeAndOpensItsScreenForAll)
{
    ASSERT_TRUE(OnServer && OnClient);
    EXPECT_LT(Distance(OnClient->Position(), {12, 0, 5}), 0.01f);
    int opened = 0;
    Match.In(1,
             [&]
             {
                 GlobalEventManager::Instance()->AddEventListener(GlobalEvents::MultiplayerUpgradeScreenOpened,
                                                                  Callback<>([&] { ++opened; }));
             });
    Match.In(0,
             [&]
             {
                 EXPECT_TRUE(OnServer->CanSpawnPlayerWithTeam(3)) << "it serves all";
                 OnServer->SetCurrentlySpawningTeamIndex(3);
                 EXPECT_TRUE(OnServer->IsCurrentlySpawningTeamIndex(3));
                 EXPECT_FALSE(OnServer->IsCurrentlySpawningTeamIndex(-1) || OnServer->CanSpawnPlayerWithTeam(3) ||
                              OnServer->CanSpawnPlayerWithTeam(4));
                 OnServer->State()->IsShowingUpgradeScreen = true;
                 OnServer->State()->IsAntiCampingSphereActive = true;
             });
    EXPECT_TRUE(Match.Until([&] { return opened == 1 && OnClient->State()->IsAntiCampingSphereActive; }));
    Match.In(0,
             [&]
             {
                 OnServer->CloseScreenDueToDisconnectServer();
                 OnServer->DisableSpawnCampSphereServer();
                 EXPECT_TRUE(OnServer->CanSpawnPlayerWithTeam(4));

                 OnServer->SetCurrentlySpawningTeamIndex(4);
                 OnServer->WaitThenDisableAntiSpawnCampSphere();
                 OnServer->DisableSpawnCampSphereServer(); // the player has left
                 OnServer->SetCurrentlySpawningTeamIndex(5);
                 Match.RunFor(OnServer->WaitBeforeDisablingSpawnCampSphere + 0.5);
                 EXPECT_TRUE(OnServer->IsCurrentlySpawningTeamIndex(5));
                 OnServer->DisableSpawnCampSphereServer();
                 OnServer->State()->TeamIndex = 1;
                 EXPECT_TRUE(OnServer->CanSpawnPlayerWithTeam(1) && !OnServer->CanSpawnPlayerWithTeam(4));
             });
    EXPECT_TRUE(Match.Until([&] { return !OnClient->State()->IsAntiCampingSphereActive; }));
}

TEST_F(SpawnStationTest, BuildsARobotBeforeItsPlayerGetsIt)
{
    ASSERT_TRUE(OnServer && OnClient);
    FirstPersonMover& robot = Match.Spawn(1, "ada", {12, 0.2f, 5});
    Match.In(0, [&]
             { robot.GetState()->HasConstructionFinished = false, robot.GetState()->IsWaitingForConstruction = true; });
    FirstPersonMover* his = nullptr;
    ASSERT_TRUE(Match.Until(
        [&] { return (his = Match.Seen(1, robot)) && his->HasLocalControl() && his->HasCharacterModel(); }));
    Match.In(1, [&] { his->Self().Add<PlayerInputController>(), his->SetCameraHolderEnabled(true); });
    ASSERT_TRUE(Match.Until([&] { return his->GetCharacterModel()->IsModelTemporarilyHidden(); }));

    Match.In(0, [&] { robot.GetState()->IsWaitingForConstruction = false; });
    ASSERT_TRUE(Match.Until([&] { return !his->Find<PlayerInputController>()->IsEnabled(); }));
    float farthestAhead = -100;
    for (int i = 0; i < 30; ++i)
    {
        Match.RunFor(0.05);
        Match.In(1,
                 [&]
                 {
                     const Vector3 eye = his->GetPlayerCamera()->Position() - his->Position();
                     farthestAhead = std::max(farthestAhead, Dot(eye, his->Forward()));
                 });
    }
    EXPECT_LT(farthestAhead, -5) << "the camera stays behind the station";
    EXPECT_FALSE(his->GetCharacterModel()->IsModelTemporarilyHidden());
    EXPECT_TRUE(his->GetCharacterModel()->ConstructionProps) << "he wears the tools that build him";
    EXPECT_FALSE(his->HasConstructionFinished());
    EXPECT_TRUE(Match.Until([&] { return his->HasConstructionFinished(); }));
    Match.RunFor(0.5);
    EXPECT_TRUE(his->Find<PlayerInputController>()->IsEnabled());
    EXPECT_FALSE(his->GetCharacterModel()->ConstructionProps);
}

TEST_F(SpawnStationTest, ThrowsOutOtherTeamsAndTheirArrows)
{
    ASSERT_TRUE(OnServer && OnClient);
    serveAda();
    const Vector3 station(12, 0, 5), inside = station + Vector3(4, 0, 0), outside = station + Vector3(-16, 0, 0);
    FirstPersonMover &ada = Match.Spawn(1, "ada", inside), &camper = Match.Spawn(0, "", outside);
    Match.In(0, [&] { camper.Net().TakeControl(); });
    ASSERT_TRUE(Match.Until([&] { return ada.IsInitialized() && camper.IsInitialized(); }));
    Match.RunFor(0.5);
    EXPECT_FALSE(ada.HasFallenDown() || camper.HasFallenDown());
    EXPECT_FALSE(OnClient->State()->IsAntiCampingSphereVisible);

    const auto comesBack = [&](FirstPersonMover& archer)
    {
        return Match.In(0,
                        [&]
                        {
                            ArrowProjectile& arrow = ProjectileManager::Instance()->CreateInactiveArrow(false);
                            const Vector3 from = station + Vector3(0, 2, -12);
                            arrow.StartFlying(from, {0, 0, 1}, false, &archer, false, Time().ServerFrame, 0);
                            Match.RunFor(0.15);
                            const bool isBack = arrow.GetVelocity().X < 0; // where the camping player stands
                            arrow.DestroyProjectile();
                            return isBack;
                        });
    };
    EXPECT_FALSE(comesBack(ada));
    EXPECT_TRUE(comesBack(camper));

    Match.In(0, [&] { camper.KickedVelocityMagnitude = 20, camper.Self().SetPosition(station - Vector3(6, 0, 0)); });
    EXPECT_TRUE(Match.Until([&] { return camper.HasFallenDown(); }, 1));
    EXPECT_TRUE(Match.Until([&] { return camper.Position().X < station.X - 8; }, 1)) << "outwards";
    EXPECT_FALSE(ada.HasFallenDown());
    EXPECT_TRUE(OnClient->State()->IsAntiCampingSphereVisible);

    Match.In(0, [&] { OnServer->SetCurrentlySpawningTeamIndex(7); });
    EXPECT_TRUE(Match.Until([&] { return ada.HasFallenDown(); }, 1)) << "it serves somebody else now";
}

TEST_F(SpawnStationTest, ItsBackStopsRobotsAndArrows)
{
    ASSERT_TRUE(OnServer);
    FirstPersonMover& robot = Match.Spawn(0, "", {12, 0.2f, 5});
    const float back = OnServer->Position().Z - 3;
    Match.In(0,
             [&]
             {
                 robot.Find<CharacterCapsule>()->Move({0, 0, -8});
                 ArrowProjectile& arrow = ProjectileManager::Instance()->CreateInactiveArrow(false);
                 arrow.StartFlying({10, 3, -7}, {0, 0, 1}, false, &robot, false, Time().ServerFrame, 0);
                 EXPECT_TRUE(Match.Until([&] { return !arrow.IsFlying(); }, 0.25));
             });
    EXPECT_GT(robot.Position().Z, back);
}

TEST_F(SpawnStationTest, WhoeverKeepsRunningIntoTheSphereDoesNotSilenceOtherRemarks)
{
    ASSERT_TRUE(OnServer && OnClient);
    serveAda();
    const auto secondsSinceLastRemark = [&]
    { return Match.In(0, [] { return SpeechAudioManager::Instance()->GetTimeSinceLastSequenceStartServer(); }); };
    const auto keepRunningIn = [&]
    {
        for (int i = 0; i < 6; ++i)
        {
            // Robots of this test never get up again, so each time it is another one.
            Match[0].Own.SetMode(GameMode::Endless);
            FirstPersonMover& camper = Match.Spawn(0, "", {-16, 0, 5});
            Match.In(0, [&] { camper.Net().TakeControl(); });
            Match.RunFor(0.5);
            Match[0].Own.SetMode(GameMode::MultiplayerDuel);
            Match.In(0, [&] { camper.Self().SetPosition({6, 0, 5}); });
            Match.RunFor(0.5);
        }
    };
    Match.In(0, [] { SpeechAudioManager::Instance()->PlaySequence("KilledByDamage1v1_Sword", true, 0); });
    keepRunningIn();
    EXPECT_TRUE(OnServer->State()->IsAntiCampingSphereVisible);
    EXPECT_GT(secondsSinceLastRemark(), 5.9f);
    keepRunningIn();
    EXPECT_LT(secondsSinceLastRemark(), 5);
}

TEST_F(SpawnStationTest, ShowsRepulsionsToAllButNotTooOften)
{
    ASSERT_TRUE(OnServer && OnClient);
    Ears& ears = *Match.In(1, [&] { return &Match[1].Own.AddManager<Ears>(); });
    const auto repulse = [&] { Match.In(0, [&] { OnServer->CreateVFXEvent({12, 2, 9}, {0, 0, 1}); }); };
    const auto heard = [&]
    {
        Match.RunFor(0.2);
        return Match.In(1, [&] { return ears.Heard("ForcefieldRepulse"); });
    };
    repulse();
    EXPECT_EQ(heard(), 1);
    Match.RunFor(1.5);
    repulse();
    EXPECT_EQ(heard(), 1);
    Match.RunFor(0.2);
    repulse();
    EXPECT_EQ(heard(), 2);
}

} // namespace tarnwick
