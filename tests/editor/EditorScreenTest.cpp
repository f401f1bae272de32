#include "core/localization/LocalizationManager.h"
#include "editor/LevelEditorCameraController.h"
#include "editor/LevelEditorCameraManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorToolManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/library/LevelEditorLibraryUI.h"
#include "editor/screen/LevelEditorPerformanceStatsPanel.h"
#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Texture.h"
#include "engine/ui/Label.h"
#include "flow/GameFlowManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "tests/support/game/MenusApp.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/MessageMenu.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// The whole game, with the editor open on a new level with two blocks.
struct EditorScreenTest : testing::Test
{
    MenusApp Game{Hand::Mouse, MenusApp::ForPictures()};
    Ref<ObjectPlacedInLevel> A, B;

    EditorScreenTest()
    {
        Open();
        A = Placement().CreateObjectFromTemplatePath("LevelObjects/Blocks/Block");
        B = Placement().CreateObjectFromTemplatePath("LevelObjects/Blocks/Block");
        A->Self().SetPosition({-14, 0, 0});
        B->Self().SetPosition({14, 0, 8});
        Game.Frames(3);
    }
    ~EditorScreenTest() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }

    void Open()
    {
        GameFlowManager::Instance()->StartLevelEditorMode();
        Game.Frames(5);
    }
    static LevelEditorObjectPlacementManager& Placement() { return *LevelEditorObjectPlacementManager::Instance(); }
    static LevelEditorCameraController& Rig()
    {
        return *Found(LevelEditorCameraManager::Instance()->GetCameraController());
    }
    static Vector2 On(const Camera& eye, const Vector3& point)
    {
        const Vector3 pixel = eye.ToPixels(point);
        return {pixel.X, pixel.Y};
    }
    void ClickOn(const ObjectPlacedInLevel& placed) { Game.Tap(On(*Rig().Camera, placed.GetCenterOfBoundsPosition())); }
    /// Drags a handle of a tool.
    void Pull(std::string_view handle, Vector2 way)
    {
        const Collider& grip = *Rig().Self().FindNamed(handle)->Find<Collider>();
        PullFrom(On(*Rig().ToolCamera, grip.Box().Centre()), way);
    }
    void PullFrom(Vector2 from, Vector2 way)
    {
        Game.MoveMouse(from), Game.Frames(3);
        EXPECT_TRUE(LevelEditorToolManager::Instance()->IsMouseOverAnyTool());
        Game.HoldMouse(), Game.Frames(2);
        Game.MoveMouse(from + way * 0.5f), Game.Frames(2);
        Game.MoveMouse(from + way), Game.Frames(2);
        Game.TakePicture("Pull");
        Game.ReleaseMouse(), Game.Frames(2);
        EXPECT_FALSE(LevelEditorToolManager::Instance()->IsAnyToolActive());
    }
};
} // namespace

TEST_F(EditorScreenTest, HandlesOfToolsFollowThePointer)
{
    Game.TakePicture("Open");
    EXPECT_NE(LevelEditorUI::Instance()->PerformancePanel->VertsCountLabel->Text, "0");
    ClickOn(*A);
    ASSERT_TRUE(A->IsCurrentlySelected());
    Game.Strike(Key::Digit2);
    const Camera& eye = *Rig().Camera;
    const Vector2 before = On(eye, A->Position());
    Pull("Arrow X", {90, 0});
    EXPECT_NEAR(On(eye, A->Position()).X - before.X, 90, 1.5f);
    EXPECT_NEAR(A->Position().Y, 0, 0.01f);
    EXPECT_NEAR(A->Position().Z, 0, 0.01f);
    EXPECT_TRUE(A->IsCurrentlySelected() && LevelEditorDataManager::Instance()->CurrentLevelNeedsSaving());

    Game.Strike(Key::Digit4);
    const Vector3 left = A->GetWorldPositionOfLocalPointOpposite({1, 0, 0});
    const float width = A->CalculateGlobalBounds().Size().X;
    Pull("Cube Right", {50, 0});
    EXPECT_NEAR(A->CalculateGlobalBounds().Size().X - width, 50 * 2 * eye.HalfHeight / (720 * eye.Viewport.Height),
                0.2f);
    EXPECT_LT(Distance(A->GetWorldPositionOfLocalPointOpposite({1, 0, 0}), left), 0.01f) << "the other side stays";

    Game.Strike(Key::Digit3);
    const Object& wheel = *Rig().Self().FindNamed("Wheel Y");
    const auto onRim = [&](float x) { return On(*Rig().ToolCamera, wheel.PointToWorld({x, 0, -1.06f})); };
    PullFrom(onRim(-1.06f), onRim(1.06f) - onRim(-1.06f));
    EXPECT_NEAR(std::abs(DeltaAngle(0, A->Self().Euler().Y)), 90, 3);

    // On small objects, too, each handle does its own work, also from above.
    Rig().Self().SetLocalEuler({70, 0, 0});
    A->Self().SetLocalScale(Vector3::One() * 0.4f), Game.Strike(Key::Digit4);
    Pull("Cube Middle", {50, 0});
    const Vector3 scale = A->Self().LocalScale();
    EXPECT_GT(scale.X, 0.45f);
    EXPECT_EQ(scale, Vector3::One() * scale.X);
    A->Self().SetLocalScale(Vector3::One() * 0.4f), Game.Frames();
    Pull("Cube Top", {0, -50});
    EXPECT_GT(A->Self().LocalScale().Y, 0.45f);
    EXPECT_EQ(A->Self().LocalScale().X, 0.4f);
}

TEST_F(EditorScreenTest, EachNewAnimationCanBeSelected)
{
    const LevelEditorAnimationManager& timeline = *LevelEditorAnimationManager::Instance();
    for (int i = 0; i < 4; ++i)
    {
        LevelEditorAnimationManager::Instance()->CreateNewAnimation();
        if (i == 2) // the fourth one takes the place of the first one
            timeline.GetAnimationsInLevel().back()->GetObjectPlacedInLevel()->Self().DestroyNow();
    }
    Game.Frames(3);
    for (const LevelEditorAnimation* animation : timeline.GetAnimationsInLevel())
    {
        ClickOn(*animation->GetObjectPlacedInLevel());
        EXPECT_TRUE(animation->GetObjectPlacedInLevel()->IsCurrentlySelected());
    }
}

TEST_F(EditorScreenTest, AFullLevelSaysWhatItHasNoRoomFor)
{
    LevelEditorLevelObject zone;
    zone.LevelObjectEntry = std::make_shared<LevelObjectEntry>();
    zone.LevelObjectEntry->PathUnderResources = "LevelObjects/Triggers/AITriggerArea";
    for (size_t i = 0; i < LevelEditorLevelData::MostBesideScenery; ++i)
        Placement().KeepPlaceOf(zone);
    const MessageMenu& message = *Game.Root().MessageMenu;
    for (const char* button : {"LevelEditorUI/Light", "LevelEditorUI/Arena"})
    {
        ASSERT_TRUE(Game.Choose(button));
        EXPECT_TRUE(message.IsOpen()) << button;
        EXPECT_EQ(message.DescriptionField().Text, "A level holds at most 2000 things that are not blocks or props.");
        Game.TakePicture("Full");
        Game.Strike(Key::Escape);
    }
    Placement().Select(*A);
    Placement().DuplicateCurrentSelection();
    EXPECT_FALSE(message.IsOpen()) << "there is room for blocks";
}

TEST(EditorByFinger, APhoneSaysThatItNeedsMouseAndKeyboard)
{
    for (const Hand hand : {Hand::Finger, Hand::Mouse})
    {
        MenusApp game(hand);
        ASSERT_TRUE(game.Choose("Front/Play") && game.Choose("Singleplayer/Level Editor"));
        game.Frames(5);
        EXPECT_TRUE(game.Shows("LevelEditorUI"));
        EXPECT_EQ(game.Root().MessageMenu->IsOpen(), hand == Hand::Finger);
    }
}

TEST_F(EditorScreenTest, EscapeTakesADragBack)
{
    ClickOn(*A);
    const Vector3 place = A->Position(), size = A->Self().LocalScale();
    const Quaternion rotation = A->Rotation();
    const auto drag = [&](Vector2 from, Vector2 way)
    {
        Game.MoveMouse(from), Game.Frames(3), Game.HoldMouse(), Game.Frames(2);
        Game.MoveMouse(from + way), Game.Frames(2);
        EXPECT_TRUE(A->Position() != place || A->Rotation() != rotation || A->Self().LocalScale() != size);
        Game.Strike(Key::Escape);
        Game.MoveMouse(from + way * 1.5f), Game.Frames(2), Game.ReleaseMouse(), Game.Frames(3);
        EXPECT_EQ(A->Position(), place);
        EXPECT_EQ(A->Rotation(), rotation);
        EXPECT_EQ(A->Self().LocalScale(), size);
        EXPECT_FALSE(Game.Shows("EscMenu"));
        EXPECT_TRUE(A->IsCurrentlySelected());
    };
    drag(On(*Rig().Camera, A->GetCenterOfBoundsPosition()), {60, 30});
    for (const auto& [key, handle] : {std::pair(Key::Digit2, "Arrow X"), {Key::Digit4, "Cube Right"}})
    {
        Game.Strike(key);
        drag(On(*Rig().ToolCamera, Rig().Self().FindNamed(handle)->Find<Collider>()->Box().Centre()), {70, 0});
    }
    Game.Strike(Key::Digit3);
    const Object& wheel = *Rig().Self().FindNamed("Wheel Y");
    const Vector2 rim = On(*Rig().ToolCamera, wheel.PointToWorld({-1.06f, 0, -1.06f}));
    drag(rim, On(*Rig().ToolCamera, wheel.PointToWorld({1.06f, 0, -1.06f})) - rim);
}

TEST_F(EditorScreenTest, WhatWasJustDroppedLooksSelected)
{
    ObjectPlacedInLevel& dropped = *Placement().CreateObjectFromTemplatePath("LevelObjects/Blocks/Block");
    Placement().Select(dropped);
    Game.Frames(3);
    const MeshRenderer& renderer = *dropped.FindBelow<MeshRenderer>();
    const auto looksSelected = [&]
    { return renderer.Material == Placement().GetSelectedMaterial(renderer.Material->Texture()); };
    EXPECT_TRUE(looksSelected());
    Placement().DeselectEverything();
    EXPECT_FALSE(looksSelected());
}

TEST_F(EditorScreenTest, AFrameSelectsWhatIsInsideIt)
{
    Game.Strike(Key::Digit5);
    const auto draw = [&](Vector2 from, Vector2 to)
    {
        Game.MoveMouse(from), Game.Frames(2), Game.HoldMouse(), Game.Frames(2);
        Game.MoveMouse(to), Game.Frames(2);
        EXPECT_TRUE(Game.Shows("LevelEditorUI/Selection frame"));
        Game.TakePicture("Frame");
        Game.ReleaseMouse(), Game.Frames(2);
        EXPECT_FALSE(Game.Shows("LevelEditorUI/Selection frame"));
        return Placement().GetSelectedSceneObjects().size();
    };
    const Vector2 a = On(*Rig().Camera, A->GetCenterOfBoundsPosition()),
                  b = On(*Rig().Camera, B->GetCenterOfBoundsPosition());
    EXPECT_EQ(draw(a - Vector2(120, 120), b + Vector2(120, 160)), 2u);
    EXPECT_EQ(draw(b + Vector2(120, 120), b - Vector2(120, 120)), 1u) << "from any corner";
    EXPECT_TRUE(B->IsCurrentlySelected());
    EXPECT_EQ(draw(a - Vector2(120, 120), a), 0u) << "only what is wholly inside";

    // Several objects are scaled around their common centre.
    EXPECT_EQ(draw(a - Vector2(120, 120), b + Vector2(120, 160)), 2u);
    Game.Strike(Key::Digit4);
    const float width = A->CalculateGlobalBounds().Size().X, way = B->Position().X - A->Position().X;
    Pull("Cube Middle", {60, 0});
    EXPECT_GT(A->CalculateGlobalBounds().Size().X, width * 1.05f);
    EXPECT_GT(B->Position().X - A->Position().X, way * 1.05f);
}

TEST_F(EditorScreenTest, KeysButtonsAndSpokesMoveTheView)
{
    const Camera& eye = *Rig().Camera;
    Game.MoveMouse(On(eye, A->GetCenterOfBoundsPosition())), Game.Frames(2);
    Game.Strike(Key::F), Game.Frames(40);
    EXPECT_LT(Distance(Rig().Position(), A->GetCenterOfBoundsPosition()), 8) << "what is below the pointer";
    ClickOn(*B);
    Game.Hold(Key::LeftShift), Game.Frames(), Game.Strike(Key::F), Game.Release(Key::LeftShift), Game.Frames(40);
    EXPECT_LT(Distance(Rig().Position(), B->GetCenterOfBoundsPosition()), 0.1f) << "what is selected";
    const Quaternion view = Rig().Rotation();
    for (const int button : {2, 0})
    {
        const Vector2 before = On(eye, B->Position());
        if (button == 0)
            Game.Hold(Key::Space), Game.Frames();
        Game.MoveMouse({700, 400}), Game.Frames(2), Game.HoldMouse(button), Game.Frames(2);
        Game.MoveMouse({740, 380}), Game.Frames(2), Game.ReleaseMouse(button), Game.Frames(2);
        Game.Release(Key::Space), Game.Frames();
        EXPECT_NEAR(On(eye, B->Position()).X - before.X, 40, 1) << "the taken point stays below the pointer";
        EXPECT_NEAR(On(eye, B->Position()).Y - before.Y, -20, 1);
        EXPECT_TRUE(B->IsCurrentlySelected());
    }
    // The button may go down an instant before the space bar. The object below the pointer must not fly away then.
    const Vector3 place = B->Position();
    const Vector2 from = On(eye, B->GetCenterOfBoundsPosition());
    Game.MoveMouse(from), Game.Frames(2), Game.HoldMouse(), Game.Hold(Key::Space), Game.Frames(4);
    Game.MoveMouse(from + Vector2(30, 0)), Game.Frames(2), Game.ReleaseMouse(), Game.Frames(2);
    Game.Release(Key::Space), Game.Frames();
    EXPECT_NEAR(On(eye, B->GetCenterOfBoundsPosition()).X - from.X, 30, 1);
    EXPECT_LT(Distance(B->Position(), place), 0.1f);
    Game.Frames(40);
    EXPECT_EQ(Rig().Rotation(), view);
    Game.Strike(Key::Space), Game.Frames(40);
    EXPECT_NEAR(std::abs(Rig().Forward().Y), 1, 0.01f) << "Space alone looks along the nearest axis";
    const Collider& spoke = *Rig().Self().FindNamed("Spoke +y")->Find<Collider>();
    Game.MoveMouse(On(*Rig().ToolCamera, spoke.Box().Centre())), Game.Frames(3);
    Game.HoldMouse(), Game.Frames(2), Game.ReleaseMouse(), Game.Frames(40);
    EXPECT_NEAR(Rig().Self().Euler().X, 90, 1) << "from above";
    Game.TakePicture("Above");
}

TEST_F(EditorScreenTest, ItsWordsFitInEveryLanguage)
{
    Placement().SelectAll({A, B});
    for (const char* language : {"en", "de", "zh-CN"})
    {
        LocalizationManager::Instance()->SetCurrentLanguage(language);
        Game.Frames(3);
        Game.TakePicture(language);
        for (const Label* label : Game.Element("LevelEditorUI").AllBelow<Label>())
            EXPECT_FALSE(!label->Text.empty() &&
                         (label->CutsAWord() || label->TextArea().Width > label->Frame()->Width() + 1))
                << label->Self().Path() << ": " << label->Text;
    }
}

TEST_F(EditorScreenTest, EveryPanelFollowsTheLanguage)
{
    Placement().Select(*A);
    Game.Frames(3);
    const LibraryFolderDisplay* folder = Game.Element("LevelEditorUI").FindBelow<LibraryFolderDisplay>();
    Game.Tap(MenusApp::MiddleOf(folder->Self()));
    const auto words = [&](const char* language)
    {
        LocalizationManager::Instance()->SetCurrentLanguage(language);
        Game.Frames(3);
        Game.TakePicture(std::string("Words-") + language);
        std::vector<std::string> all;
        for (const Label* label : Game.Element("LevelEditorUI").AllBelow<Label>())
            all.push_back(label->Text);
        return all;
    };
    const std::vector<std::string> english = words("en"), chinese = words("zh-CN");
    for (const std::string& text : chinese)
        EXPECT_TRUE(std::ranges::count_if(text, [](char c) { return c >= 'a' && c <= 'z'; }) <= 2 ||
                    text == "New Level") // what has been named keeps its name
            << text;
    EXPECT_EQ(words("en"), english);
}

TEST_F(EditorScreenTest, SeveralAreAlignedAndTheViewIsFoundAgain)
{
    ClickOn(*A);
    Game.Hold(Key::LeftShift), Game.Frames();
    ClickOn(*B);
    Game.Release(Key::LeftShift), Game.Frames(2);
    ASSERT_EQ(Placement().GetSelectedSceneObjects().size(), 2u);
    Game.TakePicture("Several");
    ASSERT_TRUE(Game.Choose("LevelEditorUI/AlignBottom"));
    EXPECT_NEAR(A->Position().Z, B->Position().Z, 0.01f);

    // The keys, the wheel and the right mouse button move the view.
    Game.Hold(Key::D), Game.Frames(30), Game.Release(Key::D), Game.Frames(2);
    EXPECT_GT(Rig().Position().X, 5);
    Game.MoveMouse({700, 400}), Game.Frames();
    Game.Get<Input>().TurnWheel(1), Game.Frames(), Game.Get<Input>().TurnWheel(0), Game.Frames();
    EXPECT_LT(Rig().Camera->HalfHeight, 45);
    Game.HoldMouse(1), Game.Frames(), Game.MoveMouse({760, 400}), Game.Frames(2), Game.ReleaseMouse(1), Game.Frames(2);
    const Vector3 place = Rig().Position(), angles = Rig().Self().Euler();
    EXPECT_GT(angles.Y, 1);
    Game.TakePicture("Turned");

    // Leaving the editor loses no changes.
    const Ref<GameFlowManager> before = GameFlowManager::Instance();
    ASSERT_TRUE(Game.Choose("LevelEditorUI/Exit"));
    ASSERT_TRUE(Game.Choose("LevelEditorUI/Save first/Save"));
    ASSERT_TRUE(Game.RunUntil([&] { return !before && GameFlowManager::Instance(); }));
    Game.Frames(10);
    Open();
    EXPECT_EQ(Placement().GetAllObjectsInLevel().size(), 2u);
    EXPECT_LT(Distance(Rig().Position(), place), 0.01f);
    EXPECT_LT(Distance(Rig().Self().Euler(), angles), 0.1f);
}

} // namespace tarnwick
