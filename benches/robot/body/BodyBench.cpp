#include "benches/Figure.h"
#include "combat/effects/FireManager.h"
#include "engine/render/ParticleSystem.h"
#include "tests/robot/body/BodyWorld.h"
#include "voxel/Chunk.h"
#include <benchmark/benchmark.h>

namespace tarnwick
{

/// A blade cuts through a chest of 2,000 voxels. The upper half comes off, with the arm attached to it.
static void CutThroughTorso(benchmark::State& state)
{
    BodyWorld app;
    app.Generator->SeveredBodyPartTemplate.AddPoolReference = true;
    for (auto _ : state)
    {
        state.PauseTiming();
        MechBodyPart& base = app.Block("Hips", {10, 1, 10}, {0, 0, 0});
        MechBodyPart& torso = app.Block("Torso", {10, 20, 10}, {0, 1, 0}, base.Self().Parent());
        MechBodyPart& arm = app.Block("Arm", {4, 12, 4}, {10, 6, 2}, torso.Self().Parent());
        app.Connect(torso);
        app.Connect(arm);
        for (MechBodyPart* part : {&base, &torso, &arm})
            part->GetCurrentFrame()->UpdateAllChunks();
        state.ResumeTiming();

        BodyWorld::Cut(torso, 5.5f);
        torso.GetCurrentFrame()->UpdateChunks();
        arm.GetCurrentFrame()->UpdateChunks();
        for (SeveredBodyPart* piece : app.Pieces())
            piece->RootBodyPart->GetCurrentFrame()->UpdateChunks();

        state.PauseTiming();
        if (app.Pieces().size() != 1)
            state.SkipWithError("nothing came off");
        for (SeveredBodyPart* piece : app.Pieces())
            app.Generator->SeveredBodyPartTemplate.DestroyObject(piece->Self());
        base.Self().Parent()->DestroyNow();
        app.Frames(1);
        state.ResumeTiming();
    }
}
BENCHMARK(CutThroughTorso)
    ->Unit(benchmark::kMillisecond)
    ->Name(FIGURE("a cut through 2,000 voxels, one limb off, all meshed again | 0.5 ms"));

/// With `meshes`, every changed part also gets its new mesh and hull at once.
static void Burn(benchmark::State& state, bool meshes)
{
    BodyWorld app;
    const Object& combat = app.World.Instantiate(*app.Resources.Template("effects/Combat"));
    const FireSpreadDefinition& fire = *combat.Find<FireManager>()->GetFireSpreadDefinition(FireType::Weapon1);
    std::vector<Ref<MechBodyPart>> parts;
    int64_t burning = 0, updates = 0;
    for (auto _ : state)
    {
        state.PauseTiming();
        constexpr int lifeOfAFire = 35; // updates from the first flame to the last
        if (updates % lifeOfAFire == 0)
        {
            for (TestRobot* robot : app.World.All<TestRobot>())
                robot->Self().DestroyNow();
            for (SeveredBodyPart* piece : app.Pieces())
                piece->Self().DestroyNow();
            parts.clear();
            app.Frames(1); // frees their memory
            for (int i = 0; i < 30; ++i)
            {
                Object& robot = app.World.Instantiate(*app.Resources.Template("bodies/Player"));
                robot.Add<TestRobot>();
                for (MechBodyPart* part : robot.AllBelow<MechBodyPart>())
                {
                    parts.emplace_back(part);
                    const std::string& name = part->GetBodyPartID().Name;
                    if (name == "Torso" || name == "Head" || name.starts_with("LowerArm") || name == "LowerLegR")
                        part->TrySetOnFire(part->GetVolumeWorldCenterPosition(), &fire, DamageSourceType::Sword);
                }
            }
        }
        app.Time.Now += app.Time.Delta = 0.1f;
        for (ParticleSystem* particles : combat.AllBelow<ParticleSystem>()) // makes room for new flames
            particles->OnFrame();
        ++updates;
        state.ResumeTiming();

        for (const Ref<MechBodyPart>& part : parts)
            if (part)
            {
                part->UpdateMe();
                if (meshes)
                    part->GetCurrentFrame()->UpdateChunks();
            }

        state.PauseTiming();
        for (const Ref<MechBodyPart>& part : parts)
            burning += part ? part->GetNumVoxelsWaitingToBeDestroyed() : 0;
        state.ResumeTiming();
    }
    state.SetLabel(std::to_string(burning / updates) + " voxels alight");
}
BENCHMARK_CAPTURE(Burn, alone, false)
    ->Unit(benchmark::kMillisecond)
    ->Name(FIGURE("one update of 30 robots with 5 burning parts each | 1 ms"));
BENCHMARK_CAPTURE(Burn, meshed, true)
    ->Unit(benchmark::kMillisecond)
    ->Name(FIGURE("the same with all meshes and hulls"));

} // namespace tarnwick
