#include "engine/render/Camera.h"
#include "engine/render/Effects.h"
#include "engine/render/Environment.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "level/light/ColorGradingSwapper.h"
#include "level/light/DirectionalLightManager.h"
#include "level/light/LevelEditorLightManager.h"
#include "level/light/LevelLightSettings.h"
#include "level/sections/LevelSection.h"
#include "tests/level/PlacedObjectsTest.h"

namespace tarnwick
{

namespace
{
struct LevelLightTest : PlacedObjectsTest
{
    static const Light& Sun() { return *DirectionalLightManager::Instance()->DirectionalLight; }
    static const Environment& Air() { return *Environment::Current(); }
    Object& NewCamera() { return Game.World.Instantiate(*Game.Resources.Template("robots/GameCamera")); }
};
} // namespace

TEST_F(LevelLightTest, ALevelBringsItsLightAndTakesItAway)
{
    const float usual = Sun().Intensity;
    const auto night = Air().Sky;
    Play("LevelLightSettings DirectionalIntensity=3 DirectionalRotationX=90 SkyboxIndex=Gradient SkyColor=#FF0000 "
         "FogEndDistance=77");
    EXPECT_EQ(Sun().Intensity, 3);
    EXPECT_TRUE(IsAbout(Sun().Forward(), {0, -1, 0}));
    EXPECT_EQ(Air().Sky->Colour("_Color1"), Colour(1, 0, 0));
    EXPECT_EQ(std::pair(Air().FogEnd, Air().FogMode), std::pair(77.0f, Environment::Thickening::Linear));
    Root->DestroyNow();
    EXPECT_EQ(Sun().Intensity, usual);
    EXPECT_EQ(Air().Sky, night);

    Play("LevelLightSettings EnableDirectionalLight=no SkyboxIndex=99");
    EXPECT_FALSE(Sun().IsActiveAndEnabled());
    EXPECT_EQ(Air().Sky, night);
}

TEST_F(LevelLightTest, AnOverrideCountsWhileItIsActiveAndShown)
{
    Play(
        "Section as cave\n LightOverride as dark DirectionalIntensity=0.25\nLevelLightSettings DirectionalIntensity=3");
    EXPECT_EQ(Sun().Intensity, 3);
    The("dark").SetBoolValueFromAnimation("LevelLightSettings", "IsActive", true);
    Game.Frames();
    EXPECT_EQ(Sun().Intensity, 0.25f);
    The<LevelSection>("cave").DisableFromAnimation();
    Game.Frames();
    EXPECT_EQ(Sun().Intensity, 3);
}

TEST_F(LevelLightTest, OfTwoLevelsTheModeSaysWhoseLightCounts)
{
    for (auto [mode, intensity] : {std::pair(GameMode::Story, 3.0f), {GameMode::BattleRoyale, 5.0f}})
    {
        Spawn(mode, {"LevelLightSettings DirectionalIntensity=3", "LevelLightSettings DirectionalIntensity=5"});
        LevelManager::Instance()->SpawnLevelWithIDNextToMainLevel("1");
        Game.Frames();
        EXPECT_EQ(Sun().Intensity, intensity);
        LevelEditorLightManager::Instance()->SwitchToMainLevelLightSettings();
        EXPECT_EQ(Sun().Intensity, 3);
    }
}

TEST_F(LevelLightTest, AFixedLookOutlastsTheLevelsGrading)
{
    Object& camera = NewCamera();
    const ColourGrading& grading = *camera.Find<ColourGrading>();
    Play("LevelLightSettings CameraColorGrading=Saturated CameraColorBlend=0.75 CameraExposure=2");
    const auto look = [&] { return std::tuple(grading.Lookup->Path, grading.Blend, grading.Exposure); };
    EXPECT_EQ(look(), std::tuple("looks/Saturated", 0.25f, 2.0f));
    camera.Find<ColorGradingSwapper>()->SwapColorToTimeSlowed();
    LevelEditorLightManager::Instance()->RefreshLightInScene(false);
    EXPECT_EQ(look(), std::tuple("looks/TimeSlowed", 0.33f, 1.0f));
    camera.Find<ColorGradingSwapper>()->SwapColorToDefault();
    EXPECT_EQ(look(), std::tuple("looks/Saturated", 0.25f, 2.0f));
}

TEST_F(LevelLightTest, PlacedLightsFollowTheirValuesAndFlaresThePlayersCamera)
{
    Camera &first = *NewCamera().Find<Camera>(), &second = *NewCamera().Find<Camera>();
    Play("SpotLight as spot Range=9 SpotAngle=20 Color=#0000FF\nFlare");
    const Light& spot = The<Light>("spot");
    EXPECT_EQ(std::pair(spot.Range, spot.SpotAngle), std::pair(9.0f, 20.0f));
    EXPECT_EQ(The<MeshRenderer>("spot").Material->Colour("_EmissionColor").B, 2);
    The("spot").SetFloatValueFromAnimation("LevelEditorSpotLight", "SpotAngle", 50);
    The("spot").SetFloatValueFromAnimation("LevelEditorSpotLight", "Range", 30);
    EXPECT_EQ(std::pair(spot.Range, spot.SpotAngle), std::pair(30.0f, 50.0f));
    EXPECT_FALSE(Game.World.FindNamed("RangePreview")) << "that is for the editor";

    EXPECT_TRUE(FlareBatch::ShinesInto(first) && !FlareBatch::ShinesInto(second));
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::PlayerCameraEnabled, &second);
    EXPECT_TRUE(!FlareBatch::ShinesInto(first) && FlareBatch::ShinesInto(second));
}

TEST_F(LevelLightTest, TheEditorMakesOneSettingsObjectAndShowsRanges)
{
    Edit("Lamp as lamp Range=5");
    for (int press = 0; press < 2; ++press)
    {
        LevelEditorLightManager::Instance()->OnLightSettingsButtonClickedInLevelEditor();
        Game.Frames();
    }
    ASSERT_EQ(Root->ChildCount(), 2);
    ObjectPlacedInLevel& settings = *Placement().GetSelectedSceneObjects().at(0);
    EXPECT_FALSE(settings.CanBeDeleted());
    settings.GetFloatValue("LevelLightSettings", "DirectionalIntensity")->SetValue(9);
    EXPECT_EQ(Sun().Intensity, 9);

    EXPECT_EQ(The<Light>("lamp").ShadowStrength, 0);
    The("lamp").GetBoolValue("LevelEditorPointLight", "UseShadows")->SetValue(true);
    DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
    EXPECT_EQ(The<Light>("lamp").ShadowStrength, 1);

    Placement().Select(The("lamp"));
    EXPECT_EQ(Game.World.FindNamed("RangePreview")->LocalScale().X, 10);
    Game.RunFor(1.2);
    EXPECT_FALSE(Game.World.FindNamed("RangePreview"));
}

} // namespace tarnwick
