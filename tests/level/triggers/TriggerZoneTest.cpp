#include "ai/AIController.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/audio/SoundSource.h"
#include "engine/physics/BoxCollider.h"
#include "flow/GameFlowManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/triggers/EnableAITrigger.h"
#include "level/triggers/LogicZones.h"
#include "level/triggers/SmallReceivers.h"
#include "net/schema/LevelObjectEvents.h"
#include "tests/robot/character/Stage.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{

/// Records its name when it is called.
class Witness : public SimpleTriggerReceiver
{
public:
    std::string* Calls = nullptr;
    int Priority = 0;
    std::function<void()> Then;

    int GetTriggerPriority() const override { return Priority; }
    void activateFromTrigger() override
    {
        *Calls += Name();
        if (Then)
            Then();
    }
};

/// A zone that fires when the test tells it to, optionally on any peer.
class Switch : public LevelEditorBaseTrigger
{
public:
    void Fire(bool alsoOnClients = false) { triggerAllReceiversAndEnemies(alsoOnClients); }
};

Witness& witnessIn(App& app, std::string& calls, const std::string& name, int priority = 0)
{
    auto& witness = app.World.Create(name).Add<Witness>();
    witness.Calls = &calls, witness.Priority = priority, witness.ActivationTriggers = "other,zone";
    return witness;
}

class TriggerZoneTest : public testing::Test
{
protected:
    SoloStage stage;
    GameApp& app = stage.Own;
    std::string calls;
    static constexpr Vector3 inside{30, 0, 0};

    void TearDown() override { EXPECT_TRUE(app.Errors.empty()) << app.Errors[0]; }

    EnableAITrigger& area()
    {
        auto& zone = *app.World.Instantiate(*app.Resources.Template("LevelObjects/Triggers/AITriggerArea"), inside)
                          .Find<EnableAITrigger>();
        zone.ZoneID = "zone", zone.WorkOutsideOfCombat = true;
        return zone;
    }
    Switch& lever()
    {
        auto& zone = app.World.Create("Switch").Add<Switch>();
        zone.ZoneID = "zone";
        return zone;
    }
    FirstPersonMover& robot(bool isPlayerTeam, bool isNeutral = false, bool hasAI = true)
    {
        stage.Template().IsPlayerTeam = isPlayerTeam, stage.Template().IsNeutral = isNeutral;
        AIController* controller = hasAI ? &stage.Template().Self().Add<AIController>() : nullptr;
        FirstPersonMover& made = stage.Spawn({0, 0, _row += 5});
        if (controller)
            controller->DestroyNow();
        made.State()->IsAIControlled = hasAI;
        return made;
    }
    FirstPersonMover& player()
    {
        FirstPersonMover& made = robot(true, false, false);
        CharacterTracker::Instance()->SetPlayer(&made);
        return made;
    }
    void visit(Character& visitor)
    {
        const Vector3 home = visitor.Position();
        for (const Vector3& place : {inside, home})
        {
            visitor.Self().SetPosition(place);
            app.Frames(3);
        }
    }

private:
    float _row = 0;
};

TEST_F(TriggerZoneTest, CallsReceiversByPriorityAndSkipsThoseThatAreGone)
{
    Switch& zone = lever();
    witnessIn(app, calls, "a").Then = [&] { zone.Fire(); }; // an endless loop
    Witness& gone = witnessIn(app, calls, "b");
    witnessIn(app, calls, "c");
    witnessIn(app, calls, "S", 1000);
    witnessIn(app, calls, "x").ActivationTriggers = "zones";
    app.Frames();
    gone.Self().DestroyNow();
    zone.Fire();
    zone.Fire();
    EXPECT_EQ(calls, "SacSac");
}

TEST_F(TriggerZoneTest, OneThatFiresOnceTakesAFrameForEachAndOutlastsItself)
{
    Switch& zone = lever();
    zone.OnlyTriggerOnce = true;
    witnessIn(app, calls, "a"), witnessIn(app, calls, "b");
    std::vector<AIController*> waiting;
    for (int i = 0; i < 3; ++i)
    {
        AIController& controller = *waiting.emplace_back(robot(false).Find<AIController>());
        controller.SetEnabled(false), controller.SetWaitingOnTrigger(true);
        zone.AddControllerToActivate(controller);
    }
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::ConsciousnessTransferStartedForCharacter,
                                             waiting[1]->Find<FirstPersonMover>());
    zone.Fire(), zone.Fire();
    zone.Self().Destroy();
    for (const char* expected : {"100", "101", "101a", "101ab", "101ab"})
    {
        app.Frames();
        std::string seen;
        for (const AIController* controller : waiting)
            seen += controller->IsEnabled() && !controller->IsWaitingOnTrigger() ? "1" : "0";
        EXPECT_EQ(seen + calls, expected);
    }
}

TEST_F(TriggerZoneTest, AnAreaMindsOnlyThoseWhomItIsToldTo)
{
    FirstPersonMover &enemy = robot(false), &human = player();
    const struct
    {
        bool EnableAITrigger::*Flag;
        size_t ForPlayer, ForEnemy;
        bool EnemiesToo = false;
    } cases[] = {{&EnableAITrigger::EnableForProjectiles, 2, 0},      {&EnableAITrigger::EnemiesCanTrigger, 2, 2},
                 {&EnableAITrigger::IgnorePlayerEntering, 0, 0},      {&EnableAITrigger::ActivateOncePerClone, 1, 0},
                 {&EnableAITrigger::OnlyTriggerOnce, 1, 0},           {&EnableAITrigger::WorkOutsideOfCombat, 0, 0},
                 {&EnableAITrigger::IgnorePlayerEntering, 0, 2, true}};
    for (const auto& row : cases)
    {
        EnableAITrigger& zone = area();
        zone.*row.Flag = !(zone.*row.Flag);
        zone.EnemiesCanTrigger |= row.EnemiesToo;
        Witness& witness = witnessIn(app, calls, "a");
        app.Frames();
        for (const auto& [visitor, count] : {std::pair(&human, row.ForPlayer), std::pair(&enemy, row.ForEnemy)})
        {
            calls.clear();
            visit(*visitor), visit(*visitor);
            EXPECT_EQ(calls.size(), count) << &row - cases;
        }
        zone.Self().DestroyNow(), witness.Self().DestroyNow();
    }
}

TEST_F(TriggerZoneTest, AnAreaFiresForTheDeathsOfThoseWhoWereInIt)
{
    for (const bool isForAnyone : {false, true})
    {
        EnableAITrigger& zone = area();
        zone.OnAnyoneTouchedDead = isForAnyone, zone.OnTouchedEnemiesDead = !isForAnyone;
        Witness& witness = witnessIn(app, calls, "a");
        FirstPersonMover &first = robot(false), &stranger = robot(false), &last = robot(false), &later = robot(false);
        visit(first), visit(last);
        calls.clear();
        for (FirstPersonMover* victim : {&first, &stranger, &last, &later})
        {
            victim->Kill(nullptr, DamageSourceType::ScriptedKill, -1);
            calls += ".";
        }
        EXPECT_EQ(calls, isForAnyone ? "a..a.." : "..a..");
        zone.Self().DestroyNow(), witness.Self().DestroyNow();
    }
}

TEST_F(TriggerZoneTest, WaitingWinsNoFightUnlessTheEnemyIsStuck)
{
    EnableAITrigger& zone = area();
    zone.OnTouchedEnemiesDead = zone.StuckCountsAsDead = zone.IgnorePlayerEntering = true;
    witnessIn(app, calls, "a");
    player();
    visit(robot(false));
    calls.clear();
    Object& wall = app.World.Create("Wall");
    wall.SetLayer(app.Layers.Of("Environment"));
    wall.SetPosition({0, 0, 7.5f}); // between the two
    wall.Add<BoxCollider>().SetSize({20, 20, 1});
    zone.Self().SetPosition({5, 0, 10});
    app.RunFor(200);
    EXPECT_EQ(calls, "") << "the player is only hiding";

    zone.Self().SetPosition({5, 0, 5}); // now nobody in the zone sees the enemy
    app.RunFor(170);
    EXPECT_EQ(calls, "");
    app.RunFor(30);
    EXPECT_EQ(calls, "a");
}

TEST_F(TriggerZoneTest, TheEditorNamesNewZonesAndLeavesLoadedOnesAlone)
{
    app.SetMode(GameMode::LevelEditor);
    std::vector<Switch*> zones;
    for (int i = 0; i < 30; ++i)
    {
        zones.push_back(&lever());
        zones.back()->ZoneID.clear();
    }
    app.Frames();
    EXPECT_EQ(zones[28]->DisplayName, "Ö");
    EXPECT_EQ(zones[29]->DisplayName, "A1");
    EXPECT_EQ(zones[0]->ZoneID.size(), 36u);
    EXPECT_NE(zones[0]->ZoneID, zones[1]->ZoneID);
    zones[1]->Self().DestroyNow();

    Switch &loaded = lever(), &pasted = lever();
    loaded.DisplayName = pasted.DisplayName = "A";
    loaded.Self().Add<ObjectPlacedInLevel>().SetLoadedFromSaveFile(true);
    auto& placed = pasted.Self().Add<ObjectPlacedInLevel>();
    app.Frames();
    EXPECT_EQ(loaded.DisplayName + loaded.ZoneID, "Azone");
    EXPECT_EQ(placed.GetDisplayName(), "[B]");
}

TEST_F(TriggerZoneTest, KillAllRobotsTellsTheKindsApart)
{
    const struct
    {
        bool KillAllRobots::*Flag;
        const char* Dead; // in the order enemy, neutral, ally, clone, player
    } cases[] = {{&KillAllRobots::KillEnemies, "11000"},
                 {&KillAllRobots::KillAllies, "00100"},
                 {&KillAllRobots::KillClones, "00010"},
                 {&KillAllRobots::KillPlayers, "00001"}};
    for (const auto& [flag, dead] : cases)
    {
        const std::array robots{&robot(false), &robot(false, true), &robot(true), &robot(true, true), &player()};
        auto& killer = app.World.Create("Killer").Add<KillAllRobots>();
        killer.*flag = true;
        killer.ActivateFromTrigger("zone");
        std::string seen;
        for (FirstPersonMover* one : robots)
        {
            seen += one->IsAlive() ? "0" : "1";
            one->Self().DestroyNow();
        }
        EXPECT_EQ(seen, dead);
    }
}

TEST_F(TriggerZoneTest, MusicPlaysOnlyWhatTheLibraryHas)
{
    auto& music = app.World.Create("Music").Add<LevelEditorPlayMusic>();
    for (const char* track : {"C5_CreditsMusic", "", "NoSuchTrack"})
    {
        music.MusicTrack = track;
        music.ActivateFromTrigger("zone");
        EXPECT_EQ(AudioManager::Instance()->MusicAudioSource->Clip, AudioLibrary::Instance()->C5_CreditsMusic.Clip);
    }
}

TEST(TriggerZoneOnlineTest, AClientFollowsTheServerAndFiresByItselfOnlyWhereItMay)
{
    const auto network = LocalNetwork::Make();
    Stage server, client;
    auto run = [&]
    {
        for (int i = 0; i < 10; ++i)
            network->Pass(step), server.Own.Frames(), client.Own.Frames();
    };
    server.In([&] { TheSession().StartServer(network->Server(), "here"); });
    run();
    client.In([&] { TheSession().StartClient(network->Client()); });
    run();
    client.In([&] { TheSession().Join(TheSession().Offers().at(0).Id); });
    std::string calls, delayed;
    auto build = [&](const char* name)
    {
        witnessIn(App::Current(), calls, name);
        witnessIn(App::Current(), delayed, name).ActivationTriggers = "later,chance";
        auto& later = App::Current().World.Create("Delay").Add<TriggerDelay>();
        later.ZoneID = "later", later.StartTriggers = "zone", later.TimeToWait = 0.05f;
        auto& chance = App::Current().World.Create("RandomDelay").Add<RandomDelayTrigger>();
        chance.ZoneID = "chance", chance.StartTriggers = "zone", chance.MaxTimeToWait = 0.1f;
        auto& zone = App::Current().World.Create("Switch").Add<Switch>();
        zone.ZoneID = "zone";
        return &zone;
    };
    Switch *atServer = server.In([&] { return build("s"); }), *atClient = client.In([&] { return build("c"); });
    run();
    client.In([&] { atClient->Fire(); });
    server.In([&] { atServer->Fire(); });
    run();
    client.In([&] { atClient->Fire(true); });
    run();
    EXPECT_EQ(calls, "scc");
    std::ranges::sort(delayed);
    EXPECT_EQ(delayed, "ccss") << "both delays, once on each peer";
    EXPECT_TRUE(server.Own.Errors.empty() && client.Own.Errors.empty());
}

} // namespace

} // namespace tarnwick
