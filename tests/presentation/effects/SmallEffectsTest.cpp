#include "core/foundation/GlobalEventManager.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/session/Session.h"
#include "presentation/effects/DestroyAfterWait.h"
#include "presentation/effects/DestroyOnLevelCleanup.h"
#include "presentation/effects/Fidgets.h"
#include "presentation/effects/Followers.h"
#include "presentation/effects/LightEffects.h"
#include "presentation/effects/LightExplosion.h"
#include "presentation/effects/MaterialEffects.h"
#include "presentation/effects/Randomisers.h"
#include "presentation/effects/ScrollMaterial.h"
#include "tests/support/game/GameApp.h"
#include <gtest/gtest.h>
#include <set>

namespace tarnwick
{

namespace
{

class SmallEffectsTest : public testing::Test
{
protected:
    GameApp app;
    std::shared_ptr<Material> shared = std::make_shared<Material>();

    void TearDown() override { EXPECT_TRUE(app.Errors.empty()) << app.Errors[0]; }

    /// Adds the effect to an object with a light and a renderer. `set` is called before the object appears.
    template <class T>
    T& dress(const std::function<void(T&)>& set = {})
    {
        Object& source = app.World.CreateTemplate("Prop");
        source.Add<Light>();
        source.Add<MeshRenderer>().Material = shared;
        T& effect = source.Add<T>();
        if (set)
            set(effect);
        return app.World.Instantiate(effect);
    }
};

TEST_F(SmallEffectsTest, ThingsTurn)
{
    auto& spinner = dress<Rotate>([](auto& it) { it.Rotate_X = it.Rotate_Z = false, it.Rotation_Speed = 90; });
    auto& jet = dress<RocketPositionDiffRotator>();
    auto& sign = dress<Billboard_LookAtCamera>([](auto& it) { it.Always_UpRight = true; });
    auto& face = dress<FaceTowardsCamera>([](auto& it) { it.FlipDirection = true; });
    Object& eye = app.World.Create("Camera");
    eye.Tag = "MainCamera";
    eye.SetPosition({3, 4, 0});
    eye.Add<Camera>();
    const float yaw = YawOf(spinner.Forward());
    app.RunFor(1);
    EXPECT_NEAR(DeltaAngle(yaw, YawOf(spinner.Forward())), 90, 0.1f);
    EXPECT_NEAR(jet.Forward().Y, -1, 0.001f);
    EXPECT_NEAR(sign.Forward().X, 1, 0.001f);
    EXPECT_NEAR(face.Forward().Y, -0.8f, 0.001f);
}

TEST_F(SmallEffectsTest, WhatHoversRestsInPause)
{
    auto& drone = dress<Hover_Float_Bounce>();
    app.Frames(5);
    const Vector3 before = drone.Position();
    EXPECT_NE(before.Y, 0);
    Time().Scale = 0;
    app.Frames(5);
    EXPECT_EQ(drone.Position(), before);
}

TEST_F(SmallEffectsTest, ABeamOfLightDoesNotCoverThePictureOfACameraInsideIt)
{
    const Object& shaft = app.World.Instantiate(*app.Resources.Template("LevelObjects/Props/Weather/SunShaft"));
    const MeshRenderer& beam = *shaft.FindBelow<DimNearCamera>()->Find<MeshRenderer>();
    Object& eye = app.World.Create("Camera");
    eye.Tag = "MainCamera";
    eye.Add<Camera>();
    const auto brightnessFrom = [&](const Vector3& place)
    {
        eye.SetPosition(place);
        app.Frames(2);
        return beam.Material->Colour("_Color").A;
    };
    EXPECT_EQ(brightnessFrom({0, 9, -30}), 1);
    EXPECT_EQ(brightnessFrom({0, 9, -2}), 0);
    const float nearby = brightnessFrom({0, 9, -8});
    EXPECT_GT(nearby, 0.3f);
    EXPECT_LT(nearby, 0.9f);
    EXPECT_EQ(brightnessFrom({0, 9, 30}), 1);
    EXPECT_EQ(brightnessFrom({0, 60, 0}), 1) << "above it";
}

TEST_F(SmallEffectsTest, ChanceKeepsWithinItsBounds)
{
    auto& scaled = dress<Randomize_Scale>(
        [](auto& it)
        { it.Maintain_AspectRatio = it.Enable_X = it.Enable_Z = true, it.Scale_Min = 1, it.Scale_Max = 3; });
    const Light& lamp = *dress<Light_Flicker>().Find<Light>();
    std::set<float> scales;
    for (float before = 3, i = 0; i < 100; ++i, before = lamp.Intensity)
    {
        scaled.SetEnabled(false), scaled.SetEnabled(true);
        const Vector3 scale = scaled.Self().LocalScale();
        ASSERT_EQ(scale, Vector3(scale.X, 1, scale.X));
        scales.insert(scale.X);
        app.Frames();
        ASSERT_TRUE(lamp.Intensity >= 1 && lamp.Intensity <= 3 && std::abs(lamp.Intensity - before) < 0.301f);
    }
    EXPECT_EQ(scales, std::set<float>({1, 2}));
}

TEST_F(SmallEffectsTest, AFlashFadesGoesOutAndCanBePlayedAgain)
{
    auto& flash =
        dress<LightExplosion>([](auto& it) { it.StartIntensity = 3, it.LightAnimationHash.TimeToTravel = 0.5f; });
    for (int i = 0; i < 2; ++i)
    {
        app.RunFor(0.25);
        EXPECT_NEAR(flash.Find<Light>()->Intensity, 2.25f, 0.2f);
        app.RunFor(0.3);
        EXPECT_FALSE(flash.Self().IsActive());
        flash.PlayExplosion();
    }
}

TEST_F(SmallEffectsTest, PicturesMoveOnMaterialsOfTheirOwn)
{
    auto& belt = dress<ScrollMaterial>([](auto& it) { it.ScrollSpeed = {0, 0.2f}; });
    auto& wall = dress<Tex_Tile>([](auto& it) { it.InitialScaleX = 2, it.Flip_U_and_V_values = true; });
    belt.SetSpeedMultiplier(2);
    app.RunFor(1);
    EXPECT_NEAR(belt.Find<MeshRenderer>()->Material->TextureOffset().Y, 0.4f, 0.01f);
    EXPECT_EQ(wall.Find<MeshRenderer>()->Material, shared);
    wall.Self().SetLocalScale({6, 1, 5});
    app.Frames();
    EXPECT_EQ(wall.Find<MeshRenderer>()->Material->TextureScale(), Vector2(5, 3));
    EXPECT_EQ(shared->Version(), 1);
}

TEST_F(SmallEffectsTest, ThingsGoInTheirTime)
{
    TheSession().StartSinglePlayer();
    app.Frames(2);
    const Ref<DestroyAfterWait> brief(dress<DestroyAfterWait>([](auto& it) { it.WaitTime = 10; }));
    const Ref<DestroyOnLevelCleanup> litter(dress<DestroyOnLevelCleanup>());
    app.RunFor(0.5);
    brief->SetWaitTime(1);
    app.RunFor(0.9);
    EXPECT_TRUE(brief && litter);
    DispatchEvent(GlobalEvents::LevelCleanupStarted);
    app.RunFor(0.2);
    EXPECT_FALSE(brief || litter);
}

} // namespace

} // namespace tarnwick
