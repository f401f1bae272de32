/*
 * Runs single UI widgets inside a headless game and compares what they show with what was put in.
 * The fixture builds one sheet with a canvas, and tests hang bare elements or whole templates
 * below it. Most behaviour is driven by stepping frames, so a check usually follows a frame call;
 * where none stands between action and check, the effect has to be immediate. Errors logged by the
 * game are collected in a shared list that must be empty when a test ends.
 */
#include "core/input/InputManager.h"
#include "core/input/navigation/ControllerSelectableNavigationSetter.h"
#include "core/input/navigation/GamePadItemScrollSelect.h"
#include "engine/base/Calendar.h"
#include "engine/input/Controller.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ColourPicker.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextInput.h"
#include "tests/support/game/GameApp.h"
#include "ui/widgets/BuildFlavourRules.h"
#include "ui/widgets/CountdownPanel.h"
#include "ui/widgets/LayoutHelpers.h"
#include "ui/widgets/UIAnimations.h"
#include "ui/widgets/UIColorSwapper.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
// Sheet is made from Game.World while the members are initialised, so it has to stay declared
// after Game.
struct Widgets : testing::Test
{
    GameApp Game;
    Object& Sheet = Game.World.Create("Sheet");

    void SetUp() override
    {
        Sheet.Add<Rectangle>();
        Sheet.Add<Canvas>();
        InputManager& input = Game.AddManager<InputManager>();
        input.Initialize();
        input.SetCursorEnabled(true);
    }
    // A test that provokes errors on purpose must clear the list itself, or it fails here.
    void TearDown() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }

    template <class T>
    T& element()
    {
        // The object's name shows up in logged errors; the colour swapper test matches on it.
        Object& object = Game.World.Create("Element", &Sheet);
        object.Add<Rectangle>();
        return object.Add<T>();
    }
    // Puts a template below the given parent, or directly on the sheet when there is none.
    Object& place(const char* source, Object* parent = nullptr)
    {
        return Game.World.Instantiate(*Game.Resources.Template(source), Placement(parent ? *parent : Sheet));
    }
};
} // namespace

TEST_F(Widgets, AWriterTypesWholeCharactersAndRestsAfterALine)
{
    Label& label = element<Label>();
    // The second and third letters take several bytes in UTF-8, so a writer that cut by bytes
    // would show broken text.
    label.Text = "aü机d\nef";
    LineByLineTextWriter& writer = label.Self().Add<LineByLineTextWriter>();
    writer.TextField = label;
    writer.CharatersPerSecond = 156; // 2.6 letters per frame
    writer.WaitForNewLines = 1.5f / 60;
    // Frame one has earned 2.6 letters and shows 2. Frame two has earned 5.2 and shows 5, the line
    // break included. The pause of one and a half frames then keeps the text unchanged for two
    // frames, and the last two letters follow in the fifth.
    for (const char* written : {"aü", "aü机d\n", "aü机d\n", "aü机d\n", "aü机d\nef"})
    {
        Game.Frames();
        EXPECT_EQ(label.Text, written);
    }
    // The writer switches itself off one frame after the last letters, not in the same frame.
    Game.Frames();
    EXPECT_FALSE(writer.IsEnabled());
}

TEST_F(Widgets, AColourIsPickedByEyeOrTyped)
{
    ColourPicker& picker = *place("ui/ColourPicker").Find<ColourPicker>();
    std::string told;
    picker.Changed.Add({picker, [&](const Colour& colour) { told += colour.Hex() + " "; }});
    // The alpha of 0.3 is dropped: the first colour told ends in FF.
    picker.SetValue({0, 1, 0, 0.3f});
    picker.Code->SetText("0000ff");
    // Five digits are no complete colour, so nothing is told for them.
    picker.Code->SetText("0000f");
    EXPECT_EQ(told, "00FF00FF 0000FFFF ");
    // Hue cannot be derived from black, so the slider must keep the blue from before, 240 of 360
    // degrees or 2/3. Without that, the press on the shades below could not give blue again.
    picker.SetValue({0, 0, 0});
    EXPECT_NEAR(picker.Hue->Value(), 2 / 3.0f, 0.001f) << "black has no hue of its own";
    const Rect area = picker.Shades->Find<Rectangle>()->OnScreen();
    PointerEvent press;
    // This corner holds the pure hue at full strength.
    press.Position = {area.X + area.Width, area.Y};
    picker.Shades->OnPointerDown(press);
    EXPECT_EQ(picker.Value().Bytes(), (Colour32{0, 0, 255, 255}));
    // Lies 50 outside the area on both axes. The drag is clamped to the nearest corner, which is
    // white.
    press.Position = {area.X - 50, area.Y - 50};
    picker.Shades->OnDrag(press);
    EXPECT_EQ(picker.Value(), Colour::White());
    // White has no saturation, so turning the hue leaves the code as it was.
    picker.Hue->SetValue(0);
    EXPECT_EQ(picker.Code->Text(), "FFFFFF");
}

TEST_F(Widgets, ACountdownLeavesOutLeadingNoughts)
{
    CountdownPanel& panel = element<CountdownPanel>();
    for (auto [label, root] : {std::pair{&panel.DaysLabel, &panel.DaysRoot},
                               {&panel.HoursLabel, &panel.HoursRoot},
                               {&panel.MinutesLabel, &panel.MinutesRoot},
                               {&panel.SecondsLabel, &panel.SecondsRoot}})
    {
        *label = element<Label>();
        *root = (*label)->Self();
    }
    panel.CountdownContextLabel = element<Label>();
    auto shownFor = [&](int64_t seconds)
    {
        // The extra 0.99 seconds absorb the time that passes between this call and the frame. The
        // remainder is rounded down to whole seconds, so the expected text holds unless the step
        // takes longer than that.
        panel.Initialize(UtcNow() + seconds * TicksPerSecond + TicksPerSecond * 99 / 100, "Soon", "");
        panel.OnFrame();
        std::string shown;
        for (const Label* label :
             {panel.DaysLabel.Get(), panel.HoursLabel.Get(), panel.MinutesLabel.Get(), panel.SecondsLabel.Get()})
            shown += label->Self().IsActive() ? label->Text + " " : "";
        return shown;
    };
    // 86405 seconds are one day and 5 seconds. Noughts after the first part that counts stay,
    // padded to two digits; an hour less a second shows no days or hours.
    EXPECT_EQ(shownFor(86'405), "1 00 00 05 ");
    EXPECT_EQ(shownFor(3'599), "59 59 ");
    // Even with the 0.99 seconds added the end lies about 4 seconds in the past, which hides the
    // whole panel.
    shownFor(-5);
    EXPECT_FALSE(panel.Self().IsActive());
}

TEST_F(Widgets, DetailsGoWhenTheirObjectIsOutOfProportion)
{
    // A ratio of 10 between two axes is still accepted and 11 is not, whichever axis is the long
    // one. A zero axis counts as out of proportion, while the negative scale leaves the detail
    // shown.
    for (auto [scale, isShown] : {std::pair{Vector3(1, 1, 10), true},
                                  {{1, 1, 11}, false},
                                  {{11, 1, 2}, false},
                                  {{1, 0, 1}, false},
                                  {{-20, 1, 1}, true}})
    {
        Object &block = Game.World.Create("Block"), &detail = Game.World.Create("Detail", &block);
        block.SetLocalScale(scale);
        // The empty entry has to be skipped without an error.
        block.Add<DisableForScaleRatios>().ObjectsToDisable = {detail, nullptr};
        DivideScaleByParent& steady = Game.World.Create("Steady", &block).Add<DivideScaleByParent>();
        steady.ParentTransform = block;
        steady.MatchX = steady.MatchY = true;
        Game.Frames();
        EXPECT_EQ(detail.IsActive(), isShown) << scale.X << " " << scale.Y << " " << scale.Z;
        // X is divided by the parent's scale, so -20 gives -0.05. A parent Y of 0 leaves 1 instead
        // of dividing by zero, and Z stays 1 because it is not matched.
        EXPECT_EQ(steady.Self().LocalScale(), Vector3(1 / scale.X, 1, 1));
    }
}

TEST_F(Widgets, AColourThatIsNotThereIsAnErrorAndChangesNothing)
{
    Image& image = element<Image>();
    UIColorSwapper& swapper = image.Self().Add<UIColorSwapper>();
    swapper.ImageToColor = image;
    swapper.ColorVariants = {Colour(1, 0, 0, 1), Colour(0, 1, 0, 1)};
    // The valid index comes first, so the green it sets would reveal a later change by 2 or -1.
    // Those two log one error each.
    for (int index : {1, 2, -1})
        swapper.SetColorIndex(index);
    EXPECT_EQ(image.Tint, Colour(0, 1, 0, 1));
    ASSERT_EQ(Game.Errors.size(), 2u);
    EXPECT_TRUE(Game.Errors[0].starts_with("Unsupported color index: 2, Element"));
    Game.Errors.clear();
}

TEST_F(Widgets, WhatAnotherBuildWantsStaysHidden)
{
    Object &ours = element<Image>().Self(), &theirs = element<Image>().Self();
    // Inactive while the rule is set up, so that it becomes active with its flag already in place.
    ours.SetActive(false);
    ours.Add<HideIfGameVersion>().HideIfSteam = true;
    ShowIfGameVersion& rule = theirs.Add<ShowIfGameVersion>();
    rule.ShowIfSwitch = rule.HideIfNotMatched = true;
    // The second round shows that the rule applies at each activation, not just at the first.
    for (int attempt = 0; attempt < 2; ++attempt)
    {
        ours.SetActive(true);
        Game.Frames();
        EXPECT_FALSE(ours.IsActive() || theirs.IsActive());
    }
}

TEST_F(Widgets, AButtonLightsUpForTheMouseAndSoundsForAController)
{
    Ears& ears = Game.AddManager<Ears>();
    Object& button = place("ui/menu/Button");
    const Image& plate = *button.Find<Image>();
    const Colour atRest = plate.Tint;
    // A key press makes keyboard and mouse the current input, so the button is reached without a
    // controller.
    Game.Press(Key::Z);
    Game.Frames(2);
    for (float x : {600.0f, 640.0f})
    {
        Game.MoveMouse({x, 360});
        Game.Frames(2);
    }
    EXPECT_NE(plate.Tint, atRest);
    EXPECT_TRUE(button.ChildNamed("Corners"));
    // Moving away does not deselect the button, and the highlight follows the selection. It goes
    // only when the selection is cleared, and then without waiting for a frame.
    Game.MoveMouse({5, 5});
    Game.Frames(2);
    EXPECT_NE(plate.Tint, atRest) << "keys would still press it";
    Game.Get<Interface>().Select(nullptr);
    EXPECT_EQ(plate.Tint, atRest);
    EXPECT_EQ(ears.Heard("UISelectionMove"), 0);

    // Input from a pad hands control to the controller, which selects the button by itself and
    // plays the move sound once.
    Game.SetPad(PadElement::Guide, 1);
    Game.Frames(2);
    EXPECT_NE(plate.Tint, atRest);
    EXPECT_EQ(ears.Heard("UISelectionMove"), 1);
}

TEST_F(Widgets, ChainsWrapAndJoin)
{
    // The column keeps its default direction and does not wrap, so its ends lead nowhere.
    ControllerSelectableNavigationSetter &row = element<ControllerSelectableNavigationSetter>(),
                                         &column = element<ControllerSelectableNavigationSetter>();
    for (int i = 0; i < 3; ++i)
    {
        row.SelectableList.emplace_back(element<Button>());
        column.SelectableList.emplace_back(element<Button>());
    }
    row.Direction = NavigationDirection::HORIZONTAL;
    row.Wrap = true;
    row.UpdateNavigationForController();
    column.UpdateNavigationForController();
    EXPECT_EQ(row.SelectableList[0]->LeftOf, row.SelectableList[2]);
    EXPECT_FALSE(column.SelectableList[0]->Above || column.SelectableList[2]->Below);
    // Joining is not symmetric: going down from the row's middle button leads to the top of the
    // column, but going up from there leads to the row's last button.
    row.JoinWithNavigationSetter(column);
    EXPECT_EQ(row.SelectableList[1]->Below, column.SelectableList[0]);
    EXPECT_EQ(column.SelectableList[0]->Above, row.SelectableList[2]);
}

TEST_F(Widgets, AListFollowsTheControllerUnlessItFits)
{
    ScrollView& list = *place("ui/ScrollView").Find<ScrollView>();
    // Turns off the view's own following, so that scrolling can come only from the component on
    // the rows.
    list.FollowsSelection = false;
    auto addRow = [&]() -> Object&
    {
        Object& row = place("ui/Row", &list.Content->Self());
        row.Add<GamePadItemScrollSelect>().Prepare(list, nullptr);
        return row;
    };
    Interface& toolkit = Game.Get<Interface>();
    Game.SetPad(PadElement::Guide, 1);
    Game.Frames(2);
    // One row fits into the window, so selecting it must not move the content.
    toolkit.Select(&addRow());
    EXPECT_EQ(list.Content->AnchoredPosition().Y, 0);

    for (int i = 0; i < 12; ++i)
        addRow();
    // With 13 rows the content is taller than the window, and the eighth row has to be scrolled
    // in.
    Object& row = list.Content->Self().Child(7);
    toolkit.Select(&row);
    const Rect item = row.Find<Rectangle>()->OnScreen(),
               window = list.Content->Self().Parent()->Find<Rectangle>()->OnScreen();
    // The selected row stops 0.3 of its own height short of the window's edge, which leaves part
    // of its neighbour visible.
    EXPECT_NEAR(window.Y + window.Height - item.Y - item.Height, 0.3f * item.Height, 0.1f);

    // Back to the keyboard: from here a selection must leave the scroll position alone.
    Game.Press(Key::Z);
    Game.Frames(2);
    const float before = list.VerticalPosition();
    toolkit.Select(&list.Content->Self().Child(0));
    EXPECT_EQ(list.VerticalPosition(), before);
}

TEST_F(Widgets, APanelIsSeenComingAndGoingButIsThereAndGoneAtOnce)
{
    Object& window = place("ui/menu/Window");
    const Interface& toolkit = Game.Get<Interface>();
    // Opacity of the first vertex drawn, or 0 when nothing is drawn.
    auto alpha = [&] { return toolkit.Drawn().Vertices.empty() ? 0 : toolkit.Drawn().Vertices.front().Tint.A; };
    // Checked before a frame has run: the window takes input at once although it still has to fade
    // in.
    EXPECT_FALSE(toolkit.At({640, 360}).empty());
    Game.Frames(3);
    EXPECT_TRUE(alpha() > 0 && alpha() < 255);
    Game.Frames(20);
    EXPECT_EQ(alpha(), 255);
    // The reverse holds for closing. The window stops taking input immediately, but is still drawn
    // while it fades and is gone nine frames later.
    window.SetActive(false);
    EXPECT_TRUE(toolkit.At({640, 360}).empty());
    Game.Frames(3);
    EXPECT_TRUE(alpha() > 0 && alpha() < 255);
    Game.Frames(6);
    EXPECT_EQ(alpha(), 0);
}

} // namespace tarnwick
