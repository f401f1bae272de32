/*
 * Tests the world through whole App frames: callbacks, look-ups, poses, clocks, routines,
 * templates, scenes, signals and calls bound by name. Most tests build objects or write small data
 * files, step a few frames of 1/60 second, and then compare the diary, the gathered errors or the
 * state of objects. Order matters throughout, since reading the diary empties it and destruction,
 * starts and scene changes take effect in a later frame. The tests of FramePace and of separate
 * Apps do without the fixture's App. Types used by one test are declared inside it, and are
 * registered with the App where data files must find them by name.
 */
#include "engine/world/FramePace.h"
#include "tests/engine/world/WorldFixture.h"
#include <malloc.h>

namespace tarnwick
{

TEST_F(WorldTest, CallbacksComeInTheirOrder)
{
    Object& source = app().World.CreateTemplate("Robot");
    source.Add<Witness>().Mark = "a";
    Object& arm = app().World.Create("Arm", &source);
    arm.Add<Witness>().Mark = "b";
    source.Find<Witness>()->Friend = arm;
    source.Find<Witness>()->Twin = arm.Find<Witness>();
    source.Find<Witness>()->Others = {source, arm};
    EXPECT_EQ(diary(), ""); // components in templates do not run

    // Takes a component and returns its counterpart in the copied tree. References that pointed
    // into the source tree must point into the copy, which the next checks confirm for a child,
    // for the object itself and for a component.
    Witness& copy = app().World.Instantiate(*source.Find<Witness>(), Placement({1, 2, 3}));
    EXPECT_EQ(diary(), "a+ b+ aon bon ");
    EXPECT_EQ(copy.Friend.Get(), &copy.Self().Child(0));
    EXPECT_EQ(copy.Others[0].Get(), &copy.Self());
    // The arm has no offset of its own, so it stands exactly where the copied root was placed.
    EXPECT_EQ(copy.Twin->Self().Position(), Vector3(1, 2, 3));
    // Created last but started first, because Manager describes itself with StartStage(0). The
    // second frame shows that nothing starts twice.
    app().World.Create("Boss").Add<Manager>();
    frames(2);
    EXPECT_EQ(diary(), "manager astart bstart ");

    copy.Self().SetActive(false);
    copy.Self().SetActive(true);
    EXPECT_EQ(diary(), "aoff boff aon bon ");
    // Destroy only marks the object. The callbacks run at the end of the next frame, so the diary
    // is still empty here and a reference can still be taken.
    copy.Self().Destroy();
    EXPECT_TRUE(copy.IsDoomed());
    EXPECT_EQ(diary(), "");
    Ref<Witness> kept = copy;
    frames(1);
    EXPECT_EQ(diary(), "aoff boff a- b- ");
    EXPECT_FALSE(kept);
    EXPECT_THROW(kept->Pitch(), MissingReference);
    EXPECT_TRUE(kept == Ref<Witness>(kept)); // it still works as a key
}

// Counts the owners of two shared values to see when components are really freed. A count of 1
// means that only the local variable is left.
TEST_F(WorldTest, TheMemoryOfALargeTreeIsFreedOverSeveralFramesButBeforeAnythingElseEnds)
{
    struct Part : Component
    {
        std::shared_ptr<int> Held;
    };
    const auto active = std::make_shared<int>(), neverActive = std::make_shared<int>();
    const auto destroyLevel = [&]
    {
        Object& level = app().World.Create("Level");
        Object& hidden = app().World.Create("Hidden", &level);
        hidden.SetActive(false);
        for (int i = 0; i < 10000; ++i)
        {
            app().World.Create("Part", &level).Add<Part>().Held = active;
            // All 10000 of these sit on one object that was never active, while the others each
            // have an object of their own in the active part of the tree.
            hidden.Add<Part>().Held = neverActive;
        }
        level.Destroy();
        frames(1);
        // One frame is not enough to free the 10000 active parts, so some still hold the value.
        // Those that were never active are gone by now.
        EXPECT_GT(active.use_count(), 1);
        EXPECT_EQ(neverActive.use_count(), 1);
    };
    destroyLevel();
    frames(10);
    EXPECT_EQ(active.use_count(), 1);
    destroyLevel();
    // Clear has to finish the pending work at once, as no frame runs between it and the check.
    app().World.Clear();
    EXPECT_EQ(active.use_count(), 1);
}

TEST_F(WorldTest, WhatWasNeverActiveIsCreatedAtItsFirstActivation)
{
    Object& box = app().World.Create("Box");
    box.SetActive(false);
    box.Add<Witness>().Mark = "x";
    frames(1);
    EXPECT_EQ(diary(), "");
    // Switching on and off between two frames creates, enables and disables at once, but OnStarted
    // waits for a frame that finds the component active.
    box.SetActive(true);
    box.SetActive(false);
    frames(1);
    EXPECT_EQ(diary(), "x+ xon xoff ");
    // The second activation enables without creating again, and now the start that was still due
    // takes place.
    box.SetActive(true);
    frames(1);
    EXPECT_EQ(diary(), "xon xstart ");
}

TEST_F(WorldTest, LookUpsFindClassesAndInterfaces)
{
    Object& root = app().World.Create("Root");
    Object& off = app().World.Create("Off", &root);
    off.SetActive(false);
    off.Add<Witness>();
    Object& deep = app().World.Create("Deep", &app().World.Create("Middle", &root));
    Witness& witness = deep.Add<Witness>();
    // The search skips Off because it is inactive, and finds the component by an interface that is
    // not itself a Component.
    EXPECT_EQ(root.FindBelow<Voiced>(), static_cast<Voiced*>(&witness));
    // With Look::Everywhere inactive objects count too, and Off comes before Middle among the
    // children.
    EXPECT_EQ(root.FindBelow<Witness>(Look::Everywhere), off.Find<Witness>());
    EXPECT_EQ(deep.FindAbove<Counter>(), nullptr);
    // A failed Find gives something that compares equal to nullptr but throws when it is used,
    // rather than crashing.
    EXPECT_THROW(deep.Find<Counter>()->Frames++, MissingReference);
    EXPECT_EQ(app().World.All<Component>(Look::Everywhere).size(), 2u);
    EXPECT_EQ(root.ChildNamed("Middle/Deep"), &deep);
    // Two steps up from Deep lead over Middle to Root. Four steps go past the top and give null.
    EXPECT_EQ(deep.Ancestor(2), &root);
    EXPECT_EQ(deep.Ancestor(4), nullptr);
    // The children leave the tree and the look-ups at once, although their components stay enabled
    // until the frame ends.
    root.DestroyChildren();
    EXPECT_EQ(root.ChildCount(), 0);
    EXPECT_EQ(app().World.First<Witness>(), nullptr);
    EXPECT_TRUE(witness.IsActiveAndEnabled()); // until the end of the frame
    frames(1);
    EXPECT_EQ(app().World.ObjectCount(), 1u);
}

TEST_F(WorldTest, PosesFollowTheTree)
{
    Object& body = app().World.Create("Body");
    Object& arm = app().World.Create("Arm", &body);
    arm.SetLocalPosition({1, 0, 0});
    body.SetPose({0, 5, 0}, Quaternion::FromEuler({0, 90, 0}));
    body.SetLocalScale({2, 2, 2});
    // The arm's offset (1, 0, 0) is doubled to (2, 0, 0), turned by 90 degrees about y to (0, 0,
    // -2), and moved by (0, 5, 0).
    EXPECT_LT(Distance(arm.Position(), {0, 5, -2}), 0.0001f);
    Vector3 before = arm.Position();
    // Leaving the parent keeps the place in the world, so the scale of 2 that came from the body
    // becomes the arm's own.
    arm.SetParent(nullptr);
    EXPECT_LT(Distance(arm.Position(), before), 0.0001f);
    EXPECT_LT(Distance(arm.LocalScale(), {2, 2, 2}), 0.0001f);
    arm.SetLocalEuler({-10, 370, 0});
    EXPECT_EQ(arm.LocalEuler(), Vector3(-10, 370, 0)); // the angles are kept as written
    // An object cannot be its own parent: the call is refused with one logged error instead of
    // making a loop in the tree.
    body.SetParent(&body);
    EXPECT_EQ(Errors.size(), 1u);
}

TEST_F(WorldTest, SizesHoldThroughTurnsAndNewParents)
{
    Object& beam = app().World.Create("Beam");
    beam.SetLocalScale({1, 1, 10});
    Object& flag = app().World.Create("Flag", &beam);
    flag.SetLocalEuler({0, 90, 0}); // its x axis points along the beam
    // The beam is stretched tenfold along z. The flag's x axis lies along that direction after the
    // turn, so the stretch appears in x.
    EXPECT_LT(Distance(flag.WorldScale(), {10, 1, 1}), 0.001f);
    Vector3 corner = flag.PointToWorld({1, 1, 1});
    // First detaches the flag and then attaches it again. The corner must stay put both times,
    // which needs the uneven scale converted in each direction.
    for (Object* parent : {static_cast<Object*>(nullptr), &beam})
    {
        flag.SetParent(parent);
        EXPECT_LT(Distance(flag.PointToWorld({1, 1, 1}), corner), 0.001f);
    }

    Object& saw = app().World.Create("Saw");
    // This makes 216000 small turns, an hour at 60 per second. Rounding errors would add up over
    // them unless the rotation is kept at unit length.
    for (int tick = 0; tick < 60 * 3600; ++tick)
        saw.Turn(11, {1, 2, 3});
    EXPECT_NEAR(Dot(saw.Rotation(), saw.Rotation()), 1, 0.00001f);
}

// An exception from one component is logged with the type and method it came from, and must not
// keep other components from their frames and ticks.
TEST_F(WorldTest, AFailingComponentCostsOneLineAFrame)
{
    app().World.Create("Bad").Add<Failing>();
    Counter& good = app().World.Create("Good").Add<Counter>();
    std::string trace;
    app().Log.Subscribe([&](const LogEntry& entry) { trace = entry.Trace; });
    frames(5);
    EXPECT_EQ(Errors.size(), 5u);
    EXPECT_EQ(trace, "Failing.OnFrame");
    EXPECT_EQ(good.Frames, 5);
    EXPECT_EQ(good.Ticks, 5);
}

TEST_F(WorldTest, ClocksAndTicks)
{
    Counter& counter = app().World.Create("Counter").Add<Counter>();
    // At a tenth of the speed, 60 frames of 1/60 second make 0.1 seconds of game time, which is 6
    // ticks.
    app().Time.Scale = 0.1f;
    frames(60);
    EXPECT_EQ(counter.Ticks, 6);
    app().Time.Scale = 0;
    frames(10);
    EXPECT_EQ(counter.Ticks, 6);
    EXPECT_EQ(app().Time.Delta, 0);
    app().Time.Scale = 1;
    double before = app().Time.Now;
    // A frame of a whole second owes 60 ticks but runs only 3, from 6 to 9. The game clock moves
    // on by a few ticks' worth and the rest is dropped.
    app().Frame(1); // too long to catch up with
    EXPECT_EQ(counter.Ticks, 9);
    EXPECT_LT(app().Time.Now - before, 0.07);
    app().Frame(4.0 / 60); // slightly less than four ticks
    EXPECT_EQ(counter.Ticks, 12);

    int framesSoFar = counter.Frames;
    // Ends OnFrame for this component but leaves its ticks. Disabling and enabling it again does
    // not bring the frame steps back, while two more ticks take the count from 12 to 14.
    counter.EndFrameSteps();
    counter.SetEnabled(false);
    counter.SetEnabled(true);
    frames(2);
    EXPECT_EQ(counter.Frames, framesSoFar);
    EXPECT_EQ(counter.Ticks, 14);
}

// Simulates a frame loop without an App, in which drawing takes 0.1 seconds and each tick a given
// time. Ticks lengthen the next frame, which then owes more ticks. At 0.004 seconds a tick this
// settles near 8 ticks a frame, as 6 / (1 - 60 * 0.004) is about 7.9. At 0.05 it would grow
// without end, so MostTicks has to limit it.
TEST_F(WorldTest, AMatchCatchesUpAfterLongFramesUnlessTheTicksAreWhatTakesLong)
{
    constexpr double step = 1.0 / 60, drawing = 0.1;
    for (const double tick : {0.001, 0.004, 0.007, 0.012, 0.05})
    {
        FramePace pace;
        pace.KeepsUp = true;
        double frame = drawing, played = 0, passed = 0, owed = 0;
        for (int i = 0; i < 300; ++i)
        {
            owed += frame / step;
            const int ticks = std::min(static_cast<int>(owed), pace.MostTicks(frame));
            // Carries over at most one tick, so time that could not be caught up with is given up
            // and does not pile up as debt.
            owed = std::min(owed - ticks, 1.0);
            pace.NoteTicks(ticks, ticks * tick);
            // Leaves out the first 100 frames, in which the pace is still settling.
            if (i >= 100)
                played += ticks * step, passed += frame;
            frame = drawing + ticks * tick;
            // The number of ticks in the first frame was chosen before any cost had been noted, so
            // the limit is not expected to hold there.
            if (i > 0)
            {
                ASSERT_LE(frame, 3 * drawing) << tick;
            }
        }
        // Only cheap ticks must keep the game at 90 percent of real time or better. Dearer ones
        // may slow it down, as long as frames stay within the limit above.
        if (tick < 0.005)
        {
            EXPECT_GT(played / passed, 0.9) << tick;
        }
    }
}

TEST_F(WorldTest, RealTimeNeitherJumpsNorStandsWhenFramesGetAFixedLength)
{
    Clocks& time = app().Time;
    app().Frame(1000); // after a freeze, frame times do not measure real time
    double before = time.RealNow();
    EXPECT_LT(before, 100);
    // Switching to a fixed length must go on from the present time. After that, 20 frames of 0.1
    // seconds add 2 seconds, whatever length is passed to Frame.
    time.FixedFrame = 0.1f;
    EXPECT_NEAR(time.RealNow(), before, 1);
    frames(20);
    EXPECT_NEAR(time.RealNow(), before + 2, 1);
    // Switching back must not drop the 2 seconds that the fixed frames added, neither at once nor
    // in the next frame.
    time.FixedFrame = 0;
    EXPECT_NEAR(time.RealNow(), before + 2, 1);
    frames(1);
    EXPECT_NEAR(time.RealNow(), before + 2, 1);
}

TEST_F(WorldTest, WhatTicksMoveIsDrawnBetweenThem)
{
    class Mover : public Component
    {
    public:
        void OnPhysicsStep() override { Self().SetLocalPosition(Self().LocalPosition() + Vector3(1, 0, 0)); }
    };
    Object& cart = app().World.Create("Cart");
    cart.Add<Mover>();
    Object& rider = app().World.Create("Rider", &cart);
    app().Frame(1.0 / 60);
    // This frame runs one tick and leaves half a tick over. The cart went from 1 to 2 in that
    // tick, so it is drawn halfway, at 1.5, while Position already says 2.
    app().Frame(1.5 / 60);
    EXPECT_EQ(cart.Position().X, 2);
    EXPECT_NEAR(rider.Drawn().Origin.X, 1.5f, 0.01f);
    cart.SetLocalEuler({0, 90, 0}); // rotated between ticks, but it still moves smoothly
    EXPECT_NEAR(cart.Drawn().Origin.X, 1.5f, 0.01f);
    // The turn maps the local z axis to x, so a point one unit along z is drawn at 1.5 + 1.
    EXPECT_NEAR(cart.Drawn().Point({0, 0, 1}).X, 2.5f, 0.01f);
    rider.SetLocalPosition({0, 0, 1}); // changed after its drawn position was read
    EXPECT_NEAR(rider.Drawn().Origin.X, 2.5f, 0.01f);
    cart.SetLocalPosition({7, 0, 0}); // a position set between ticks is drawn exactly
    EXPECT_EQ(cart.Drawn().Origin.X, 7);
    EXPECT_EQ(rider.Drawn().Origin.X, 8);
}

TEST_F(WorldTest, WhatAppearsInATickIsDrawnWhereItStands)
{
    // During a tick this detaches one object, activates another and creates a third. None of them
    // has an earlier place worth blending from, so each must be drawn exactly where it was put.
    class Thrower : public Component
    {
    public:
        Ref<Object> Hand, Ball, Spark;
        void OnPhysicsStep() override
        {
            Ball->SetParent(nullptr); // thrown
            Ball->SetPosition(Ball->Position() + Vector3(0, 1, 0));
            Spark->SetActive(true); // reused
            Spark->SetPosition({4, 0, 0});
            App::Current().World.Create("Dust").SetPosition({5, 0, 0});
        }
    };
    Object& hand = app().World.Create("Hand");
    hand.SetPosition({3, 0, 0});
    Thrower& thrower = hand.Add<Thrower>();
    thrower.Ball = app().World.Create("Ball", &hand);
    thrower.Spark = app().World.Create("Spark");
    thrower.Spark->SetActive(false);
    // One tick runs and half a tick is left over. If the ball's move were blended, it would be
    // drawn at a height of 0.5 instead of 1.
    app().Frame(1.5 / 60);
    EXPECT_EQ(thrower.Ball->Drawn().Origin, Vector3(3, 1, 0));
    EXPECT_EQ(thrower.Spark->Drawn().Origin.X, 4);
    EXPECT_EQ(app().World.FindNamed("Dust")->Drawn().Origin.X, 5);
    // The half tick left over and this frame make 1.5 ticks again. The ball rises from 1 to 2 and
    // is drawn at 1.5, although the thrower calls SetParent(nullptr) once more.
    app().Frame(1.0 / 60); // from now on its movement is interpolated
    EXPECT_NEAR(thrower.Ball->Drawn().Origin.Y, 1.5f, 0.01f);
}

TEST_F(WorldTest, RoutinesWaitAndEndWithTheirObject)
{
    class Walker : public Component
    {
    public:
        Routine Inner()
        {
            note("in");
            co_await Seconds(0.05);
            note("out");
        }
        Routine Outer()
        {
            co_await Inner();
            co_await NextFrame();
            note("done");
            for (;;)
            {
                co_await Seconds(0.01);
                note("again");
            }
        }
        Routine Throws()
        {
            co_await NextFrame();
            throw std::runtime_error("broken");
        }
    };
    Walker& walker = app().World.Create("Walker").Add<Walker>();
    // Start runs the routine at once up to its first wait, and Outer enters Inner without one.
    // That is why the diary holds "in" before any frame has run.
    walker.Start(walker.Outer());
    Running failing = walker.Start(walker.Throws());
    walker.After(0.02, [] { note("late"); });
    EXPECT_EQ(diary(), "in ");
    // Two frames make about 0.033 seconds, enough for the delay of 0.02 but not for the 0.05 that
    // Inner waits. The exception in Throws is logged and ends that routine alone.
    frames(2);
    EXPECT_EQ(diary(), "late ");
    EXPECT_FALSE(failing.IsRunning());
    EXPECT_EQ(Errors, std::vector<std::string>{"broken"});
    frames(2);
    EXPECT_EQ(diary(), "out done ");
    // The wait of 0.01 seconds is shorter than a frame, yet the loop goes round once per frame
    // rather than catching up.
    frames(1);
    EXPECT_EQ(diary(), "again ");
    // Deactivating the object ends its routines for good, including the endless loop, so none is
    // left to count.
    walker.Self().SetActive(false);
    frames(3);
    EXPECT_EQ(diary(), "");
    EXPECT_EQ(app().Routines.Count(), 0u);
    Routine byHand = walker.Inner();
    // A routine that was not started can be stepped by hand. Advance passes over the waits and
    // returns false at the end, so no frame is needed.
    while (byHand.Advance())
        ;
    EXPECT_EQ(diary(), "in out ");
}

TEST_F(WorldTest, TemplatesNestAndOverride)
{
    write("parts/Hand.template", R"({ "components": [ { "Witness": { "Mark": "hand", "Friend": "Finger" } } ],
        "children": [ { "name": "Finger", "position": [0, 1, 0] } ] })");
    // Left names a component and a child that the Hand template already has, so these are changed
    // in place, while Ring is new and gets added. The "@" reference points into another template,
    // and "." means the object itself.
    write("Robot.template", R"({
        "name": "Robot", "components": [ { "Witness": { "Mark": "robot", "Others": ["Left/Finger", "@parts/Hand#Finger", "."], "Twin": "Left" } } ],
        "children": [ { "template": "parts/Hand", "name": "Left", "components": [ { "Witness": { "Mark": "left" } } ],
                        "children": [ { "name": "Finger", "position": [0, 2, 0] }, { "name": "Ring" } ] } ] })");
    Object* robot = app().Resources.Template("Robot");
    ASSERT_TRUE(robot);
    EXPECT_EQ(Errors, std::vector<std::string>());
    const Witness& left = *robot->ChildNamed("Left")->Find<Witness>();
    EXPECT_EQ(left.Mark, "left");
    // This reference was written in the Hand file, yet it points to the Finger inside Robot, not
    // to the one in the original Hand.
    EXPECT_EQ(left.Friend.Get(), robot->ChildNamed("Left/Finger"));
    EXPECT_EQ(left.Friend->LocalPosition().Y, 2);
    EXPECT_EQ(left.Self().ChildCount(), 2);
    Object& copy = app().World.Instantiate(*robot);
    const Witness& body = *copy.Find<Witness>();
    EXPECT_EQ(body.Others[0].Get(), copy.ChildNamed("Left/Finger"));
    // Lies outside the copied tree, so the copy goes on pointing at the shared template.
    EXPECT_EQ(body.Others[1].Get(), app().Resources.Template("parts/Hand")->ChildNamed("Finger"));
    EXPECT_EQ(body.Others[2].Get(), &copy);
    EXPECT_EQ(app().Resources.Template("Nowhere"), nullptr);
}

TEST_F(WorldTest, AReferenceMeansTheNearestNodeOfThatName)
{
    const auto sign = [](const std::string& friends)
    { return R"("components": [ { "Witness": { "Others": [)" + friends + "] } } ]"; };
    // Frame and Text both occur more than once, so the result depends on the node that asks. From
    // Right, "Text" means the one below it and not the one directly under Hall, although that
    // comes first in the file.
    write("Hall.template", R"({ "name": "Hall", "children": [
        { "name": "Text" },
        { "name": "Left", "children": [ { "name": "Frame", "children": [ { "name": "Text" } ] } ] },
        { "name": "Right", )" + sign(R"("Text", "Frame/Text", "Right", "Hall", "Left", "Left/Frame")") +
                               R"(, "children": [
            { "name": "Frame", )" +
                               sign(R"("Text", "Frame", "Lamp")") + R"(, "children": [ { "name": "Text" } ] },
            { "name": "Lamp" } ] } ] })");
    const Object& hall = *app().Resources.Template("Hall");
    const auto meant = [&](const char* node)
    {
        std::string paths;
        for (const auto& other : hall.ChildNamed(node)->Find<Witness>()->Others)
            paths += other->Path() + " ";
        return paths;
    };
    EXPECT_EQ(meant("Right"), "Hall/Right/Frame/Text Hall/Right/Frame/Text Hall/Right Hall Hall/Left Hall/Left/Frame ");
    EXPECT_EQ(meant("Right/Frame"), "Hall/Right/Frame/Text Hall/Right/Frame Hall/Right/Lamp ");
    EXPECT_EQ(Errors, std::vector<std::string>());

    write("Twins.template", R"({ "name": "Twins", "components": [ { "Witness": { "Mark": "read",
        "Twin": "Hand" } } ], "children": [
        { "name": "Left", "children": [ { "name": "Hand" } ] }, { "name": "Right", "children": [ { "name": "Hand" } ] } ] })");
    // Both hands are equally near, so the reference is reported instead of picking one. The rest
    // of the component is still read.
    EXPECT_EQ(app().Resources.Template<Witness>("Twins")->Mark, "read");
    EXPECT_EQ(Errors, std::vector<std::string>{
                          "Twins.template:2: 'Hand' is ambiguous: it may mean Twins/Left/Hand or Twins/Right/Hand"});
}

TEST_F(WorldTest, ATemplateCanBeBuiltAnewWithADerivedComponent)
{
    class Chatty : public Witness
    {
    public:
        int Words = 1;
        static void Describe(TypeOf<Chatty>& type) { type.Base<Witness>().Field("Words", &Chatty::Words); }
    };
    app().Types.Add<Chatty>();
    write("Base.template", R"({ "name": "Base", "components": [ { "Witness": { "Mark": "base" } } ],
        "children": [ { "name": "Ear", "components": [ { "Witness": { "Twin": "Base" } } ] } ] })");
    write("Middle.template", R"({ "template": "Base", "components": [ { "Witness": { "Others": ["Ear"] } } ] })");
    // The "kinds" entry makes the inherited Witness a Chatty in place. It keeps the Mark from Base
    // and the Others from Middle, so the top node ends up with one component and not two.
    write(
        "Top.template",
        R"({ "template": "Middle", "kinds": { "Witness": "Chatty" }, "components": [ { "Chatty": { "Words": 7 } } ] })");
    Object* top = app().Resources.Template("Top");
    ASSERT_TRUE(top);
    EXPECT_EQ(Errors, std::vector<std::string>());
    const Chatty& chatty = *top->Find<Chatty>();
    EXPECT_EQ(top->All<Witness>().size(), 1u);
    EXPECT_EQ(chatty.Mark, "base");
    EXPECT_EQ(chatty.Words, 7);
    // The Twin of the Ear was written in Base for a plain Witness, and has to follow to the
    // component that took its place.
    EXPECT_EQ(chatty.Others[0]->Find<Witness>()->Twin.Get(), &chatty);
    // The change of class applies neither to the child's own Witness nor to the Middle template
    // that Top builds on.
    EXPECT_FALSE(top->ChildNamed("Ear")->Find<Chatty>());
    EXPECT_FALSE(app().Resources.Template("Middle")->Find<Chatty>());
}

TEST_F(WorldTest, TemplatesMayReferToOneAnotherButNotHoldThemselves)
{
    write("Hen.template", R"({ "components": [ { "Witness": { "Twin": "@Egg" } } ] })");
    write("Egg.template", R"({ "components": [ { "Witness": { "Twin": "@Hen" } } ] })");
    // Loading Hen needs Egg, which refers back to Hen before that is finished. The reference must
    // lead to the very same object, not to a second copy.
    Witness& hen = *app().Resources.Template<Witness>("Hen");
    EXPECT_EQ(hen.Twin->Twin.Get(), &hen);
    EXPECT_EQ(Errors, std::vector<std::string>());

    write("Box.template", R"({ "children": [ { "template": "Crate" } ] })");
    write("Crate.template", R"({ "children": [
        { "template": "Box" } ] })");
    // Holding is different from referring, since a box in a crate in a box would never end. The
    // inner use is reported at its line and left out, and the outer template still loads.
    EXPECT_TRUE(app().Resources.Template("Box"));
    EXPECT_EQ(Errors, std::vector<std::string>{"Crate.template:2: the template 'Box' contains itself"});
}

TEST_F(WorldTest, ReferencesInOptionalRecordsPointIntoTheCopy)
{
    struct Aim
    {
        Ref<Object> At;
        static void Describe(TypeOf<Aim>& type) { type.Field("At", &Aim::At); }
    };
    class Turret : public Component
    {
    public:
        std::optional<Aim> Rest;
        static void Describe(TypeOf<Turret>& type) { type.Field("Rest", &Turret::Rest); }
    };
    Object& source = app().World.CreateTemplate("Turret");
    // The reference sits inside a record inside an optional, so copying has to look through both
    // to redirect it from the template to the copy.
    source.Add<Turret>().Rest = Aim{source};
    Object& copy = app().World.Instantiate(source);
    EXPECT_EQ(copy.Find<Turret>()->Rest->At.Get(), &copy);
}

TEST_F(WorldTest, ResourcesComeInTheBackgroundAndOnlyFromTheirFolders)
{
    write("Part.template", "{}");
    write("Level.template", R"({ "children": [ { "template": "Part" } ] })");
    Object& leaver = app().World.Create("Leaver");
    auto level = app().Resources.TemplateInBackground("Level", [](Object* root) { note(root->Name); });
    // The callback is tied to the leaver, which is destroyed before the load ends. The load itself
    // still completes, with null as its result, but the callback is never run.
    auto missing = app().Resources.TemplateInBackground("Nowhere", {leaver, [](Object*) { note("too late"); }});
    EXPECT_FALSE(level->IsDone());
    leaver.DestroyNow();
    frames(3);
    EXPECT_EQ(level->Progress(), 1);
    EXPECT_EQ(level->Result()->ChildCount(), 1);
    EXPECT_TRUE(missing->IsDone());
    EXPECT_EQ(missing->Result(), nullptr);
    EXPECT_EQ(diary(), "Level ");

    const std::filesystem::path data = app().Resources.Folders[0];
    // Both paths lead to the existing Part template, one as an absolute path and one by leaving
    // the folder and coming back. They must be refused for their form, not because the file is
    // absent.
    for (const std::string& path : {(data / "Part").string(), "../" + data.filename().string() + "/Part"})
        EXPECT_EQ(app().Resources.Template(path), nullptr) << path;
}

TEST_F(WorldTest, TheManyPartsOfATemplateAreReadOverSeveralFrames)
{
    app().Time.FixedFrame = 1.0 / 60;
    std::string parts;
    for (int i = 0; i < 40; ++i)
    {
        write("Part" + std::to_string(i) + ".template", "{}");
        parts += std::string(i ? "," : "") + R"({ "template": "Part)" + std::to_string(i) + R"(" })";
    }
    write("Robot.template", R"({ "components": [ { "Witness": { "Friend": "@Model" } } ] })");
    write("Model.template",
          R"({ "components": [ { "Witness": { "Friend": "@Robot" } } ], "children": [)" + parts + "] }");
    const auto robot = app().Resources.TemplateInBackground("Robot");
    // Robot only refers to Model, but it is not done until Model and its 40 parts are. Three
    // frames must not suffice, and ten more must.
    frames(3);
    EXPECT_FALSE(robot->IsDone());
    frames(10);
    ASSERT_TRUE(robot->IsDone());
    const Object& model = *robot->Result()->Find<Witness>()->Friend;
    EXPECT_EQ(model.ChildCount(), 40);
    EXPECT_EQ(model.Find<Witness>()->Friend.Get(), robot->Result());
    EXPECT_EQ(Errors.size(), 0u);
}

TEST_F(WorldTest, RecordsInFilesOfTheirOwnAreSharedAndOutliveScenes)
{
    struct Goal : Asset
    {
        Ref<Object> Prize;
        int Reached = 0;
        // Reached is left out of the description, so no file can set it. It starts at 0 and shows
        // below whether the same record is still in use.
        static void Describe(TypeOf<Goal>& type) { type.Field("Prize", &Goal::Prize); }
    };
    struct Kills : Goal
    {
        int Count = 0;
        static void Describe(TypeOf<Kills>& type) { type.Base<Goal>().Field("Count", &Kills::Count); }
    };
    class Judge : public Component
    {
    public:
        std::shared_ptr<Goal> Watched;
        static void Describe(TypeOf<Judge>& type) { type.Field("Watched", &Judge::Watched); }
    };
    app().Types.Add<Kills, Judge>();
    app().Resources.AddRecords<Goal>();
    write("Cup.template", "{}");
    // The "$type" entry selects the derived record, although the field that uses it is declared as
    // a pointer to Goal.
    write("goals/Ten.asset", R"({ "$type": "Kills", "Count": 10, "Prize": "@Cup" })");
    write("scenes/Court.scene", R"({ "objects": [ { "components": [ { "Judge": { "Watched": "goals/Ten" } } ] } ] })");
    for (int round = 1; round <= 2; ++round)
    {
        app().World.LoadScene("Court");
        frames(1);
        Kills& goal = dynamic_cast<Kills&>(*app().World.First<Judge>()->Watched);
        EXPECT_EQ(goal.Count, 10);
        EXPECT_EQ(goal.Prize->Name, "Cup");
        // Reaches 2 in the second round only if the record outlived the first scene. A record read
        // anew would give 1 again.
        EXPECT_EQ(++goal.Reached, round);
    }
    EXPECT_EQ(Errors, std::vector<std::string>());
}

TEST_F(WorldTest, TemplatesStayNoLongerThanTheSceneThatNeedsThem)
{
    write("Frame.template", R"({ "name": "Old" })");
    write("Hat.template", "{}");
    write("scenes/Shop.scene",
          R"({ "objects": [ { "template": "Frame", "components": [ { "Witness": { "Friend": "@Hat" } } ] } ] })");
    write("scenes/Street.scene", R"({ "objects": [] })");
    const auto load = [&](const char* scene)
    {
        app().World.LoadScene(scene);
        frames(1);
    };
    load("Shop");
    write("Frame.template", R"({ "name": "New" })");
    EXPECT_EQ(app().Resources.Template("Frame")->Name, "New"); // the scene has its own copy of the old one
    // This reference does not keep the template alive. The hat stays because the loaded scene
    // refers to it, and is gone once Street has taken that scene's place.
    const Ref<Object> hat = app().World.First<Witness>()->Friend;
    EXPECT_TRUE(hat);
    load("Street");
    EXPECT_FALSE(hat);
    load("Shop");
    EXPECT_EQ(app().World.First<Witness>()->Friend->Name, "Hat");
    EXPECT_EQ(Errors, std::vector<std::string>());
}

TEST_F(WorldTest, MistakesInFilesNameTheirLineAndTheRestIsRead)
{
    write("Loop.template", R"({ "template": "Loop" })");
    // The line breaks in this text matter, because the expected messages name lines counted from
    // its opening brace.
    write("scenes/Bad.scene", R"({ "objects": [
        { "name": "A", "components": [ { "Nobody": {} }, { "Witness": { "Mark": "fine",
            "Colour": 1,
            "Friend": "Nowhere",
            "Twin": "B", "$enable": false } } ] },
        { "name": "B", "position": [1, 2], "shape": 5 },
        { "template": "Loop" },
        { "template": "Missing", "name": "C" } ] })");
    app().World.LoadScene("Bad");
    frames(2);
    std::string all;
    for (const std::string& error : Errors)
        all += error + "\n";
    for (const char* line :
         {"Bad.scene:2: there is no component type 'Nobody'", "Bad.scene:3: Witness has no field 'Colour'",
          "Bad.scene:4: there is no 'Nowhere'", "Bad.scene:5: 'B' has no component", "Bad.scene:6: expected 3 numbers",
          "Bad.scene:6: a node has no 'shape'", "Loop.template:1: the template 'Loop' contains itself",
          "Bad.scene:5: Witness has no field '$enable'", "Bad.scene:8: cannot load the template 'Missing'"})
        EXPECT_NE(all.find(line), std::string::npos) << line << "\nnot in\n" << all;
    // The exact count shows that no mistake is reported twice and that none causes further errors.
    EXPECT_EQ(Errors.size(), 9u) << all;
    EXPECT_EQ(diary(), "fine+ fineon finestart ");
    // The object exists under its given name even though its template could not be loaded.
    EXPECT_TRUE(app().World.FindNamed("C"));
}

TEST_F(WorldTest, ScenesComeAndGoWithoutLeavingAnything)
{
    /// Leaves something with the App that outlives it, and never cleans up.
    class Busy : public Component
    {
    public:
        void OnStarted() override
        {
            App::Current().World.SceneLoaded.Add(this, &Busy::OnFrame);
            After(1000, [] {});
            // The lambda captures nothing, because the lambda object is gone after this statement
            // while its routine goes on waiting.
            Start([]() -> Routine { co_await Seconds(1000); }());
        }
        void OnFrame() override {}
    };
    app().Types.Add<Busy>();
    std::string scene = "{ \"objects\": [";
    for (int i = 0; i < 1000; ++i)
        scene += std::string(i ? "," : "") +
                 R"({ "name": "Thing", "components": [ { "Busy": {} }, { "Witness": { "Friend": "." } } ] })";
    write("scenes/Big.scene", scene + "] }");
    Object& survivor = app().World.Create("Survivor");
    survivor.SurviveLoads();
    size_t settledBytes = 0;
    for (int i = 0; i < 20; ++i)
    {
        // The next request replaces this load while it is still held back. It must neither
        // activate later nor leave memory behind.
        app().World.LoadSceneInBackground("Big")->MayActivate = false; // this load is abandoned
        auto load = app().World.LoadSceneInBackground("Big");
        load->MayActivate = false;
        frames(2);
        // A load that may not activate does all it can beforehand and then stops just short of the
        // end.
        EXPECT_GE(load->Progress(), 0.89f);
        EXPECT_FALSE(load->IsDone());
        load->MayActivate = true;
        frames(100);
        EXPECT_TRUE(load->IsDone());
        // The counts are the same in each round, so the former scene has gone entirely: 1000
        // things and the survivor, two components per thing, and one listener and two routines per
        // Busy.
        EXPECT_EQ(app().World.ObjectCount(), 1001u);
        EXPECT_EQ(app().World.ComponentCount(), 2000u);
        EXPECT_EQ(app().World.SceneLoaded.Count(), 1000u);
        EXPECT_EQ(app().Routines.Count(), 2000u);
        // Empties the notes of the witnesses, which would otherwise pile up and look like a leak.
        diary();
        // Adds the blocks that malloc maps separately to those in its arenas, so large lists are
        // counted too.
        const size_t bytes = mallinfo2().uordblks + mallinfo2().hblkhd;
        if (i <= 2) // lists are still growing
            settledBytes = bytes;
        // The last 17 rounds are compared with round 2. Four bytes for each of 1000 objects would
        // make 68,000 by the end, which is over the limit.
        EXPECT_LT(bytes, settledBytes + 64'000) << "round " << i; // a leak of 4 bytes per object and round would show
    }
    EXPECT_EQ(app().World.Roots()[0], &survivor);
    EXPECT_EQ(Errors.size(), 0u);
}

TEST(App, TwoStandSideBySide)
{
    App one(quiet()), two(quiet());
    for (App* app : {&one, &two})
    {
        // Makes this App the current one until the end of the loop body, so the two never overlap.
        // Frame is later called with neither of them entered.
        App::Entered here(*app);
        addTypes(*app);
        app->World.Create("Counter").Add<Counter>();
    }
    one.Frame(1.0 / 60);
    EXPECT_EQ(one.Time.FrameCount, 1);
    EXPECT_EQ(two.Time.FrameCount, 0);
    EXPECT_EQ(one.World.First<Counter>()->Frames, 1);
    EXPECT_EQ(two.World.First<Counter>()->Frames, 0);
    one.Kept<Diary>().Lines = {"mine"};
    EXPECT_TRUE(two.Kept<Diary>().Lines.empty());
    // Both were given the same seed, and stepping only one of them has not moved its random
    // numbers ahead.
    EXPECT_EQ(one.Chance.Bits(), two.Chance.Bits());
    EXPECT_EQ(App::CurrentIfAny(), nullptr);
}

TEST(App, BeginsAndEndsWhereNothingCanBeSaved)
{
    AppSettings settings = quiet();
    // A folder cannot be made below /dev/null, as that is a device and not a directory.
    settings.Saves = "/dev/null/saves";
    // Outlives the App, so that messages logged while it ends are counted as well. One warning is
    // expected in all.
    std::vector<LogKind> told;
    {
        App app(settings);
        app.Log.Subscribe([&](const LogEntry& entry) { told.push_back(entry.Kind); });
        app.Preferences.Set("volume", 3);
    }
    EXPECT_EQ(told, std::vector{LogKind::Warning});
}

TEST_F(WorldTest, SignalsReachListenersThatStillWantIt)
{
    class Listener : public Component
    {
    public:
        void Hear(int number) { note(std::to_string(number)); }
    };
    Listener& a = app().World.Create("A").Add<Listener>();
    Listener& b = app().World.Create("B").Add<Listener>();
    Signal<int> signal;
    signal.Add(&a, &Listener::Hear);
    // Removes a listener whose turn is still to come and then throws. The signal has to skip the
    // removed one, log the exception and return normally to its caller.
    signal.Add([&](int) { signal.Remove(&b, &Listener::Hear), throw std::runtime_error("broken listener"); });
    signal.Add(&b, &Listener::Hear);
    signal(1);
    EXPECT_EQ(diary(), "1 ");
    EXPECT_EQ(Errors.size(), 1u);
    a.Self().DestroyNow();
    signal(2);
    EXPECT_EQ(diary(), "");
    // Only the lambda is left: b was removed by hand, and a dropped out when its object was
    // destroyed.
    EXPECT_EQ(signal.Count(), 1u);
}

TEST_F(WorldTest, DataCallsMethodsByName)
{
    enum class Mode
    {
        Solo,
        Duel
    };
    class Menu : public Component
    {
    public:
        std::vector<BoundCall> Calls;
        static void Describe(TypeOf<Menu>& type)
        {
            type.Field("Calls", &Menu::Calls);
            type.Method("Close", &Menu::Close);
            // Data uses the name given here, so "Start" calls Begin.
            type.Method("Start", &Menu::Begin);
            type.Method("SetVolume", &Menu::SetVolume);
        }
        void Close() { note("close"); }
        void Begin(Mode mode) { note(mode == Mode::Duel ? "duel" : "solo"); }
        void SetVolume(float volume) { note(std::to_string(static_cast<int>(volume * 10))); }
    };
    app().Types.Add<Menu>();
    // The second entry brings its own argument, and the third takes the 0.5 passed to CallAll,
    // noted as 5. The last two call nothing: one names a class that the node does not have, the
    // other has no target.
    write("Menu.template", R"({ "name": "Menu", "components": [ { "Menu": { "Calls": [
        { "Target": ".", "Method": "Close" }, { "Target": ".", "Method": "Menu.Start", "Argument": "Duel" },
        { "Target": ".", "Method": "SetVolume" }, { "Target": ".", "Method": "Witness.Close" }, { "Method": "Close" } ] } } ] })");
    Object& menu = app().World.Instantiate(*app().Resources.Template("Menu"));
    for (int i = 0; i < 2; ++i)
        CallAll(menu.Find<Menu>()->Calls, Node::OfFloat(0.5f));
    EXPECT_EQ(diary(), "close duel 5 close duel 5 ");
    EXPECT_EQ(Errors.size(), 2u); // one error for each name
}

} // namespace tarnwick
