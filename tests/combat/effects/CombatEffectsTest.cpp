#include "combat/effects/AttackManager.h"
#include "combat/effects/FireManager.h"
#include "combat/effects/FireSoundManager.h"
#include "combat/effects/GlobalFireParticleSystem.h"
#include "combat/effects/SwordLineRenderManager.h"
#include "core/audio/AudioManager.h"
#include "engine/audio/SoundSource.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "robot/body/MechBodyPart.h"
#include "tests/support/game/DuelGround.h"
#include "ui/mobile/MobileCtrLib.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
class CombatEffectsTest : public testing::Test
{
protected:
    DuelGround ground;
    Ears& ears = ground.AddManager<Ears>();

    void TearDown() override { EXPECT_EQ(ground.Errors, std::vector<std::string>()); }
    /// Counts the particles near a place.
    int particlesAt(const Vector3& place)
    {
        int count = 0;
        for (const ParticleSystem* system : ground.World.All<ParticleSystem>())
            for (const Particle& particle : system->Particles())
                count += Distance(particle.Position, place) < 12;
        return count;
    }
};

TEST_F(CombatEffectsTest, EveryEffectShowsWhereItIsAskedForAlsoWhenItIsUsedAgainAndEnds)
{
    using A = AttackManager;
    A& attacks = *A::Instance();
    const std::vector<std::function<void(A&, const Vector3&)>> effects{
        &A::CreateSwordBlockVFX,
        &A::CreateSwordHitVFX,
        &A::CreateKickHitVFX,
        &A::CreateHammerHitEffectVFX,
        &A::CreateArmorBreakVFX,
        &A::CreateEMPExplosionVFX,
        &A::CreateWeldingVFX,
        &A::CreateSmashSeparationVFX,
        &A::CreateMagBootVFX,
        &A::CreateSpawnLightVFX,
        &A::CreateRocketJumpVFX,
        &A::CreateBattleCruiserGatlingImpactVFX,
        &A::CreateDualWieldingSlamShockwaveVFX,
        &A::CreateEmperorWeaponEnvironmentImpactVFX,
        &A::CreateEmperorJumpTakeOffDust,
        &A::CreateEmperorJumpLandingDust,
        &A::CreateEmperorHeadExplosionVFX,
        &A::CreateEmperorHeadSparksVFX,
        &A::CreateMindspaceVozadizaraExplosionVFX,
        &A::CreateMindspaceBulletExplosionVFX,
        &A::CreateShootDownArrowVFX,
        [](A& a, const Vector3& at) { a.CreateForcefieldRepulseVFX(at, Vector3::Right()); },
        [](A& a, const Vector3& at) { a.CreateEnergyBeamExplosionVFX(at, false); },
        [](A& a, const Vector3& at) { a.CreateEnergyBeamExplosionVFX(at, true); },
        [](A& a, const Vector3& at) { a.CreateJumpPadVFX(at, {}, false); },
        [](A& a, const Vector3& at) { a.CreateJumpPadVFX(at, {}, true); },
        [](A& a, const Vector3& at) { a.CreateBattleCruiserShipCollisionVFX(at, Vector3::Right()); },
        [](A& a, const Vector3& at) { a.CreateMindSpaceCubeVFX(at, nullptr); },
        [](A&, const Vector3& at) { GlobalFireParticleSystem::CreateGroundImpactVFX(at); },
        [&](A& a, const Vector3& at)
        {
            Object& robot = ground.World.Create("Robot");
            robot.SetPosition(at);
            a.CreateDashVFX(robot);
        }};
    const size_t systems = ground.World.All<ParticleSystem>().size(), lamps = ground.World.All<Light>().size();
    for (float z : {100.0f, 200.0f})
    {
        const auto place = [&](size_t i) { return Vector3(static_cast<float>(i) * 100, 5, z); };
        for (size_t i = 0; i < effects.size(); ++i)
            effects[i](attacks, place(i));
        ground.Frames(3);
        for (size_t i = 0; i < effects.size(); ++i)
            EXPECT_GT(particlesAt(place(i)), 0) << i;
        EXPECT_GT(ground.World.All<Light>().size(), lamps + 10);
        ground.RunFor(10.1);
        EXPECT_EQ(ground.World.All<ParticleSystem>().size(), systems);
        EXPECT_EQ(ground.World.All<Light>().size(), lamps);
    }
    const Object& spike = *attacks.CreateEnergySpikeTravelVFX({});
    ground.RunFor(11);
    EXPECT_TRUE(spike.IsActive()) << "its caller gives it back";
}

TEST_F(CombatEffectsTest, TheRingOfASlamShowsHowFarRobotsAreThrown)
{
    AttackManager& attacks = *AttackManager::Instance();
    const size_t lamps = ground.World.All<Light>().size();
    for (int use = 0; use < 2; ++use)
    {
        attacks.CreateDualWieldingSlamShockwaveVFX({});
        float widest = 0;
        int framesLit = 0;
        for (int frame = 0; frame < 100; ++frame)
        {
            ground.Frames();
            for (const MeshRenderer* shown : ground.World.All<MeshRenderer>())
                if (shown->Name() == "Ring")
                    widest = std::max(widest, shown->Self().PointToWorld(Vector3::Right()).X);
            framesLit += ground.World.All<Light>().size() > lamps;
        }
        EXPECT_NEAR(widest, attacks.DualWieldingShockwaveRange, 0.2f);
        EXPECT_NEAR(framesLit, 13, 3);
    }
}

TEST_F(CombatEffectsTest, ATrailClosesAndIsFreeAgain)
{
    SwordLineRenderManager& trails = *SwordLineRenderManager::Instance();
    const auto ids = [&]
    {
        std::vector<int> all;
        for (const SwordLineRenderer* trail : trails.Renderers)
            all.push_back(trail->AttackID);
        return all;
    };
    for (int attack : {0, 5, 6, 5, 7, 8})
        trails.AddPoints(attack, {}, {attack == 6 ? 3.0f : 1, 0, 0});
    EXPECT_EQ(ids(), (std::vector{5, 6, 7, 8}));
    trails.AddPoints(9, {}, {1, 0, 0});
    ground.RunFor(0.35);
    EXPECT_EQ(ids(), (std::vector{9, 6, 7, 8}));
    ground.RunFor(0.1);
    EXPECT_EQ(ids(), (std::vector{-1, 6, -1, -1}));
}

TEST_F(CombatEffectsTest, SmokeAndSparksOfTheSceneryRise)
{
    for (const std::string name : {"Weather/SmokeColumn", "Ruins/VolcanoCone"})
    {
        const Object& prop = ground.World.Instantiate(*ground.Resources.Template("LevelObjects/Props/" + name));
        ground.RunFor(0.5);
        const std::vector<Particle>& particles = prop.FindBelow<ParticleSystem>()->Particles();
        EXPECT_FALSE(particles.empty()) << name;
        for (const Particle& particle : particles)
            EXPECT_GT(particle.Velocity.Y, particle.Velocity.Flat().Length()) << name;
    }
}

TEST_F(CombatEffectsTest, LavaBubblesInGroups)
{
    FireSoundManager& fire = *FireSoundManager::Instance();
    fire.MinBubblesInGroup = fire.MaxBubblesInGroup = 3;
    fire.MinSecondsBetweenLavaBubbles = 0.15f;
    fire.MinSecondsBetweenLavaBubbleGroups = 0.65f;
    ground.RunFor(1);
    std::string heard;
    for (int i = 0; i < 14; ++i)
    {
        const int before = ears.Heard("LavaEnemyPlop");
        fire.KeepBubbling({});
        heard += ears.Heard("LavaEnemyPlop") > before ? 'o' : '.';
        ground.RunFor(0.1);
    }
    EXPECT_EQ(heard, "o.o.o......o.o");
}

TEST_F(CombatEffectsTest, APartThatNoLongerBurnsSilencesItsFlameAndNoOtherSound)
{
    Ref<SoundSource> flame;
    const auto isFlameHeard = [&]
    {
        for (SoundSource* each : ground.World.All<SoundSource>())
            if (each->IsPlaying() && each->Clip->Path.find("PersonOnFire") != std::string::npos)
                flame = each;
        return flame != nullptr;
    };
    // Once the flame has ended, its source plays another sound, which can be the flame of another robot.
    for (const std::string next : {"", "LavaEnemyPlop", "FirePersonOnFireSounds"})
    {
        const FirstPersonMover& robot = ground.Spawn({}, 0, {});
        MechBodyPart& torso = *robot.GetBodyPart(MechBodyPartType::Torso);
        torso.ConsumeByFire(FireManager::Instance()->GetFireSpreadDefinition(FireType::Weapon2),
                            DamageSourceType::Lava);
        flame = nullptr;
        ASSERT_TRUE(ground.RunUntil(isFlameHeard));
        if (!next.empty())
        {
            flame->Stop();
            ground.Frames();
            EXPECT_EQ(AudioManager::Instance()->PlayOn(next, robot.Self()), flame);
        }
        torso.Self().SetActive(false);
        EXPECT_EQ(flame->IsFadingOut(), next.empty()) << next;
        flame->Stop();
        for (const MechBodyPart* part : ground.World.All<MechBodyPart>()) // other parts may burn, too
            part->Self().SetActive(false);
        ground.RunFor(1);
    }
}

TEST_F(CombatEffectsTest, OnlyTheOldestOfTooManyFlamesFades)
{
    FireSoundManager& sounds = *FireSoundManager::Instance();
    std::vector<IdleFlame> flames;
    const auto burn = [&]
    {
        ground.RunFor(0.4f);
        flames.push_back(sounds.RequestStartIdleFlame(ground.World.Create("Burning")));
    };
    burn();
    const Ref<SoundSource> first = *flames[0];
    first->Stop();
    burn();
    ASSERT_EQ(*flames[1], first) << "the source plays the next flame";
    burn(), burn(), burn();
    EXPECT_FALSE(first->IsFadingOut()) << "the oldest flame has ended by itself";
    burn();
    EXPECT_TRUE(first->IsFadingOut());
}

TEST_F(CombatEffectsTest, TheRegionalEditionHasFlamesOfItsOwn)
{
    GlobalFireParticleSystem& fire = *GlobalFireParticleSystem::Instance();
    fire.FireSystem_CN = fire.FireSystemBig;
    MobileCtrLib& mobile = ground.AddManager<MobileCtrLib>();
    for (bool isRegional : {false, true, true})
    {
        mobile.IsCN = isRegional;
        GlobalFireParticleSystem::SpawnSingleBig({});
    }
    EXPECT_EQ(fire.FireSystem->Count(), 1);
    EXPECT_EQ(fire.FireSystem_CN->Count(), 2);
}
} // namespace

} // namespace tarnwick
