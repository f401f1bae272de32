#include "engine/app/TestApp.h"
#include "engine/render/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Label.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/StackLayout.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
class LayoutTest : public testing::Test
{
protected:
    LayoutTest()
    {
        Root = &App.World.Create("Root").Add<Rectangle>();
        Root->Self().Add<Canvas>();
    }
    Rectangle& add(Rectangle& parent, Vector2 size = {100, 50})
    {
        Rectangle& element = App.World.Create("Element", &parent.Self()).Add<Rectangle>();
        element.SetSize(size);
        return element;
    }
    /// Returns the lower left corner in canvas units, and the size.
    static Rect onCanvas(const Rectangle& element)
    {
        Rect area = element.Area();
        Vector3 place = element.Position();
        return {place.X + area.X, place.Y + area.Y, area.Width, area.Height};
    }
    TestApp App;
    Rectangle* Root;
};
} // namespace

TEST_F(LayoutTest, ElementsHangOnTheirParents)
{
    EXPECT_EQ(Root->Size(), Vector2(1280, 720));
    Rectangle& panel = add(*Root, {400, 200});
    EXPECT_EQ(onCanvas(panel), (Rect{440, 260, 400, 200}));
    Rectangle& corner = add(panel);
    corner.SetAnchor({0, 0});
    corner.SetPivot({0, 0});
    corner.SetAnchoredPosition({10, 20});
    EXPECT_EQ(onCanvas(corner), (Rect{450, 280, 100, 50}));
    Rectangle& filling = add(panel);
    filling.SetInsets(10, 20, 30, 40);
    EXPECT_EQ(onCanvas(filling), (Rect{450, 280, 360, 140}));
    panel.SetWidth(500); // everything attached to it follows at once
    EXPECT_EQ(onCanvas(filling), (Rect{400, 280, 460, 140}));

    // Other ways to move it: by the object's own position, and by changing its parent.
    corner.Self().SetLocalPosition({0, 0, 0});
    EXPECT_EQ(corner.AnchoredPosition(), Vector2(250, 100));
    corner.SetPosition({100, 100, 0});
    EXPECT_EQ(onCanvas(corner), (Rect{100, 100, 100, 50}));
    corner.Self().SetParent(&Root->Self());
    EXPECT_EQ(onCanvas(corner), (Rect{100, 100, 100, 50}));
    EXPECT_EQ(corner.AnchoredPosition(), Vector2(100, 100));

    App.Kept<Screen>() = {2560, 1440};
    EXPECT_EQ(Root->Size(), Vector2(1280, 720));
    EXPECT_EQ(corner.OnScreen(), (Rect{200, 1140, 200, 100}));
    EXPECT_EQ(*corner.FromScreen({200, 1240}), Vector2(0, 0));
    App.Kept<Screen>() = {2000, 720};
    EXPECT_EQ(Root->Width(), 2000);
    EXPECT_EQ(onCanvas(panel).X, 750);
}

TEST_F(LayoutTest, CopiesKeepTheirPlace)
{
    Rectangle& first = add(*Root);
    first.SetAnchoredPosition({30, 40});
    EXPECT_EQ(onCanvas(first), (Rect{620, 375, 100, 50}));
    Rectangle& second = App.World.Instantiate(first, Placement(Root->Self()));
    EXPECT_EQ(onCanvas(second), onCanvas(first));
}

TEST_F(LayoutTest, ListsAreRebuiltAndReadInOneFrame)
{
    Rectangle& list = add(*Root, {300, 10});
    list.SetPivot({0, 1});
    StackLayout& layout = list.Self().Add<StackLayout>();
    layout.Padding = {5, 10, 5, 20};
    layout.Spacing = {0, 4};
    layout.Widths = ChildSize::Stretched;
    list.Self().Add<SizeFitter>().Vertical = Fit::Preferred;
    for (int round = 0; round < 2; ++round)
    {
        list.Self().DestroyChildren();
        for (int i = 0; i < 3; ++i)
            add(list);
        EXPECT_EQ(list.Height(), 30 + 3 * 50 + 2 * 4);
    }
    Rect top = onCanvas(list), last = onCanvas(*list.Self().Child(2).Find<Rectangle>());
    EXPECT_EQ(last, (Rect{top.X + 5, top.Y + 10, 290, 50}));
    list.Self().Child(0).SetActive(false);
    EXPECT_EQ(list.Height(), 30 + 2 * 50 + 4);
    list.Self().Child(1).Add<LayoutSize>().Ignored = true;
    EXPECT_EQ(list.Height(), 30 + 50);
}

TEST_F(LayoutTest, RowsShareTheirRoom)
{
    Rectangle& row = add(*Root, {320, 40});
    row.SetPivot({0, 0});
    StackLayout& layout = row.Self().Add<StackLayout>();
    layout.Horizontal = true;
    layout.Spacing = {10, 0};
    layout.Widths = layout.Heights = ChildSize::Stretched;
    Rectangle &fixed = add(row), &growing = add(row);
    LayoutSize& size = fixed.Self().Add<LayoutSize>();
    size.Preferred = {60, 10}, size.Minimum = {40, 10}, size.Stretch = {0, 0};
    growing.Self().Add<LayoutSize>().Preferred = {50, 10};
    EXPECT_EQ(fixed.Size(), Vector2(60, 40));
    EXPECT_EQ(growing.Size(), Vector2(250, 40));
    EXPECT_EQ(growing.Position().X - growing.Width() / 2, row.Position().X + 70);
    row.SetWidth(90); // both shrink, but the first one not below its minimum
    EXPECT_NEAR(fixed.Width() + growing.Width(), 80, 0.01f);
    EXPECT_GE(fixed.Width(), 40);

    Rectangle& grid = add(*Root, {350, 300});
    GridLayout& cells = grid.Self().Add<GridLayout>();
    cells.CellSize = {100, 60}, cells.Spacing = {10, 5};
    for (int i = 0; i < 7; ++i)
        add(grid);
    EXPECT_EQ(grid.PreferredHeight(), 3 * 60 + 2 * 5);
    EXPECT_EQ(onCanvas(*grid.Self().Child(4).Find<Rectangle>()),
              (Rect{onCanvas(grid).X + 110, onCanvas(grid).Y + 300 - 125, 100, 60}));
}

TEST_F(LayoutTest, TextSaysItsSizeAtOnce)
{
    Label& label = add(*Root, {200, 50}).Self().Add<Label>();
    label.Text = "Saw blades";
    float one = label.PreferredWidth();
    EXPECT_GT(one, 50);
    label.Text = "Saw blades and flame throwers for everybody in the arena";
    EXPECT_GT(label.PreferredWidth(), one * 3);
    float line = label.PreferredHeight() / static_cast<float>(label.LineCount());
    EXPECT_GE(label.LineCount(), 3);
    label.Wraps = false;
    EXPECT_NEAR(label.PreferredHeight(), line, 0.01f);

    struct Case
    {
        const char* Text;
        bool Markup;
        const char* SameAs;
    };
    for (const Case& c :
         {Case{"a<color=red>b<size=24>c</size></color>d", true, "abcd"}, Case{"1 < 2 > 0</b>", true, "1 < 2 > 0</b>"},
          Case{"<color=nothing>x", true, "<color=nothing>x"}})
    {
        label.Text = c.Text, label.Markup = c.Markup;
        float marked = label.PreferredWidth();
        label.Text = c.SameAs, label.Markup = false;
        EXPECT_NEAR(marked, label.PreferredWidth(), 0.01f) << c.Text;
    }
    label.Markup = true;
    label.Text = "x";
    float small = label.PreferredHeight();
    label.Text = "x<size=48>x</size>";
    EXPECT_NEAR(label.PreferredHeight(), small * 2, 0.01f);

    // Scripts without spaces can break anywhere except before a full stop.
    label.Wraps = true;
    label.Frame()->SetWidth(24 * 5 + 1);
    label.Text = "機器人競技場。決戰";
    EXPECT_EQ(label.LineCount(), 2);
    label.Text = "ロボット戦。";
    EXPECT_EQ(label.LineCount(), 2);
    label.Size = 200, label.LargestSize = 200, label.SmallestSize = 8;
    label.Frame()->SetSize({300, 60});
    label.Text = "fits";
    EXPECT_EQ(label.LineCount(), 1);
    label.Frame()->SetSize({200, 200});
    label.Text = "Waffenkammer";
    EXPECT_EQ(label.LineCount(), 1) << "smaller rather than cut in two";
}

TEST_F(LayoutTest, NoWordStandsAloneInTheLastLineOfCentredText)
{
    Label& label = add(*Root, {200, 100}).Self().Add<Label>();
    label.Text = "One could also saw them up";
    const float whole = label.PreferredWidth();
    label.Frame()->SetWidth(whole - 5);
    EXPECT_EQ(label.LineCount(), 2);
    EXPECT_LT(label.TextArea().Width, whole * 0.65f);
    label.Align = Alignment::MiddleLeft;
    EXPECT_GT(label.TextArea().Width, whole * 0.75f) << "pages of text have full lines";
}

} // namespace tarnwick
