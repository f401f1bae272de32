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
/// Counts the change callbacks of every property of its state.
class Watcher : public EntityBehaviourOf<State>
{
public:
    std::map<std::string, int> Changes;
    bool IsGone = false;
    void Attached() override
    {
        const SchemaType& type = State()->Type();
        for (size_t i = 0; i < type.Properties.size(); ++i)
        {
            std::string name(type.Properties[i].Name);
            if (type.Properties[i].Kind == PropertyKind::Place)
                reinterpret_cast<PlaceProperty*>(reinterpret_cast<char*>(&*State()) + type.Properties[i].Whole)
                    ->Bind(&Self());
            if (i == 0 || type.Properties[i - 1].Name != name)
                State()->AddCallback(name, Callback<>(*this, [this, name] { ++Changes[name]; }));
        }
    }
    void Detached() override { IsGone = !State()->Printed().empty(); }
};

void withAllStates(Peer& peer) { AddAllStates<Watcher>(peer); }
} // namespace

/// A server and two clients over a bad line; a third comes late. Whatever is written, in the end all know the same.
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
    ASSERT_EQ(all.size(), 23u);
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

    // A destroyed object goes everywhere, a detached one stays as a local one.
    game[0].In(
        [&]
        {
            all[0]->Self().Destroy();
            all[1]->Detach();
        });
    game.Ticks(60);
    for (int peer : {0, 1, 2, 3})
        EXPECT_EQ(game[peer].Net.Entities().size(), 21u);
    EXPECT_EQ(game[1].Own.World.All<Watcher>().size(), 22u);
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
    EXPECT_EQ(client->Changes, server->Changes); // first values count as changes
    game[0].In([&] { state->GetUpCount = 3; });
    game.Ticks(4);
    EXPECT_EQ(server->Changes["GetUpCount"], 1);
    game[0].In([&] { state->IsMoving = false; });
    game.Ticks(4);
    EXPECT_EQ(server->Changes["IsMoving"], 2);
    EXPECT_EQ(client->Changes["IsMoving"], 2);

    // A smoothed value moves, and tells of every step; the end is exact.
    game[0].In([&] { state->RotationY = 170; });
    game.Ticks(10);
    game[0].In([&] { state->RotationY = -170; });
    game.Ticks(10);
    auto* seen = static_cast<FirstPersonMoverState*>(game[1].Net.Entities()[0]->State());
    EXPECT_NEAR(seen->RotationY, -170, 0.011);
    EXPECT_GE(client->Changes["RotationY"], 2);
}

/// Steps too small to count add up all the same.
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

/// What is written where, and what is stored.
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
    EXPECT_EQ(seen->HammerIdleRight, 0.5f); // hundredths, cut
    EXPECT_EQ(seen->ActiveEmoteIndex, -1);
}

namespace
{
/// Moves by its keys; the server alone knows of a wall.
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
} // namespace

TEST(Commands, PredictionIsCorrected)
{
    Game game([](Peer& peer) { peer.AddTemplate<Ball>(83, "TestBallState"); }, 2, 0.1, 0.05f);
    Ball* servers = game[0].In(
        [&]
        {
            Entity& made = TheSession().Instantiate(83);
            made.AssignControl(*TheSession().Connections()[0]);
            return &*made.Find<Ball>();
        });
    game.Ticks(40);
    Ball *own = game[1].Own.World.First<Ball>(), *others = game[2].Own.World.First<Ball>();
    ASSERT_TRUE(own && others && own->HasControl() && !others->HasControl() && !servers->HasControl());

    // At once where the keys are, later elsewhere; nobody has anything to correct.
    own->Goes = true;
    game.Ticks(3);
    EXPECT_EQ(own->Position().X, 0.375f);
    EXPECT_EQ(servers->Position().X, 0);
    game.Ticks(57);
    EXPECT_GT(servers->Position().X, 5);
    EXPECT_GT(others->Position().X, 4);
    EXPECT_EQ(own->Resets, 0);

    // The wall stops it, once the owner's word is there.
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

    // Taken back, the server moves it.
    game[0].In([&] { servers->Net().TakeControl(); });
    servers->Goes = true;
    servers->Wall = 12;
    game.Ticks(60);
    EXPECT_FALSE(own->HasControl());
    EXPECT_EQ(own->Position().X, 12);
}

} // namespace tarnwick
