#include "benches/Figure.h"
#include "engine/app/TestApp.h"
#include "engine/session/EntityBehaviour.h"
#include "engine/session/GlobalListener.h"
#include "engine/session/LocalNetwork.h"
#include "engine/session/Session.h"
#include "net/schema/DamageEvents.h"
#include "net/schema/RobotStates.h"
#include "net/schema/SchemaTypes.h"
#include <benchmark/benchmark.h>

namespace tarnwick
{

namespace
{
class Registrar : public GlobalListener
{
public:
    void OnSessionBegins() override { RegisterTokens(TheSession().Tokens); }
};

class Robot : public EntityBehaviourOf<FirstPersonMoverState>
{
public:
    void Attached() override { State()->Transform.Bind(&Self()); }
};

/// A server with 30 robots, and one client that sees them.
struct Arena
{
    std::shared_ptr<LocalNetwork> Network = LocalNetwork::Make();
    TestApp Server, Client;
    std::vector<Robot*> Robots;
    int Tick = 0;

    Arena()
    {
        for (TestApp* app : {&Server, &Client})
        {
            App::Entered here(*app);
            app->Types.Add<Registrar, Robot>();
            auto& session = app->Get<Session>();
            AddSchema(session);
            app->World.Create("Registrar").Add<Registrar>();
            Object& root = app->World.CreateTemplate("Robot");
            auto& entity = root.Add<Entity>();
            entity.TemplateId = 59;
            entity.StateType = "FirstPersonMoverState";
            root.Add<Robot>();
            session.AddTemplate(59, root);
            if (app == &Server)
                session.StartServer(Network->Server());
            else
                session.StartClient(Network->Client());
            app->Frames(2);
        }
        Server.Frames(2);
        Client.Frames(2);
        {
            App::Entered here(Client);
            Client.Get<Session>().Join(Client.Get<Session>().Offers().at(0).Id);
        }
        App::Entered here(Server);
        Server.Frames(2);
        for (int i = 0; i < 30; ++i)
            Robots.push_back(&*Server.Get<Session>().Instantiate(59).Find<Robot>());
        Server.Frames(2);
        Client.Frames(3);
    }

    /// What robots write in a tick: all of them walk and turn, and now and then one strikes.
    void Fight()
    {
        ++Tick;
        for (size_t i = 0; i < Robots.size(); ++i)
        {
            FirstPersonMoverState& state = *Robots[i]->State();
            float t = static_cast<float>(Tick) / 60 + static_cast<float>(i);
            Robots[i]->Self().SetLocalPosition({10 * std::sin(t), 0, 10 * std::cos(t)});
            state.RotationY = 179 * std::sin(t);
            state.TorsoTiltX = 20 * std::cos(t);
            state.CharacterModelRotationY = 30 * std::sin(2 * t);
            state.HammerIdleRight = 0.5f + 0.5f * std::sin(t);
            state.IsMoving = true;
            if ((Tick + static_cast<int>(i)) % 45 == 0)
            {
                state.LatestAttackServerFrame = Server.Time.ServerFrame;
                state.AttackDirection = Tick % 3;
            }
        }
    }
    /// The network's share of a tick: the server writes it, and the client reads it.
    void Exchange()
    {
        {
            App::Entered here(Server);
            ++Server.Time.ServerFrame;
            Server.Get<Session>().OnReceive(); // acknowledges what has arrived, so that it is not sent again
            Server.Get<Session>().OnTickEnd();
        }
        App::Entered here(Client);
        ++Client.Time.ServerFrame;
        Client.Get<Session>().OnReceive();
        Client.Get<Session>().OnTickEnd();
    }
};

void cut(benchmark::State& run)
{
    TestApp app;
    AddSchema(app.Get<Session>());
    TokenClasses tokens;
    RegisterTokens(tokens);
    SchemaType& type = app.Get<Session>().Schema.Of<BodyPartDamageEvent>();
    auto sent = type.Make(), seen = type.Make();
    std::vector<int32_t> voxels(1000);
    for (int i = 0; i < 1000; ++i)
        voxels[static_cast<size_t>(i)] = i * 3;
    static_cast<BodyPartDamageEvent&>(*sent).VoxelPositionsToken = std::make_shared<VoxelPositionsToken>(voxels);
    for (auto _ : run)
    {
        BitWriter writer;
        type.WriteAll(writer, *sent, tokens);
        std::vector<uint8_t> bytes = writer.Take();
        BitReader reader(bytes);
        type.ReadAll(reader, *seen, tokens);
        benchmark::DoNotOptimize(seen);
    }
}
BENCHMARK(cut)->Name(FIGURE("a cut of 1000 voxels, written and read | 20 us"));

void exchange(benchmark::State& run)
{
    Arena arena;
    for (auto _ : run)
    {
        run.PauseTiming();
        arena.Fight();
        run.ResumeTiming();
        arena.Exchange();
    }
}

/// The name includes how many bytes a fight sends.
std::string exchangeName()
{
    Arena arena;
    uint64_t before = arena.Server.Get<Session>().Written.Bytes;
    for (int i = 0; i < 600; ++i)
        arena.Fight(), arena.Exchange();
    uint64_t bytes = (arena.Server.Get<Session>().Written.Bytes - before) / 10 / 30;
    return "a tick of 30 robots, written and read; " + std::to_string(bytes) + " bytes a robot a second | 50 us";
}
const auto* registered = benchmark::RegisterBenchmark(FIGURE(exchangeName()).c_str(), exchange);
} // namespace

} // namespace tarnwick
