#include "engine/render/LampShadows.h"
#include "engine/app/TestApp.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// A camera at the origin that looks along +z, with lamps in front of it.
class LampShadowsTest : public testing::Test
{
protected:
    Light* LampAt(const Vector3& place, float intensity, Light::Form kind = Light::Form::Point)
    {
        Object& holder = App.World.Create("Lamp");
        holder.SetPosition(place);
        auto& lamp = holder.Add<Light>();
        lamp.Kind = kind, lamp.Intensity = intensity, lamp.Range = 5, lamp.ShadowStrength = 1;
        All.push_back(&lamp);
        return &lamp;
    }
    float ShareOf(const Light* lamp) const
    {
        for (const LampShadows::Caster& caster : Shadows.Casters())
            if (caster.Lamp == lamp)
                return caster.Share;
        return 0;
    }
    void Pass(float seconds) { Shadows.Choose(All, View, seconds); }

    TestApp App;
    Camera& View = App.World.Create("Eye").Add<Camera>();
    std::vector<Light*> All;
    LampShadows Shadows;
};
} // namespace

TEST_F(LampShadowsTest, SpotLightsComeFirstThenTheStrongest)
{
    const Light *weak = LampAt({0, 0, 10}, 1), *strong = LampAt({1, 0, 10}, 3), *stronger = LampAt({2, 0, 10}, 4);
    const Light *behind = LampAt({0, 0, -10}, 9), *spot = LampAt({3, 0, 10}, 0.5f, Light::Form::Spot);
    LampAt({0, 0, 8}, 9)->ShadowStrength = 0;
    LampAt({0, 0, 8}, 9, Light::Form::Sun);
    Pass(0.02f);
    EXPECT_EQ(ShareOf(spot), 1);
    EXPECT_EQ(ShareOf(stronger), 1) << "at once: nobody has seen it without";
    for (const Light* other : {weak, strong, behind})
        EXPECT_EQ(ShareOf(other), 0);
}

TEST_F(LampShadowsTest, AShadowFadesBeforeItGivesItsPlaceToAnother)
{
    const Light *left = LampAt({-1, 0, 10}, 3), *right = LampAt({1, 0, 10}, 3);
    Light* next = LampAt({0, 0, 10}, 2);
    Pass(0.02f);
    next->Intensity = 3.1f;
    Pass(0.02f);
    EXPECT_EQ(ShareOf(next), 0) << "hardly stronger";
    next->Intensity = 9;
    float before = 2;
    for (int frame = 0; frame < 40; ++frame)
    {
        Pass(0.02f);
        const float sum = ShareOf(left) + ShareOf(right) + ShareOf(next);
        EXPECT_LT(std::abs(sum - before), 0.1f);
        before = sum;
    }
    EXPECT_EQ(ShareOf(next), 1);
    EXPECT_EQ(before, 2);

    All.pop_back();
    Pass(0.02f);
    EXPECT_EQ(ShareOf(next), 0) << "it is gone";
    for (Light* lamp : All)
        lamp->Intensity = 0;
    Pass(0.02f);
    EXPECT_TRUE(Shadows.AreWanted()) << "one that flashes makes no new map each time";
}

} // namespace tarnwick
