#include "engine/render/Camera.h"
#include "robot/model/CharacterModel.h"
#include "tests/robot/character/PlayerTest.h"

namespace tarnwick
{

namespace
{
/// The real robot with its real clips, as its player sees it.
struct LooksTest : PlayerTest
{
    CharacterModel& model() const { return *Robot->GetCharacterModel(); }
    bool legsAreIn(const char* state) const { return model().LegsAnimator->IsIn(state); }
    bool legsReach(const char* state, double seconds)
    {
        return App.RunUntil([&] { return legsAreIn(state); }, seconds);
    }
    /// Returns points along the middle of the blade.
    std::vector<Vector3> blade() const
    {
        const Object& sword = *model().Self().FindNamed("Sword");
        std::vector<Vector3> points;
        for (float along = 0.625f; along < 4; along += 0.125f)
            points.push_back(sword.PointToWorld({0, along, 0}));
        return points;
    }
    /// Returns what the blade has entered, or an empty text.
    std::string whatTheBladeIsIn() const
    {
        const struct
        {
            const char* Part;
            Vector3 Middle;
            float Radius;
        } body[] = {{"Head", {0, 0.4f, 0}, 0.65f},
                    {"Torso", {0, 0.4f, 0}, 0.8f},
                    {"Hips", {}, 0.6f},
                    {"UpperArmR", {}, 0.45f},
                    {"UpperArmL", {}, 0.45f},
                    {"LowerArmL", {0, -0.5f, 0}, 0.4f},
                    {"LowerLegR", {0, -0.25f, 0}, 0.5f},
                    {"LowerLegL", {0, -0.25f, 0}, 0.5f}};
        for (const Vector3& point : blade())
        {
            if (point.Y < 0)
                return "the floor";
            for (const auto& one : body)
                if (Distance(point, model().Self().FindNamed(one.Part)->PointToWorld(one.Middle)) < one.Radius)
                    return one.Part;
        }
        return "";
    }
};
} // namespace

TEST_F(LooksTest, LegsStopAtAWallAndRunOnWhenItIsGone)
{
    Place({0, 0, -55}, 180);
    App.Hold(Key::W);
    EXPECT_TRUE(legsReach("Run", 0.1));
    EXPECT_TRUE(legsReach("Idle", 1.5));
    EXPECT_TRUE(model().UpperAnimator->IsIn("Idle_Sword") || model().UpperAnimator->IsIn("Stop_Sword"));
    App.Get<Input>().MoveMouseBy({300, 0}); // turns halfway towards the wall
    EXPECT_TRUE(legsReach("Run", 0.1));
    App.RunFor(0.3);
    EXPECT_NEAR(model().LegsAnimator->Float("Pace") * 6, Velocity().Flat().Length(), 0.1f);
}

TEST_F(LooksTest, ItFallsOffLedgesAndSteepSlopesButWalksDownStairsAndRamps)
{
    const struct
    {
        const char* Way;
        Vector3 From;
        float Yaw;
        bool Falls;
    } cases[] = {{"stairs", {0, 5, 17.5f}, 180, false},
                 {"ramp", {-12.5f, 5, 22.5f}, 270, false},
                 {"ledge", {10, 5, 17.5f}, 180, true},
                 {"steep ramp", {45, 11.25f, -10}, 270, true}};
    for (const auto& one : cases)
    {
        Place(one.From, one.Yaw);
        App.RunFor(0.5);
        App.Hold(Key::W);
        bool fell = false;
        ASSERT_TRUE(App.RunUntil(
            [&]
            {
                fell |= legsAreIn("InAir") && model().UpperAnimator->IsIn("InAir_Sword");
                return Robot->Position().Y < 0.01f;
            },
            3));
        EXPECT_EQ(fell, one.Falls) << one.Way;
        EXPECT_TRUE(legsReach(one.Falls ? "Land_Run" : "Run", 0.1)) << one.Way;
        EXPECT_TRUE(legsReach("Run", 1)) << one.Way;
        App.Release(Key::W);
    }
}

TEST_F(LooksTest, TheBladeKeepsOutOfItsOwnBodyAndTheFloor)
{
    const std::vector<Key> ways[] = {{},       {Key::W},         {Key::S},         {Key::A},
                                     {Key::D}, {Key::W, Key::A}, {Key::S, Key::D}, {Key::Space}};
    for (size_t way = 0; way < std::size(ways); ++way)
        for (int wait : {3, 10, 18, 25}) // at different points of the walking cycle
        {
            Place({-5, 0, -32.5f}, 0);
            for (Key key : ways[way])
                App.Hold(key);
            for (int frame = 0; frame < 110; ++frame)
            {
                if (frame == wait || frame == wait + 38) // the second stroke follows as early as possible
                    App.Click({});
                if (frame == 80)
                    for (Key key : ways[way])
                        App.Release(key);
                App.Frames();
                const std::string found = whatTheBladeIsIn();
                const bool cleaves = ways[way] == std::vector{Key::Space}; // this stroke is meant to end in the floor
                ASSERT_TRUE(found.empty() || (cleaves && found == "the floor"))
                    << found << " in " << model().UpperAnimator->State() << ", way " << way << ", frame " << frame;
            }
        }
}

TEST_F(LooksTest, ABlowFromAboveGoesDownTheMiddleWhateverTheLegsDo)
{
    for (int framesOfRunning : {0, 13, 20, 28, 35})
    {
        Place({0, 0, -50}, 0);
        if (framesOfRunning > 0)
            App.Hold(Key::W);
        App.Frames(framesOfRunning);
        App.Click({});
        auto point = [&] { return Robot->Self().PointToLocal(blade().back()); };
        ASSERT_TRUE(App.RunUntil([&] { return Robot->IsWeaponDamageActive() && point().Y < 4.25f; }, 1));
        EXPECT_NEAR(point().X, 0, 0.75f) << framesOfRunning;
        App.Release(Key::W);
        App.RunFor(1);
    }
}

TEST_F(LooksTest, ThePlayerSeesHisFeetAndWhoStandsBeforeHim)
{
    const Camera& camera = *Robot->GetPlayerCamera();
    for (bool runs : {false, true})
    {
        Place({0, 0, -50}, 0);
        if (runs)
            App.Hold(Key::W);
        for (int frame = 0; frame < 60; ++frame)
        {
            App.Frames();
            EXPECT_GT(camera.ToViewport(Robot->Position()).Y, 0.08f);
            const Vector3 eye = camera.Position(), chest = Robot->Position() + Vector3(0, 3.25f, 5);
            const Vector3 sight = (chest - eye).Unit();
            auto aside = [&](const Vector3& point) { return Cross(point - eye, sight).Length(); };
            ASSERT_GT(aside(model().Self().FindNamed("Head")->PointToWorld({0, 0.4f, 0})), 0.75f) << frame;
            for (const Vector3& point : blade())
                ASSERT_GT(aside(point), 1) << frame;
        }
    }
}

} // namespace tarnwick
