#include "engine/app/TestApp.h"
#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/ClipArea.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Interface.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/StackLayout.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// Records what a pointer does to it.
class Pad : public Component, public PointerReceiver, public DragReceiver, public WheelReceiver
{
public:
    std::string Heard;
    void OnPointerEnter(const PointerEvent& event) override { Heard += "enter" + std::to_string(event.Pointer) + " "; }
    void OnPointerExit(const PointerEvent& event) override { Heard += "exit" + std::to_string(event.Pointer) + " "; }
    void OnPointerDown(const PointerEvent& event) override { Heard += "down" + std::to_string(event.Pointer) + " "; }
    void OnPointerUp(const PointerEvent& event) override { Heard += "up" + std::to_string(event.Pointer) + " "; }
    void OnDrag(const PointerEvent& event) override { Heard += "drag" + std::to_string(event.Pointer) + " "; }
    void OnWheel(const PointerEvent&) override { Heard += "wheel "; }
    bool DragsAtOnce() const override { return true; }
    std::string Take() { return std::exchange(Heard, {}); }
};

/// Counts how often it is selected.
class FocusCounter : public Component, public FocusReceiver
{
public:
    int Count = 0;
    void OnSelected() override { ++Count; }
};

class ControlsTest : public testing::Test
{
protected:
    ControlsTest() : In(App.Get<Input>()), Ui(App.Get<Interface>())
    {
        Root = &App.World.Create("Root");
        Root->Add<Rectangle>();
        Root->Add<Canvas>();
    }
    /// Adds an element whose centre is at that point of the screen. Pixels count from the upper left, and are as large
    /// as units here.
    template <class T>
    T& add(Vector2 middle, Vector2 size = {100, 40}, Object* parent = nullptr)
    {
        Object& object = App.World.Create("Element", parent ? parent : Root);
        object.Add<Rectangle>().SetSize(size);
        object.Find<Rectangle>()->SetPosition({middle.X, 720 - middle.Y, 0});
        object.Add<Image>();
        return object.Add<T>();
    }
    void click(Vector2 at)
    {
        In.MoveMouseTo(at);
        In.SetMouseButton(0, true);
        App.Frames();
        In.SetMouseButton(0, false);
        App.Frames();
    }
    void strike(Key key)
    {
        In.SetKey(key, true);
        App.Frames();
        In.SetKey(key, false);
        App.Frames();
    }
    TestApp App;
    Input& In;
    Interface& Ui;
    Object* Root;
};
} // namespace

TEST_F(ControlsTest, ButtonsAreClickedWhereTheyAreSeen)
{
    int clicks = 0;
    Button& button = add<Button>({300, 300});
    button.Clicked.Add([&] { ++clicks; });
    click({300, 300});
    EXPECT_EQ(clicks, 1);
    click({400, 300});
    EXPECT_EQ(clicks, 1);

    In.MoveMouseTo({300, 300}); // releases the button outside the control
    In.SetMouseButton(0, true);
    App.Frames();
    EXPECT_TRUE(button.IsPressed());
    In.MoveMouseTo({500, 300});
    In.SetMouseButton(0, false);
    App.Frames(2);
    EXPECT_FALSE(button.IsPressed());
    EXPECT_EQ(clicks, 1);

    App.Time.Scale = 0; // also works during a pause
    click({300, 300});
    EXPECT_EQ(clicks, 2);
    CanvasGroup& group = Root->Add<CanvasGroup>();
    group.Interactable = false;
    click({300, 300});
    button.Click();
    EXPECT_EQ(clicks, 2);
    group.Interactable = true;
    Graphic& cover = add<Pad>({300, 300}, {20, 20}).Self().Find<Image>()[0];
    EXPECT_EQ(Ui.At({300, 300}).size(), 2u);
    EXPECT_EQ(Ui.At({300, 300})[0].Part, &cover);
    click({300, 300});
    EXPECT_EQ(clicks, 2);
    cover.TakesPointer = false;
    click({300, 300});
    EXPECT_EQ(clicks, 3);
    EXPECT_TRUE(Ui.At({10, 10}).empty());
}

TEST_F(ControlsTest, EveryFingerHasItsOwnElement)
{
    Pad &stick = add<Pad>({200, 500}, {100, 100}), &quick = add<Pad>({400, 500}, {100, 100});
    In.SetTouch(3, TouchPhase::Began, {200, 500});
    In.SetTouch(5, TouchPhase::Began, {400, 500});
    App.Frames();
    EXPECT_EQ(stick.Take(), "enter3 down3 ");
    EXPECT_EQ(quick.Take(), "enter5 down5 ");
    EXPECT_EQ(Ui.PressedBy(5), &quick.Self());
    In.SetTouch(3, TouchPhase::Moved, {400, 520});
    App.Frames();
    EXPECT_EQ(stick.Take(), "exit3 drag3 "); // the finger still belongs to the stick
    EXPECT_EQ(quick.Take(), "enter3 ");
    In.SetTouch(3, TouchPhase::Ended, {420, 520});
    In.SetTouch(5, TouchPhase::Cancelled, {400, 500});
    App.Frames();
    EXPECT_EQ(stick.Take(), "drag3 "); // a movement is seen before the finger leaves
    EXPECT_EQ(quick.Take(), "up5 exit5 ");
    App.Frames();
    EXPECT_EQ(stick.Take(), "up3 ");
    EXPECT_EQ(quick.Take(), "exit3 ");
}

TEST_F(ControlsTest, TheMouseDoesNotHoverWhereTheLastFingerWas)
{
    Pad& pad = add<Pad>({200, 500});
    In.HasTouchScreen = true;
    In.SetTouch(0, TouchPhase::Began, {200, 500});
    In.SetTouch(0, TouchPhase::Ended, {200, 500});
    App.Frames(4);
    EXPECT_EQ(pad.Take(), "enter0 down0 up0 exit0 ");
    In.TurnWheel(1);
    App.Frames();
    EXPECT_EQ(pad.Take(), "wheel ");
    click({200, 500});
    EXPECT_EQ(pad.Take(), "enter-1 down-1 up-1 exit-1 ");
    In.HasTouchScreen = false; // the player uses the mouse
    App.Frames();
    EXPECT_EQ(pad.Take(), "enter-1 ");
}

TEST_F(ControlsTest, SlidersFollowPointerAndKeys)
{
    Slider& slider = add<Slider>({640, 200}, {200, 30});
    slider.Handle = App.World.Create("Handle", &slider.Self()).Add<Rectangle>();
    slider.Minimum = 0, slider.Maximum = 10, slider.WholeNumbers = true;
    std::vector<float> heard;
    slider.Changed.Add([&](float value) { heard.push_back(value); });
    In.MoveMouseTo({540, 200});
    In.SetMouseButton(0, true);
    App.Frames();
    In.MoveMouseTo({681, 400});
    App.Frames();
    In.SetMouseButton(0, false);
    App.Frames();
    EXPECT_EQ(slider.Value(), 7);
    slider.SetValue(7);
    slider.SetValue(99);
    EXPECT_EQ(heard, (std::vector<float>{7, 10}));
    App.Frames();
    EXPECT_EQ(slider.Handle->AnchorMin().X, 1);
    slider.Select();
    strike(Key::Left);
    EXPECT_EQ(slider.Value(), 9);
}

TEST_F(ControlsTest, TheFocusWalksAndIsHeard)
{
    Button &a = add<Button>({300, 100}), &b = add<Button>({300, 160}), &c = add<Button>({300, 220}),
           &aside = add<Button>({500, 150});
    int submitted = 0;
    c.Clicked.Add([&] { ++submitted; });
    strike(Key::Down);
    EXPECT_EQ(Ui.Selected(), nullptr);
    Ui.SelectAfterSeconds(&a.Self(), 0.1f);
    App.Frames(2);
    EXPECT_EQ(Ui.Selected(), nullptr);
    App.RunFor(0.1);
    EXPECT_TRUE(a.IsSelected());
    strike(Key::Down);
    EXPECT_TRUE(b.IsSelected());
    b.Interactable = false;
    strike(Key::Up);
    strike(Key::Down);
    EXPECT_TRUE(c.IsSelected()); // skips the disabled one
    strike(Key::Return);
    EXPECT_EQ(submitted, 1);
    b.Interactable = true;
    b.RightOf = c;
    b.Select();
    strike(Key::Right);
    EXPECT_TRUE(c.IsSelected());
    c.Navigation = NavigationMode::Vertical;
    EXPECT_EQ(c.FindTowards(Direction::Right), nullptr);
    EXPECT_EQ(Ui.Selectables().size(), 4u);
    Controller& pad = In.Connect(ControllerKind::Joystick, "Pad");
    aside.Select();
    pad.Set(static_cast<int>(PadElement::LeftX), -1);
    App.Frames(3);
    EXPECT_TRUE(a.IsSelected() || b.IsSelected());
    EXPECT_TRUE(Ui.ShowsFocus());
    aside.Select();
    aside.Self().SetActive(false);
    EXPECT_EQ(Ui.Selected(), nullptr);
    b.TakesFirstFocus = true;
    pad.Set(static_cast<int>(PadElement::LeftX), 0);
    strike(Key::Down);
    EXPECT_TRUE(b.IsSelected());
}

TEST_F(ControlsTest, TheFocusFollowsAThumbThatRollsToAnotherDirection)
{
    Button &start = add<Button>({300, 100}), &right = add<Button>({500, 100}), &below = add<Button>({500, 200});
    Controller& pad = In.Connect(ControllerKind::Joystick, "Pad");
    const auto push = [&](PadElement element, float value, int frames)
    { pad.Set(static_cast<int>(element), value), App.Frames(frames); };
    start.Select();
    push(PadElement::Right, 1, 6), push(PadElement::Down, 1, 3), push(PadElement::Right, 0, 5);
    EXPECT_TRUE(below.IsSelected());
    push(PadElement::Down, 0, 1);

    start.Select();
    push(PadElement::Right, 1, 6), push(PadElement::Down, 1, 3), push(PadElement::Right, 0, 1);
    push(PadElement::Down, 0, 5);
    EXPECT_TRUE(right.IsSelected()) << "a thumb that leaves both buttons lets go of one first";

    start.Select();
    push(PadElement::LeftX, 0.72f, 1);
    for (const float up : {-0.7f, -0.74f, -0.7f, -0.74f})
        push(PadElement::LeftY, up, 5);
    EXPECT_TRUE(right.IsSelected()) << "a stick between two directions trembles";
}

TEST_F(ControlsTest, AButtonThatHasGoneMeanwhileIsNotSelectedLater)
{
    Button& button = add<Button>({300, 100});
    const FocusCounter& focus = button.Self().Add<FocusCounter>();
    Ui.SelectAfterSeconds(&button.Self(), 0.1f);
    button.Self().SetActive(false);
    App.RunFor(0.2);
    EXPECT_EQ(focus.Count, 0) << "the player would hear it";
}

TEST_F(ControlsTest, ListsScrollByDragWheelAndFocus)
{
    ScrollView& view = add<ScrollView>({640, 300}, {200, 200});
    view.Self().Add<ClipArea>();
    Object& content = App.World.Create("Content", &view.Self());
    Rectangle& frame = content.Add<Rectangle>();
    frame.SetAnchors({0, 1}, {1, 1});
    frame.SetPivot({0.5f, 1});
    frame.SetSizeBeyondAnchors({0, 0});
    content.Add<StackLayout>();
    content.Add<SizeFitter>().Vertical = Fit::Preferred;
    view.Content = frame;
    int clicks = 0;
    std::vector<Button*> rows;
    for (int i = 0; i < 10; ++i)
    {
        rows.push_back(&add<Button>({0, 0}, {200, 50}, &content));
        rows.back()->Clicked.Add([&] { ++clicks; });
    }
    App.Frames();
    EXPECT_EQ(view.VerticalPosition(), 1);
    In.MoveMouseTo({640, 380});
    In.SetMouseButton(0, true);
    App.Frames();
    EXPECT_TRUE(rows[3]->IsPressed());
    In.MoveMouseTo({640, 280}); // scrolls the list instead of pressing the button
    App.Frames();
    EXPECT_FALSE(rows[3]->IsPressed());
    EXPECT_NEAR(frame.AnchoredPosition().Y, 100, 0.5f);
    In.SetMouseButton(0, false);
    App.Frames(200);
    EXPECT_EQ(clicks, 0);
    EXPECT_GE(frame.AnchoredPosition().Y, 100);
    view.SetVerticalPosition(0);
    EXPECT_NEAR(frame.AnchoredPosition().Y, 300, 0.01f);
    In.TurnWheel(1);
    App.Frames();
    EXPECT_NEAR(frame.AnchoredPosition().Y, 240, 0.01f);
    Ui.Select(&rows[9]->Self());
    for (int i = 0; i < 9; ++i)
        strike(Key::Up);
    EXPECT_EQ(view.VerticalPosition(), 1);
    EXPECT_TRUE(Ui.At({640, 450}).empty()); // the pointer cannot reach rows beyond the edge

    Button &title = add<Button>({640, 40}), &tab = add<Button>({640, 160});
    view.SetVerticalPosition(0);
    tab.Select();
    strike(Key::Up); // some rows are between the two buttons now, but out of sight
    EXPECT_TRUE(title.IsSelected());
}

TEST_F(ControlsTest, AScaledListStaysUnderTheFingerAndIsThrownOnlyByOneThatMoves)
{
    ScrollView& view = add<ScrollView>({640, 300}, {400, 400});
    view.Self().SetLocalScale({0.5f, 0.5f, 1});
    Rectangle& frame = App.World.Create("Content", &view.Self()).Add<Rectangle>();
    frame.SetAnchor({0.5f, 1}), frame.SetPivot({0.5f, 1}), frame.SetSize({400, 4000});
    view.Content = frame;
    for (int rest : {20, 0})
    {
        view.SetVerticalPosition(1);
        for (float y : {380.0f, 330.0f, 280.0f})
            App.Touch(0, {640, y}), App.Frames();
        EXPECT_NEAR(frame.AnchoredPosition().Y, 200, 0.5f);
        App.Frames(rest);
        App.Lift(0);
        App.Frames(30);
        EXPECT_EQ(frame.AnchoredPosition().Y > 201, rest == 0) << rest;
    }
}

TEST_F(ControlsTest, DropdownsKeepAValueThatTheirOptionsStillLack)
{
    Dropdown& dropdown = add<Dropdown>({640, 100}, {200, 40});
    Object& list = App.World.Create("List", &dropdown.Self());
    Rectangle& frame = list.Add<Rectangle>();
    frame.SetAnchor({0.5f, 0}), frame.SetPivot({0.5f, 1}), frame.SetSize({200, 300});
    Object& rows = App.World.Create("Rows", &list);
    rows.Add<Rectangle>().SetInsets(0, 0, 0, 0);
    rows.Add<StackLayout>();
    add<Toggle>({0, 0}, {200, 40}, &rows);
    list.SetActive(false);
    dropdown.List = frame;
    std::vector<int> heard;
    dropdown.Changed.Add([&](int value) { heard.push_back(value); });
    dropdown.SetValue(2);
    dropdown.Options = {{"Low"}, {"Middle"}, {"High"}};
    EXPECT_EQ(dropdown.Chosen()->Text, "High");
    dropdown.SetValue(-1);
    EXPECT_EQ(dropdown.Chosen(), nullptr);
    App.Frames();
    click({640, 100});
    ASSERT_TRUE(dropdown.Self().ChildNamed("Dropdown List"));
    EXPECT_EQ(rows.ChildCount(), 1);
    App.Frames(10);
    click({640, 120 + 60}); // selects the second row
    EXPECT_EQ(dropdown.Value(), 1);
    App.Frames(10);
    EXPECT_FALSE(dropdown.Self().ChildNamed("Dropdown List"));
    EXPECT_EQ(heard, (std::vector<int>{2, -1, 1}));
    click({640, 100});
    App.Frames(10);
    click({50, 50});
    EXPECT_FALSE(dropdown.IsOpen());

    add<Button>({640, 400}); // the keys must not select anything behind the list
    App.Frames(10);
    dropdown.Show();
    for (int i = 0; i < 4; ++i)
        strike(Key::Down);
    strike(Key::Return);
    EXPECT_EQ(dropdown.Value(), 2);
    EXPECT_TRUE(dropdown.IsSelected());
    App.Frames(10);
    dropdown.Navigation = NavigationMode::None; // beside the tools of an editor, keys have other meanings
    click({640, 100});
    App.Frames(10);
    click({640, 120 + 60});
    strike(Key::Space);
    EXPECT_EQ(dropdown.Value(), 1);
    EXPECT_FALSE(dropdown.IsOpen());
}

TEST_F(ControlsTest, TextIsTypedAndFiltered)
{
    TextInput& input = add<TextInput>({640, 100}, {200, 40});
    Object& shown = App.World.Create("Shown", &input.Self());
    shown.Add<Rectangle>().SetInsets(5, 0, 5, 0);
    input.Shown = shown.Add<Label>();
    std::string ended;
    input.EndEdit.Add([&](const std::string& text) { ended = text; });
    click({640, 100});
    EXPECT_TRUE(Ui.IsTyping());
    EXPECT_TRUE(In.WantsText);
    auto type = [&](const char* text)
    {
        In.Type(text);
        App.Frames();
    };
    type("Pilöt");
    strike(Key::Backspace);
    strike(Key::Home);
    type("日");
    EXPECT_EQ(input.Text(), "日Pilö");
    EXPECT_EQ(input.Shown->Text, "日Pilö");
    strike(Key::Return);
    EXPECT_EQ(ended, "日Pilö");
    EXPECT_FALSE(Ui.IsTyping());

    struct Case
    {
        TextKind Kind;
        const char* Expected;
    };
    for (const Case& c : {Case{TextKind::WholeNumber, "-125"}, Case{TextKind::Decimal, "-1.25"},
                          Case{TextKind::LettersAndDigits, "12x5"}})
    {
        input.Kind = c.Kind;
        input.SetText("");
        input.Activate();
        type("-1,2 x.5-");
        EXPECT_EQ(input.Text(), c.Expected);
        input.Deactivate();
    }
    input.Kind = TextKind::Free;
    input.Longest = 3;
    input.Filter = [](const std::string&, int, char32_t c) { return c == 'x' ? 0 : c == 'a' ? U'A' : c; };
    input.SetText("");
    input.Activate();
    type("xabcd");
    EXPECT_EQ(input.Text(), "Abc");
    strike(Key::Escape); // restores the old text
    EXPECT_EQ(input.Text(), "");

    for (PadElement way : {PadElement::South, PadElement::East}) // a controller can also end the typing
    {
        input.Activate();
        App.SetPad(way, 1);
        App.Frames(2);
        EXPECT_FALSE(Ui.IsTyping());
    }
}

TEST_F(ControlsTest, WhatAFieldHasTakenDoesNothingElseHoweverLongTheFrame)
{
    TextInput& input = add<TextInput>({640, 100}, {200, 40});
    input.SetText("Seventy");
    input.Activate();
    App.Frames();
    for (int i = 0; i < 7; ++i)
        App.Press(Key::Backspace);
    App.Hold(Key::LeftShift), App.Press(Key::A), In.Type("A"), App.Release(Key::LeftShift);
    App.Press(Key::B), In.Type("b"), App.Press(Key::Left), App.Press(Key::C), In.Type("c");
    App.Press(Key::Return), App.Press(Key::Delete);
    App.Frames();
    EXPECT_EQ(input.Text(), "Acb");
    EXPECT_FALSE(input.IsTyping());
    std::string later;
    for (int i = 0; i < 20; ++i)
    {
        App.Frames();
        for (int key = 0; key < In.Keyboard().ElementCount(); ++key)
            later += In.Keyboard().WentDown(key) ? In.Keyboard().ElementName(key) + " " : "";
    }
    EXPECT_EQ(later, "Delete ") << "only what was pressed after the field had been left";

    App.Click({640, 100}), App.Press(Key::Backspace), In.Type("!"); // keys that follow a click belong to its field
    for (int i = 0; i < 6; ++i)
    {
        App.Frames();
        EXPECT_TRUE(!In.WentDown(Key::Backspace) || Ui.TookKeys());
    }
    EXPECT_EQ(input.Text(), "!") << "all of it was selected";

    In.Type("?"), App.Press(Key::Delete),
        App.Click({640, 300}); // keys before a click belong to the field that it leaves
    for (int i = 0; i < 6; ++i)
    {
        App.Frames();
        EXPECT_TRUE(!In.WentDown(Key::Delete) || Ui.TookKeys());
    }
    EXPECT_EQ(input.Text(), "!?");
    EXPECT_FALSE(input.IsTyping());

    App.Touch(0, {640, 100}), App.Lift(0), App.Press(Key::A), In.Type("a"), App.Frames(6);
    EXPECT_EQ(input.Text(), "a") << "the same after a tap";
    App.Press(Key::Return), App.Frames(2);

    App.Press(Key::LeftShift), App.Hold(Key::LeftShift), App.Frames(); // takes two more frames
    input.Activate(), App.Release(Key::LeftShift), App.Frames(5);
    EXPECT_FALSE(In.IsHeld(Key::LeftShift));
}

TEST(Controls, TheStyleSheetHoldsTogether)
{
    TestApp app;
    for (const std::string& path : app.Resources.List("ui", ".template"))
        EXPECT_TRUE(app.Resources.Template(path)) << path;
    app.World.LoadScene("Controls");
    app.Frames(3);
    EXPECT_EQ(app.Errors, std::vector<std::string>());
    EXPECT_EQ(app.World.FindNamed("Volume")->Find<Slider>()->Value(), 0.65f);
    // Letters and pictures share a texture, so a panel needs only a few draw calls.
    EXPECT_LE(app.Get<Interface>().Drawn().Commands.size(), 8u);
    app.World.FindNamed("Arena")->Find<Dropdown>()->SetValue(6);
    app.World.FindNamed("Arena")->Find<Dropdown>()->Show();
    app.Frames(10);
    EXPECT_EQ(app.World.FindNamed("Dropdown List")->FindBelow<StackLayout>()->Self().ChildCount(), 7);
    EXPECT_LT(app.World.FindNamed("Dropdown List")->Find<ScrollView>()->VerticalPosition(), 0.01f) << "to the choice";
    app.World.LoadScene("Controls");
    app.Frames(2);
    EXPECT_EQ(app.Errors, std::vector<std::string>());
}

} // namespace tarnwick
