#include "ai/CharacterTracker.h"
#include "core/audio/AudioLibrary.h"
#include "engine/audio/SoundSource.h"
#include "engine/session/Session.h"
#include "flow/LevelManager.h"
#include "level/light/LevelEditorLightManager.h"
#include "level/light/LevelLightSettings.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/props/LevelEditorDestructibleBlock.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "match/MultiplayerSpawnPoint.h"
#include "modes/BattleRoyaleManager.h"
#include "modes/BattleRoyaleUpgradeDropManager.h"
#include "modes/lastbot/BattleRoyaleFinalZone.h"
#include "modes/lastbot/BattleRoyalePlaces.h"
#include "modes/lastbot/BattleRoyaleTransportBot.h"
#include "modes/lastbot/UpgradeDropRobotStation.h"
#include "net/schema/MatchEvents.h"
#include "net/schema/PlayerEvents.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "tests/match/hub/MatchPeers.h"
#include "ui/debug/DebugManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

using enum BattleRoyaleMatchProgress;

namespace
{
/// A private match on one of the game's own levels, starting in the practice area.
struct LastBotStandingTest : testing::Test
{
    MatchPeers Peers{GameMode::BattleRoyale, MatchPeers::Levels::Own};
    std::vector<GameApp*> Clients;

    void SetUp() override { Peers.Serve("BattleRoyale"); }
    void TearDown() override { EXPECT_EQ(Peers.Errors(), std::vector<std::string>()); }

    void join(std::initializer_list<const char*> players)
    {
        for (const char* player : players)
        {
            Clients.push_back(Peers.Join(player, GameRequestType::RandomBattleRoyale));
            ASSERT_TRUE(Clients.back()) << player;
        }
    }
    static BattleRoyaleManager* match() { return BattleRoyaleManager::Instance(); }
    bool isAt(BattleRoyaleMatchProgress progress)
    {
        return Peers.AtServer([&] { return match() && match()->IsProgress(progress); });
    }
    Found<FirstPersonMover> robotOf(const std::string& player)
    {
        return Peers.AtServer(
            [&]
            {
                Character* robot = CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(player);
                return robot ? robot->As<FirstPersonMover>() : nullptr;
            });
    }
    int alive(GameApp& peer)
    {
        return MatchPeers::In(peer, [] { return CharacterTracker::Instance()->GetNumPlayerCharactersAlive(); });
    }
    int victoriesOf(const std::string& player)
    {
        return Peers.AtServer([&]
                              { return MultiplayerPlayerInfoManager::Instance()->GetNumLastBotStandingWins(player); });
    }
    void startNow()
    {
        Peers.AtServer([] { match()->SetCountdownToDebugStartLevel(); });
    }
    void kill(const std::string& victim, const std::string& killer)
    {
        const Found<FirstPersonMover> robot = robotOf(victim), by = killer.empty() ? nullptr : robotOf(killer);
        Peers.AtServer([&] { robot->Kill(by, DamageSourceType::Sword, 1); });
    }
};
} // namespace

TEST_F(LastBotStandingTest, LeadsFromThePracticeAreaToOneWinner)
{
    join({"ada", "bob", "cleo"});
    ASSERT_TRUE(Peers.Until([&] { return robotOf("ada") && robotOf("bob") && robotOf("cleo"); }, 30))
        << "everybody gets a robot in the practice area";
    EXPECT_GT(robotOf("ada")->Position().Y, 50) << "the practice area is above the level";
    Peers.AtServer(
        [] {
            EXPECT_EQ(match()->GetSecondsToGameStart() > 0, true)
                << "two players are enough for the countdown to start";
        });

    // In the practice area, players respawn soon.
    for (const char* player : {"ada", "bob", "cleo"})
        Peers.AtServer([&] { MultiplayerMatchManager::Instance()->SetHasSelectedUpgradesAndCloseSpawnPoint(player); });
    Peers.Ticks(240);
    MatchPeers::In(*Clients[1], [] { ClientCustomizeCharacterEvent::Post(GlobalTargets::OnlyServer, 1, 0.0f, 3, 5); });
    Peers.Ticks(5);
    const Ref<FirstPersonMover> first = robotOf("bob");
    kill("bob", "ada");
    EXPECT_TRUE(Peers.Until([&] { return robotOf("bob") && robotOf("bob") != first; }, 12));
    EXPECT_EQ(Peers.AtServer(
                  []
                  {
                      const auto* bob = MultiplayerPlayerInfoManager::Instance()->GetPlayerInfoState("bob");
                      return bob->State()->CharacterModelIndex.Get();
                  }),
              3)
        << "the new body has the look that he has chosen meanwhile";

    startNow();
    ASSERT_TRUE(Peers.Until([&] { return isAt(GarbageBotsGrabbingPlayers); }, 12));
    EXPECT_EQ(MatchPeers::In(*Clients[0], [] { return SpeechAudioManager::Instance()->GetPlayCount("BR_Countdown3"); }),
              1);
    ASSERT_TRUE(Peers.Until([&] { return isAt(GatheringGarbageBotsInRing); }, 50));
    for (GameApp* client : Clients)
        EXPECT_TRUE(MatchPeers::In(*client,
                                   []
                                   {
                                       return std::ranges::all_of(CharacterTracker::Instance()->GetAllPlayers(),
                                                                  [](const FirstPersonMover* robot)
                                                                  { return robot->IsGrabbedByGarbageBot(); });
                                   }))
            << "all hang from their transport robots, on every screen";
    ASSERT_TRUE(Peers.Until([&] { return isAt(FightingStarted); }, 20));
    const auto isDown = [&](const char* player)
    { return robotOf(player) && !robotOf(player)->IsGrabbedByGarbageBot() && robotOf(player)->Position().Y < 25; };
    ASSERT_TRUE(Peers.Until([&] { return isDown("ada") && isDown("bob") && isDown("cleo"); }, 12));
    ASSERT_TRUE(Peers.Until(
        [&] { return Peers.AtServer([] { return App::Current().World.First<UpgradeDropRobotStation>() != nullptr; }); },
        20));

    Peers.AtServer([bob = robotOf("bob")] { bob->Self().SetPosition({0, 20, 160}); });
    ASSERT_TRUE(Peers.Until([&] { return !robotOf("bob"); }, 4)) << "whoever gets over the wall falls to their death";
    Peers.Ticks(60);
    EXPECT_FALSE(Peers.Join("dan", GameRequestType::RandomBattleRoyale))
        << "nobody can join once the fight has started";
    MatchPeers::In(*Clients[2], [] { TheSession().Leave(); });
    ASSERT_TRUE(Peers.Until([&] { return isAt(MatchSettled); }, 5))
        << "nobody can return to a public match, so nobody waits for that";
    Peers.Ticks(30);
    EXPECT_TRUE(MatchPeers::In(*Clients[0], [] { return match()->IsLocalPlayerTheWinner(); }));
    EXPECT_FALSE(MatchPeers::In(*Clients[1], [] { return match()->IsLocalPlayerTheWinner(); }));
    EXPECT_EQ(MatchPeers::In(*Clients[1], [] { return match()->GetWinnerName(); }), "ada");
    EXPECT_EQ(victoriesOf("ada"), 1);
    EXPECT_EQ(MatchPeers::In(*Clients[1],
                             [] { return MultiplayerPlayerInfoManager::Instance()->GetGamePlacementOfLocalPlayer(); }),
              3);
}

TEST_F(LastBotStandingTest, WhatBreaksInThePracticeAreaBreaksThereForAll)
{
    const auto broken = []
    {
        std::set<int> cubes;
        for (const auto* cube : App::Current().World.All<LevelEditorDestructibleBlock>())
            if (cube->IsDestroyed())
                cubes.insert(cube->Find<ObjectPlacedInLevel>()->GetNetworkIndex());
        return cubes;
    };
    join({"ada", "bob"});
    ASSERT_TRUE(Peers.Until([&] { return robotOf("ada") && robotOf("bob"); }, 30));
    Peers.AtServer([] { App::Current().World.First<LevelEditorDestructibleBlock>()->Burst(); });
    Peers.Ticks(10);
    join({"cleo"});
    ASSERT_TRUE(Peers.Until([&] { return robotOf("cleo") != nullptr; }, 30));
    EXPECT_EQ(Peers.AtServer(broken).size(), 1u);
    for (GameApp* client : Clients)
        EXPECT_EQ(MatchPeers::In(*client, broken), Peers.AtServer(broken));
}

TEST_F(LastBotStandingTest, NeighboursAreBuiltSideBySideAndNobodyIsThrownOut)
{
    Peers.Network->Delay = 0.1;
    const auto stations = [] { return MultiplayerSpawnPoint::multiplayerSpawnPoints(); };
    ASSERT_TRUE(Peers.Until([&] { return Peers.AtServer(stations).size() == 15; }, 30));
    Peers.AtServer(
        [&]
        {
            std::vector<MultiplayerSpawnPoint*> all = stations();
            std::ranges::sort(all, {},
                              [&, first = all[0]](const MultiplayerSpawnPoint* each)
                              { return Distance(each->Position(), first->Position()); });
            for (size_t i = 3; i < all.size(); ++i)
                all[i]->SetCurrentlySpawningTeamIndex(99); // leaves three stations in a row free
        });
    const std::vector<std::string> players = {"ada", "bob", "cleo"};
    std::map<std::string, Vector3> built;
    const auto allAreBuilt = [&]
    {
        for (const std::string& player : players)
            if (const Found<FirstPersonMover> robot = robotOf(player); robot && robot->HasCharacterModel())
            {
                EXPECT_FALSE(robot->HasFallenDown()) << player;
                if (robot->HasConstructionFinished())
                    built.emplace(player, robot->Position());
            }
        return HasFailure() || built.size() == players.size();
    };
    join({"ada", "bob", "cleo"});
    ASSERT_TRUE(Peers.Until([&] { return robotOf("ada") && robotOf("bob") && robotOf("cleo"); }, 30));
    Peers.AtServer(
        [&]
        {
            for (const std::string& player : players)
                MultiplayerMatchManager::Instance()->SetHasSelectedUpgradesAndCloseSpawnPoint(player);
        });
    EXPECT_TRUE(Peers.Until(allAreBuilt, 12));
    Peers.Ticks(60 * 6); // until the last protective sphere has disappeared
    for (const auto& [player, place] : built)
        EXPECT_LT(Distance(robotOf(player)->Position(), place), 1) << player;

    // A player who falls now respawns where nobody is standing.
    Peers.AtServer(
        [&]
        {
            for (MultiplayerSpawnPoint* station : stations())
                station->DisableSpawnCampSphereServer();
            for (int i = 0; i < 100; ++i)
            {
                const Vector3 place = MultiplayerMatchManager::Instance()->GetFreeSpawnPointForTeam(0)->Position();
                for (const std::string& player : players)
                    ASSERT_GT(Distance(robotOf(player)->Position(), place), 5) << player;
            }
        });
}

TEST_F(LastBotStandingTest, WhoComesBackToPracticeBeforeHisOldLineIsGivenUpKeepsWhatHeHasBought)
{
    join({"ada", "bob"});
    ASSERT_TRUE(Peers.Until([&] { return robotOf("ada"); }, 30));
    const auto has = [&]
    {
        return Peers.AtServer(
            []
            {
                const MultiplayerPlayerInfoManager& players = *MultiplayerPlayerInfoManager::Instance();
                return std::pair(players.GetSkillPoints("ada"), players.GetUgradeLevel("ada", UpgradeType::Armor));
            });
    };
    Peers.AtServer(
        []
        {
            MultiplayerPlayerInfoManager::Instance()->SetUpgradeLevel("ada", UpgradeType::Armor, 1);
            MultiplayerPlayerInfoManager::Instance()->IncreaseSkillPoints("ada", -1);
        });
    const auto before = has();
    join({"ada"});
    Peers.Ticks(60);
    EXPECT_TRUE(robotOf("ada"));
    EXPECT_EQ(has(), before);
    const auto since = MatchPeers::In(*Clients.back(),
                                      []
                                      {
                                          return MultiplayerPlayerInfoManager::Instance()
                                              ->GetLocalPlayerInfoState()
                                              ->State()
                                              ->TimeStartedSelectingUpgrades.Get();
                                      });
    EXPECT_GT(since, 0) << "the upgrade screen opens again only if the player is still choosing";
}

TEST_F(LastBotStandingTest, WhoeverComesBackDuringTheFightSeesWhatTheOthersSee)
{
    Peers.AtServer([] { MultiplayerMatchManager::Instance()->SetGameModeString("BattleRoyaleInvite"); });
    for (const char* player : {"ada", "bob", "cleo", "dan"})
        ASSERT_TRUE(Clients.emplace_back(Peers.Join(player, GameRequestType::BattleRoyaleInviteCodeJoin))) << player;
    ASSERT_TRUE(Peers.Until([&] { return robotOf("ada") && robotOf("bob") && robotOf("cleo") && robotOf("dan"); }, 30));
    startNow();
    ASSERT_TRUE(Peers.Until([&] { return isAt(GarbageBotsGrabbingPlayers); }, 12));
    kill("dan", "bob");
    ASSERT_TRUE(Peers.Until([&] { return isAt(FightingStarted); }, 80));
    const auto kills = [&]
    { return Peers.AtServer([] { return MultiplayerPlayerInfoManager::Instance()->GetKillCount("bob"); }); };
    EXPECT_EQ(kills(), 0);
    ASSERT_TRUE(Peers.Until([&] { return robotOf("dan") && !robotOf("dan")->IsGrabbedByGarbageBot(); }, 12));

    MatchPeers::In(*Clients[1], [] { ClientCustomizeCharacterEvent::Post(GlobalTargets::OnlyServer, 1, 0.0f, 3, 5); });
    Peers.Lose(*Clients[2]);
    kill("dan", "bob");
    EXPECT_EQ(kills(), 1);
    MatchPeers::In(*Clients[1], [] { TheSession().Leave(); }); // his robot stands for some more seconds
    const auto returnOfCleo = [&]
    { return Clients[2] = Peers.Join("cleo", GameRequestType::BattleRoyaleInviteCodeJoin); };
    ASSERT_TRUE(returnOfCleo());
    struct Sight
    {
        int Alive;
        Colour Light;
        std::string Bob;
    };
    const auto sees = [&](GameApp& client)
    {
        return MatchPeers::In(
            client,
            []
            {
                Character* bob = CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID("bob");
                const FirstPersonMover* robot = bob ? bob->As<FirstPersonMover>() : nullptr;
                return Sight{CharacterTracker::Instance()->GetNumPlayerCharactersAlive(),
                             LevelEditorLightManager::Instance()->GetActiveLightSettings().AmbientColor,
                             robot && robot->HasCharacterModel() ? robot->GetCharacterModel()->Self().Name : ""};
            });
    };
    EXPECT_TRUE(Peers.Until([&] { return !sees(*Clients[2]).Bob.empty(); }, 20));
    Peers.Ticks(30); // a level's light follows the level
    const Sight back = sees(*Clients[2]), others = sees(*Clients[0]);
    EXPECT_EQ(back.Alive, others.Alive);
    EXPECT_EQ(back.Light, others.Light);
    EXPECT_EQ(back.Bob, others.Bob);

    Peers.AtServer([] { match()->SetFinalZoneActivated(); });
    Peers.Lose(*Clients[2]);
    ASSERT_TRUE(returnOfCleo());
    Peers.Ticks(5);
    const auto isArrival = [](const SoundSource* source)
    { return source->IsPlaying() && source->Clip == AudioLibrary::Instance()->BRFinalZoneArrival.Clip; };
    EXPECT_EQ(MatchPeers::In(*Clients[2],
                             [&] { return std::ranges::count_if(App::Current().World.All<SoundSource>(), isArrival); }),
              1);

    for (const size_t each : {0, 2, 3}) // all who are left share one line
        Peers.Lose(*Clients[each]);
    Peers.Ticks(60 * 10);
    ASSERT_TRUE(Peers.AtServer([] { return TheSession().IsRunning(); })) << "they still have time to come back";
    ASSERT_TRUE(Peers.Join("ada", GameRequestType::BattleRoyaleInviteCodeJoin));
    EXPECT_TRUE(isAt(CombatAreaShrinking) && robotOf("ada")) << "the fight goes on";
}

TEST_F(LastBotStandingTest, NobodyWinsAFightThatAllHaveLeft)
{
    Peers.AtServer([] { MultiplayerMatchManager::Instance()->SetGameModeString("BattleRoyaleInvite"); });
    for (const char* player : {"ada", "bob"})
        ASSERT_TRUE(Clients.emplace_back(Peers.Join(player, GameRequestType::BattleRoyaleInviteCodeJoin))) << player;
    ASSERT_TRUE(Peers.Until([&] { return robotOf("ada") && robotOf("bob"); }, 30));
    startNow();
    ASSERT_TRUE(Peers.Until([&] { return isAt(FightingStarted); }, 80));
    Peers.Ticks(60 * 10);
    Peers.Lose(*Clients[0]);
    Peers.Ticks(60 * 6);
    Peers.Lose(*Clients[1]);
    ASSERT_TRUE(Peers.Until([&] { return !robotOf("ada"); }, 12));
    Peers.Ticks(60 * 2);
    EXPECT_EQ(victoriesOf("bob"), 0);
    ASSERT_TRUE(Peers.Join("bob", GameRequestType::BattleRoyaleInviteCodeJoin));
    EXPECT_TRUE(Peers.Until([&] { return victoriesOf("bob") == 1; }, 3)) << "he is back in time, and she is not";
}

TEST_F(LastBotStandingTest, AnAdministratorWhoWantsToWatchTakesNoPart)
{
    Peers.AtServer([] { DebugManager::Instance()->SetAdministratorTest([](const Connection&) { return true; }); });
    join({"ada", "bob", "cleo"});
    ASSERT_TRUE(Peers.Until([&] { return robotOf("ada") && robotOf("bob") && robotOf("cleo"); }, 30));
    MatchPeers::In(*Clients[2],
                   [] {
                       MultiplayerMatchManager::Instance()->TryDispatchAdminCommand(
                           BattleRoyaleAdminCommandType::ForcePlayerToSpectate);
                   });
    ASSERT_TRUE(Peers.Until([&] { return !robotOf("cleo"); }, 2));
    EXPECT_FALSE(Peers.Until([&] { return robotOf("cleo"); }, 6));
    startNow();
    ASSERT_TRUE(Peers.Until([&] { return isAt(FightingStarted); }, 80));
    EXPECT_FALSE(robotOf("cleo"));
    EXPECT_TRUE(robotOf("ada") && robotOf("bob"));
}

TEST_F(LastBotStandingTest, IsWonByWhoeverIsLeftWhateverHisName)
{
    join({"Nobody", "bob"});
    ASSERT_TRUE(Peers.Until([&] { return robotOf("Nobody") && robotOf("bob"); }, 30));
    startNow();
    ASSERT_TRUE(Peers.Until([&] { return isAt(GarbageBotsGrabbingPlayers); }, 12));
    kill("bob", "");
    MatchPeers::In(*Clients[1], [] { TheSession().Leave(); });
    ASSERT_TRUE(Peers.Until([&] { return isAt(FightingStarted); }, 80));
    ASSERT_TRUE(Peers.Until([&] { return isAt(MatchSettled); }, 12)) << "the only player left wins at once";
    Peers.Ticks(30);
    EXPECT_FALSE(MatchPeers::In(*Clients[0], [] { return match()->NobodyWon(); }));
    EXPECT_TRUE(MatchPeers::In(*Clients[0], [] { return match()->IsLocalPlayerTheWinner(); }));
    EXPECT_EQ(victoriesOf("Nobody"), 0) << "only a victory over somebody counts";
}

TEST_F(LastBotStandingTest, IsPlayedAgainWhenHalfOfThePlayersWantThat)
{
    Peers.AtServer([] { MultiplayerMatchManager::Instance()->SetGameModeString("BattleRoyaleInvite"); });
    Clients = {Peers.Join("ada", GameRequestType::BattleRoyaleInviteCodeCreate),
               Peers.Join("bob", GameRequestType::BattleRoyaleInviteCodeJoin)};
    ASSERT_TRUE(Clients[0] && Clients[1]);
    Peers.Lose(*Clients[0]); // before she has chosen the levels, so everybody plays the game's own
    ASSERT_TRUE(Peers.Until([&] { return isAt(InWaitingArea); }, 30));
    Clients[0] = Peers.Join("ada", GameRequestType::BattleRoyaleInviteCodeJoin);
    ASSERT_TRUE(Clients[0]);
    const auto bothAreThere = [&] { return robotOf("ada") && robotOf("bob"); };
    const auto bothAreReady = [&]
    {
        for (const char* player : {"ada", "bob"})
            Peers.AtServer([&]
                           { MultiplayerMatchManager::Instance()->SetHasSelectedUpgradesAndCloseSpawnPoint(player); });
    };
    const auto wantsMore = [](GameApp* client)
    { MatchPeers::In(*client, [] { ClientWantsToPlayAgainEvent::Post(GlobalTargets::Everyone); }); };
    for (const bool hasWinner : {false, true})
    {
        ASSERT_TRUE(Peers.Until([&] { return isAt(InWaitingArea) && bothAreThere(); }, 30));
        EXPECT_GT(robotOf("ada")->Position().Y, 50) << "in the practice area, also the second time";
        bothAreReady();
        startNow();
        ASSERT_TRUE(Peers.Until([&] { return isAt(FightingStarted); }, 80));
        EXPECT_TRUE(Peers.Until([&] { return alive(*Clients[0]) == 2 && alive(*Clients[1]) == 2; }, 5));
        kill("bob", "");
        if (!hasWinner)
            kill("ada", "");
        ASSERT_TRUE(Peers.Until([&] { return isAt(MatchSettled); }, 12));
        Peers.Ticks(30);
        EXPECT_EQ(MatchPeers::In(*Clients[0], [] { return match()->NobodyWon(); }), !hasWinner);

        if (!hasWinner)
        {
            Peers.Ticks(60 * 50); // the match is almost closed when she votes, and the other player never does
            const auto heard = [&](const char* speech) {
                return MatchPeers::In(*Clients[0],
                                      [&] { return SpeechAudioManager::Instance()->GetPlayCount(speech); });
            };
            EXPECT_EQ(heard("BR_NobodyWon"), 1);
            EXPECT_EQ(heard("BR_Victory_NoKills-0") + heard("BR_Victory_NoKills-1"), 0)
                << "there is no winner to praise";
        }
        wantsMore(Clients[0]);
        Peers.Ticks(60);
        EXPECT_TRUE(isAt(MatchSettled)) << "the other player has not voted yet";
        if (hasWinner)
            MatchPeers::In(*Clients[1], [] { TheSession().Leave(); }); // and nobody waits for that player any more
        Peers.Ticks(30);
    }
    ASSERT_TRUE(Peers.Until([&] { return isAt(InWaitingArea) && robotOf("ada"); }, 30));
    EXPECT_GT(robotOf("ada")->Position().Y, 50) << "the winner also returns to the practice area";
    Peers.Ticks(30);
    EXPECT_EQ(alive(*Clients[0]), 1);
    EXPECT_EQ(
        MatchPeers::In(*Clients[0],
                       [] { return MultiplayerPlayerInfoManager::Instance()->GetPlayerCountIncludingDisconnects(); }),
        1)
        << "places are counted among those who play this match";
}

} // namespace tarnwick
