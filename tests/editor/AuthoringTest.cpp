#include "editor/LevelEditorCameraController.h"
#include "editor/LevelEditorCameraManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorToolManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/files/LevelEditorLevelFilesUI.h"
#include "editor/inspector/LevelEditorInspector.h"
#include "editor/screen/DeleteConfirmationDialog.h"
#include "editor/screen/LevelEditorPerformanceStatsPanel.h"
#include "editor/timeline/LevelEditorAnimationPanel.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Screen.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScrollView.h"
#include "flow/GameFlowManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/staging/PlayAnimationOnCharacter.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "tests/support/game/MenusApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// Tests what authors do all the time, in the whole game.
struct AuthoringTest : testing::Test
{
    MenusApp Game{Hand::Mouse, MenusApp::ForPictures()};

    AuthoringTest()
    {
        GameFlowManager::Instance()->StartLevelEditorMode();
        Game.Frames(5);
    }
    ~AuthoringTest() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }

    static LevelEditorObjectPlacementManager& Placement() { return *LevelEditorObjectPlacementManager::Instance(); }
    static LevelEditorUI& Panels() { return *LevelEditorUI::Instance(); }
    static LevelEditorCameraController& Rig()
    {
        return *Found(LevelEditorCameraManager::Instance()->GetCameraController());
    }
    static Vector2 On(const Camera& eye, const Vector3& point)
    {
        const Vector3 pixel = eye.ToPixels(point);
        return {pixel.X, pixel.Y};
    }
    ObjectPlacedInLevel& Place(std::string_view thing, const Vector3& position = {})
    {
        ObjectPlacedInLevel& placed = *Placement().CreateObjectFromTemplatePath("LevelObjects/" + std::string(thing));
        placed.Self().SetPosition(position);
        Game.Frames(3);
        return placed;
    }
    void Delete(ObjectPlacedInLevel& placed)
    {
        const Ref<Object> object = placed.Self();
        Placement().DeselectEverything();
        Placement().Select(placed);
        Game.Frames(2);
        Game.Strike(Key::Delete);
        ASSERT_TRUE(Panels().DeleteConfirmationDialog->IsOpen());
        Game.Strike(Key::Return);
        Game.Frames(3);
        EXPECT_FALSE(object);
    }
    void ToggleTimeline() { Panels().AnimationPanel->OnToggleButtonClicked(), Game.Frames(20); }
    /// Turns the object by 90 degrees around the vertical axis with the wheel tool.
    void TurnByWheel()
    {
        Game.Strike(Key::Digit3);
        Game.Frames(2);
        const Object& wheel = *Rig().Self().FindNamed("Wheel Y");
        const auto onRim = [&](float x) { return On(*Rig().ToolCamera, wheel.PointToWorld({x, 0, -1.06f})); };
        const Vector2 from = onRim(-1.06f), to = onRim(1.06f);
        Game.MoveMouse(from), Game.Frames(3);
        EXPECT_TRUE(LevelEditorToolManager::Instance()->IsMouseOverAnyTool());
        Game.HoldMouse(), Game.Frames(2);
        Game.MoveMouse((from + to) * 0.5f), Game.Frames(2);
        Game.MoveMouse(to), Game.Frames(2);
        Game.TakePicture("Turned");
        Game.ReleaseMouse(), Game.Frames(2);
    }
};
} // namespace

TEST_F(AuthoringTest, BlocksAreDeletedWhateverElseIsOpen)
{
    LevelEditorAnimationManager& animations = *LevelEditorAnimationManager::Instance();
    for (const char* thing : {"EnemySpawns/Swords/Swordsman1", "Cutscenes/SoundPlayer", "Cutscenes/PlayerAnimator"})
        Place(thing, {20, 0, 0});
    animations.CreateNewAnimation();
    Game.Frames(3);
    ToggleTimeline();
    Delete(Place("Blocks/Block"));
    ToggleTimeline();
    Delete(Place("Blocks/Block"));
    ToggleTimeline();
    Placement().DeselectEverything();
    Placement().Select(Place("Blocks/Block"));
    LevelEditorDataManager::Instance()->CreateAndLoadNewLevel();
    Place("EnemySpawns/Swords/Swordsman1");
    animations.SelectAnimation(animations.CreateNewAnimation());
    Game.Frames(10);
    Placement().DeselectEverything();
    Game.Frames(2);
    EXPECT_EQ(Panels().InspectorTransform->Find<LevelEditorInspector>()->CustomFieldContainer->ChildCount(), 0);
}

TEST_F(AuthoringTest, LettersStandOverTheirZones)
{
    const ObjectPlacedInLevel* zones[] = {&Place("Triggers/AITriggerArea", {0, 0, 30}),
                                          &Place("Triggers/AITriggerArea", {-20, 0, 0}),
                                          &Place("Triggers/AITriggerArea", {10, 0, -38})};
    Game.Frames(10);
    Game.TakePicture("Letters");
    const std::vector<Label*> letters = Panels().FloatingTextLayoutContainer->AllBelow<Label>();
    ASSERT_EQ(letters.size(), 3u);
    for (size_t i = 0; i < 3; ++i)
    {
        EXPECT_EQ(letters[i]->Frame()->Alpha, 1) << i;
        const Vector2 letter = MenusApp::MiddleOf(letters[i]->Self()), zone = On(*Rig().Camera, zones[i]->Position());
        EXPECT_NEAR(letter.X, zone.X, 1) << i;
        EXPECT_NEAR(letter.Y, zone.Y, 60) << i;
    }
}

TEST_F(AuthoringTest, TheWheelTurnsABlockAboutItsMiddle)
{
    ObjectPlacedInLevel& block = Place("Blocks/Block", {3, 0, 2});
    Placement().Select(block);
    const Vector3 middle = block.GetCenterOfBoundsPosition();
    TurnByWheel();
    EXPECT_NEAR(std::abs(DeltaAngle(0, block.Self().Euler().Y)), 90, 3);
    EXPECT_LT(Distance(block.GetCenterOfBoundsPosition(), middle), 0.01f);
}

TEST_F(AuthoringTest, TheWheelPosesTheLimbThatIsSelected)
{
    LevelEditorAnimationManager& animations = *LevelEditorAnimationManager::Instance();
    ObjectPlacedInLevel& robot = Place("EnemySpawns/Swords/Swordsman1", {0, 0, 5});
    Game.Frames(40);
    ToggleTimeline();
    animations.SelectAnimation(animations.CreateNewAnimation());
    Game.Frames(3);
    auto& manual = *Found(robot.GetBoolValue("PlayAnimationOnCharacter", "ManualUpperAnimationOn"));
    manual.TryAddAnimationKeyFrame(true);
    manual.SetValue(true);
    Game.Frames(2);
    robot.Find<PlayAnimationOnCharacter>()->AddUpperBodyKeyframes();
    animations.SetCurrentFrameForSelectedAnimation(30);
    animations.DeselectAllTracksOfSelectedAnimation();
    AnimatedPropertyTrack& arm = *animations.GetSelectedAnimation()->GetChildRotationTrackForObject(
        robot.UniqueIndex, AnimatedPropertyType::ChildRotation, "UpperArmR");
    arm.SetSelectedInLevelEditor(true);
    animations.SynchSceneObjectSelectionToSelectedTracks();
    Game.Frames(3);
    const Quaternion robotBefore = robot.Rotation(),
                     armBefore = robot.GetSelectedChildOrRootTransform().LocalRotation();
    const Vector3 place = robot.Position();
    TurnByWheel();
    EXPECT_EQ(robot.GetSelectedChildName(), "UpperArmR");
    EXPECT_LT(AngleBetween(robotBefore * Vector3::Forward(), robot.Forward()), 0.1f);
    EXPECT_LT(Distance(robot.Position(), place), 0.001f);
    const Quaternion turned = armBefore.Inverse() * robot.GetSelectedChildOrRootTransform().LocalRotation();
    EXPECT_GT(std::max(AngleBetween(turned * Vector3::Up(), Vector3::Up()),
                       AngleBetween(turned * Vector3::Right(), Vector3::Right())),
              20);
    EXPECT_EQ(arm.Keyframes.size(), 2u);
}

TEST_F(AuthoringTest, WhatWasJustPlacedLightsUpAndCounts)
{
    for (const char* thing : {"EnemySpawns/Swords/Swordsman1", "Blocks/Block"})
    {
        const std::string before = Panels().PerformancePanel->TrisCountLabel->Text;
        ObjectPlacedInLevel& placed = *Placement().CreateObjectFromTemplatePath("LevelObjects/" + std::string(thing));
        Placement().Select(placed); // as after dropping it
        Game.RunFor(1);
        const auto lit = [&]
        {
            return std::ranges::count_if(placed.Self().AllBelow<MeshRenderer>(),
                                         [&](const MeshRenderer* part) {
                                             return part->Material && part->Material == Placement().GetSelectedMaterial(
                                                                                            part->Material->Texture());
                                         });
        };
        EXPECT_GT(lit(), 0) << thing;
        Placement().DeselectEverything();
        EXPECT_EQ(lit(), 0) << thing;
        Placement().Select(placed);
        EXPECT_GT(lit(), 0) << thing;
        Placement().DeselectEverything();
        EXPECT_NE(Panels().PerformancePanel->TrisCountLabel->Text, before) << thing;
    }
}

TEST_F(AuthoringTest, RobotsAreSelectedByTheirArmsToo)
{
    for (const char* kind : {"Swords/Swordsman1", "Minds/MindSpaceAvatar"})
    {
        ObjectPlacedInLevel& robot = Place(std::string("EnemySpawns/") + kind, {0, 0, 5});
        Game.RunFor(1); // until it has its body
        for (const char* arm : {"LowerArmL", "LowerArmR"})
        {
            Game.Tap(On(*Rig().Camera, robot.Self().FindNamed(arm)->FindBelow<MeshRenderer>()->Box().Centre()));
            EXPECT_TRUE(robot.IsCurrentlySelected()) << kind << " " << arm;
            Placement().DeselectEverything();
        }
        robot.Self().DestroyNow();
    }
}

TEST_F(AuthoringTest, WhatIsHiddenIsCountedAndComesBack)
{
    ObjectPlacedInLevel& block = Place("Blocks/Block");
    Placement().Select(block);
    Game.Strike(Key::H);
    Game.Frames(2);
    Game.TakePicture("Hidden");
    EXPECT_FALSE(block.Self().IsActive());
    EXPECT_TRUE(Game.Shows("LevelEditorUI/Hidden"));
    EXPECT_TRUE(MenusApp::Element("LevelEditorUI/Hidden").FindBelow<Label>()->Text.starts_with("Hidden: 1."));
    Game.Strike(Key::H);
    Game.Frames(2);
    EXPECT_TRUE(block.Self().IsActive());
    EXPECT_FALSE(Game.Shows("LevelEditorUI/Hidden"));
}

TEST_F(AuthoringTest, SignsSayWhatTheyDo)
{
    const Object& sign = MenusApp::Element("LevelEditorUI/Bar/Tool Rotate");
    Game.MoveMouse(MenusApp::MiddleOf(sign)), Game.Frames(2);
    ASSERT_TRUE(Game.Shows("LevelEditorUI/Tip"));
    EXPECT_EQ(Panels().Tip->FindBelow<Label>()->Text, "Turn (3)");
    Game.TakePicture("Tip");
    Game.MoveMouse({700, 400}), Game.Frames(2);
    EXPECT_FALSE(Game.Shows("LevelEditorUI/Tip"));
}

TEST_F(AuthoringTest, KeysMeanFilesOrObjects)
{
    ObjectPlacedInLevel& block = Place("Blocks/Block");
    Placement().Select(block);
    Game.Frames(2);
    Game.Tap(MenusApp::MiddleOf(*Panels().FilesUI->ItemContainer->Children().front()));
    Game.Frames(2);
    EXPECT_FALSE(Placement().HasObjectsSelected());
    Game.Tap(On(*Rig().Camera, block.GetCenterOfBoundsPosition()));
    Game.Frames(2);
    ASSERT_TRUE(block.IsCurrentlySelected());
    const LevelEditorToolType tool = LevelEditorToolManager::Instance()->GetActiveToolType();
    Game.Strike(Key::Delete);
    ASSERT_TRUE(Panels().DeleteConfirmationDialog->IsOpen());
    Game.Strike(Key::Digit4);
    EXPECT_EQ(LevelEditorToolManager::Instance()->GetActiveToolType(), tool) << "the question comes first";
    Game.Strike(Key::Escape);
    Game.Frames(2);
    EXPECT_FALSE(Panels().DeleteConfirmationDialog->IsOpen());
    EXPECT_FALSE(Game.Shows("EscMenu"));
}

TEST(LargeScreen, ShowsMoreOfTheLevelAndOfTheInspector)
{
    EngineOptions options = MenusApp::ForPictures();
    options.Width = 1920, options.Height = 1080;
    MenusApp game{Hand::Mouse, options};
    game.Kept<Screen>().Width = 1920, game.Kept<Screen>().Height = 1080; // also works without a window
    GameFlowManager::Instance()->StartLevelEditorMode();
    game.Frames(5);
    LevelEditorUI& panels = *LevelEditorUI::Instance();
    LevelEditorObjectPlacementManager& placement = *LevelEditorObjectPlacementManager::Instance();
    EXPECT_GT(panels.Find<Rectangle>()->Width(), 1500);
    placement.Select(*placement.CreateObjectFromTemplatePath("LevelObjects/EnemySpawns/Swords/Swordsman1"));
    game.RunFor(1);
    const float whole = panels.InspectorTransform->Height();
    game.TakePicture("Large");
    panels.AnimationPanel->OnToggleButtonClicked();
    game.Frames(20);
    game.TakePicture("LargeTimeline");
    const Rectangle& inspector = *panels.InspectorTransform;
    EXPECT_LT(inspector.Height(), whole);
    EXPECT_GT(inspector.Height(), 450);
    EXPECT_GE(inspector.Find<LevelEditorInspector>()->CustomValuesScrollRect->Content->Height(), whole - 20)
        << "all of it scrolls";
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

} // namespace tarnwick
