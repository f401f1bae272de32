#include "engine/input/ControlMapper.h"
#include "engine/app/TestApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
class Shelf : public Component, public MappingStore
{
public:
    std::map<std::string, std::string> Texts;
    int Saves = 0;
    void SetString(const std::string& key, const std::string& text) override { Texts[key] = text; }
    std::string GetString(const std::string& key) override { return Texts.at(key); }
    bool HasKey(const std::string& key) override { return Texts.contains(key); }
    void CommitSave() override { ++Saves; }
};

ControlMapper::Row row(const ControlMapper& mapper, const std::string& name)
{
    for (const ControlMapper::Row& row : mapper.Rows())
        if (row.Name == name)
            return row;
    throw std::runtime_error("no row " + name);
}
} // namespace

TEST(ControlMapper, MapsAnewAndKeepsOrForgets)
{
    std::map<std::string, std::string> kept;
    {
        TestApp app;
        InputPlayer& player = app.Get<Input>().Player();
        Shelf& shelf = app.World.Create("Shelf").Add<Shelf>();
        shelf.Load();
        ControlMapper& mapper = app.World.Create("Mapper").Add<ControlMapper>();
        mapper.Labels = {{"Back", "Zurück"}};
        ControlMapper::Row back = row(mapper, "Zurück"), jump = row(mapper, "Jump");
        EXPECT_EQ(mapper.Elements(back, ControllerKind::Keyboard), "Down, S");

        mapper.Open();
        mapper.Listen(back, ControllerKind::Keyboard);
        app.Hold(Key::Space); // takes the key away from another row
        app.Frames();
        EXPECT_FALSE(mapper.IsListening());
        EXPECT_EQ(mapper.Elements(back, ControllerKind::Keyboard), "Space");
        EXPECT_EQ(mapper.Elements(jump, ControllerKind::Keyboard), "");
        app.Frames();
        EXPECT_EQ(player.Axis("Move Forward"), 0); // the key press that chose the control does not move the robot, too
        app.Release(Key::Space);
        app.Frames();
        app.Hold(Key::Space);
        app.Frames();
        EXPECT_EQ(player.Axis("Move Forward"), -1);
        mapper.Close(false);
        EXPECT_EQ(mapper.Elements(jump, ControllerKind::Keyboard), "Space");
        EXPECT_EQ(shelf.Saves, 0);

        mapper.Open();
        mapper.Listen(jump, ControllerKind::Keyboard);
        app.Press(Key::J);
        app.Frames();
        mapper.Listen(jump, ControllerKind::Mouse);
        app.Press(Key::Escape);
        app.Frames();
        EXPECT_FALSE(mapper.IsListening());
        mapper.Close(true);
        EXPECT_EQ(shelf.Saves, 1);
        kept = shelf.Texts;
        EXPECT_TRUE(app.Errors.empty());
    }
    TestApp app;
    app.Get<Input>().SetLayout({{Key::W, Key::Z}, {Key::Z, Key::W}}); // the next time, the player has another keyboard
    Shelf& shelf = app.World.Create("Shelf").Add<Shelf>();
    shelf.Texts = kept;
    shelf.Texts["Player0.Mouse"] = "broken";
    shelf.Load();
    ControlMapper& mapper = app.World.Create("Mapper").Add<ControlMapper>();
    EXPECT_EQ(mapper.Elements(row(mapper, "Forward"), ControllerKind::Keyboard), "Up, Z");
    EXPECT_EQ(mapper.Elements(row(mapper, "Jump"), ControllerKind::Keyboard), "J");
    EXPECT_EQ(mapper.Elements(row(mapper, "Attack"), ControllerKind::Mouse), "Left Button");
    mapper.Reset();
    EXPECT_EQ(mapper.Elements(row(mapper, "Jump"), ControllerKind::Keyboard), "Space");
}

TEST(ControlMapper, AChangeCostsNothingElse)
{
    TestApp app;
    Input& input = app.Get<Input>();
    ControlMapper& mapper = app.World.Create("Mapper").Add<ControlMapper>();
    constexpr ControllerKind pad = ControllerKind::Joystick;
    auto answer = [&](const char* name, PadElement element, float value)
    {
        mapper.Listen(row(mapper, name), pad);
        app.SetPad(element, value);
        app.Frames();
        app.SetPad(element, 0);
        app.Frames();
    };
    mapper.Open();
    app.SetPad(PadElement::South, 0); // connected while the screen is open

    answer("Forward", PadElement::RightY, -1);
    EXPECT_EQ(mapper.Elements(row(mapper, "Forward"), pad), "Right Y -");
    EXPECT_EQ(mapper.Elements(row(mapper, "Back"), pad), "Left Y -");
    EXPECT_EQ(mapper.Elements(row(mapper, "Look Up"), pad), "Right Y +");
    EXPECT_EQ(mapper.Elements(row(mapper, "Look Down"), pad), "");

    answer("Vote Up", PadElement::LeftStick, 1);
    answer("Vote Up", PadElement::Up, 1); // it also controls menus, but nobody votes there
    EXPECT_EQ(mapper.Elements(row(mapper, "Vote Up"), pad), "Up");

    answer("Attack", PadElement::South, 1); // menus keep it, since players could not assign it again
    app.SetPad(PadElement::South, 1);
    app.Frames();
    EXPECT_TRUE(input.Player().IsHeld("Attack"));
    EXPECT_TRUE(input.Player().IsHeld("Submit"));
    EXPECT_FALSE(input.Player().IsHeld("Jump"));

    mapper.Close(false);
    app.Frames();
    EXPECT_TRUE(input.Player().IsHeld("Jump"));
    EXPECT_FALSE(input.Player().IsHeld("Attack"));
}

TEST(ControlMapper, OnlyWhatIsMeantAnswers)
{
    /// Behaves like a button on the screen: it reacts in the frame of the press, before the mapper's own step.
    class Cell : public System
    {
    public:
        std::function<void()> Pressed;
        void OnPointer() override
        {
            if (Pressed)
                std::exchange(Pressed, {})();
        }
    };
    TestApp app;
    Cell& cell = app.Add<Cell>();
    ControlMapper& mapper = app.World.Create("Mapper").Add<ControlMapper>();
    ControlMapper::Row jump = row(mapper, "Jump");

    app.SetPad(PadElement::LeftY, -1); // the player is still moving down the rows
    app.SetPad(PadElement::South, 1);
    cell.Pressed = [&] { mapper.Listen(jump, ControllerKind::Joystick); };
    app.Frames(3);
    EXPECT_TRUE(mapper.IsListening());
    app.SetPad(PadElement::LeftTrigger, 1);
    app.Frames();
    EXPECT_EQ(mapper.Elements(jump, ControllerKind::Joystick), "Left Trigger");

    mapper.Listen(jump, ControllerKind::Mouse);
    app.Get<Input>().MoveMouseBy({40, 0});
    app.Frames();
    app.HoldMouse(2);
    app.Frames();
    EXPECT_EQ(mapper.Elements(jump, ControllerKind::Mouse), "Middle Button");
}

TEST(ControlMapper, AKeyIsTakenOnlyFromWhatIsWantedAtTheSameMoment)
{
    TestApp app;
    Input& input = app.Get<Input>();
    ControlMapper& mapper = app.World.Create("Mapper").Add<ControlMapper>();
    constexpr ControllerKind mouse = ControllerKind::Mouse, keyboard = ControllerKind::Keyboard;
    mapper.Open();
    mapper.Listen(row(mapper, "Jump"), mouse);
    app.HoldMouse(0);
    app.Frames();
    app.ReleaseMouse(0);
    app.Frames();
    EXPECT_EQ(mapper.Elements(row(mapper, "Jump"), mouse), "Left Button");
    EXPECT_EQ(mapper.Elements(row(mapper, "Attack"), mouse), "");
    EXPECT_EQ(mapper.Elements(row(mapper, "Ship Fire Laser"), mouse), "Left Button") << "nobody jumps in a ship";
    EXPECT_EQ(mapper.Robbed(), std::vector<std::string>{"Attack"});

    // A key that also pauses the game is refused. The mapper then accepts the next one.
    std::string refused;
    mapper.Refused.Add(Callback<const std::string&>([&](const std::string& element) { refused = element; }));
    mapper.Listen(row(mapper, "Jump"), keyboard);
    app.Press(Key::P);
    app.Frames(2);
    EXPECT_EQ(refused, "P");
    EXPECT_TRUE(mapper.IsListening());
    app.Press(Key::F);
    app.Frames(2);
    EXPECT_EQ(mapper.Elements(row(mapper, "Jump"), keyboard), "F");
    EXPECT_EQ(mapper.Robbed(), std::vector<std::string>{"Transfer"});

    // Mouse movement can only control the view.
    for (auto [name, moves] : {std::pair("Forward", false), {"Look Up", true}})
    {
        mapper.Listen(row(mapper, name), mouse);
        app.Frames();
        input.MoveMouseBy({0, -40});
        app.Frames();
        EXPECT_NE(mapper.IsListening(), moves) << name;
        mapper.StopListening();
    }
    EXPECT_EQ(mapper.Elements(row(mapper, "Look Up"), mouse), "Move Y +");
    EXPECT_EQ(mapper.Elements(row(mapper, "Look Down"), mouse), "Move Y -");
}

TEST(ControlMapper, WhoeverSwapsStrikeAndKickFindsLaserAndMissilesSwappedToo)
{
    struct Case
    {
        ControllerKind Kind;
        const char *Strike, *Kick;
        std::function<void(TestApp&, bool isStrike)> Press;
    };
    const Case cases[] = {{ControllerKind::Mouse, "Left Button", "Right Button",
                           [](TestApp& app, bool isStrike)
                           {
                               app.HoldMouse(isStrike ? 0 : 1);
                               app.Frames(2);
                               app.ReleaseMouse(isStrike ? 0 : 1);
                               app.Frames(2);
                           }},
                          {ControllerKind::Joystick, "Right Trigger", "Left Trigger",
                           [](TestApp& app, bool isStrike)
                           {
                               const PadElement trigger = isStrike ? PadElement::RightTrigger : PadElement::LeftTrigger;
                               app.SetPad(trigger, 1);
                               app.Frames(2);
                               app.SetPad(trigger, 0);
                               app.Frames(2);
                           }}};
    for (const Case& device : cases)
        for (const bool beginsWithKick : {false, true})
        {
            TestApp app;
            app.SetPad(PadElement::Guide, 0);
            ControlMapper& mapper = app.World.Create("Mapper").Add<ControlMapper>();
            const auto map = [&](const char* name, bool toStrike)
            {
                mapper.Listen(row(mapper, name), device.Kind);
                device.Press(app, toStrike);
            };
            const auto expect = [&](const char* strike, const char* kick)
            {
                EXPECT_EQ(mapper.Elements(row(mapper, "Attack"), device.Kind), strike);
                EXPECT_EQ(mapper.Elements(row(mapper, "Second Attack"), device.Kind), kick);
                EXPECT_EQ(mapper.Elements(row(mapper, "Ship Fire Laser"), device.Kind), strike);
            };
            for (const bool isSwapped : {true, false})
            {
                if (beginsWithKick)
                    map("Second Attack", isSwapped);
                map("Attack", !isSwapped);
                map("Second Attack", isSwapped);
                isSwapped ? expect(device.Kick, device.Strike) : expect(device.Strike, device.Kick);
            }
        }
}

TEST(ControlMapper, EveryElementIsFoundByTheNameThatIsStored)
{
    for (ControllerKind kind : {ControllerKind::Keyboard, ControllerKind::Mouse, ControllerKind::Joystick})
    {
        Controller controller(0, kind, {});
        for (int i = 0; i < controller.ElementCount(); ++i)
            EXPECT_EQ(controller.ElementNamed(controller.ElementName(i)), i) << controller.ElementName(i);
    }
}

} // namespace tarnwick
