#include "ai/AIController.h"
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
/// Ten walkers chase a robot that runs in circles. Their bombs fall beside the yard.
void Walkers(benchmark::State& state)
{
    TestApp app;
    AddGameAndYard(app);
    app.World.LoadScene("Yard");
    auto& session = app.Get<Session>();
    app.RunUntil([&] { return session.IsRunning(); });
    FirstPersonMover& prey = *session.Instantiate(EntityTemplateTable::Mech_Player).Find<FirstPersonMover>();
    prey.Net().TakeControl();
    prey.SetToBeMainPlayer();
    prey.MakeImmuneToDamage();
    for (int i = 0; i < 10; ++i)
    {
        const Vector3 place(static_cast<float>(i % 5) * 12 - 24, 0, static_cast<float>(i / 5) * 14 + 10);
        Entity& walker = session.Instantiate(EntityTemplateTable::Vozadizara5000, Placement(place));
        walker.TakeControl();
        walker.Find<AIController>()->SetEnabled(true);
    }
    app.Frames(60);
    for (auto _ : state)
        app.Frames();
}
BENCHMARK(Walkers)->Name(FIGURE("a tick of 10 walkers that fight | 1.5 ms"))->Unit(benchmark::kMillisecond);
} // namespace

} // namespace tarnwick
