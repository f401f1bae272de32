#include "engine/session/LocalNetwork.h"
#include "engine/session/Session.h"
#include "level/hazards/FloorSpike.h"
#include "level/hazards/fire/FireTrap.h"
#include "level/movers/LevelEditorElevator.h"
#include "level/triggers/ConditionZones.h"
#include "level/triggers/SimpleTriggerReceiver.h"
#include "net/schema/LevelStreamingEvents.h"
#include "tests/level/PlacedObjectsTest.h"
#include "tests/support/game/DuelGround.h"

namespace tarnwick
{

namespace
{
/// Stands for music and effects.
struct Jingle : SimpleTriggerReceiver
{
    int Plays = 0;
    void activateFromTrigger() override { ++Plays; }
};

/// Where everything is, by name. What is hidden is missing.
using Places = std::map<std::string, Vector3>;

/// Happens within five seconds.
constexpr const char* Changes =
    "LevelLoaded as early Delay=1\n"
    "Delay as shows on early TimeToWait=2 OnlyTriggerOnce=yes\n"
    "Delay as hides on shows TimeToWait=1.5\n"
    "Section as bridge EnabledOnLevelStart=no on shows off hides\n Block as plank at 0 0 0\n"
    // An animation that shows a section in its last frame.
    "Section as fog EnabledOnLevelStart=no off hides\n Block as mist at 0 0 30\n"
    "animate on shows\n 0.2 fog EnableFromAnimation\n"
    // A gate that opens and closes. The animation that is the first in the level is the last to play.
    "Block as gate at 0 0 60\n"
    "animate on hides\n 0 gate at 0 0 60 in 1\n"
    "animate on shows\n 0 gate at 40 0 60 in 1\n"
    // A lift whose doors an animation opens.
    "AnimatedTrigger as bell\n"
    "animate on shows\n 0.2 bell ActivateTheTrigger\n"
    "Elevator at 0 0 120 StartWithDoorsClosed=yes OpenDoorsTrigger=@bell\n"
    // A shuttle that sets off again.
    "Delay as again on early TimeToWait=5.5\n"
    "Block as shuttle at 0 0 90\n"
    "animate on early,again\n 0 shuttle at 40 0 90 in 3 ease Linear\n";

/// A server and two players in a level that does something at its beginning. One of them has a slow phone and builds it
/// a little later than the server, and the other one comes when most of it has happened.
class LatecomersTest : public testing::Test
{
protected:
    LatecomersTest() : _network(LocalNetwork::Make())
    {
        _network->Delay = delay;
        Early.Time.FixedFrame = 1 / 20.0f;
        in(Server, [&] { TheSession().StartServer(_network->Server(), "here"); });
        run(0.2);
        for (DuelGround* player : {&Early, &Late})
        {
            in(*player, [&] { TheSession().StartClient(_network->Client()); });
            run(0.3);
            in(*player, [&] { TheSession().Join(TheSession().Offers().at(0).Id); });
            run(0.3);
        }
    }
    ~LatecomersTest() override
    {
        for (const DuelGround* peer : {&Server, &Early, &Late})
            EXPECT_EQ(peer->Errors, std::vector<std::string>());
    }

    /// Builds the level on all peers and returns when `seconds` have passed on the server.
    void play(const std::string& recipe, double lateAfter, double seconds)
    {
        std::string level;
        in(Server,
           [&]
           {
               const RecipeLibrary library(
                   std::vector<std::string>{"Blocks", "Cutscenes", "Hazards", "Moving", "Special", "Triggers"});
               level = BakeLevel(recipe, "Test", library).ToJson();
           });
        build(Server, level);
        run(0.7);
        build(Early, level);
        run(lateAfter - 0.7);
        build(Late, level);
        run(seconds - lateAfter);
    }
    /// That peer's game stands still for so long.
    void freeze(DuelGround& peer, float seconds)
    {
        _frozen = &peer;
        run(seconds);
        _frozen = nullptr;
        const float frame = std::exchange(peer.Time.FixedFrame, seconds);
        peer.Frames();
        peer.Time.FixedFrame = frame;
    }
    /// Nothing arrives anywhere for so long.
    void breakLine(float seconds)
    {
        for (double left = seconds; left > 0; left -= 1.0 / 60)
        {
            _network->Delay = left + delay;
            run(1.0 / 60);
        }
        _network->Delay = delay;
    }
    /// Compares what the players see with what the server had at the same server time. Returns the greatest difference.
    std::string compare(double seconds)
    {
        std::map<std::string, float> worst;
        run(seconds,
            [&]
            {
                for (DuelGround* player : {&Early, &Late})
                {
                    const auto then = _atServer.find(player->Time.ServerFrame);
                    if (then == _atServer.end())
                        continue;
                    const Places here = placesOf(*player), &there = then->second;
                    for (const Places* places : {&here, &there})
                        for (const auto& [name, place] : *places)
                        {
                            const bool areBoth = here.contains(name) && there.contains(name);
                            float& most = worst[(player == &Early ? "early " : "late ") + name];
                            most = std::max(most, areBoth ? Distance(here.at(name), there.at(name)) : 999);
                        }
                }
            });
        EXPECT_FALSE(worst.empty());
        std::string found;
        for (const auto& [name, difference] : worst)
            if (difference > 0.05f)
                found += name + " " + std::to_string(difference) + "\n";
        return found;
    }
    static int jinglesOf(GameApp& peer) { return peer.World.First<Jingle>()->Plays; }
    template <class F>
    static void in(GameApp& peer, F&& call)
    {
        App::Entered here(peer);
        call();
    }
    void run(double seconds, const std::function<void()>& each = {})
    {
        for (int i = 0; i < seconds * 60; ++i)
        {
            _network->Pass(1.0 / 60);
            for (DuelGround* peer : {&Server, &Late, &Early})
                if (peer != _frozen && (peer != &Early || ++_frames % 3 == 0))
                    peer->Frames();
            _atServer[Server.Time.ServerFrame] = placesOf(Server);
            if (each)
                each();
        }
    }

    DuelGround Server{false}, Early{false}, Late{false};

private:
    static constexpr double delay = 0.05;

    void build(GameApp& peer, const std::string& level)
    {
        in(peer,
           [&]
           {
               peer.SetMode(GameMode::BattleRoyale);
               Object& root = peer.World.Create("LevelRoot");
               LevelEditorDataManager::DeserializeInto(root, LevelEditorLevelData::FromJson(level)).Advance();
               auto& jingle = peer.World.Create("Jingle").Add<Jingle>();
               if (LevelLoadedTrigger* beginning = root.FindBelow<LevelLoadedTrigger>())
                   jingle.ActivationTriggers = beginning->ZoneID;
           });
        run(0.1); // large levels take several frames
        in(peer,
           []
           {
               DispatchEvent(GlobalEvents::LevelSpawned);
               if (TheSession().IsClient())
                   ClientLoadedLevelEvent::Post(GlobalTargets::OnlyServer);
           });
    }
    static Places placesOf(GameApp& peer)
    {
        Places places;
        for (const ObjectPlacedInLevel* placed : peer.World.All<ObjectPlacedInLevel>())
            places[placed->Name()] = placed->Position();
        for (const FloorSpike* spike : peer.World.All<FloorSpike>())
            if (const Vector3 place = spike->Position(); place.Y > -3.4f) // or it is below the floor
                places["spike " + std::to_string(place.X) + " " + std::to_string(place.Z)] = place;
        for (const FireTrap* jet : peer.World.All<FireTrap>())
            if (jet->FireTrigger->IsActive())
                places["fire"] = {};
        for (const LevelEditorElevator* elevator : peer.World.All<LevelEditorElevator>())
            if (elevator->AreDoorsOpen())
                places["open doors at " + std::to_string(RoundToInt(elevator->Position().Z))] = {};
        return places;
    }
    const std::shared_ptr<LocalNetwork> _network;
    std::map<int, Places> _atServer; // by the server's frame
    int _frames = 0;
    const DuelGround* _frozen = nullptr;
};
} // namespace

TEST_F(LatecomersTest, SeeWhatHasBecomeOfTheLevel)
{
    play("LevelLoaded as early Delay=1\n"
         "Delay as later on early TimeToWait=4\n"
         // A bridge that a zone stops.
         "Block as bridge at 0 20 30\n"
         "animate on early off later\n 0 bridge at 40 20 30 in 20 ease Linear\n"
         // A gate that one animation opens, and another one closes again.
         "Block as gate at 0 34 30\n"
         "animate on later\n 0 gate at 10 34 30 in 1\n"
         "animate on early\n 0 gate at 40 34 30 in 1\n"
         // Rain that is there for four seconds.
         "Section as rain EnabledOnLevelStart=no on early off later\n Block as drop at 0 42 30\n"
         // An animation that shows a section, which a zone hides again.
         "Section as fog EnabledOnLevelStart=no off later\n Block as mist at 0 42 50\n"
         "animate\n 2 fog EnableFromAnimation\n"
         // A raft of several blocks, and a gate that travels with it.
         "MoveGroup as raft at 0 10 60 TravelX=10 TravelY=0\n Block as plank at 0 10 60 MoveGroup=@raft\n"
         "Elevator at 0 0 90 StartWithDoorsClosed=yes OpenDoorsTrigger=@later\n"
         // One that never stops.
         "Elevator at 0 0 150 StopAtStart=no StopAtEnd=no MoveTriggerZones=@early OpenDoorsTrigger=@later\n"
         // Two animations that are hidden while they end, and shown again.
         "Delay as hides on early TimeToWait=0.5\n"
         "Block as vault at 0 0 120\n"
         "Section as hall on later off hides\n"
         " animate on early\n  0 vault at 20 0 120 in 3\n"
         " animate on early\n  0 vault at 40 0 120 in 1.5\n",
         12, 12.5);
    EXPECT_EQ(compare(5), "");
    for (DuelGround* peer : {&Server, &Early, &Late})
        EXPECT_EQ(jinglesOf(*peer), 1) << "what sounds at the beginning comes once for each player";
}

TEST_F(LatecomersTest, SeeTheSameRunsOfAnAnimationThatZonesRepeat)
{
    play("LevelLoaded as first Delay=2\n"
         "Delay as second on first TimeToWait=1\n"
         "Delay as third on second TimeToWait=1\n"
         "Delay as fourth on third TimeToWait=1\n"
         "Block as gate at 0 0 0\n"
         "animate on first,second,third,fourth\n 0 gate at 40 0 0 in 1 ease Linear\n"
         // With "OnlyTriggerOnce", the server's zone calls one receiver per frame.
         "Delay as once on first TimeToWait=1 OnlyTriggerOnce=yes\n"
         "PlayMusic on once repeat 12 step 0 0 1\n"
         "Block as door at 0 0 60\n"
         "animate on once\n 0 door at 40 0 60 in 0.2 ease Linear\n",
         1.5, 3.6);
    EXPECT_EQ(compare(4), "");
}

TEST_F(LatecomersTest, MeetALaterSectionAsTheServerHasIt)
{
    play("LevelLoaded as early Delay=1\n"
         "Delay as lever on early TimeToWait=1\n"
         "Delay as go on early TimeToWait=4\n"
         "Section as hall EnabledOnLevelStart=no on go\n"
         " Block as train at 0 0 0\n"
         " animate Looping=yes\n  0 train at 300 0 0 in 4 ease Linear\n"
         " SpikeWaves as spikes at 0 0 60\n"
         " FireJet as jet at 0 0 90 TimeBetweenJets=3\n"
         // Its doors open while it is still hidden.
         " Elevator at 0 0 120 StartWithDoorsClosed=yes OpenDoorsTrigger=@lever\n",
         3, 4);
    for (DuelGround* peer : {&Server, &Early, &Late})
        EXPECT_EQ(peer->World.All<FireTrap>().size(), 0u);
    in(Server, [] { DispatchEvent(GlobalEvents::ArenaLiftArrivedAtArena); });
    run(2); // the section appears
    EXPECT_EQ(compare(10), "");
}

TEST_F(LatecomersTest, SeeWhatHasChangedWhileTheirGameStoodStill)
{
    play(Changes, 1, 2);
    freeze(Late, 5);
    EXPECT_EQ(compare(1), "");
}

TEST_F(LatecomersTest, SeeWhatHasChangedWhileTheirLineWasBroken)
{
    play(Changes, 1, 2);
    breakLine(5);
    run(0.5);
    EXPECT_EQ(compare(1), "");
}

TEST_F(LatecomersTest, MeetTheSameHazardsAfterAGameHasStoodStill)
{
    play("SpikeWaves as spikes at 0 0 60\n"
         "FireJet as jet at 0 0 90 TimeBetweenJets=3\n",
         1, 2);
    in(Server, [] { DispatchEvent(GlobalEvents::ArenaLiftArrivedAtArena); });
    const auto mostSpikes = [this](GameApp& peer)
    {
        size_t most = 0;
        run(6, [&] { most = std::max(most, peer.World.All<FloorSpike>().size()); });
        return most;
    };
    const size_t inAWave = mostSpikes(Late);
    freeze(Late, 12);
    EXPECT_LT(mostSpikes(Late), inAWave * 3 / 2) << "what he has missed does not rise at once";
    for (const float seconds : {1.5f, 5.0f}) // first during a wave
    {
        freeze(Server, seconds);
        run(1);
        EXPECT_EQ(compare(10), "") << seconds;
    }
}

} // namespace tarnwick
