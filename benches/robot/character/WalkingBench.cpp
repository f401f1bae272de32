#include "benches/Figure.h"
#include "engine/app/TestApp.h"
#include "engine/session/Session.h"
#include "net/schema/EntityTemplateTable.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/yard/YardTypes.h"
#include <benchmark/benchmark.h>

namespace tarnwick
{

namespace
{
/// Thirty player robots run in circles on the yard's floor.
void WalkingRobots(benchmark::State& state)
{
    TestApp app;
    AddGameAndYard(app);
    app.World.LoadScene("Yard");
    auto& session = app.Get<Session>();
    app.RunUntil([&] { return session.IsRunning(); });
    std::vector<FirstPersonMover*> robots;
    for (int i = 0; i < 30; ++i)
    {
        const Vector3 place(static_cast<float>(i % 6) * 7.5f - 20, 0, static_cast<float>(i / 6) * 7.5f - 50);
        Entity& entity = session.Instantiate(EntityTemplateTable::Mech_Player, Placement(place));
        entity.TakeControl();
        robots.push_back(entity.Find<FirstPersonMover>());
    }
    app.Frames(60);
    for (auto _ : state)
    {
        for (FirstPersonMover* robot : robots)
        {
            robot->SetVerticalMovement(1);
            robot->SetHorizontalCursorMovement(3);
        }
        app.Frames();
    }
}
BENCHMARK(WalkingRobots)->Name(FIGURE("a tick of 30 walking robots | 3 ms"))->Unit(benchmark::kMillisecond);

void SpawningARobot(benchmark::State& state)
{
    TestApp app;
    AddGameAndYard(app);
    app.World.LoadScene("Yard");
    auto& session = app.Get<Session>();
    app.RunUntil([&] { return session.IsRunning(); });
    for (auto _ : state)
    {
        Entity& entity = session.Instantiate(EntityTemplateTable::Mech_Player);
        FirstPersonMover& robot = *entity.Find<FirstPersonMover>();
        robot.CreateCharacterModel(*robot.CharacterModelTemplate);
        state.PauseTiming();
        entity.Self().DestroyNow();
        app.Frames();
        state.ResumeTiming();
    }
}
BENCHMARK(SpawningARobot)->Name(FIGURE("spawning the player's robot | 2 ms"))->Unit(benchmark::kMillisecond);
} // namespace

} // namespace tarnwick
