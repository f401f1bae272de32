#include "engine/app/TestApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// Returns a button's state in each frame: "v" pressed, "-" held, "^" released, "." nothing.
template <class Ask>
std::string course(TestApp& app, int frames, Ask&& ask)
{
    std::string text;
    for (int i = 0; i < frames; ++i)
    {
        app.Frames();
        auto [held, down, up] = ask();
        text += down ? "v" : held ? "-" : up ? "^" : ".";
    }
    return text;
}
} // namespace

TEST(Input, KeysLiveInFrames)
{
    TestApp app;
    Input& input = app.Get<Input>();
    auto space = [&]
    { return std::tuple(input.IsHeld(Key::Space), input.WentDown(Key::Space), input.WentUp(Key::Space)); };
    auto jump = [&]
    { return std::tuple(input.Player().IsHeld("Jump"), input.Player().WentDown(4), input.Player().WentUp("Jump")); };
    EXPECT_FALSE(input.Player().IsHeld("Jump")); // called before the first frame
    app.Press(Key::Space);
    EXPECT_EQ(course(app, 3, space), "v^.");
    app.Press(Key::Space);
    app.Press(Key::Space); // two presses within one frame still count as two
    EXPECT_EQ(course(app, 5, jump), "v^v^.");
    app.Hold(Key::Space);
    EXPECT_EQ(course(app, 3, space), "v--");
    input.Interrupt();
    EXPECT_EQ(course(app, 2, space), "^.");
    EXPECT_TRUE(app.Errors.empty());
}

TEST(Input, TriggersAndSticksLoseNoPressEither)
{
    TestApp app;
    const InputPlayer& player = app.Get<Input>().Player();
    const auto attack = [&]
    { return std::tuple(player.IsHeld("Attack"), player.WentDown("Attack"), player.WentUp("Attack")); };
    const auto pull = [&](PadElement element, std::initializer_list<float> way)
    {
        for (const float value : way)
            app.SetPad(element, value);
    };
    pull(PadElement::RightTrigger, {0.3f, 0.8f, 1, 0.6f, 0.2f, 0});
    EXPECT_EQ(course(app, 3, attack), "v^.");
    pull(PadElement::RightTrigger, {0.8f, 1});
    EXPECT_EQ(course(app, 2, attack), "v-");
    pull(PadElement::RightTrigger, {0.2f, 0, 0.4f, 1});
    EXPECT_EQ(course(app, 3, attack), "^v-") << "let go and pulled again";

    pull(PadElement::LeftX, {-0.4f, -1, -0.3f, 0});
    app.Frames();
    EXPECT_EQ(player.Axis("Interface Right"), -1);
    app.Frames();
    EXPECT_EQ(player.Axis("Interface Right"), 0);
    pull(PadElement::LeftX, {1});
    app.Frames();
    pull(PadElement::LeftX, {0.2f, -0.3f, -1});
    app.Frames();
    EXPECT_EQ(player.Axis("Interface Right"), -1) << "whoever turns round does not wait";

    // A stick that trembles around the middle of its way stays up to date.
    for (int frame = 0; frame < 60; ++frame)
    {
        pull(PadElement::LeftX, {0.51f, 0.49f, 0.51f, 0.49f, 0.51f});
        app.Frames();
    }
    pull(PadElement::LeftX, {0});
    app.Frames(2);
    EXPECT_EQ(player.Axis("Interface Right"), 0);
}

TEST(Input, ActionsJoinDevices)
{
    TestApp app;
    InputPlayer& player = app.Get<Input>().Player();
    app.Hold(Key::W);
    app.Frames();
    EXPECT_EQ(player.Axis("Move Forward"), 1);
    app.Hold(Key::S);
    app.Frames();
    EXPECT_EQ(player.Axis(0), 0);
    app.SetPad(PadElement::LeftY, -0.75f);
    app.SetPad(PadElement::RightTrigger, 1);
    app.Frames();
    EXPECT_EQ(player.Axis(0), -0.75f);
    EXPECT_TRUE(player.WentDown("Attack"));
    EXPECT_TRUE(app.Get<Input>().IsControllerActive());
    app.Time.FixedFrame = 0.5f;
    app.Frames();
    EXPECT_EQ(player.Axis(0), -0.75f); // regardless of the length of the frame
    app.Press(Key::E);
    app.Frames();
    EXPECT_FALSE(app.Get<Input>().IsControllerActive());
    EXPECT_FALSE(player.IsHeld("No such action"));
}

TEST(Input, FingersAndTheMouse)
{
    TestApp app;
    Input& input = app.Get<Input>();
    app.Touch(3, {100, 50});
    app.Touch(3, {110, 50});
    app.Touch(4, {500, 50});
    app.Lift(4);
    app.Frames();
    ASSERT_EQ(input.Touches().size(), 2u);
    EXPECT_EQ(input.Touches()[0].Phase, TouchPhase::Began);
    EXPECT_EQ(input.Touches()[0].Position, Vector2(100, 50)); // its first position
    EXPECT_EQ(input.Touches()[1].Phase, TouchPhase::Began);
    EXPECT_TRUE(input.MouseWentDown(0)); // a touch also counts as a click
    EXPECT_TRUE(input.MouseFollowsTouch());
    EXPECT_EQ(input.MousePosition(), Vector2(100, 50));
    app.Touch(3, {110, 80});
    app.Frames();
    EXPECT_EQ(input.Touches()[0].Movement, Vector2(10, 30));
    EXPECT_EQ(input.Touches()[1].Phase, TouchPhase::Ended);
    input.Interrupt();
    app.Frames();
    ASSERT_EQ(input.Touches().size(), 1u);
    EXPECT_EQ(input.Touches()[0].Phase, TouchPhase::Cancelled);
    EXPECT_TRUE(input.MouseWentUp(0));
    app.Touch(3, {0, 0}); // the finger is still on the screen, but its touch was cancelled
    app.Frames();
    EXPECT_TRUE(input.Touches().empty());

    input.MouseIsFinger = true;
    app.Click({20, 30});
    app.Frames();
    ASSERT_EQ(input.Touches().size(), 1u);
    EXPECT_EQ(input.Touches()[0].Phase, TouchPhase::Began);
    EXPECT_EQ(input.Touches()[0].Position, Vector2(20, 30));
    app.Frames();
    EXPECT_EQ(input.Touches()[0].Phase, TouchPhase::Ended);
    app.Frames();
    EXPECT_TRUE(input.Touches().empty());
    EXPECT_FALSE(input.MouseFollowsTouch());
}

TEST(Input, AClickCountsWhereThePointerWasHoweverFastItMovesOn)
{
    TestApp app;
    const Input& input = app.Get<Input>();
    app.Click({20, 30});
    app.Click({500, 600});
    app.MoveMouse({700, 40});
    const std::pair<bool, Vector2> course[] = {{true, {20, 30}},    {false, {20, 30}},  {true, {500, 600}},
                                               {false, {500, 600}}, {false, {700, 40}}, {false, {700, 40}}};
    for (const auto& [isDown, place] : course)
    {
        app.Frames();
        EXPECT_EQ(input.IsMouseHeld(0), isDown);
        EXPECT_EQ(input.MousePosition(), place);
    }

    app.HoldMouse(), app.MoveMouse({300, 40}), app.ReleaseMouse();
    app.Frames(2);
    EXPECT_TRUE(input.IsMouseHeld(0) && input.MousePosition() == Vector2(300, 40)) << "it pulls";
    app.Frames();
    EXPECT_TRUE(input.MouseWentUp(0));

    app.Click({20, 30});
    app.MoveMouse({700, 40});
    app.Frames(2);
    app.Get<Input>().Cursor = CursorMode::Locked; // the click started the fight
    app.Frames();
    EXPECT_EQ(input.MouseMovement(), Vector2()) << "the view must not jump";
}

TEST(Input, AButtonIsReleasedHoweverLongTheViewTurns)
{
    TestApp app;
    Input& input = app.Get<Input>();
    app.HoldMouse(), app.Frames(), app.ReleaseMouse();
    for (int frame = 0; frame < 2; ++frame) // the cursor has just been shown
        input.MoveMouseBy({5, 0}), app.Frames();
    EXPECT_FALSE(input.IsMouseHeld(0));
    EXPECT_EQ(input.MouseMovement(), Vector2(5, 0));
}

TEST(Input, EveryStepOfTheWheelCountsAlsoAfterAClick)
{
    TestApp app;
    Input& input = app.Get<Input>();
    for (const CursorMode cursor : {CursorMode::Shown, CursorMode::Locked})
    {
        input.Cursor = cursor;
        app.Click({20, 30});
        input.TurnWheel(1), input.TurnWheel(1), input.TurnWheel(1);
        app.MoveMouse({700, 40});
        float steps = 0;
        for (int frame = 0; frame < 5; ++frame)
            app.Frames(), steps += input.Wheel();
        EXPECT_EQ(steps, 3);
    }
}

TEST(Input, ShortcutsAndWhatIsPressedBesideThemStayApart)
{
    TestApp app;
    const Input& input = app.Get<Input>();
    // All in one long frame.
    app.Hold(Key::W), app.Hold(Key::LeftControl);
    for (int i = 0; i < 3; ++i)
        app.Press(Key::V);
    app.Release(Key::LeftControl), app.Hold(Key::D), app.Release(Key::W), app.HoldMouse();
    std::string course;
    for (int frame = 0; frame < 12; ++frame)
    {
        app.Frames();
        const std::string shortcut = input.IsHeld(Key::LeftControl) ? "Ctrl+" : "";
        for (const auto& [key, name] : {std::pair(Key::W, "W "), {Key::V, "V "}, {Key::D, "D "}})
            course += input.WentDown(key) ? shortcut + name : "";
        course += input.MouseWentDown(0) ? shortcut + "click" : "";
        EXPECT_EQ(input.IsHeld(Key::W), frame == 0) << "a release does not wait for the shortcuts";
    }
    EXPECT_EQ(course, "W Ctrl+V Ctrl+V Ctrl+V D click");
    EXPECT_FALSE(input.IsHeld(Key::LeftControl));
}

TEST(Input, AKeyThatRepeatsStaysHeldAfterALongFrameOfAFight)
{
    TestApp app;
    Input& input = app.Get<Input>();
    input.Cursor = CursorMode::Locked;
    app.Hold(Key::W), app.Frames();
    app.Release(Key::W), app.Hold(Key::W), input.RepeatKey(Key::W);
    app.Frames(3);
    EXPECT_TRUE(input.IsHeld(Key::W));
}

TEST(Input, ControllersComeGoAndChangeHands)
{
    TestApp app;
    Input& input = app.Get<Input>();
    std::string diary;
    input.Connected.Add([&](const ControllerNotice& notice)
                        { diary += "+" + notice.Name + std::to_string(notice.Id); });
    input.Disconnecting.Add([&](const ControllerNotice& notice)
                            { diary += input.FindController(notice.Kind, notice.Id) ? "?" : "!"; });
    input.Disconnected.Add([&](const ControllerNotice& notice) { diary += "-" + std::to_string(notice.Id); });
    Controller& first = input.Connect(ControllerKind::Joystick, "Pad", "a");
    Controller& second = input.Connect(ControllerKind::Joystick, "Pad", "b");
    EXPECT_EQ(input.Player().Joysticks().size(), 2u);
    InputPlayer& other = input.AddPlayer("Player1");
    other.Take(second);
    EXPECT_FALSE(input.Player().Holds(second));
    second.Set(static_cast<int>(PadElement::South), 1);
    app.Frames();
    EXPECT_TRUE(other.IsHeld("Jump"));
    EXPECT_FALSE(input.Player().IsHeld("Jump"));
    input.Disconnect(first);
    app.Frames();
    EXPECT_EQ(diary, "+Pad0+Pad1?-0");
    EXPECT_EQ(input.Player().LastActive(), nullptr);
}

TEST(Input, UsualKeysStayInTheirPlacesAndChosenOnesKeepTheirLetters)
{
    const KeyboardLayout french = {{Key::W, Key::Z},
                                   {Key::Z, Key::W},
                                   {Key::A, Key::Q},
                                   {Key::Q, Key::A},
                                   {Key::M, Key::Comma},
                                   {Key::Semicolon, Key::M},
                                   {Key::Comma, Key::Semicolon},
                                   {Key::Digit5, static_cast<Key>('(')}};
    TestApp app;
    Input& input = app.Get<Input>();
    const auto keysOf = [&](const char* action)
    {
        std::string keys;
        for (const ElementMapping& mapping : input.Player().MappingsOf(input.FindAction(action)->Id, input.Keyboard()))
            keys += input.Keyboard().ElementName(mapping.Element) + " ";
        return keys;
    };
    const auto choose = [&](const char* action, Key key)
    {
        for (ElementMapping& mapping : input.Player().MapOf(input.Keyboard())->Mappings)
            if (mapping.Action == input.FindAction(action)->Id)
                mapping.Element = static_cast<int>(key);
    };
    choose("Jump", Key::X), choose("Vote Up", Key::Z);
    input.SetLayout(french);
    EXPECT_EQ(keysOf("Move Forward"), "Up Down Z S ");
    EXPECT_EQ(keysOf("Jump"), "X ");
    EXPECT_EQ(keysOf("Vote Up"), "W ") << "its letter is now the one to walk with, so it keeps its place";
    input.SetLayout({});
    EXPECT_EQ(keysOf("Move Forward"), "Up Down W S ");

    choose("Jump", Key::Digit5), choose("Vote Up", Key::M);
    input.SetLayout(french);
    EXPECT_EQ(keysOf("Jump"), "( ") << "French keyboards have no key for a 5";
    EXPECT_EQ(keysOf("Vote Up"), "M ");
    input.SetLayout({}, true);
    EXPECT_EQ(keysOf("Jump") + keysOf("Vote Up"), "5 Semicolon ") << "on the same keyboard, nothing changes its place";
}

TEST(Input, KeysThatReplaceTheMouseTurnTheViewAsFarAtEachFrameRate)
{
    TestApp app;
    Input& input = app.Get<Input>();
    const int look = input.FindAction("Look Sideways")->Id;
    for (ControlMap& map : input.Player().Maps)
        if (map.Kind == ControllerKind::Keyboard)
            for (const auto& [key, isLeft] : {std::pair(Key::L, false), {Key::J, true}})
                map.Mappings.push_back({look, static_cast<int>(key), AxisRange::Full, isLeft});
    const auto inASecond = [&](int frames)
    {
        app.Time.FixedFrame = 1 / static_cast<float>(frames);
        float way = 0;
        for (int i = 0; i < frames; ++i, way += input.Player().Axis(look))
            app.Frames();
        return way;
    };
    input.SetKey(Key::L, true);
    for (const int rate : {20, 30, 60, 144})
        EXPECT_NEAR(inASecond(rate), 60, 0.1f) << rate;
    input.SetKey(Key::J, true);
    EXPECT_EQ(inASecond(60), 0);
}

} // namespace tarnwick
