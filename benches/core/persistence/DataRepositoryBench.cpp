/*
 * Measures how long DataRepository::Save holds up a frame, once for many small settings and once
 * for a run with heavy damage. The data is built once, before the timing. Each run then saves it
 * again under the same name, with a pause in between.
 */
#include "benches/Figure.h"
#include "benches/OnceAFrame.h"
#include "core/persistence/DataRepository.h"
#include "engine/app/TestApp.h"
#include "flow/records/GameData.h"
#include <benchmark/benchmark.h>

using namespace tarnwick;

namespace
{

/// As large as the settings of a player who has changed everything.
struct Settings
{
    std::map<std::string, int> Switches;
    std::vector<std::string> Texts;
    // Names the fields for the repository; a field that is missing here would not be part of what
    // is measured.
    static void Describe(TypeOf<Settings>& type)
    {
        type.Field("Switches", &Settings::Switches);
        type.Field("Texts", &Settings::Texts);
    }
};

void saveSettings(benchmark::State& state)
{
    TestApp app;
    auto& store = app.World.Create("Store").Add<DataRepository>();
    Settings settings;
    for (int i = 0; i < 100; ++i)
        settings.Switches["Setting" + std::to_string(i)] = i;
    settings.Texts.assign(50, "A mapping of some key to some action, as text");
    TimeOnceAFrame(state, [&] { store.Save(settings, "SettingsData"); });
}
BENCHMARK(saveSettings)
    ->Name(FIGURE("saving settings, backup included | 1 ms"))
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(100);

/// The game does this when a fight pauses.
void saveWounds(benchmark::State& state)
{
    TestApp app;
    auto& store = app.World.Create("Store").Add<DataRepository>();
    GameData run;
    for (const char* name : {"Head", "Torso", "LeftArm", "RightArm", "LeftLeg", "RightLeg"})
    {
        MechBodyPartDamage& part = run.PlayerBodyPartDamages.emplace_back(MechBodyPartID{name, MechBodyPartType::Head});
        // Gives 500 different points in a block 8 wide and 8 high, since i = x + 8y + 64z: 499
        // becomes (3, 6, 7). Six parts make the 3000 voxels.
        for (int i = 0; i < 500; ++i)
            part.AddDamagePoint({i % 8, i / 8 % 8, i / 64});
    }
    TimeOnceAFrame(state, [&] { store.Save(run, "StoryModeData"); });
}
BENCHMARK(saveWounds)
    ->Name(FIGURE("saving a run with 3000 lost voxels | 4 ms"))
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(100);

} // namespace
