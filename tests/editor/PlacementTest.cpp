#include "editor/LevelEditorSelectionManager.h"
#include "editor/LevelEditorToolManager.h"
#include "engine/render/Camera.h"
#include "level/objects/LevelObjectsLibraryManager.h"
#include "tests/level/PlacedObjectsTest.h"

namespace tarnwick
{

namespace
{
/// Two boxes, seen from directly above.
struct PlacementTest : PlacedObjectsTest
{
    PlacementTest()
    {
        Edit("Probe as a at -10 0 Count=7\nProbe as b at 10 0\nMarker at -13 20 0\nLevelLightSettings as light");
        View = Game.World.Instantiate(*Game.Resources.Template("robots/GameCamera")).Find<Camera>();
        View->Orthographic = true, View->HalfHeight = 30;
        View->Self().SetPose({0, 100, 0}, Quaternion::FromEuler({90, 0, 0}));
    }
    void PointAt(float x, float z)
    {
        const Vector3 pixel = View->ToPixels({x, 0, z});
        Game.MoveMouse({pixel.X, pixel.Y});
    }
    /// Returns the names of the objects that are selected after the click.
    std::string ClickAt(float x, float z)
    {
        PointAt(x, z);
        Game.HoldMouse(), Game.ReleaseMouse(), Game.Frames(2);
        std::string names;
        for (const auto& placed : Placement().GetSelectedSceneObjects())
            names += placed->Name();
        return names;
    }
    Ref<Camera> View;
};
} // namespace

TEST_F(PlacementTest, ClicksSelectThroughTriggers)
{
    EXPECT_EQ(ClickAt(-10, 0), "a");
    EXPECT_FALSE(Placement().IsDraggingObjectsFreely());
    EXPECT_EQ(ClickAt(10, 0), "b");
    Game.Hold(Key::LeftShift);
    EXPECT_EQ(ClickAt(-10, 0), "ba");
    EXPECT_EQ(ClickAt(0, 20), "ba");
    EXPECT_EQ(ClickAt(10, 0), "a");
    Game.Release(Key::LeftShift), Game.Hold(Key::Space);
    EXPECT_EQ(ClickAt(0, 20), "a");
    Game.Release(Key::Space);
    EXPECT_EQ(ClickAt(0, 20), "");
}

TEST_F(PlacementTest, WhatIsDraggedRestsOnWhatIsBelowIt)
{
    const auto pressFountainInLibrary = []
    {
        LevelEditorSelectionManager::Instance()->SetLibraryItemPointerDown(
            LevelObjectsLibraryManager::Instance()->GetEntry("LevelObjects/Props/Castle/Fountain"));
    };
    ClickAt(-10, 2);
    pressFountainInLibrary(), Game.HoldMouse(), Game.ReleaseMouse(), Game.Frames(2);
    // It was not dragged, so it must not appear.
    Game.HoldMouse(), Game.Frames(2);
    PointAt(10, 2), Game.Frames();
    EXPECT_TRUE(IsAbout(The("a").Position(), {10, 4, 0}));
    PointAt(0, 22), Game.Frames();
    EXPECT_TRUE(IsAbout(The("a").Position(), {0, 0, 20}));
    EXPECT_TRUE(Levels().CurrentLevelNeedsSaving());
    Game.ReleaseMouse(), Game.Frames(2);

    // Drags an object from the library. It appears once the pointer has moved far enough.
    PointAt(0, -20), Game.Frames();
    Game.HoldMouse(), Game.Frames();
    pressFountainInLibrary(), Game.Frames();
    EXPECT_EQ(Root->ChildCount(), 4);
    PointAt(10, 0), Game.Frames(3);
    EXPECT_EQ(Root->ChildCount(), 5);
    EXPECT_EQ(The("Fountain").UniqueIndex, 5);
    EXPECT_TRUE(IsAbout(The("Fountain").Position(), {10, 4, 0})) << "what one sees of it stands on the block";
}

TEST_F(PlacementTest, AWheelThatTurnsDoesNotLiftItsFrame)
{
    const ObjectPlacedInLevel& wheel =
        *Placement().CreateObjectFromTemplatePath("LevelObjects/Props/Stage/FerrisWheel");
    Game.RunFor(4); // until it has turned by half a right angle
    EXPECT_NEAR(wheel.CalculateGlobalBounds().Min.Y, 0, 0.3f);
}

TEST_F(PlacementTest, NothingIsDraggedOutOfSight)
{
    View->Self().SetPose({0, 1, -100}, Quaternion::FromEuler({0.5f, 0, 0}));
    ClickAt(-10, 0);
    Game.HoldMouse(), Game.Frames(2);
    PointAt(0, 0), Game.Frames();
    EXPECT_NEAR(The("a").Position().X, 0, 0.1f);
    Game.MoveMouse(Game.Get<Input>().MousePosition() - Vector2(0, 200)), Game.Frames();
    EXPECT_LT(The("a").Position().Z, View->Far);
}

TEST_F(PlacementTest, CopiesOutliveTheirOriginalsAndWhatMustStayStays)
{
    DeleteConfirmationDialog& dialog = AddDeleteDialog();
    Placement().Select(The("light"));
    Placement().DeleteCurrentSelection();
    EXPECT_FALSE(dialog.IsOpen());
    Placement().Select(The("a"));
    Placement().CopyCurrentSelection();
    Placement().DeleteCurrentSelection();
    EXPECT_TRUE(dialog.IsOpen() && Root->ChildNamed("a"));
    dialog.OnYesDeleteClicked();
    EXPECT_FALSE(Root->ChildNamed("a") || Placement().HasObjectsSelected() || The("light").IsCurrentlySelected());

    Placement().PasteCurrentSelection();
    EXPECT_EQ(Root->ChildCount(), 4) << "a level has one light";
    EXPECT_TRUE(IsAbout(The("a").Position(), {-10, 0, 0}));
    EXPECT_EQ(std::tuple(The<LevelProbe>("a").Count, The("a").UniqueIndex, The("a").WasLoadedFromSaveFile()),
              std::tuple(7, 5, false));
    EXPECT_TRUE(The("a").IsCurrentlySelected());
    EXPECT_EQ(LevelEditorToolManager::Instance()->GetActiveToolType(), LevelEditorToolType::Move);
}

} // namespace tarnwick
