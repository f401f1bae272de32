/*
 * Uses the editor's sections panel, object selection and cinematic preview the way a player would,
 * mostly with the mouse. The fixture's helpers turn objects in the level into pixels to click and
 * run some frames after the input, since the editor reacts in its own update. The tests then
 * compare what the panels show with the state of the objects. Texts are also measured in three
 * languages, because the same layout has to hold them.
 */
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "editor/LevelEditorCameraController.h"
#include "editor/LevelEditorCameraManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorToolManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/screen/CinematicCameraPreviewPanel.h"
#include "editor/screen/SectionConfigPanel.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "flow/GameFlowManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/sections/LevelSection.h"
#include "level/sections/LevelSectionManager.h"
#include "level/sections/SectionMember.h"
#include "level/staging/LevelEditorCinematicCamera.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "tests/support/game/MenusApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// The whole game, with the editor open on a new level.
struct StagingScreenTest : testing::Test
{
    MenusApp Game{Hand::Mouse, MenusApp::ForPictures()};

    StagingScreenTest()
    {
        GameFlowManager::Instance()->StartLevelEditorMode();
        Game.Frames(5);
    }
    ~StagingScreenTest() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }

    static LevelEditorObjectPlacementManager& Placement() { return *LevelEditorObjectPlacementManager::Instance(); }
    static LevelEditorAnimationManager& Editing() { return *LevelEditorAnimationManager::Instance(); }
    static LevelEditorUI& Screen() { return *LevelEditorUI::Instance(); }
    static const Camera& Eye() { return *LevelEditorCameraManager::Instance()->GetCameraController()->Camera; }

    ObjectPlacedInLevel& Place(std::string_view path, const Vector3& place)
    {
        ObjectPlacedInLevel& placed = *Found(Placement().CreateObjectFromTemplatePath(path));
        placed.Self().SetPosition(place);
        // Lets the editor take in the new object and its position before a test clicks it or reads
        // its bounds.
        Game.Frames(2);
        return placed;
    }
    void Click(const ObjectPlacedInLevel& placed)
    {
        // Aims at the middle of the bounds as the editor's camera sees it, so the object must be
        // in view and not covered by a panel or by something nearer.
        const Vector3 pixel = Eye().ToPixels(placed.GetCenterOfBoundsPosition());
        Game.Tap({pixel.X, pixel.Y});
        Game.Frames(2);
    }
    // The second argument is an offset from the start, not a target. Frames run between the steps
    // so that pressing, moving and releasing are seen as separate events.
    void Drag(Vector2 from, Vector2 way)
    {
        Game.MoveMouse(from), Game.Frames(2);
        Game.HoldMouse(), Game.Frames(2);
        Game.MoveMouse(from + way), Game.Frames(2);
        Game.ReleaseMouse(), Game.Frames(2);
    }
};
} // namespace

TEST_F(StagingScreenTest, SectionsAreMadeFilledHiddenAndFound)
{
    // The two blocks stand far apart, so a click on one cannot hit the other. Only the first goes
    // into a section, and the second shows what must stay unaffected.
    ObjectPlacedInLevel &a = Place("LevelObjects/Blocks/Block", {-14, 0, 0}),
                        &b = Place("LevelObjects/Blocks/Block", {14, 0, 8});
    ASSERT_TRUE(Game.Choose("LevelEditorUI/Bar/Sections"));
    Game.Frames(2);
    for (int i = 0; i < 2; ++i)
    {
        ASSERT_TRUE(Game.Choose("LevelEditorUI/Sections/Add"));
        Game.Frames(3);
    }
    // Keeps its own list of the sections, which is used again at the end for the one being edited.
    const auto sections = LevelSectionManager::Instance()->GetSections();
    ASSERT_EQ(sections.size(), 2u);
    const std::string first = sections[0]->SectionGuid;
    EXPECT_FALSE(MenusApp::Shows("LevelEditorUI/Sections/SectionRow/Into")) << "nothing is selected";

    Click(a);
    Game.TakePicture("Sections");
    // Both rows match this path. The check that follows shows that the first one is used, which
    // belongs to the first section.
    ASSERT_TRUE(Game.Choose("LevelEditorUI/Sections/SectionRow/Into"));
    Game.Frames(2);
    EXPECT_EQ(a.Find<SectionMember>()->Sections, first);
    EXPECT_TRUE(a.Self().IsActive()) << "it does not vanish into a new section";
    EXPECT_TRUE(LevelEditorDataManager::Instance()->CurrentLevelNeedsSaving());

    // Hides the members of the section. The second block belongs to none, so it stays visible.
    ASSERT_TRUE(Game.Choose("LevelEditorUI/Sections/SectionRow/Shown"));
    Game.Frames(2);
    EXPECT_TRUE(!a.Self().IsActive() && b.Self().IsActive());
    ASSERT_TRUE(Game.Choose("LevelEditorUI/Sections/Show all"));
    Game.Frames(2);
    EXPECT_TRUE(a.Self().IsActive());

    // Double clicks the name.
    const Vector3 before = Eye().Position();
    const Vector2 name = MenusApp::MiddleOf(MenusApp::Element("LevelEditorUI/Sections/SectionRow/Name"));
    // Two clicks 0.6 seconds apart are not a double click, while 0.3 seconds apart they are. The
    // 30 frames at the end also keep the second click from pairing with the first one of the next
    // line.
    Game.Click(name), Game.RunFor(0.6), Game.Click(name), Game.Frames(30);
    EXPECT_LT(Distance(Eye().Position(), before), 0.01f) << "too slow";
    Game.Click(name), Game.RunFor(0.3), Game.Click(name), Game.Frames(60);
    const Vector3 seen = Eye().ToViewport(a.GetCenterOfBoundsPosition());
    // In viewport coordinates 0.5 is the middle of the picture, so the camera has turned or moved
    // to face the member of the section.
    EXPECT_NEAR(seen.X, 0.5f, 0.01f);

    // A section cannot be put into another section.
    ASSERT_TRUE(Game.Choose("LevelEditorUI/Sections/SectionRow/Edit"));
    Game.Frames(2);
    // Editing selects the section's own object. Something is selected then, but the button for
    // adding to a section must still stay hidden.
    EXPECT_TRUE(sections[0]->Find<ObjectPlacedInLevel>()->IsCurrentlySelected());
    EXPECT_FALSE(MenusApp::Shows("LevelEditorUI/Sections/SectionRow/Into"));
    // English comes last, so the test ends in that language. A label passes if no word is broken
    // and its text is no wider than its frame.
    for (const char* language : {"de", "zh-CN", "en"})
    {
        LocalizationManager::Instance()->SetCurrentLanguage(language);
        Game.Frames(2);
        for (const Label* label : MenusApp::Element("LevelEditorUI/Sections").AllBelow<Label>())
            EXPECT_TRUE(!label->CutsAWord() && label->TextArea().Width <= label->Frame()->Width()) << label->Text;
        Game.TakePicture(language);
    }
}

TEST_F(StagingScreenTest, WhatHasNoBodyCanBeClickedToo)
{
    for (const char* thing : {"Cutscenes/CinematicCamera", "Triggers/AITriggerArea", "Triggers/AIPathfindingLink"})
    {
        const ObjectPlacedInLevel& placed = Place(std::string("LevelObjects/") + thing, {-12, 0, 0});
        Click(placed);
        EXPECT_TRUE(placed.IsCurrentlySelected()) << thing;
        Placement().DeselectEverything();
        // Removes the object at once, because the next one is placed at the same spot and would
        // otherwise compete with it for the click. The reference must not be used after this.
        placed.Self().DestroyNow();
    }
    // An object inside such a thing takes precedence.
    Place("LevelObjects/Triggers/AIPathfindingLink", {14, 0, -4});
    const ObjectPlacedInLevel& inside = Place("LevelObjects/Blocks/Block", {14, 0, 0});
    // The click falls on the link's area as well as on the block, and the block has to win.
    Click(inside);
    EXPECT_TRUE(inside.IsCurrentlySelected());
}

TEST_F(StagingScreenTest, ThePreviewFollowsTheCutsOfACutscene)
{
    Place("LevelObjects/Blocks/Block", {0, 0, 12});
    LevelEditorCinematicCamera* eyes[2];
    for (int i = 0; i < 2; ++i)
    {
        // Puts the cameras at X 0 and X 8, so that they are two distinct views.
        ObjectPlacedInLevel& placed = Place("LevelObjects/Cutscenes/CinematicCamera", {i * 8.0f, 4, -6});
        eyes[i] = placed.Find<LevelEditorCinematicCamera>();
    }
    // Cameras alone do not open the preview. It appears once their inspector value asks for it.
    EXPECT_FALSE(MenusApp::Shows("LevelEditorUI/Cinematic preview/Area"));
    for (LevelEditorCinematicCamera* eye : eyes)
        eye->GetObjectPlacedInLevel()->SetCustomInspectorBoolValue("LevelEditorCinematicCamera", "PreviewInLevelEditor",
                                                                   true);
    Game.Frames(2);
    ASSERT_TRUE(MenusApp::Shows("LevelEditorUI/Cinematic preview/Area"));

    Editing().SelectAnimation(Editing().CreateNewAnimation());
    for (int i = 0; i < 2; ++i)
    {
        // The call below takes no frame and writes its keyframe at the current one, so this must
        // come first. Camera 0 is turned on at frame 0 and camera 1 at frame 60.
        Editing().SetCurrentFrameForSelectedAnimation(60 * i);
        Editing().AddOrUpdateStringKeyframe(*eyes[i]->GetObjectPlacedInLevel(), "TurnOn",
                                            AnimatedPropertyType::CallMethod);
    }
    // Pairs of a frame and the camera that must be live there. At 30 the cut at 60 has not come
    // yet, and at 90 it still holds. Going back to 0 shows that the live camera follows from the
    // frame and not from what was shown before.
    for (const auto& [frame, live] : {std::pair(30, 0), {60, 1}, {90, 1}, {0, 0}})
    {
        Editing().SetCurrentFrameForSelectedAnimation(frame);
        for (int i = 0; i < 2; ++i)
            EXPECT_EQ(eyes[i]->PreviewCamera->Self().IsActive(), i == live) << frame;
    }
    Game.TakePicture("Preview");

    const Object& panel = MenusApp::Element("LevelEditorUI/Cinematic preview");
    const Vector2 middle = MenusApp::MiddleOf(panel);
    Drag(middle, {-200, 100});
    // The panel must follow the mouse by the same distance, with less than one pixel of
    // difference.
    EXPECT_LT((MenusApp::MiddleOf(panel) - middle - Vector2(-200, 100)).Length(), 1);

    for (LevelEditorCinematicCamera* eye : eyes)
        eye->Self().DestroyNow();
    // Destroying the cameras directly bypasses the editor's own way of deleting, so the test sends
    // the event that tells the preview to look again.
    DispatchEvent(GlobalEvents::LevelEditorObjectDeleted);
    Game.Frames(2);
    EXPECT_FALSE(MenusApp::Shows("LevelEditorUI/Cinematic preview/Area"));
}

} // namespace tarnwick
