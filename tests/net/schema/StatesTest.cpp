#include "net/schema/HazardStates.h"
#include "net/schema/MatchStates.h"
#include "net/schema/MoveCommand.h"
#include "net/schema/PlayerStates.h"
#include "net/schema/RobotStates.h"
#include "net/schema/TestStates.h"
#include "tests/net/schema/Peers.h"
#include "tests/net/schema/Samples.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
void withAllStates(Peer& peer) { AddAllStates<Watcher>(peer); }
} // namespace

/// A server and two clients on a bad network, and a third client that joins late. Whatever is written, all of them must
/// have the same values in the end.
TEST(States, AllEndEqual)
{
    Game game(withAllStates, 2, 0.15, 0.05f);
    Random chance(3);
    std::vector<Entity*> all = game[0].In(
        [&]
        {
            for (size_t id = 1; id <= StateNames(TheSession()).size(); ++id)
                Fill(*TheSession().Instantiate(static_cast<int>(id)).State(), chance);
            return TheSession().Entities();
        });
    ASSERT_GE(all.size(), 23u);
    auto play = [&](int ticks)
    {
        for (; ticks > 0; --ticks)
        {
            game[0].In(
                [&]
                {
                    for (Entity* entity : all)
                        if (int count = static_cast<int>(entity->State()->Type().Properties.size());
                            entity->State()->Type().Id != BodyPartState::TypeId)
                            Fill(*entity->State(), chance.Int(0, count), chance);
                });
            game.Ticks(1);
        }
    };
    play(120);
    game.AddClient();
    play(120);
    std::vector<std::string> servers = Known(game[0]);
    for (int client : {1, 2, 3})
        EXPECT_TRUE(game.Until([&] { return Known(game[client]) == servers; })) << client;
    EXPECT_EQ(game[1].Own.Errors, std::vector<std::string>());

    // Destroying an object affects all peers. A detached object remains as a local one.
    game[0].In(
        [&]
        {
            all[0]->Self().Destroy();
            all[1]->Detach();
        });
    game.Ticks(60);
    for (int peer : {0, 1, 2, 3})
        EXPECT_EQ(game[peer].Net.Entities().size(), all.size() - 2);
    EXPECT_EQ(game[1].Own.World.All<Watcher>().size(), all.size() - 1);
    EXPECT_TRUE(game[1].Own.World.First<Watcher>()->IsGone);
}

TEST(States, CallbacksComeOnceInTheNextTick)
{
    Game game(withAllStates, 1);
    auto id = [&](std::string_view name)
    {
        for (int each = 1;; ++each)
            if (StateNames(game[0].Net)[static_cast<size_t>(each) - 1] == name)
                return each;
    };
    auto [state, server] = game[0].In(
        [&]
        {
            Entity& made = TheSession().Instantiate(id("FirstPersonMoverState"));
            auto* mover = static_cast<FirstPersonMoverState*>(made.State());
            mover->IsMoving = true;
            mover->IsMoving = true;
            mover->GetUpCount = 2;
            mover->GetUpCount += 1;
            mover->IsFalling = false;
            EXPECT_TRUE(made.Find<Watcher>()->Changes.empty());
            return std::pair(mover, &*made.Find<Watcher>());
        });
    using Changes = std::map<std::string, int>;
    game.Ticks(4);
    Watcher* client = game[1].Own.World.First<Watcher>();
    EXPECT_EQ(server->Changes, (Changes{{"IsMoving", 1}, {"GetUpCount", 1}}));
    EXPECT_EQ(client->Changes, server->Changes); // initial values count as changes
    game[0].In([&] { state->GetUpCount = 3; });
    game.Ticks(4);
    EXPECT_EQ(server->Changes["GetUpCount"], 1);
    game[0].In([&] { state->IsMoving = false; });
    game.Ticks(4);
    EXPECT_EQ(server->Changes["IsMoving"], 2);
    EXPECT_EQ(client->Changes["IsMoving"], 2);

    // A smoothed value changes step by step, and reports every step. It ends at exactly the right value.
    game[0].In([&] { state->RotationY = 170; });
    game.Ticks(10);
    game[0].In([&] { state->RotationY = -170; });
    game.Ticks(10);
    auto* seen = static_cast<FirstPersonMoverState*>(game[1].Net.Entities()[0]->State());
    EXPECT_NEAR(seen->RotationY, -170, 0.011);
    EXPECT_GE(client->Changes["RotationY"], 2);
}

/// Steps that are too small to be sent one by one still add up.
TEST(States, SlowMovementArrives)
{
    Game game([](Peer& peer) { peer.AddTemplate<Watcher>(1, "MortarWalkerState"); }, 1);
    auto* walker = game[0].In([] { return static_cast<MortarWalkerState*>(TheSession().Instantiate(1).State()); });
    for (int tick = 0; tick <= 600; ++tick)
    {
        game[0].In([&] { walker->RootRotation = Quaternion::FromEuler({0, 0.1f * static_cast<float>(tick), 0}); });
        game.Ticks(1);
    }
    game.Ticks(3);
    auto* seen = static_cast<MortarWalkerState*>(game[1].Net.Entities()[0]->State());
    EXPECT_NEAR(seen->RootRotation->Euler().Y, 60, 0.2f);
}

/// Receivers reject such numbers. If they were sent unchanged, the entity would be lost, or no later state would ever
/// arrive.
TEST(States, NumbersThatAreNotFiniteBlockNothing)
{
    Game game([](Peer& peer) { peer.AddTemplate<Watcher>(1, "SawBladeState"); }, 1);
    auto blade = [&](int peer, size_t index) -> SawBladeState&
    { return static_cast<SawBladeState&>(*game[peer].Net.Entities().at(index)->State()); };
    game[0].In([&] { TheSession().Instantiate(1), TheSession().Instantiate(1), blade(0, 0).MoveTime = NAN; });
    game.Ticks(3);
    ASSERT_EQ(game[1].Net.Entities().size(), 2u);
    EXPECT_EQ(blade(1, 0).MoveTime, 0); // this also applies when it is not moving
    game[0].In([&] { blade(0, 0).StartServerTime = INFINITY, blade(0, 1).MoveTime = 4; });
    game.Ticks(3);
    EXPECT_GT(blade(1, 0).StartServerTime, 1e38f);
    EXPECT_EQ(blade(1, 1).MoveTime, 4);
}

TEST(States, NothingIsLeftBehindOfAnEntity)
{
    Game game([](Peer& peer) { peer.AddTemplate<Watcher>(1, "LevelState"); }, 1);
    App::Entered here(game[0].Own);
    Object& section = game[0].Own.World.Create("Section");
    section.SetActive(false);
    TheSession().Instantiate(1, Placement(section));
    Entity& other = TheSession().Instantiate(1);
    game.Ticks(3);
    ASSERT_EQ(game[1].Own.World.All<Watcher>().size(), 2u);

    section.Destroy(); // the object inside was never active, so it gets no callback for its end
    game.Ticks(1);
    ASSERT_EQ(game[0].Net.Entities().size(), 1u);
    other.Detach();
    game.Ticks(3);
    other.Attach();
    game.Ticks(3);
    ASSERT_EQ(game[1].Own.World.All<Watcher>().size(), 1u);
    EXPECT_EQ(game[1].Own.World.First<Watcher>()->Net().Id(), other.Id());
}

/// There are more changes than fit into an update. Urgent ones are sent first, followed by up to 16 changes or 512 bits
/// at a time.
TEST(States, UpdatesAreLimited)
{
    Game game([](Peer& peer) { peer.AddTemplate<Watcher>(1, "FirstPersonMoverState"); }, 1);
    App::Entered here(game[0].Own);
    auto& state = static_cast<FirstPersonMoverState&>(*TheSession().Instantiate(1).State());
    game.Ticks(3);
    auto& changes = game[1].Own.World.First<Watcher>()->Changes;
    for (const PropertyInfo& info : state.Type().Properties)
        if (info.Kind == PropertyKind::Bool)
            *reinterpret_cast<BoolProperty*>(reinterpret_cast<char*>(&state) + info.Whole) = true;
    state.GetUpCount = 1;
    game.Ticks(1);
    EXPECT_EQ(changes.size(), 16u);
    game.Ticks(1);
    EXPECT_EQ(changes.size(), 17u);

    game.Ticks(10);
    changes.clear();
    state.PlayFabID = std::string(62, 'p'); // 512 bits including the length
    state.HammerIdleRight = 1;
    game.Ticks(1);
    EXPECT_FALSE(changes.contains("PlayFabID"));
    game.Ticks(1);
    EXPECT_TRUE(changes.contains("PlayFabID"));
}

/// Checks which writes are allowed, and what is stored.
TEST(States, WritesAreRefusedAndClamped)
{
    Game game(withAllStates, 1);
    game[0].In(
        []
        {
            for (size_t id = 1; id <= 23; ++id)
                TheSession().Instantiate(static_cast<int>(id));
        });
    game.Ticks(3);
    auto state = [&](int peer, auto* which)
    {
        for (Entity* entity : game[peer].Net.Entities())
            if (auto* found = dynamic_cast<decltype(which)>(entity->State()))
                return found;
        return which;
    };
    game[1].In(
        [&]
        {
            auto* mover = state(1, static_cast<FirstPersonMoverState*>(nullptr));
            mover->HasBeenKilled = true;
            mover->RotationY = 500;
            EXPECT_FALSE(mover->HasBeenKilled);
            EXPECT_EQ(mover->RotationY, 0);
        });
    EXPECT_EQ(game[1].Own.Errors, (std::vector<std::string>{"Only the owner can modify: 'HasBeenKilled'",
                                                            "Only the owner can modify: 'RotationY'"}));

    game[0].In(
        [&]
        {
            auto* mover = state(0, static_cast<FirstPersonMoverState*>(nullptr));
            auto* info = state(0, static_cast<PlayerInfoState*>(nullptr));
            auto* duel = state(0, static_cast<GameFlow1v1ManagerState*>(nullptr));
            auto* match = state(0, static_cast<BattleRoyaleManagerState*>(nullptr));
            mover->RotationY = 190;
            EXPECT_EQ(mover->RotationY, 180);
            mover->HammerIdleRight = 0.505f;
            mover->CurrentAbilityIndex = 101;
            EXPECT_EQ(mover->CurrentAbilityIndex, 100);
            mover->ActiveEmoteIndex = -1;
            info->NumClones = -5;
            EXPECT_EQ(info->NumClones, 0);
            duel->MatchProgress = 10;
            match->MatchProgress = 1000;
            EXPECT_EQ(match->MatchProgress, 1000);
        });
    auto warning = [](std::string name, std::string range)
    {
        return "Property '" + name +
               "' is being set to a value larger than the compression settings, it will be clamped to " + range;
    };
    EXPECT_EQ(game[0].Warnings, (std::vector<std::string>{warning("RotationY", "[-180f, +180f]"),
                                                          warning("CurrentAbilityIndex", "[+0, +100]"),
                                                          warning("NumClones", "[+0, +255]")}));
    game.Ticks(10);
    auto* seen = state(1, static_cast<FirstPersonMoverState*>(nullptr));
    EXPECT_EQ(seen->HammerIdleRight, 0.5f); // truncated to hundredths
    EXPECT_EQ(seen->ActiveEmoteIndex, -1);
}

namespace
{
/// Moves by its commands. Only the server knows about a wall.
class Ball : public EntityBehaviourOf<TestBallState>
{
public:
    bool Goes = false;
    float Wall = 1000;
    int First = 0, Again = 0, Resets = 0, Missing = 0;
    std::vector<int> Frames;
    void Attached() override { State()->Transform.Bind(&Self()); }
    void SimulateController() override
    {
        auto input = MoveCommand::Create();
        input->Right = Goes;
        Net().QueueInput(*input);
    }
    void MissingCommand() override { ++Missing; }
    void ExecuteCommand(Command& command, bool resetState) override
    {
        auto& move = command.As<MoveCommand>();
        if (resetState)
        {
            ++Resets;
            Self().SetLocalPosition(move.Result.Position);
            return;
        }
        ++(command.IsFirstExecution() ? First : Again);
        if (command.IsFirstExecution())
            Frames.push_back(command.ServerFrame());
        if (move.Input.Right)
            Self().SetLocalPosition({std::min(Wall, Self().LocalPosition().X + 0.125f), 0, 0});
        move.Result.Position = Self().LocalPosition();
    }
};

void withBalls(Peer& peer) { peer.AddTemplate<Ball>(83, "TestBallState"); }

/// Creates a ball that the first client controls. Returns the server's copy.
Ball* handOverBall(Game& game)
{
    App::Entered here(game[0].Own);
    Entity& made = TheSession().Instantiate(83);
    made.AssignControl(*TheSession().Connections()[0]);
    game.Ticks(40);
    return made.Find<Ball>();
}
} // namespace

TEST(Commands, AClientsClockIsRightAgainAtTheEndOfALongFrame)
{
    constexpr double step = 1.0 / 60;
    Game game(withBalls, 1, 0.05);
    handOverBall(game);
    Clocks &servers = game[0].Own.Time, &own = game[1].Own.Time;
    const int behind = servers.ServerFrame - own.ServerFrame;
    for (const int length : {6, 24, 40, 60, 180})
    {
        for (int i = 0; i < length; ++i)
            game.Network->Pass(step), game[0].Own.Frames();
        own.FixedFrame = static_cast<float>(length * step);
        game[1].Own.Frames();
        own.FixedFrame = static_cast<float>(step);
        EXPECT_NEAR(servers.ServerFrame - own.ServerFrame, behind, 2) << length;
        game.Ticks(60);
    }
}

/// If the server pauses for a while, for example to load a level, its clients' clocks are ahead afterwards.
TEST(Commands, GoOnAfterTheServerStoodStill)
{
    for (int stall : {20, 45, 300})
    {
        Game game(withBalls, 1, 0.05);
        Ball* servers = handOverBall(game);
        Ball* own = game[1].Own.World.First<Ball>();
        float before = game[1].In([] { return TheSession().NetworkTime(); });
        game[0].Own.Time.Scale = 0;
        game.Ticks(stall);
        game[0].Own.Time.Scale = 1;
        game.Ticks(180);
        own->Goes = true;
        game.Ticks(40);
        own->Goes = false;
        game.Ticks(20);
        EXPECT_EQ(servers->Position().X, 5) << stall;
        EXPECT_NEAR(servers->Frames.back(), game[0].Own.Time.ServerFrame - 6, 5) << stall;
        EXPECT_NEAR(game[1].In([] { return TheSession().NetworkTime(); }) - before, 4 + stall / 60.0, 0.001);
    }
}

/// Two results arrive in one tick. The first differs from the prediction, and the second agrees with it again.
TEST(Commands, ACorrectionSkipsNoCommand)
{
    Game game(withBalls, 1, 0.1);
    Ball* servers = handOverBall(game);
    Ball* own = game[1].Own.World.First<Ball>();
    own->Goes = true;
    game.Ticks(30);
    float start = own->Position().X;
    auto shift = [&](float by)
    { game[0].In([&] { servers->Self().SetLocalPosition(servers->Position() + Vector3(by, 0, 0)); }); };
    shift(1);
    game.Network->Delay += 1.0 / 60;
    game.Ticks(1);
    shift(-1);
    game.Network->Delay -= 1.0 / 60;
    game.Ticks(1);
    for (int tick = 3; tick < 20; ++tick)
    {
        game.Ticks(1);
        ASSERT_EQ(own->Position().X, start + 0.125f * static_cast<float>(tick)) << tick;
    }
    EXPECT_EQ(own->Resets, 1);
}

TEST(Commands, PredictionIsCorrected)
{
    Game game(withBalls, 2, 0.1, 0.05f);
    Ball* servers = handOverBall(game);
    Ball *own = game[1].Own.World.First<Ball>(), *others = game[2].Own.World.First<Ball>();
    ASSERT_TRUE(own && others && own->HasControl() && !others->HasControl() && !servers->HasControl());

    // The owner moves at once, the others later. Nothing needs correcting.
    own->Goes = true;
    game.Ticks(3);
    EXPECT_EQ(own->Position().X, 0.375f);
    EXPECT_EQ(servers->Position().X, 0);
    game.Ticks(57);
    EXPECT_GT(servers->Position().X, 5);
    EXPECT_GT(others->Position().X, 4);
    EXPECT_EQ(own->Resets, 0);

    // The wall stops it once the server's result has reached the owner.
    servers->Wall = 10;
    game.Ticks(120);
    EXPECT_GT(own->Resets, 10);
    EXPECT_GT(own->Again, own->Resets);
    own->Goes = false;
    game.Ticks(60);
    for (Ball* ball : {own, others, servers})
        EXPECT_EQ(ball->Position().X, 10);
    EXPECT_TRUE(std::is_sorted(servers->Frames.begin(), servers->Frames.end(), std::less_equal<>()));
    EXPECT_EQ(others->First, 0);

    // After taking control back, the server moves it.
    game[0].In([&] { servers->Net().TakeControl(); });
    servers->Goes = true;
    servers->Wall = 12;
    game.Ticks(60);
    EXPECT_FALSE(own->HasControl());
    EXPECT_EQ(own->Position().X, 12);
}

} // namespace tarnwick
