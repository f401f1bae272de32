#include "engine/app/TestApp.h"
#include "engine/input/Input.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Camera.h"
#include "engine/ui/FollowWorldPosition.h"
#include "engine/ui/Interface.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
class WorldUiTest : public testing::Test
{
protected:
    WorldUiTest()
    {
        Eye = &App.World.Create("Eye").Add<Camera>();
        Eye->Self().Tag = "MainCamera";
        Root = &App.World.Create("Root");
        Root->Add<Rectangle>();
        Root->Add<Canvas>();
        App.Frames();
    }
    TestApp App;
    Camera* Eye;
    Object* Root;
};
} // namespace

TEST_F(WorldUiTest, MarkersKeepOverTheirPoint)
{
    Object& object = App.World.Create("Marker", Root);
    Rectangle& frame = object.Add<Rectangle>();
    frame.SetAnchor({0, 0});
    auto& marker = object.Add<FollowWorldPosition>();
    Object& arrow = App.World.Create("Arrow", &object);
    marker.ObjectsToShowWhenBehind = {arrow};

    marker.SetTargetPosition({0, 0, 15});
    marker.UpdatePosition();
    EXPECT_LT(Distance(frame.AnchoredPosition(), {640, 360}), 0.01f);
    EXPECT_NEAR(object.LocalScale().X, 2, 0.001f);
    EXPECT_EQ(frame.Alpha, 1);
    EXPECT_FALSE(arrow.IsActive());
    marker.MaxScale = 1.5f;
    marker.UpdatePosition();
    EXPECT_EQ(object.LocalScale().X, 1.5f);
    marker.SetTargetPosition({0, 0, -15});
    marker.UpdatePosition();
    EXPECT_EQ(frame.Alpha, 0);

    marker.Margin = {160, 190};
    for (auto [target, place] : {std::pair<Vector3, Vector2>({0, -50, 15}, {640, 190}), {{-50, 50, 15}, {160, 530}}})
    {
        marker.SetTargetPosition(target);
        marker.UpdatePosition();
        EXPECT_EQ(frame.Alpha, 1);
        EXPECT_LT(Distance(frame.AnchoredPosition(), place), 0.1f)
            << frame.AnchoredPosition().X << " " << frame.AnchoredPosition().Y;
    }
    marker.Margin = {};

    marker.AlwaysVisible = marker.HugSidesOfScreenWhenBehind = true;
    marker.SideHuggingMargin = 50;
    for (auto [target, place] : {std::pair<Vector3, Vector2>({20, 0, -1}, {1230, 360}),
                                 {{-20, 0, -1}, {50, 360}},
                                 {{0, 20, -1}, {640, 670}},
                                 {{0, -20, -1}, {640, 50}},
                                 {{-20, 20, -1}, {330, 670}}})
    {
        marker.SetTargetPosition(target);
        marker.UpdatePosition();
        EXPECT_TRUE(marker.IsHuggingSides());
        EXPECT_TRUE(arrow.IsActive());
        EXPECT_EQ(frame.Alpha, 1);
        EXPECT_LT(Distance(frame.AnchoredPosition(), place), 0.01f)
            << frame.AnchoredPosition().X << " " << frame.AnchoredPosition().Y;
    }
    marker.HideAtDistance = 10;
    marker.AlwaysVisible = false;
    marker.SetTargetPosition({0, 0, 15});
    marker.UpdatePosition();
    EXPECT_EQ(frame.Alpha, 0);
}

TEST_F(WorldUiTest, WithoutACameraMarkersAreHidden)
{
    Object &object = App.World.Create("Marker", Root), &name = App.World.Create("Name", &object);
    object.Add<Rectangle>();
    auto& marker = object.Add<FollowWorldPosition>();
    marker.SetTargetPosition({0, 0, 15});
    marker.ObjectsToHideWhenBehind = {name};
    Eye->SetEnabled(false);
    App.Frames();
    EXPECT_FALSE(name.IsActive());
    Eye->SetEnabled(true);
    App.Frames();
    EXPECT_TRUE(name.IsActive());
}

TEST_F(WorldUiTest, AMarkerStandsStillOverWhatMovesWithTheCameraBetweenTicks)
{
    class Walker : public Component
    {
    public:
        void OnPhysicsStep() override { Self().SetPosition(Position() + Vector3(1, 0, 0)); }
    };
    Eye->Self().Add<Walker>();
    Object& companion = App.World.Create("Companion");
    companion.SetPosition({0, 0, 10});
    companion.Add<Walker>();
    Rectangle& frame = App.World.Create("Marker", Root).Add<Rectangle>();
    frame.SetAnchor({0, 0});
    frame.Self().Add<FollowWorldTransform>().TargetTransform = companion;
    App.Time.FixedFrame = 1.0f / 144;
    for (int i = 0; i < 20; ++i)
    {
        App.Frames();
        EXPECT_NEAR(frame.AnchoredPosition().X, 640, 0.1f);
    }
}

TEST_F(WorldUiTest, ThingsInTheWorldTakeThePointer)
{
    class Robot : public Component, public WorldPointerReceiver
    {
    public:
        std::string Heard;
        void OnPointerEnter() override { Heard += "enter "; }
        void OnPointerOver() override { Heard += "."; }
        void OnPointerExit() override { Heard += " exit"; }
        void OnPointerDown() override { Heard += " down "; }
        void OnPointerUp() override { Heard += "up "; }
    };
    Object& object = App.World.Create("Robot");
    object.SetPosition({0, 0, 10});
    auto& robot = object.Add<Robot>();
    App.World.Create("Body", &object).Add<BoxCollider>().SetTrigger(true);
    Object& zone = App.World.Create("Zone in front");
    zone.SetPosition({0, 0, 5});
    zone.Add<BoxCollider>().SetTrigger(true);
    auto& input = App.Get<Input>();
    input.MoveMouseTo({640, 360});
    App.Frames(2);
    input.SetMouseButton(0, true);
    App.Frames(2);
    input.SetMouseButton(0, false);
    App.Frames();
    input.MoveMouseTo({100, 100});
    App.Frames();
    EXPECT_EQ(robot.Heard, "enter ... down ..up  exit");
    std::vector<Interface::Hit> hits = App.Get<Interface>().At({640, 360});
    ASSERT_EQ(hits.size(), 1u);
    EXPECT_TRUE(hits[0].IsInWorld);
}

} // namespace tarnwick
