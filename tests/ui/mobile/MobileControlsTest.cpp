/*
 * Operates the touch controls by simulated fingers and checks the states that the game would read
 * from them. Touches are queued by number and take effect in the next frame, so a step is usually
 * a touch, a frame and a check. A finger belongs to what it first came down on: stick, button or
 * the free area that turns the view. Much of the code deals with keeping that ownership right when
 * fingers overlap, controls vanish or input is interrupted.
 */
#include "engine/app/TestApp.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/ui/Canvas.h"
#include "tests/support/game/MenusApp.h"
#include "ui/mobile/FireButtonBehaviour.h"
#include "ui/mobile/JoystickLib.h"
#include "ui/mobile/MobileCtrLib.h"
#include "ui/mobile/MobileJoystickOld.h"
#include "ui/mobile/MobileTouchPadLib.h"
#include "ui/mobile/MobileTypes.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// The controls as they are in the game, operated by touches on the screen.
struct MobileControlsTest : testing::Test
{
    TestApp App;
    Object* Root = nullptr;
    MobileCtrLib* Controls = nullptr;
    JoystickLib* Stick = nullptr;
    MobileTouchPadLib* Pad = nullptr;
    /// A point with no controls, where touches turn the view.
    const Vector2 Free{700, 200};

    void SetUp() override
    {
        // The types must be registered before the template that uses them is instantiated.
        AddMobileTypes(App.Types);
        Root = &App.World.Instantiate(*App.Resources.Template("panels/MobileControls"));
        Root->Find<Canvas>()->SetEnabled(true);
        Controls = Root->Find<MobileCtrLib>();
        Stick = Root->FindBelow<JoystickLib>();
        Pad = Root->Find<MobileTouchPadLib>();
        App.Frames(2);
    }
    void TearDown() override { EXPECT_EQ(App.Errors, std::vector<std::string>()); }
    // Middle of the named control on the screen at this moment. The stick moves to the finger, so
    // tests store its place before touching it.
    Vector2 on(const char* name) const { return MenusApp::MiddleOf(*Root->FindNamed(name)); }
    Vector2 pushed() const { return {Stick->Horizontal(), Stick->Vertical()}; }
    // Movement of the view in the current frame, not a total.
    Vector2 turned() const { return {Pad->Horizontal(), Pad->Vertical()}; }
};
} // namespace

TEST_F(MobileControlsTest, AButtonIsPressedThenHeldThenReleased)
{
    App.Touch(0, on("Attack"));
    // Pressed and Released last one frame each, so code that polls once per frame sees each change
    // exactly once.
    for (int expected : {ButtonState::Pressed, ButtonState::Held, ButtonState::Held})
    {
        App.Frames();
        EXPECT_EQ(Controls->isAttack, expected);
    }
    App.Touch(0, Free); // sliding off a button does not release it
    App.Frames();
    EXPECT_EQ(Controls->isAttack, ButtonState::Held);
    App.Lift(0);
    for (int expected : {ButtonState::Released, ButtonState::None})
    {
        App.Frames();
        EXPECT_EQ(Controls->isAttack, expected);
    }
    // A tap shorter than a frame still has to be noticed. The later state wins and is cleared one
    // frame on.
    Controls->OnAttack(ButtonState::Pressed); // both within one frame
    Controls->OnAttack(ButtonState::Released);
    EXPECT_EQ(Controls->isAttack, ButtonState::Released);
    App.Frames();
    EXPECT_EQ(Controls->isAttack, ButtonState::None);
}

TEST_F(MobileControlsTest, FingersThatComeDownTogetherAllCount)
{
    const Vector2 stick = on("Joystick");
    App.Touch(0, stick);
    App.Touch(1, on("Attack"));
    App.Touch(2, on("Jump"));
    // A second finger on the same button, 20 beside the first.
    App.Touch(3, on("Attack") + Vector2(20, 0));
    App.Frames();
    EXPECT_TRUE(Stick->IsDraging());
    EXPECT_EQ(Controls->isAttack, ButtonState::Pressed);
    EXPECT_TRUE(Controls->isJump);
    App.Touch(0, stick + Vector2(60, 0));
    // The button is released with its last finger, not with the first one to leave.
    App.Lift(1);
    App.Frames();
    EXPECT_EQ(Controls->isAttack, ButtonState::Held); // the other finger is still there
    EXPECT_EQ(pushed(), Vector2(1, 0));
    App.Lift(3);
    App.Frames();
    EXPECT_EQ(Controls->isAttack, ButtonState::Released);
}

TEST_F(MobileControlsTest, NothingStaysPushedWhenTheGameIsInterrupted)
{
    const Vector2 stick = on("Joystick");
    // Pushes the stick up with one finger and holds attack with another. Screen Y grows downwards,
    // so -60 reads as +1.
    auto hold = [&]
    {
        App.Touch(0, stick);
        App.Touch(1, on("Attack"));
        App.Frames();
        App.Touch(0, stick + Vector2(0, -60));
        App.Frames();
        EXPECT_EQ(pushed(), Vector2(0, 1));
    };
    // Runs two frames first, which gives a one-frame Released state time to pass.
    auto isAtRest = [&]
    {
        App.Frames(2);
        return pushed() == Vector2() && !Stick->IsDraging() && Controls->isAttack == ButtonState::None &&
               Controls->isQuickMove == ButtonState::None;
    };
    hold();
    // Cancels the touches without a lift, as when the app loses focus.
    App.Get<Input>().Interrupt();
    EXPECT_TRUE(isAtRest());
    App.Touch(0, stick + Vector2(60, 0)); // the finger is still there, but its touch was cancelled
    EXPECT_TRUE(isAtRest());
    App.Lift(0), App.Lift(1);
    App.Frames(2);

    hold();
    // The same finger slides from the stick to this button, so stick and quick move both have to
    // be reset when the controls are hidden.
    App.Touch(0, on("QuickMove"));
    App.Frames();
    EXPECT_EQ(Controls->isQuickMove, ButtonState::Held);
    // No release reaches hidden controls. They must reset themselves, and must not take up the old
    // fingers when shown again.
    Root->SetActive(false);
    EXPECT_TRUE(isAtRest());
    Root->SetActive(true);
    App.Lift(0), App.Lift(1);
    EXPECT_TRUE(isAtRest());
    hold(); // and everything can be touched again
    App.Lift(0), App.Lift(1);
    EXPECT_TRUE(isAtRest());

    // During a pause, or between two ticks, the stick does not wait for the next tick.
    App.Time.Scale = 0;
    hold();
    App.Lift(0);
    App.Frames();
    EXPECT_EQ(pushed(), Vector2());
}

TEST_F(MobileControlsTest, TheKnobStaysUnderTheFingerOnAnyScreen)
{
    // Doubling the pixels must not change the feel: finger and knob offsets below are in units of
    // the layout and are multiplied by the density.
    for (float density : {1.0f, 2.0f})
    {
        App.Kept<Screen>() = {static_cast<int>(1280 * density), static_cast<int>(720 * density)};
        App.Frames();
        // Set so that the numbers in the cases can be followed.
        Stick->maxRadius = 50;
        const Vector2 start = on("Joystick");
        App.Touch(0, start);
        App.Frames();
        // The whole stick jumps to where the finger came down, so a touch does not push by itself.
        EXPECT_NEAR(Distance(on("BackGround"), start), 0, 0.01f);
        EXPECT_NEAR(Distance(on("Handle"), start), 0, 0.01f);
        // An axis reads 0 up to 0.4 of the radius and a full 1 beyond it, with nothing in between.
        // With a radius of 50, 20 gives 0.4 and no push, while 21 gives 0.42 and a push. The
        // diagonal is about 42 long, within the radius, and both its axes are at 0.6.
        const struct
        {
            Vector2 Finger, Knob, Pushed;
        } cases[] = {
            {{20, 0}, {20, 0}, {0, 0}}, // exactly 0.4 of the maximum
            {{21, 0}, {21, 0}, {1, 0}},       {{0, -30}, {0, -30}, {0, 1}},
            {{-30, 30}, {-30, 30}, {-1, -1}}, {{300, 0}, {50, 0}, {1, 0}}, // the knob stays at the edge
        };
        for (const auto& each : cases)
        {
            App.Touch(0, start + each.Finger * density);
            App.Frames();
            EXPECT_NEAR(Distance(on("Handle"), start + each.Knob * density), 0, 0.01f) << each.Finger.X;
            EXPECT_EQ(pushed(), each.Pushed) << each.Finger.X << " " << each.Finger.Y;
        }
        // The other axis is ignored, although 40 of 50 would be enough for a push.
        Stick->activatedAxis = JoystickLib::Direction::Horizontal;
        App.Touch(0, start + Vector2(0, -40));
        App.Frames();
        EXPECT_EQ(pushed(), Vector2());
        // Put back for the round with the next density.
        Stick->activatedAxis = JoystickLib::Direction::Both;
        App.Lift(0);
        App.Frames(2);
    }
}

TEST_F(MobileControlsTest, AThumbSlidesOnToTheQuickMove)
{
    App.Touch(0, on("Joystick"));
    App.Frames();
    // Reaching the button by sliding is enough; the finger did not have to come down on it.
    App.Touch(0, on("QuickMove"));
    App.Frames();
    EXPECT_EQ(Controls->isQuickMove, ButtonState::Held);
    App.Touch(1, on("QuickMove")); // a second finger touches and leaves
    App.Frames();
    // The second finger must not end the move that the first still holds.
    App.Lift(1);
    App.Frames(2);
    EXPECT_EQ(Controls->isQuickMove, ButtonState::Held);
    App.Lift(0);
    App.Frames();
    // Goes straight to None, without the Released state that the attack button has.
    EXPECT_EQ(Controls->isQuickMove, ButtonState::None);
    App.MoveMouse(on("QuickMove"));
    App.Frames();
    EXPECT_EQ(Controls->isQuickMove, ButtonState::None); // a mouse that only passes over it
}

TEST_F(MobileControlsTest, AThumbThatComesDownEarlySteersAsSoonAsItCan)
{
    Object& menu = App.World.Create("Menu");
    menu.Add<Rectangle>();
    // A higher order puts the menu above the controls, so that it catches the touches.
    menu.Add<Canvas>().Order = 1;
    menu.Add<Image>();
    Canvas& canvas = *Root->Find<Canvas>();
    const Vector2 start = on("Joystick");
    // Two ways of blocking the stick: something lies over it, or its own canvas is off.
    const struct
    {
        const char* Name;
        std::function<void(bool)> Block;
    } obstacles[] = {
        {"menu", [&](bool isOn) { menu.SetActive(isOn); }},
        {"cutscene", [&](bool isOn) { canvas.SetEnabled(!isOn); }},
    };
    menu.SetActive(false);
    for (const auto& obstacle : obstacles)
    {
        SCOPED_TRACE(obstacle.Name);
        obstacle.Block(true);
        App.Touch(3, Free); // this one turns the view, and only slides to the stick
        // Comes down where the stick is while it cannot be reached. This is the finger that has to
        // be picked up later.
        App.Touch(4, start);
        App.Frames(2);
        App.Touch(3, start + Vector2(-30, 0));
        App.Frames(2);
        EXPECT_FALSE(Stick->IsDraging());
        // Both fingers are now on the stick, but the one that started on free screen must not be
        // taken.
        obstacle.Block(false);
        App.Frames(2);
        EXPECT_TRUE(Stick->IsDraging());
        EXPECT_FALSE(Stick->directionArrow->Self().IsActive()) << "it does not push yet";
        // The push is measured from where the finger came down, and the same movement must not
        // turn the view as well.
        App.Touch(4, start + Vector2(60, 0));
        App.Frames();
        EXPECT_EQ(pushed(), Vector2(1, 0));
        EXPECT_EQ(turned(), Vector2());
        // From -30 back to 0 makes a turn of 30.
        App.Touch(3, start);
        App.Frames();
        EXPECT_EQ(turned(), Vector2(30, 0)); // the other finger still does
        App.Touch(4, on("QuickMove"));
        App.Frames();
        EXPECT_EQ(Controls->isQuickMove, ButtonState::Held);
        // Finger 3 still rests on the stick here and must not inherit it.
        App.Lift(4);
        App.Frames(2);
        EXPECT_FALSE(Stick->IsDraging());
        EXPECT_EQ(pushed(), Vector2());
        App.Lift(3);
        App.Frames(2);
    }
}

TEST_F(MobileControlsTest, AFingerOnFreeScreenTurnsTheViewInTheSameFrame)
{
    App.Touch(5, Free);
    App.Frames();
    // The first frame of a touch only sets the starting point.
    EXPECT_EQ(turned(), Vector2());
    App.Touch(5, Free + Vector2(12, -7));
    App.Frames();
    EXPECT_EQ(turned(), Vector2(12, 7)); // positive values are up
    // Each axis is filtered separately. The step from the last position is 0.15 across, which is
    // dropped, and 0.25 up, which counts.
    App.Touch(5, Free + Vector2(12.15f, -7.25f));
    App.Frames();
    EXPECT_EQ(turned(), Vector2(0, 0.25f)); // a trembling finger
    App.Frames();
    EXPECT_EQ(turned(), Vector2());

    // A touch that started on a control never turns the view, even if the control has disappeared.
    App.Touch(6, on("Attack"));
    App.Touch(7, Free);
    App.Frames();
    // Finger 6 came down on a button, so it stays excluded even on free screen, and finger 5,
    // which did turn the view, is gone.
    App.Touch(6, Free);
    App.Lift(5);
    App.Frames();
    EXPECT_EQ(turned(), Vector2());
    App.Touch(7, Free + Vector2(30, 0));
    // Finger 6 moves by 50 in the same frame, so the 30 can only have come from finger 7.
    App.Touch(6, Free + Vector2(0, 50));
    App.Frames();
    EXPECT_EQ(turned(), Vector2(30, 0)); // the other free finger has taken over
    // The button that noted the finger is gone before the lift. The entry must be cleared all the
    // same, or a later touch with that number would be ignored.
    Root->FindNamed("Attack")->SetActive(false);
    App.Lift(7), App.Lift(6);
    App.Frames(2);
    EXPECT_TRUE(Controls->ActiveIgnoreTouches.empty());

    // The number that was excluded before works again.
    App.Touch(6, Free);
    App.Frames();
    App.Touch(6, Free + Vector2(30, 0));
    App.Frames();
    EXPECT_EQ(turned(), Vector2(30, 0));
    App.Get<Input>().Interrupt(); // the view must not keep turning
    App.Frames();
    EXPECT_EQ(turned(), Vector2());
}

TEST_F(MobileControlsTest, ButtonsThatShowAtTimesAndThePause)
{
    const Object& use = *Root->FindNamed("Use");
    const Object& transfer = *Root->FindNamed("Transfer");
    EXPECT_FALSE(use.IsActive());
    Object& thing = App.World.Create("Thing");
    // The button is shown as soon as something usable is active, without waiting for a frame.
    thing.Add<ShowEBtn>();
    EXPECT_TRUE(use.IsActive());
    thing.SetActive(false);
    EXPECT_FALSE(use.IsActive());
    Object& next = App.World.Create("Next thing");
    next.Add<ShowEBtn>();
    // Two things are usable for a moment. When one goes, the button has to stay for the other, so
    // a plain on and off would not do.
    thing.SetActive(true);
    thing.SetActive(false);
    EXPECT_TRUE(use.IsActive()) << "the next thing can still be used";
    next.Destroy();
    // Destruction takes effect with the frame, unlike deactivation.
    App.Frames();
    EXPECT_FALSE(use.IsActive());
    // Added to an inactive object, so it has no effect until that object is activated.
    thing.Add<ShowTsBtn>();
    EXPECT_FALSE(transfer.IsActive());
    thing.SetActive(true);
    EXPECT_TRUE(transfer.IsActive());
    EXPECT_EQ(App.Preferences.Int("ShowTsBtn"), 1);

    App.Time.Scale = 0.5f;
    // The click just flips the flag and leaves the time scale to whoever handles it. Two clicks
    // before that cancel each other.
    Controls->OnPauseClick();
    EXPECT_TRUE(Controls->isPause);
    EXPECT_EQ(App.Time.Scale, 0.5f);
    Controls->OnPauseClick(); // before anybody has handled the first one
    EXPECT_FALSE(Controls->isPause);
    EXPECT_EQ(App.Time.Scale, 0.5f);
}

TEST_F(MobileControlsTest, OtherButtonsAndSticks)
{
    // Makes an element of known place and size, with an image so that touches can hit it.
    auto element = [&](const char* name, Vector2 place, Vector2 size) -> Object&
    {
        Object& object = App.World.Create(name, Root);
        Rectangle& frame = object.Add<Rectangle>();
        frame.SetAnchor({0, 0});
        frame.SetAnchoredPosition(place);
        frame.SetSize(size);
        object.Add<Image>();
        return object;
    };
    Object& button = element("Drag me", {640, 600}, {100, 100});
    button.Add<BtnJoystick>();
    Object& pad = element("Old pad", {600, 300}, {100, 100});
    pad.Find<Rectangle>()->SetPivot({0, 0});
    Object& knob = App.World.Create("Old knob", &pad);
    auto& old = pad.Add<MobileJoystickOld>();
    old.StickRect = &knob.Add<Rectangle>();
    App.Frames();

    // Touches 10 beside the middle. The offset is kept while dragging, so the button does not jump
    // under the finger.
    App.Touch(0, on("Drag me") + Vector2(10, 0));
    App.Frames();
    EXPECT_EQ(Controls->isAttack, ButtonState::Pressed);
    App.Touch(0, on("Drag me") + Vector2(10, 80));
    App.Frames();
    // 80 down on the screen lowers the anchored Y from 600 to 520, as the layout counts upwards.
    // Lifting puts the button back.
    EXPECT_EQ(button.Find<Rectangle>()->AnchoredPosition(), Vector2(640, 520));
    App.Lift(0);
    App.Frames();
    EXPECT_EQ(button.Find<Rectangle>()->AnchoredPosition(), Vector2(640, 600));
    EXPECT_EQ(Controls->isAttack, ButtonState::Released);

    App.Touch(1, on("Old pad") + Vector2(45, 10)); // it points towards the finger
    App.Frames();
    // The large share across reads as a full 1 and the small one down as 0.
    EXPECT_EQ(old.Horizontal(), 1);
    EXPECT_EQ(old.Vertical(), 0);
    // Finger 1 is the only touch and is reported as 0, so this is not the finger's number. Without
    // a touch it is -1.
    EXPECT_EQ(old.GetTouchID(), 0);
    // Far outside the pad the vector is limited to length 1.
    App.Touch(1, {1000, 0});
    App.Frames();
    EXPECT_NEAR(old.InputVector().Length(), 1, 0.001f);
    App.Lift(1);
    App.Frames();
    EXPECT_EQ(old.InputVector(), Vector3());
    EXPECT_EQ(old.GetTouchID(), -1);
}

TEST_F(MobileControlsTest, AButtonGrabsWhatIsInView)
{
    Object& eye = App.World.Create("Eye");
    eye.Tag = "MainCamera";
    eye.Add<Camera>();
    Object& cube = App.World.Create("Cube");
    auto& grab = App.World.Create("Grab").Add<FireButtonBehaviour>();
    grab.character = &eye;
    grab.cube = &cube.Add<RigidBody>();
    // The eye stands at the origin and looks along positive Z. The cube is first behind it, where
    // nothing happens, and then in front.
    for (float z : {-5.0f, 5.0f})
    {
        cube.SetPosition({0, 0, z});
        grab.OnPointerDown({});
        // While held, the cube hangs on the eye, is taken out of the physics and grows to 1.2.
        // Letting go undoes all three, also when nothing was grabbed.
        EXPECT_EQ(cube.Parent() == &eye, z > 0);
        EXPECT_EQ(grab.cube->IsKinematic(), z > 0);
        EXPECT_NEAR(cube.LocalScale().X, z > 0 ? 1.2f : 1, 0.001f);
        grab.OnPointerUp({});
        EXPECT_EQ(cube.Parent(), nullptr);
        EXPECT_FALSE(grab.cube->IsKinematic());
        EXPECT_EQ(cube.LocalScale(), Vector3(1, 1, 1));
    }
}

} // namespace tarnwick
