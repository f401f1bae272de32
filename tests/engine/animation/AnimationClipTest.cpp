/*
 * Loads animation clips from text written on the spot and checks the values and events they give
 * at chosen times. At() samples a whole clip and picks out one target, so that expected numbers
 * can be worked out by hand from the keys. Short clips go through Load(), while tests that need
 * named files, such as poses or a clip that refers to another, write these first and load
 * afterwards. The last tests load the data of the game itself and check that faulty text is
 * reported with file and line.
 */
#include "engine/animation/AnimatorController.h"
#include "engine/base/Quaternion.h"
#include "tests/engine/animation/AnimationFixture.h"

namespace tarnwick
{

using Kind = ClipTarget::Kind;

class AnimationClipTest : public AnimationFixture
{
protected:
    /// Returns what a clip does to an object at zero.
    static ClipValue At(const AnimationClip& clip, const std::string& path, float time, Kind what = Kind::Rotation)
    {
        // Each target gets the slot of its own index, so values[i] belongs to Targets()[i].
        std::vector<uint16_t> places;
        std::vector<ClipValue> values(clip.Targets().size());
        size_t wanted = values.size();
        for (size_t i = 0; i < values.size(); ++i)
        {
            places.push_back(static_cast<uint16_t>(i));
            if (clip.Targets()[i].Path == path && clip.Targets()[i].What == what)
                wanted = i;
        }
        clip.Sample(time, places, values.data());
        // A target that the clip does not have gives -999, so a misspelt path fails its check
        // instead of passing for a pose at zero.
        return wanted < values.size() ? values[wanted] : ClipValue{-999};
    }
    std::shared_ptr<AnimationClip> Load(const std::string& text)
    {
        std::string name = "clip" + std::to_string(++_count);
        Write(name + ".clip", text);
        auto clip = App.Resources.Load<AnimationClip>(name);
        EXPECT_TRUE(clip) << (App.Errors.empty() ? "" : App.Errors.back());
        // After a failed load the caller still gets a clip that it may dereference; the EXPECT
        // above has already failed the test.
        return clip ? clip : std::make_shared<AnimationClip>();
    }

private:
    int _count = 0;
};

TEST_F(AnimationClipTest, PosesAreSharedMirroredAndPartlyOverwritten)
{
    // Bones build on each other: ArmR is Torso/ArmR and Torso is Hips/Torso, which makes
    // Hips/Torso/ArmR. The left arm asked for below is not listed and comes from swapping the
    // side. High starts from Guard and replaces just ArmR.
    Write("robot/Robot.poses", R"({
        "bones": { "Torso": "Hips/Torso", "ArmR": "Torso/ArmR", "HandR": "ArmR/HandR" },
        "poses": {
            "Guard": { "Torso": [10, 20, 30], "ArmR": [-40, 5, 0], "Torso/Lamp": false },
            "High":  { "pose": "Guard", "ArmR": { "rotation": [-90, 0, 0], "move": [0.5, 0, 0] } } } })");
    // "after" counts from the key before, so the second key is at 0 + 0.5. Its own Torso wins over
    // the one that High takes from Guard.
    Write("robot/Swing.clip", R"({ "use": "Robot", "ease": "Linear", "keys": [
        { "pose": "Guard" },
        { "after": 0.5, "pose": "High", "Torso": [0, 0, 0] },
        { "time": 1, "mirrored": "High", "call": [ "OnSwing", { "EnableRightProbe": 2 } ] } ] })");
    Write("robot/SwingLeft.clip", R"({ "mirrored": "Swing" })");
    auto clip = App.Resources.Load<AnimationClip>("robot/Swing");
    auto left = App.Resources.Load<AnimationClip>("robot/SwingLeft");
    ASSERT_TRUE(clip && left) << App.Errors.back();
    EXPECT_EQ(clip->Name, "Swing");
    EXPECT_EQ(clip->Length, 1);
    // Halfway from Guard to High, X is (-40 - 90) / 2 = -65 and Y is (5 + 0) / 2 = 2.5.
    EXPECT_EQ(At(*clip, "Hips/Torso/ArmR", 0.25f), (ClipValue{-65, 2.5f, 0}));
    EXPECT_EQ(At(*clip, "Hips/Torso", 0.5f), ClipValue());
    // Mirroring keeps the X angle and flips the signs of Y and Z; for positions it flips X. So the
    // right arm's move of 0.5 becomes -0.5 on the left.
    EXPECT_EQ(At(*clip, "Hips/Torso", 1), (ClipValue{10, -20, -30}));
    EXPECT_EQ(At(*clip, "Hips/Torso/ArmL", 1, Kind::Position), (ClipValue{-0.5f, 0, 0}));
    // Lamp is switched off in Guard alone, so this also shows that High passes it on.
    EXPECT_EQ(At(*clip, "Hips/Torso/Lamp", 1, Kind::Active).X, 0);

    EXPECT_EQ(At(*left, "Hips/Torso/ArmL", 0.25f), (ClipValue{-65, -2.5f, 0}));
    ASSERT_EQ(left->Events.size(), 2u);
    EXPECT_EQ(left->Events[1].Method, "EnableLeftProbe");
    EXPECT_EQ(left->Events[1].Argument.Whole(), 2);
    EXPECT_TRUE(App.Errors.empty());
}

TEST_F(AnimationClipTest, HandsAndFeetGoWhereTheyAreTold)
{
    Write("robot/Robot.poses", R"({
        "bones": { "LegR": "LegR", "ShinR": "LegR/ShinR", "FootR": "ShinR/FootR", "ArmR": "Torso/ArmR", "ForearmR": "ArmR/ForearmR", "HandR": "ForearmR/HandR" },
        "legs": { "FootR": { "thigh": "LegR", "shin": "ShinR", "hip": [0.2, 0, 0], "knee": [0, -0.5, 0], "ankle": [0, -0.5, 0], "heel": [0, -0.1, -0.1], "toe": [0, -0.1, 0.2] } },
        "arms": { "HandR": { "upper": "ArmR", "lower": "ForearmR", "shoulder": [0.3, 0, 0], "elbow": [0, -0.4, 0], "wrist": [0, -0.4, 0], "fist": [0, -0.1, 0] } } })");
    Write("robot/Clip.clip", R"({ "use": "Robot", "holds": { "HandL": { "HandR": [0, -0.1, 0.2] } }, "keys": [
        { ".": { "move": [0, -0.1, 0] }, "FootL": { "step": [0, 0, 0.1], "roll": [0, -10, 0] }, "HandR": { "reach": [0, -0.2, 0.4], "point": [0, -90, 0] } },
        { "time": 1, ".": { "move": [0.1, -0.3, 0], "rotation": [20, 30, 0] } } ] })");
    auto clip = App.Resources.Load<AnimationClip>("robot/Clip");
    ASSERT_TRUE(clip) << App.Errors.back();
    for (float time : {0.0f, 0.37f, 1.0f})
    {
        SCOPED_TRACE(time);
        // Carries a point from the space of the last bone to that of the first one's parent. It
        // goes from the innermost bone outwards, turning the point before adding the bone's
        // offset, so the list must start with the outermost bone.
        auto place = [&](const std::vector<std::pair<const char*, Vector3>>& bones, Vector3 point)
        {
            for (auto bone = bones.rbegin(); bone != bones.rend(); ++bone)
            {
                const ClipValue turn = At(*clip, bone->first, time);
                point = bone->second + Quaternion::FromEuler({turn.X, turn.Y, turn.Z}) * point;
            }
            return point;
        };
        const ClipValue body = At(*clip, "", time, Kind::Position);
        const Vector3 heel = place({{"", {body.X, body.Y, body.Z}},
                                    {"LegL", {-0.2f, 0, 0}},
                                    {"LegL/ShinL", {0, -0.5f, 0}},
                                    {"LegL/ShinL/FootL", {0, -0.5f, 0}}},
                                   {0, -0.1f, 0});
        // With a straight leg the point under the ankle is at Y = -0.5 - 0.5 - 0.1 = -1.1, and the
        // step adds 0.1 in Z. The keys sink the body by 0.1 and 0.3, so the leg has to bend to
        // keep the foot there.
        EXPECT_LT(Distance(heel, {-0.2f, -1.1f, 0.1f}), 0.02f) << "whatever the body does";
        auto hand = [&](const char* side, float x, const Vector3& point)
        {
            const std::string arm = std::string("Torso/Arm") + side, forearm = arm + "/Forearm" + side,
                              fist = forearm + "/Hand" + side;
            // The list leaves out the torso, so the result is in the torso's space, the one in
            // which "reach" is given.
            return place({{arm.c_str(), {x, 0, 0}}, {forearm.c_str(), {0, -0.4f, 0}}, {fist.c_str(), {0, -0.4f, 0}}},
                         point);
        };
        // It is the fist, 0.1 below the hand bone, that arrives at the point of "reach", not the
        // wrist.
        EXPECT_LT(Distance(hand("R", 0.3f, {0, -0.1f, 0}), {0, -0.2f, 0.4f}), 0.01f);
        // HandL has no keys of its own: "holds" ties its fist to the point [0, -0.1, 0.2] in the
        // space of HandR.
        EXPECT_LT(Distance(hand("L", -0.3f, {0, -0.1f, 0}), hand("R", 0.3f, {0, -0.1f, 0.2f})), 0.01f);
    }
}

TEST_F(AnimationClipTest, AHandThatTurnsOverNeverJumps)
{
    Write("robot/Robot.poses", R"({
        "bones": { "ArmR": "Torso/ArmR", "ForearmR": "ArmR/ForearmR", "HandR": "ForearmR/HandR" },
        "arms": { "HandR": { "upper": "ArmR", "lower": "ForearmR", "shoulder": [0.3, 0, 0], "elbow": [0, -0.4, 0], "wrist": [0, -0.4, 0], "fist": [0, -0.1, 0] } } })");
    Write("robot/Clip.clip", R"({ "use": "Robot", "keys": [
        { "HandR": { "reach": [0, -0.2, 0.4], "point": [-170, 20, 0] } },
        { "time": 1, "ease": "Linear", "HandR": { "reach": [0, -0.2, 0.4], "point": [170, 20, 0] } } ] })");
    const auto clip = App.Resources.Load<AnimationClip>("robot/Clip");
    ASSERT_TRUE(clip) << App.Errors.back();
    constexpr float step = 1.0f / 240; // between the ticks, too, as robots strike at different speeds
    const auto turnAt = [&](float time)
    {
        const ClipValue turn = At(*clip, "Torso/ArmR/ForearmR/HandR", time);
        return Quaternion::FromEuler({turn.X, turn.Y, turn.Z});
    };
    // Compares directions, not angles, since -180 and 180 are the same turn but far apart as
    // numbers. Even the long way from -170 to 170 is 340 degrees in a second, about 1.4 per step,
    // so the limit of 5 is passed only by a sudden flip.
    for (float time = step; time <= 1; time += step)
        ASSERT_LT(AngleBetween(turnAt(time - step) * Vector3::Up(), turnAt(time) * Vector3::Up()), 5) << time;
}

TEST_F(AnimationClipTest, EasesGiveRhythm)
{
    // An ease shapes the movement towards the key that carries it. The one on B's own value goes
    // before that of the whole key, so B waits at 0 while A overshoots its 100.
    auto clip = Load(R"({ "keys": [
        { "time": 0, "A": [0, 0, 0], "B": [0, 0, 0], "C": [0, 0, 0] },
        { "time": 1, "ease": "OutBack", "A": [100, 0, 0], "B": { "rotation": [100, 0, 0], "ease": "Hold" }, "C": [0, 720, 0] } ] })");
    EXPECT_GT(At(*clip, "A", 0.7f).X, 105);
    EXPECT_EQ(At(*clip, "B", 0.99f).X, 0);
    EXPECT_EQ(At(*clip, "B", 1).X, 100);
    // Angles are not reduced to one turn, or two full turns would be no movement.
    EXPECT_EQ(At(*clip, "C", 1).Y, 720);

    // With the ease "Flow", a movement passes its keys without stopping, also where a loop starts again.
    auto loop = Load(
        R"({ "loops": true, "length": 1, "ease": "Flow", "keys": [ { "A": [0, 0, 0] }, { "time": 0.25, "A": [10, 0, 0] },
        { "time": 0.5, "A": [0, 0, 0] }, { "time": 0.75, "A": [-10, 0, 0] } ] })");
    for (float time : {0.0f, 0.25f, 0.5f, 0.75f, 1.0f})
    {
        // At 0 the speed before is taken from the end of the loop, and at 1 the speed after from
        // its start, so the seam is checked like an inner key.
        float speedBefore =
            (At(*loop, "A", time > 0 ? time : 1).X - At(*loop, "A", (time > 0 ? time : 1) - 0.001f).X) / 0.001f;
        float speedAfter =
            (At(*loop, "A", (time < 1 ? time : 0) + 0.001f).X - At(*loop, "A", time < 1 ? time : 0).X) / 0.001f;
        EXPECT_NEAR(speedBefore, speedAfter, 1) << time;
    }
    // Halfway along a straight line would be 5. A cubic curve whose slope at a key is that between
    // its neighbours has 40 degrees per second at 0 and none at the peak, which gives 5 + 40 *
    // 0.25 / 8 = 6.25.
    EXPECT_NEAR(At(*loop, "A", 0.125f).X, 6.25f, 0.01f);
    EXPECT_NEAR(At(*loop, "A", 1).X, 0, 0.001f);
}

TEST_F(AnimationClipTest, LoopsCloseLagAndGoOn)
{
    auto wheel = Load(
        R"({ "loops": true, "ease": "Linear", "keys": [ { "Wheel": [0, 0, 0] }, { "time": 1, "Wheel": [360, 0, 0] } ] })");
    // The last key is a full turn away from the first, and the wheel rolls on to it instead of
    // turning back.
    EXPECT_NEAR(At(*wheel, "Wheel", 0.75f).X, 270, 0.01f);

    // The head follows the body a little later, also where the loop starts again.
    auto walk = Load(R"({ "loops": true, "length": 1, "ease": "Linear", "lag": { "Head": 0.1 }, "keys": [
        { "Body": [10, 0, 0], "Head": [10, 0, 0] }, { "time": 0.5, "Body": [-10, 0, 0], "Head": [-10, 0, 0] } ] })");
    // For 0.05, the moment 0.1 earlier lies in the round before, at 0.95. There the body is nine
    // tenths of the way from -10 to 10, at 8.
    for (float time : {0.05f, 0.3f, 0.55f, 0.95f})
        EXPECT_NEAR(At(*walk, "Head", time).X, At(*walk, "Body", time < 0.1f ? time + 0.9f : time - 0.1f).X, 0.01f)
            << time;

    auto stride = Load(R"({ "loops": true, "ease": "Linear", "secondHalf": "mirrored", "keys": [
        { "LegR": [30, 0, 0], "LegL": [-30, 0, 0], "Hips": [0, 8, 0], "call": "OnFootDownRight" },
        { "time": 0.4, "LegR": [-30, 0, 0], "LegL": [30, 0, 0] } ] })");
    // The keys cover the first half, 0.4 long, and the mirrored half doubles that. From 0.4 on,
    // LegL does what LegR did before: it goes from 30 to -30 and passes 0 at 0.6.
    EXPECT_NEAR(stride->Length, 0.8f, 0.0001f);
    EXPECT_NEAR(At(*stride, "LegL", 0.4f).X, 30, 0.01f);
    EXPECT_NEAR(At(*stride, "LegL", 0.6f).X, 0, 0.01f);
    EXPECT_NEAR(At(*stride, "Hips", 0.4f).Y, -8, 0.01f);
    ASSERT_EQ(stride->Events.size(), 2u);
    EXPECT_EQ(stride->Events[1].Method, "OnFootDownLeft");
    EXPECT_NEAR(stride->Events[1].Time, 0.4f, 0.0001f);
}

TEST_F(AnimationClipTest, MovementsOfOtherClipsAreAdded)
{
    Write(
        "Breath.clip",
        R"({ "loops": true, "length": 0.9, "ease": "Linear", "keys": [ { "Torso": [5, 0, 0] }, { "time": 0.45, "Torso": [9, 0, 0] } ] })");
    auto idle = Load(
        R"({ "loops": true, "length": 2, "add": [ { "clip": "Breath", "amount": 0.5 } ], "keys": [ { "Torso": [20, 0, 0] } ] })");
    // What is added is the distance from Breath's own first pose: nothing at the start and (9 - 5)
    // * 0.5 = 2 at the peak.
    EXPECT_NEAR(At(*idle, "Torso", 0).X, 20, 0.001f);
    EXPECT_NEAR(At(*idle, "Torso", 0.5f).X, 22, 0.001f); // the added clip is stretched so that it fits exactly twice
    // 2 / 0.9 is about 2.2, so two rounds of one second each fit, with peaks at 0.5 and 1.5.
    EXPECT_NEAR(At(*idle, "Torso", 1.5f).X, 22, 0.001f);
    EXPECT_NEAR(At(*idle, "Torso", 2).X, 20, 0.001f);
}

TEST_F(AnimationClipTest, AllOfTheGameLoad)
{
    size_t count = 0;
    for (const std::filesystem::path& folder : DataFolders())
        for (const char* kind : {"*.clip", "*.animator"})
            for (const std::string& file : Files::ListTree(folder.string(), kind))
            {
                std::string name = std::filesystem::path(file).lexically_relative(folder).replace_extension().string();
                if (file.ends_with(".clip"))
                    EXPECT_TRUE(App.Resources.Load<AnimationClip>(name)) << name;
                else
                    EXPECT_TRUE(App.Resources.Load<AnimatorController>(name)) << name;
                ++count;
            }
    // Without this check, the test would pass if no file were found.
    EXPECT_GT(count, 0u);
    // A controller can load and still report an error, for example for a missing clip.
    EXPECT_EQ(App.Errors, std::vector<std::string>());
}

TEST_F(AnimationClipTest, MistakesNameFileAndLine)
{
    Write("Book.poses", R"({ "bones": { "Torso": "Torso" }, "poses": { "Guard": {} } })");
    // The line breaks inside the texts decide which line must be named. For the bad "position"
    // just the place is checked, not the wording.
    const std::pair<const char*, const char*> cases[] = {
        {"{\n\"speed\": 2 }", ":2: a clip has no 'speed'"},
        {"{ \"use\": \"Book\",\n \"keys\": [\n { \"pose\": \"Gaurd\" } ] }", ":3: there is no pose 'Gaurd'"},
        {"{ \"use\": \"Book\",\n \"keys\": [ { \"Arm\": [0, 0, 0] } ] }", ":2: there is no bone 'Arm'"},
        {"{ \"keys\": [ { \"time\": 1 },\n { \"time\": 0.5 } ] }", ":2: this key is earlier than the one above it"},
        {"{ \"keys\": [ {},\n {} ] }", ":2: a key needs its \"time\""},
        {"{ \"ease\": \"Wobbly\" }", ":1: there is no ease 'Wobbly'"},
        {"{ \"keys\": [ { \"A\": { \"position\": \"up\" } } ] }", ":1: "},
        {"{ \"keys\": [ { \"A\": { \"size\": 1 } } ] }", ":1: a bone has no 'size'"},
        {"{ \"clip\": \"Nowhere\" }", ":1: there is no usable clip 'Nowhere'"},
    };
    int count = 0;
    for (const auto& [text, error] : cases)
    {
        // The name is part of what is searched for, such as "bad3.clip:2:", so an error left by an
        // earlier case cannot pass for this one.
        std::string name = "bad" + std::to_string(++count);
        Write(name + ".clip", text);
        EXPECT_FALSE(App.Resources.Load<AnimationClip>(name));
        ASSERT_FALSE(App.Errors.empty()) << text;
        EXPECT_NE(App.Errors.back().find(name + ".clip" + error), std::string::npos) << App.Errors.back();
    }
}

} // namespace tarnwick
