/*
 * Drives an Animator on a small tree of objects and checks poses, states, events and error
 * messages. The constructor writes a controller, loads it and gives it to the Animator on Body. A
 * test then sets parameters or calls Play(), lets App.Frames() pass time at 60 ticks per second,
 * and reads the result from the arm's angles or the name of the state. Hearer, on the same object,
 * notes the events that clips raise and can run a handler in the middle of one, which is how
 * changes during an update are tried out.
 */
#include "engine/animation/Animator.h"
#include "engine/ui/Rectangle.h"
#include "tests/engine/animation/AnimationFixture.h"

namespace tarnwick
{

namespace
{
class Hearer : public Component
{
public:
    std::string Heard;
    std::function<void()> Handler;
    float Level = 1;
    // Clips reach these members by name: "Hearer.Level" sets the field, and "call" finds the
    // methods marked with ClipsMayCall().
    static void Describe(TypeOf<Hearer>& type)
    {
        type.Field("Level", &Hearer::Level);
        type.Method("First", &Hearer::First).ClipsMayCall();
        type.Method("Second", &Hearer::Second).ClipsMayCall();
        type.Method("Counted", &Hearer::Counted).ClipsMayCall();
        type.Method("Secret", &Hearer::First);
    }
    // Notes the event before running the handler, so that it is on record whatever the handler
    // then does to this object.
    void First()
    {
        Heard += "1";
        if (Handler)
            Handler();
    }
    void Second() { Heard += "2"; }
    void Counted(int count) { Heard += "<" + std::to_string(count) + ">"; }
};
} // namespace

class AnimatorTest : public AnimationFixture
{
protected:
    AnimatorTest()
    {
        App.Types.Add<Hearer>();
        // Strike serves as a ruler: its arm goes evenly from 0 to 100 in one second, so ArmX() is
        // the progress in percent. The keys at 0.5 do not name the arm and leave that line
        // straight. Its last event lies exactly on the end, where "then" leads to Idle_Sword. Run
        // moves just the leg, which shows what becomes of an arm that a state does not mention.
        Write("Robot.animator", R"({
            "parameters": { "IsRunning": false, "AttackSpeed": 1.0, "Lean": 0.0, "Variants": 3 },
            "default": "Idle",
            "to": { "Fall": "Lean > 5" },
            "states": {
                "Idle": { "default": "Idle_Sword", "to": { "Run": { "when": "IsRunning", "fade": 0.1 } }, "states": {
                    "Idle_Bow": { "clip": { "keys": [ { "Arm": [1, 0, 0] } ] } },
                    "Idle_Sword": { "clip": { "loops": true, "length": 1, "keys": [ { "Arm": [10, 0, 0] } ] } } } },
                "Run": { "to": { "Idle": "!IsRunning" }, "clip": { "loops": true, "length": 0.5, "ease": "Linear",
                    "keys": [ { "Leg": [20, 0, 0], "call": "First" }, { "time": 0.25, "Leg": [-20, 0, 0], "call": "Second" } ] } },
                "Strike": { "then": "Idle_Sword", "speedBy": "AttackSpeed", "clip": { "ease": "Linear", "keys": [
                    { "Arm": [0, 0, 0], "call": { "Counted": 7 } }, { "time": 0.5, "call": "First" }, { "time": 0.5, "call": "Second" },
                    { "time": 1, "Arm": [100, 0, 0], "call": "Second" } ] } },
                "Blend": { "blend": "Lean", "clips": { "Straight": 0, "Bent": 1 } },
                "Fall": { "clip": { "length": 1, "keys": [ { "Arm/Hand": { "position": [0, 0, 3], "scale": 2 }, "Lamp": false, ".": { "Hearer.Level": 4 } } ] } }
            },
            "layers": { "Face": { "states": { "Nothing": { "clip": "" }, "Wink": { "clip": { "keys": [ { "Arm": [0, 70, 0] } ] } } } } }
        })");
        Write("Straight.clip", R"({ "keys": [ { "Arm": [0, 0, 0] } ] })");
        Write("Bent.clip", R"({ "keys": [ { "Arm": [0, 0, 80] } ] })");
        // Takes over Robot and changes its default; null removes an entry. The transition to Fall
        // has to go together with the state, as it would otherwise lead to a state that is not
        // there.
        Write(
            "Axe.animator",
            R"({ "like": "Robot", "states": { "Idle": { "default": "Idle_Bow" }, "Fall": null } , "to": { "Fall": null } })");
        Body = &App.World.Create("Body");
        Arm = &App.World.Create("Arm", Body);
        Hand = &App.World.Create("Hand", Arm);
        Leg = &App.World.Create("Leg", Body);
        Lamp = &App.World.Create("Lamp", Body);
        // No base layer clip sets this Y angle to 5, so a later look at it tells whether the arm
        // got its original pose back.
        Arm->SetLocalEuler({0, 5, 0});
        Hears = &Body->Add<Hearer>();
        Animated = &Body->Add<Animator>();
        Animated->Rate = AnimatorRate::Tick;
        Animated->Controller = App.Resources.Load<AnimatorController>("Robot");
        EXPECT_TRUE(Animated->Controller) << App.Errors.back();
    }
    // Empties the record as it returns it, so each check sees just the events since the last one.
    std::string Heard() { return std::exchange(Hears->Heard, {}); }
    float ArmX() const { return DeltaAngle(0, Arm->LocalEuler().X); }

    Object *Body, *Arm, *Hand, *Leg, *Lamp;
    Hearer* Hears;
    Animator* Animated;
};

// Even with Softness at 1, one frame is enough to reach the pose, in the object and in what is
// drawn: there is no earlier pose to come from.
TEST_F(AnimatorTest, NothingLeadsToTheFirstPose)
{
    Animated->Softness = 1;
    Animated->Play("Idle_Bow");
    App.Frames();
    EXPECT_NEAR(ArmX(), 1, 0.01f);
    EXPECT_NEAR(DeltaAngle(0, Arm->Drawn().Rotation().Euler().X), 1, 0.01f);
}

TEST_F(AnimatorTest, StatesAreNamedPlayedAndLeft)
{
    EXPECT_EQ(Animated->State(), "Base Layer.Idle.Idle_Sword");
    EXPECT_TRUE(Animated->IsIn("Base Layer.Idle.Idle_Sword"));
    EXPECT_TRUE(Animated->IsIn("Idle_Sword"));
    EXPECT_FALSE(Animated->IsIn("Sword"));
    EXPECT_EQ(Animated->Int("Variants"), 3);
    App.Frames();
    EXPECT_NEAR(ArmX(), 10, 0.01f);

    Animated->SetFloat("AttackSpeed", 2);
    // Starts at a quarter. 15 ticks are 0.25 s, at double speed 0.5 s of the clip, which leads to
    // 0.75.
    Animated->Play("Strike", 0.25f);
    App.Frames(15); // half a second's worth at double speed
    EXPECT_NEAR(ArmX(), 75, 0.5f);
    EXPECT_NEAR(Animated->Progress(), 0.75f, 0.01f);
    Animated->Speed = 0;
    App.Frames(60);
    EXPECT_NEAR(ArmX(), 75, 0.5f);
    Animated->Speed = 1;
    // The last quarter takes 0.125 s at double speed, or 7.5 ticks, so after 10 the state has been
    // left.
    App.Frames(10);
    EXPECT_EQ(Animated->State(), "Base Layer.Idle.Idle_Sword");

    Animated->Play("Strike", 1.5f); // past its end
    App.Frames(2);
    EXPECT_TRUE(Animated->IsIn("Idle_Sword"));
    // Asking twice for an unknown state changes nothing and gives one error, not one per call.
    Animated->Play("Dance");
    Animated->Play("Dance");
    EXPECT_TRUE(Animated->IsIn("Idle_Sword"));
    ASSERT_EQ(App.Errors.size(), 1u);
    EXPECT_NE(App.Errors[0].find("has no state 'Dance'"), std::string::npos);
}

TEST_F(AnimatorTest, ALoopOfWholeTicksIsLeftAtTheEndOfItsFirstRound)
{
    // Many of these lengths, such as 7 / 60, have no exact decimal form and are written rounded to
    // six places. The loop must still be there one tick before its end and gone one tick after it.
    // If rounding hid the end of the first round, the state would stay for a second one; even with
    // 2 ticks that would last until tick 4, while the check comes after 3.
    for (int ticks = 2; ticks <= 60; ++ticks)
    {
        const std::string name = "Loop" + std::to_string(ticks);
        Write(name + ".animator", R"({ "default": "Loop", "states": { "Rest": { "clip": "Bent" },
            "Loop": { "to": { "Rest": { "at": 1 } }, "clip": { "loops": true, "keys": [ { "Arm": [0, 0, 0] } ], "length": )" +
                                      std::to_string(ticks / 60.0) + " } } } }");
        Animated->Controller = App.Resources.Load<AnimatorController>(name);
        App.Frames(ticks - 1);
        EXPECT_TRUE(Animated->IsIn("Loop")) << ticks;
        App.Frames(2);
        EXPECT_TRUE(Animated->IsIn("Rest")) << ticks;
    }
}

TEST_F(AnimatorTest, TransitionsFollowParametersAndFade)
{
    Animated->SetBool("IsRunning", true);
    // The fade of 0.1 s takes 6 ticks. After 3 the new state already counts as the current one,
    // while the arm is still on its way from 10 to 0.
    App.Frames(3);
    EXPECT_EQ(Animated->State(), "Base Layer.Run");
    EXPECT_GT(ArmX(), 0.5f);
    EXPECT_LT(ArmX(), 9.5f);
    App.Frames(6);
    EXPECT_NEAR(ArmX(), 0, 0.01f); // Run does not move the arm, so it returns to its original pose
    EXPECT_NEAR(Arm->LocalEuler().Y, 5, 0.01f);
    Arm->SetLocalEuler({44, 0, 0}); // and others can move it
    App.Frames(3);
    EXPECT_NEAR(ArmX(), 44, 0.01f);
    Animated->SetBool("IsRunning", false);
    App.Frames();
    EXPECT_TRUE(Animated->IsIn("Idle_Sword"));

    // A fade must finish even if it is requested in every tick.
    for (int i = 0; i < 40; ++i)
        Animated->CrossFade("Strike", 0.2f), App.Frames();
    // This fade also takes 6 ticks: after 3 the state has changed, and after 8 the pose is
    // reached.
    Animated->CrossFade("Idle_Bow", 0.1f);
    App.Frames(3);
    EXPECT_TRUE(Animated->IsIn("Idle_Bow"));
    App.Frames(5);
    EXPECT_NEAR(ArmX(), 1, 0.01f);

    Animated->Play("Blend");
    Animated->SetFloat("Lean", 0.25f);
    App.Frames();
    // Lean at 0.25 lies a quarter of the way from Straight to Bent, so Z should be near 80 * 0.25
    // = 20.
    EXPECT_GT(Arm->LocalEuler().Z, 10);
    EXPECT_LT(Arm->LocalEuler().Z, 30);
    // The arguments are the starting point and the layer; layer 1 is Face. State() goes on naming
    // the state of the base layer.
    Animated->Play("Wink", 0, 1);
    App.Frames();
    EXPECT_NEAR(Arm->LocalEuler().Y, 70, 0.01f); // this layer is on top
    EXPECT_EQ(Animated->State(), "Base Layer.Blend");
    Animated->SetFloat("Lean", 6); // this transition applies in every state
    App.Frames();
    EXPECT_TRUE(Animated->IsIn("Fall"));
}

TEST_F(AnimatorTest, EveryEventIsRaisedInOrder)
{
    Animated->Play("Strike");
    App.Frames(29);
    EXPECT_EQ(Heard(), "<7>");
    // The pose of a step is applied after its events.
    float during = 0;
    Hears->Handler = [&] { during = ArmX(); };
    // 29 ticks end at 0.483 s, just before the events at 0.5, and three more end at 0.533. Events
    // at the same time come in the order in which they are written.
    App.Frames(3);
    EXPECT_EQ(Heard(), "12");
    EXPECT_NEAR(during, 50, 2);
    EXPECT_LT(during, ArmX());
    // After 64 ticks the clip is over, and the event on its very end has been raised as well.
    App.Frames(32);
    EXPECT_EQ(Heard(), "2");
    Animated->Play("Strike", 0.6f); // starts late, so earlier events are skipped
    App.Frames(30);
    EXPECT_EQ(Heard(), "2");

    // A long frame spans several loops.
    Animated->Rate = AnimatorRate::Frame;
    Hears->Handler = {};
    Animated->Play("Run");
    // Without this, the transition "!IsRunning" would lead out of Run. Its rounds last 0.5 s, with
    // First at 0 and Second at 0.25, so 1.2 s contain First at 0, 0.5 and 1 and Second at 0.25 and
    // 0.75.
    Animated->SetBool("IsRunning", true);
    App.Time.Step = 0.5f; // allows a frame to be that long
    App.Time.FixedFrame = 1.2f;
    App.Frame(1.2);
    EXPECT_EQ(Heard(), "12121");
}

TEST_F(AnimatorTest, WhatAnEventSwitchesOnIsFirstDrawnInItsOwnFirstPose)
{
    Write("Panel.animator", R"({ "states": { "Intro": { "clip": { "keys": [ { "Arm": [50, 0, 0] } ] } } } })");
    // The panel wakes in the middle of another Animator's update. Whichever clock it follows, its
    // part must stand at 50 as soon as RunUntil() sees it active, or it could be seen for a moment
    // in the pose it was built in.
    for (const AnimatorRate rate : {AnimatorRate::Tick, AnimatorRate::Frame, AnimatorRate::Unscaled})
    {
        Object& panel = App.World.Create("Panel");
        panel.SetActive(false);
        Object& part = App.World.Create("Arm", &panel);
        Animator& own = panel.Add<Animator>();
        own.Rate = rate;
        own.Controller = App.Resources.Load<AnimatorController>("Panel");
        Animated->Rate = AnimatorRate::Frame;
        Hears->Handler = [&] { panel.SetActive(true); };
        Animated->Play("Strike", 0.45f);
        ASSERT_TRUE(App.RunUntil([&] { return panel.IsActive(); }, 1));
        EXPECT_NEAR(part.LocalEuler().X, 50, 0.01f) << static_cast<int>(rate);
    }
}

TEST_F(AnimatorTest, TheLastEventComesOnceAtAnySpeed)
{
    // The uneven speeds make the steps meet the end of Strike at many different offsets. The event
    // there must neither be lost when the state is left nor come twice. The slowest run needs 0.2
    // / 0.7 = 0.29 s, about 17 ticks, so 20 are enough.
    for (float speed = 0.7f; speed < 3; speed += 0.037f)
    {
        Animated->SetFloat("AttackSpeed", speed);
        Animated->Play("Strike", 0.8f);
        App.Frames(20);
        ASSERT_EQ(Heard(), "2") << speed;
    }
}

TEST_F(AnimatorTest, HandlersMayChangeEverything)
{
    auto axe = App.Resources.Load<AnimatorController>("Axe");
    ASSERT_TRUE(axe) << App.Errors.back();
    // At this speed a tick covers 0.025 s of the clip, so the first one goes from 0.49 to 0.515
    // and passes First and Second together. The handler thus runs while Second is still waiting.
    Animated->SetFloat("AttackSpeed", 1.5f);
    Hears->Handler = [&] { Animated->Controller = axe; };
    Animated->Play("Strike", 0.49f);
    App.Frames(2);
    EXPECT_EQ(Heard(), "12"); // events that the old controller had already passed still arrive
    EXPECT_EQ(Animated->State(), "Base Layer.Idle.Idle_Bow");
    EXPECT_EQ(Animated->Float("AttackSpeed"), 1.5f);
    EXPECT_NEAR(ArmX(), 1, 0.01f); // and the new pose is visible at once

    Hears->Handler = [&] { Animated->Play("Blend"); };
    Animated->Play("Strike", 0.49f);
    App.Frames(2);
    EXPECT_EQ(Heard(), "12");
    EXPECT_TRUE(Animated->IsIn("Blend"));

    // Switching the object off, unlike a new controller or state, drops the event that is still
    // waiting.
    Hears->Handler = [&] { Body->SetActive(false); };
    Animated->Play("Strike", 0.49f);
    App.Frames(2);
    EXPECT_EQ(Heard(), "1");
    Hears->Handler = [&] { Body->DestroyNow(); };
    Body->SetActive(true);
    EXPECT_EQ(Animated->State(), "Base Layer.Idle.Idle_Bow"); // active again: from the start
    Animated->Play("Strike", 0.49f);
    // The handler destroys Body with its components, so Hears and Animated must not be used after
    // the frames below; the Ref can still be asked.
    Ref<Object> body = *Body;
    App.Frames(2);
    EXPECT_FALSE(body);
    EXPECT_TRUE(App.Errors.empty());
}

TEST_F(AnimatorTest, ClipsMoveScaleAndSwitchAndPutBack)
{
    Animated->Play("Fall");
    App.Frames();
    EXPECT_EQ(Hand->LocalPosition(), Vector3(0, 0, 3));
    EXPECT_EQ(Hand->LocalScale(), Vector3(2, 2, 2));
    EXPECT_FALSE(Lamp->IsActive());
    EXPECT_EQ(Hears->Level, 4);
    Animated->SetEnabled(false); // keeps the pose
    App.Frames(3);
    EXPECT_EQ(Hand->LocalPosition(), Vector3(0, 0, 3));
    Animated->SetEnabled(true);

    // A hand that is cut off stays where it falls; a new one is found.
    Hand->SetParent(nullptr, Keep::LocalPose);
    App.Frames();
    // The new hand has the same path, Arm/Hand, so from now on clips move it and leave the old one
    // alone.
    Object& spare = App.World.Create("Hand", Arm);
    Animated->Play("Idle_Sword");
    App.Frames();
    EXPECT_EQ(Hand->LocalPosition(), Vector3(0, 0, 3));
    EXPECT_EQ(spare.LocalPosition(), Vector3());
    EXPECT_TRUE(Lamp->IsActive());
    // Leaving Fall gives back the values from before it, for switches and component fields as well
    // as for poses.
    EXPECT_EQ(Hears->Level, 1);
    Animated->Play("Fall");
    App.Frames();
    EXPECT_EQ(spare.LocalPosition(), Vector3(0, 0, 3));
    // Changing the controller while Fall is playing has to put back what it moved, too.
    Animated->Controller = App.Resources.Load<AnimatorController>("Axe"); // this controller does not have that state
    App.Frames();
    EXPECT_EQ(spare.LocalPosition(), Vector3());
}

TEST_F(AnimatorTest, PanelsSlideToTheirPlace)
{
    Write("Panel.animator", R"({ "states": { "Intro": { "clip": { "ease": "Linear", "keys": [
        { ".": { "+Rectangle.Position": [0, -200], "Rectangle.Alpha": 0 } },
        { "time": 1, ".": { "+Rectangle.Position": [0, 0], "Rectangle.Alpha": 1 } } ] } } } })");
    Object& panel = App.World.Create("Panel");
    Rectangle& rectangle = panel.Add<Rectangle>();
    rectangle.SetAnchoredPosition({30, 40});
    panel.Add<Animator>().Controller = App.Resources.Load<AnimatorController>("Panel");
    App.Frames(30);
    // The plus sign adds to the panel's own position, so halfway Y is 40 - 100 = -60. Alpha has no
    // plus and is simply set. With an offset of 0 in the last key, the panel ends exactly where it
    // was placed.
    EXPECT_NEAR(rectangle.AnchoredPosition().Y, -60, 0.1f);
    EXPECT_NEAR(rectangle.Alpha, 0.5f, 0.01f);
    App.Frames(31);
    EXPECT_EQ(rectangle.AnchoredPosition(), Vector2(30, 40));
    EXPECT_TRUE(App.Errors.empty());
}

TEST_F(AnimatorTest, RatesFollowTheirClocks)
{
    Animated->Play("Strike");
    Object& panel = App.World.Create("Panel");
    App.World.Create("Arm", &panel);
    panel.Add<Hearer>();
    Animator& menu = panel.Add<Animator>();
    menu.Rate = AnimatorRate::Unscaled;
    // Both share one controller, yet each Animator keeps its own state and progress.
    menu.Controller = Animated->Controller;
    menu.Play("Strike");
    App.Time.Scale = 0;
    App.Frames(15);
    EXPECT_NEAR(ArmX(), 0, 0.01f); // shows the first pose, though no tick has run yet
    // The menu ignores the scale of 0: 15 frames are 0.25 s, a quarter of the way to 100. The body
    // starts moving later, at half speed, and needs 30 frames for the same.
    EXPECT_NEAR(panel.Child(0).LocalEuler().X, 25, 0.5f);
    App.Time.Scale = 0.5f;
    App.Frames(30);
    EXPECT_NEAR(ArmX(), 25, 2);
}

TEST_F(AnimatorTest, MistakesNameFileAndLine)
{
    const std::pair<const char*, const char*> cases[] = {
        {"{ \"states\": {\n \"A\": { \"clip\": \"\", \"then\": \"B\" } } }", "Bad.animator:2: there is no state 'B'"},
        {"{ \"states\": {\n\n \"A\": { \"clip\": \"\", \"to\": { \"A\": \"Flies\" } } } }",
         "Bad.animator:3: there is no parameter 'Flies'"},
        {"{ \"parameters\": { \"X\": 0 }, \"states\": { \"A\": { \"clip\": \"\", \"to\": { \"A\": \"X about 5\" } } } "
         "}",
         "is not a condition"},
        {"{ \"like\": \"Robot\",\n \"states\": { \"Run\": { \"clip\": {\n \"kyes\": [] } } } }",
         "Bad.animator:3: a clip has no 'kyes'"},
        {"{ \"like\": \"Robot\", \"states\": { \"Fall\": null } }", "Robot.animator:4: there is no state 'Fall'"},
    };
    for (const auto& [text, error] : cases)
    {
        // A new App for each case starts with no errors and nothing loaded, although the file is
        // called Bad.animator each time.
        TestApp other;
        // Before "::" a name is looked up as a type or namespace only, so this App is the class
        // and not the fixture's member.
        App::Entered here(other);
        other.Resources.Folders = App.Resources.Folders;
        Write("Bad.animator", text);
        EXPECT_FALSE(other.Resources.Load<AnimatorController>("Bad"));
        ASSERT_FALSE(other.Errors.empty()) << text;
        EXPECT_NE(other.Errors.back().find(error), std::string::npos) << other.Errors.back();
    }
    // A missing clip affects only its own state.
    Write("Some.animator", R"({ "states": { "A": "Nowhere", "B": { "then": "A", "clip": "Bent" } } })");
    auto some = App.Resources.Load<AnimatorController>("Some");
    ASSERT_TRUE(some);
    EXPECT_NE(App.Errors.back().find("Some.animator:1: there is no clip 'Nowhere'"), std::string::npos);
    ASSERT_EQ(some->Clips.size(), 1u);
    // The clip that is left is Bent. Its one key is at 0, yet it lasts one tick, not zero seconds.
    EXPECT_EQ(some->Clips[0].Played->Length, 1.0f / 60);
}

} // namespace tarnwick
