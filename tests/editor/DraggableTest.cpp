#include "editor/Draggable.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Camera.h"
#include "tests/support/game/GameApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
struct DragListener : Component
{
    std::string Heard;
    static void Describe(TypeOf<DragListener>& type)
    {
        type.Method("OnDraggingStarted", &DragListener::Begin);
        type.Method("OnDraggingEnded", &DragListener::End);
        type.Method("OnTapOnDragObject", &DragListener::Tap);
    }
    void Begin() { Heard += "begin "; }
    void End() { Heard += "end "; }
    void Tap() { Heard += "tap "; }
};
} // namespace

TEST(DraggableTest, FollowsThePointerInItsPlaneOrIsTapped)
{
    GameApp game;
    game.Types.Add<DragListener>();
    Camera& view = *game.World.Instantiate(*game.Resources.Template("robots/GameCamera")).Find<Camera>();
    view.Orthographic = true, view.HalfHeight = 10;
    view.Self().SetPose({0, 0, -50}, {});
    Object& thing = game.World.Create("Thing");
    thing.Add<BoxCollider>().SetSize({2, 2, 2});
    const DragListener& listener = thing.Add<DragListener>();
    thing.Add<Draggable>();
    game.Frames(3);
    auto pointAt = [&](float x, float y)
    {
        const Vector3 pixel = view.ToPixels({x, y, 0});
        game.MoveMouse({pixel.X, pixel.Y});
        game.Frames();
    };
    pointAt(0.5f, 0);
    game.HoldMouse(), game.Frames(2), game.ReleaseMouse(), game.Frames(2);
    EXPECT_EQ(listener.Heard, "tap ");
    game.HoldMouse(), game.Frames();
    pointAt(4.5f, 3), game.Frames();
    EXPECT_LT(Distance(thing.Position(), {4, 3, -1}), 0.05f);
    game.ReleaseMouse(), game.Frames(2);
    EXPECT_LT(Distance(thing.Position(), {4, 3, 0}), 0.05f);
    EXPECT_EQ(listener.Heard, "tap begin end ");
}

} // namespace tarnwick
