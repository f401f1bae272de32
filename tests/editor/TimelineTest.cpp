/*
 * Works the animation panel with mouse and keyboard and checks the animation behind it.
 * BeginAnimation supplies a known set of keyframes, At, InHeader and Name translate rows and
 * frames into points on the screen, and FramesOf reads back the result. Most helpers rely on a
 * selected animation, and the positions depend on the present zoom and scrolling, so they are
 * computed anew for each use. The last test needs no game and checks the ruler's arithmetic alone.
 */
#include "core/localization/LocalizationManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/screen/ResizablePanel.h"
#include "editor/timeline/LevelEditorAnimationPanel.h"
#include "editor/timeline/LevelEditorAnimationTimeline.h"
#include "editor/timeline/TheAnimations.h"
#include "editor/timeline/TimelineKeyframesTrackView.h"
#include "editor/timeline/TimelineRuler.h"
#include "engine/render/Camera.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "flow/GameFlowManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "presentation/speech/PlaySpeechSequence.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "tests/support/game/MenusApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
using enum AnimatedPropertyType;

/// The editor's animation panel, controlled with the mouse.
struct TimelineTest : testing::Test
{
    MenusApp Game{Hand::Mouse, MenusApp::ForPictures()};
    // Objects are replaced when a level is loaded, so a test that reloads has to look them up
    // again by their index.
    Ref<ObjectPlacedInLevel> A, B;

    TimelineTest()
    {
        GameFlowManager::Instance()->StartLevelEditorMode();
        Game.Frames(5);
        A = Placement().CreateObjectFromTemplatePath("LevelObjects/Blocks/Block");
        B = Placement().CreateObjectFromTemplatePath("LevelObjects/Blocks/Block");
        A->SetDisplayName("A"), B->SetDisplayName("B");
        // A stays at the origin, which lets a test recognise that closing the panel has put it
        // back.
        B->Self().SetPosition({14, 0, 8});
        Game.Frames(3);
    }
    ~TimelineTest() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }

    static LevelEditorObjectPlacementManager& Placement() { return *LevelEditorObjectPlacementManager::Instance(); }
    static LevelEditorAnimationPanel& Panel()
    {
        return *MenusApp::Element("LevelEditorUI/Animation").Find<LevelEditorAnimationPanel>();
    }
    static LevelEditorAnimationTimeline& Timeline() { return *Panel().Timeline; }
    // Dereferences the selection without a check, so an animation has to be selected. Closing the
    // panel ends that.
    static LevelEditorAnimation& Animation() { return *TheAnimations().GetSelectedAnimation(); }

    void Press(const std::string& button)
    {
        EXPECT_TRUE(Game.Choose("LevelEditorUI/Animation/" + button)) << button;
        // Gives the panel time to finish opening, closing or rebuilding its rows before the next
        // step looks at it.
        Game.Frames(20);
    }
    /// Opens the panel and creates an animation, with keyframes of A at 0, 30 and 60, and of B at 30.
    void BeginAnimation()
    {
        // This button switches between open and closed, so the panel must be closed when the
        // helper is called.
        Press("Toggle");
        Press("New");
        // A moves along X by a tenth of the frame number: 0 at frame 0, 3 at frame 30 and 6 at
        // frame 60. Tests use this to predict positions in between.
        for (const int frame : {0, 30, 60})
            Animation().AddOrUpdateVector3Keyframe(A->UniqueIndex, Position, {static_cast<float>(frame) / 10, 0, 0},
                                                   frame);
        Animation().AddOrUpdateVector3Keyframe(B->UniqueIndex, Position, {14, 0, 8}, 30);
        Game.Frames(3);
    }
    /// Returns the position of a keyframe's centre on the screen.
    static Vector2 At(int row, int frame)
    {
        const Rectangle& keys = *Timeline().KeyframeTrackHolderBG;
        const Rect area = keys.Area();
        const Rect screen = keys.OnScreen();
        // Screen pixels per unit of the layout. Positions on the timeline are in layout units and
        // must be scaled before the mouse can use them.
        const float unit = screen.Width / area.Width;
        // Rows are 30 units high, and adding 0.5 gives the middle: without scrolling, row 1 is (1
        // + 0.5) * 30 = 45 units below the top. Scrolling moves the holder, so its offset is taken
        // off.
        const float down = (static_cast<float>(row) + 0.5f) * 30 - Timeline().KeyframeTrackHolder->AnchoredPosition().Y;
        // Measures from the left edge of the visible range, so a frame that is scrolled out of
        // view gives a point outside the track area.
        return {screen.X + (Timeline().GetAnchoredPositionX(frame) - Timeline().GetLeftEdgeX()) * unit,
                screen.Y + down * unit};
    }
    // The header lies 28 pixels above the middle of row 0. That holds only while the rows are not
    // scrolled down, since At follows the scrolling.
    static Vector2 InHeader(int frame) { return {At(0, frame).X, At(0, frame).Y - 28}; }
    static Vector2 Name(int row) { return MenusApp::MiddleOf(Timeline().PropertyNameViewHolder->Self().Child(row)); }
    static std::string NameText(int row)
    {
        return Timeline().PropertyNameViewHolder->Self().Child(row).FindBelow<Label>()->Text;
    }
    static int Rows() { return Timeline().KeyframeTrackHolder->Self().ChildCount(); }

    // The time between pressing and moving decides what a drag means: a track is picked up only
    // after a long hold. A value of 1 makes a quick pull.
    void Drag(Vector2 from, Vector2 to, int framesOfHolding = 4)
    {
        Game.MoveMouse(from), Game.Frames(2);
        Game.HoldMouse(), Game.Frames(framesOfHolding);
        // Stops halfway, so the panel sees a movement that goes on over several frames and not a
        // single jump.
        Game.MoveMouse(from + (to - from) * 0.5f), Game.Frames(2);
        Game.MoveMouse(to), Game.Frames(2);
        if (framesOfHolding > 1) // taking a picture takes a while, after which the pull would no longer be a quick one
            Game.TakePicture("Drag");
        Game.ReleaseMouse(), Game.Frames(12);
    }
    void WithHeld(Key key, const std::function<void()>& act)
    {
        // A frame passes before the action and after the release, so the editor sees the key as
        // held throughout the action and as free afterwards.
        Game.Hold(key), Game.Frames();
        act();
        Game.Release(key), Game.Frames();
    }
    static std::vector<int> FramesOf(const ObjectPlacedInLevel& object, bool onlySelected = false)
    {
        std::vector<int> frames;
        // An object without a position track gives an empty list, just like a track without
        // matching keyframes.
        if (const AnimatedPropertyTrack* track = Animation().GetTrackForObject(object.UniqueIndex, Position))
            for (const auto& key : track->Keyframes)
                if (key->IsSelected() || !onlySelected)
                    frames.push_back(key->Frame);
        return frames;
    }
};
using Numbers = std::vector<int>;
} // namespace

TEST_F(TimelineTest, ScrubbingShowsTheAnimationAndClosingPutsAllBack)
{
    Game.TakePicture("Closed");
    BeginAnimation();
    Game.TakePicture("Open");
    EXPECT_TRUE(Panel().IsShowing());
    ASSERT_EQ(Rows(), 2);
    Game.MoveMouse(InHeader(10)), Game.Frames(), Game.HoldMouse(), Game.Frames(2);
    EXPECT_EQ(Animation().GetCurrentFrame(), 10);
    // The mouse is still held here, so the current frame follows it. Frame 45 is halfway between
    // the keyframes at 30 and 60, so A is halfway between 3 and 6, at 4.5.
    Game.MoveMouse(InHeader(45)), Game.Frames(2);
    EXPECT_EQ(Animation().GetCurrentFrame(), 45);
    EXPECT_NEAR(A->Position().X, 4.5f, 0.01f);
    // Far to the left of the timeline and outside the header, the drag still counts and stops at
    // frame 0. Once the mouse is released, moving over the header changes nothing.
    Game.MoveMouse({5, 500}), Game.Frames(2), Game.ReleaseMouse(), Game.Frames(2);
    EXPECT_EQ(Animation().GetCurrentFrame(), 0);
    Game.MoveMouse(InHeader(45)), Game.Frames(2);
    EXPECT_EQ(Animation().GetCurrentFrame(), 0);
    Game.Click(InHeader(45)), Game.Frames(3);
    Game.TakePicture("Scrubbed");

    Press("Play");
    EXPECT_TRUE(Animation().IsPlaying());
    // Closes the panel while the animation plays. That has to stop the preview, drop the selection
    // and return A to where it stood.
    Press("Toggle");
    Game.Frames(60);
    EXPECT_FALSE(Panel().IsShowing() || TheAnimations().HasSelectedAnimation());
    EXPECT_LT(Distance(A->Position(), {}), 0.01f);
    EXPECT_EQ(Rows(), 0);
    Game.TakePicture("ClosedAgain");

    Press("Toggle");
    // The rows return without a new choice, because opening the panel selects the former animation
    // again.
    EXPECT_EQ(Rows(), 2);
    EXPECT_EQ(Panel().AnimationDropDown->Chosen()->Text, Animation().AnimationName);
}

TEST_F(TimelineTest, KeyframesAreSelectedDraggedCopiedAndDeleted)
{
    BeginAnimation();
    // The first press selects a keyframe, the second one drags it. The earliest selected keyframe stops at frame 0.
    Drag(At(0, 30), At(0, 40));
    // The first drag began on a keyframe that was not selected, so it selected it and moved
    // nothing.
    EXPECT_EQ(FramesOf(*A), (Numbers{0, 30, 60}));
    EXPECT_EQ(FramesOf(*A, true), (Numbers{30}));
    WithHeld(Key::LeftShift, [&] { Game.Tap(At(0, 60)); });
    EXPECT_EQ(FramesOf(*A, true), (Numbers{30, 60}));
    // Both selected keyframes move by the same 10 frames: 30 becomes 40 and 60 becomes 70.
    Drag(At(0, 60), At(0, 70));
    EXPECT_EQ(FramesOf(*A), (Numbers{0, 40, 70}));
    // The target lies left of frame 0, so the move ends when the earlier keyframe gets there. That
    // makes it 40 frames: 40 becomes 0 and replaces the unselected one there, and 70 becomes 30.
    Drag(At(0, 70), {280, At(0, 0).Y});
    EXPECT_EQ(FramesOf(*A), (Numbers{0, 30})) << "the one at 0 was replaced";

    // A click beside the keyframes clears the selection. A box selects everything inside it.
    Game.Tap(At(0, 90)), Game.Frames(2);
    EXPECT_FALSE(TheAnimations().HasSelectedKeyframes());
    // Starts above the middle of row 0 at frame 50 and ends below the middle of row 1 at frame 20,
    // so it encloses both keyframes at 30 but not the one at 0.
    Drag(At(0, 50) - Vector2(0, 12), At(1, 20) + Vector2(0, 12));
    EXPECT_EQ(FramesOf(*A, true), (Numbers{30}));
    EXPECT_EQ(FramesOf(*B, true), (Numbers{30}));
    // With Alt held, a box removes from the selection. This one starts 4 pixels below the middle
    // of row 1 and misses it. The next starts 8 above it and takes the keyframe out.
    WithHeld(Key::LeftAlt, [&] { Drag(At(1, 50) + Vector2(0, 4), At(1, 20) + Vector2(0, 12)); });
    EXPECT_EQ(FramesOf(*B, true), (Numbers{30})) << "a row counts by its middle";
    WithHeld(Key::LeftAlt, [&] { Drag(At(1, 50) - Vector2(0, 8), At(1, 20) + Vector2(0, 12)); });
    EXPECT_EQ(FramesOf(*B, true), Numbers());

    // Sets the current frame, which is where pasting puts the copy. Only the keyframe of A at 30
    // is still selected, so it is copied to 80 and B gains nothing.
    Game.Click(InHeader(80)), Game.Frames(3);
    WithHeld(Key::LeftControl, [&] { Game.Strike(Key::C), Game.Strike(Key::V); });
    EXPECT_EQ(FramesOf(*A), (Numbers{0, 30, 80}));
    EXPECT_EQ(FramesOf(*A, true), (Numbers{80}));
    // After pasting, the new keyframe alone is selected, so deleting takes it away and leaves the
    // original at 30.
    Game.Strike(Key::Delete);
    EXPECT_EQ(FramesOf(*A), (Numbers{0, 30}));
    EXPECT_TRUE(LevelEditorDataManager::Instance()->CurrentLevelNeedsSaving());
}

TEST_F(TimelineTest, WhatIsMovedBecomesAKeyframeAndIsSaved)
{
    Press("Toggle");
    Press("New");
    Game.Click(InHeader(45)), Game.Frames(3);
    ASSERT_EQ(Animation().GetCurrentFrame(), 45);
    const Vector3 before = A->Position();
    const Vector3 middle = Camera::Main()->ToPixels(A->GetCenterOfBoundsPosition());
    // The tap selects the block. Only then does the drag, which starts at the same point, move it.
    Game.Tap({middle.X, middle.Y});
    Drag({middle.X, middle.Y}, {middle.X + 60, middle.Y});
    const Vector3 moved = A->Position();
    EXPECT_GT(Distance(moved, before), 3);
    // The first change at frame 45 also makes a keyframe at 0 with the old position. Without it
    // the animation would have nothing to move from.
    EXPECT_EQ(FramesOf(*A), (Numbers{0, 45}));
    EXPECT_EQ(Rows(), 1);

    LevelEditorDataManager& levels = *LevelEditorDataManager::Instance();
    const std::string path = levels.GetCurrentlyEditedLevelPath();
    // The index is saved with the level and outlives the reload, unlike the object that A refers
    // to.
    const int id = A->UniqueIndex;
    levels.SaveLevel();
    EXPECT_LT(Distance(A->Position(), moved), 0.01f) << "the preview goes on";
    // Opens another level in between, so that what comes next is read from storage and not left
    // over in memory.
    levels.CreateAndLoadNewLevel(), Game.Frames(10);
    levels.LoadOrCreateAndLoadLevel(path), Game.Frames(10);
    A = Placement().GetObjectWithID(id, Placement().GetLevelRoot());
    // The preview showed A at its moved place during the save, yet the level must hold the place
    // from before the animation.
    EXPECT_LT(Distance(A->Position(), before), 0.01f);
    EXPECT_EQ(FramesOf(*A), (Numbers{0, 45}));
    Game.Click(InHeader(45)), Game.Frames(3);
    EXPECT_LT(Distance(A->Position(), moved), 0.01f);
}

TEST_F(TimelineTest, TracksAreSortedIntoFolders)
{
    BeginAnimation();
    Press("Folder");
    ASSERT_EQ(Rows(), 3);
    // The new folder is the last row, after A and B. Dropping B just below the folder's middle
    // gives the order A, folder, B, with B inside the folder.
    Drag(Name(1), Name(2) + Vector2(0, 5), 20);
    ASSERT_EQ(Animation().GetTracks().size(), 3u);
    EXPECT_TRUE(Animation().GetTracks()[1]->IsFolder() && Animation().GetTracks()[2]->IsInFolder);
    Game.TakePicture("Folder");

    // A quick pull moves nothing.
    Drag(Name(0), Name(1) + Vector2(0, 5), 1);
    EXPECT_FALSE(Animation().GetTracks()[0]->IsFolder());

    // The first click selects the row and the second one begins renaming, so the text typed next
    // replaces the name.
    Game.Click(Name(1)), Game.Frames(3), Game.Click(Name(1)), Game.Frames(3);
    Game.Get<Input>().Type("Doors"), Game.Frames(2);
    Game.TakePicture("Rename");
    Game.Press(Key::Return), Game.Frames(3);
    EXPECT_EQ(Animation().GetTracks()[1]->GetObjectDisplayName(), "Doors");
    // The row's label wraps the name in colour markup, while the track itself keeps the plain
    // name.
    EXPECT_EQ(NameText(1), "<color=yellow>Doors</color>");

    Game.Tap(MenusApp::MiddleOf(*Timeline().PropertyNameViewHolder->Self().Child(1).FindNamed("Arrow")));
    EXPECT_EQ(Rows(), 2);
    // With the folder closed, row 1 is the folder itself. Tapping its keyframe at 30 must select
    // the one of B that it stands for.
    Game.Tap(At(1, 30)), Game.Frames(2);
    EXPECT_EQ(FramesOf(*B, true), (Numbers{30})) << "a closed folder shows the keys of its tracks";
    Game.TakePicture("ClosedFolder");
}

TEST_F(TimelineTest, AllOfALongAnimationCanBeFound)
{
    BeginAnimation();
    for (int i = 0; i < 30; ++i)
    {
        ObjectPlacedInLevel& more = *Placement().CreateObjectFromTemplatePath("LevelObjects/Blocks/Block");
        // Each new track has 7 keyframes, shifted by one frame from the track before it. The last
        // of them lies at 1800 + 29 = 1829, which the scrolling check further down uses.
        for (int frame = 0; frame <= 1800; frame += 300)
            Animation().AddOrUpdateVector3Keyframe(more.UniqueIndex, Position, {}, frame + i);
    }
    Game.Frames(3);
    EXPECT_EQ(Rows(), 32);

    // Scrolls to the last row with the wheel.
    Game.MoveMouse(At(2, 30)), Game.Frames();
    // The wheel is set back to 0 after each notch, or the following frame would count the same
    // turn again.
    for (int i = 0; i < 12; ++i)
        Game.Get<Input>().TurnWheel(-1), Game.Frames(), Game.Get<Input>().TurnWheel(0), Game.Frames();
    const Rect seen = Timeline().KeyframeTrackHolderBG->OnScreen();
    // The middle of the last row is half a row, 15 pixels, above the lower edge: the list ends
    // exactly there. The names must have scrolled by the same amount.
    EXPECT_NEAR(At(31, 0).Y, seen.Y + seen.Height - 15, 1);
    EXPECT_NEAR(Name(31).Y, At(31, 0).Y, 1);

    // Tracks can be dragged there, too.
    const auto& tracks = Animation().GetTracks();
    // The list is held by reference and shows the new order later, while these two are copies that
    // still name the same tracks. With 32 tracks the dragged one has index 29, which is also its
    // row.
    const auto last = tracks.back(), dragged = tracks[tracks.size() - 3];
    Game.MoveMouse(Name(29)), Game.Frames(), Game.HoldMouse(), Game.Frames(20);
    Game.MoveMouse(Name(27)), Game.Frames(2);
    // The mouse stays pressed while the wheel scrolls to the top, so the track is carried across
    // rows that were not visible at the start.
    for (int i = 0; i < 12; ++i)
        Game.Get<Input>().TurnWheel(1), Game.Frames(), Game.Get<Input>().TurnWheel(0), Game.Frames();
    // Lets go 8 pixels above the middle of row 0, in its upper half, which puts the track in front
    // of the first one.
    Game.MoveMouse(Name(0) - Vector2(0, 8)), Game.Frames(2), Game.ReleaseMouse(), Game.Frames(12);
    EXPECT_EQ(tracks.front(), dragged);
    EXPECT_EQ(tracks.back(), last);

    // Zooms in, and out again until the last frame is visible.
    const auto turn = [&](float steps) {
        WithHeld(Key::LeftAlt,
                 [&] { Game.Get<Input>().TurnWheel(steps), Game.Frames(), Game.Get<Input>().TurnWheel(0); });
    };
    const float before = Timeline().GetCurrentZoomWindowInSeconds();
    turn(1);
    // One notch shrinks the visible range to 85 percent of what it was.
    EXPECT_NEAR(Timeline().GetCurrentZoomWindowInSeconds(), before * 0.85f, 0.01f);
    Game.TakePicture("Long");
    Timeline().HorizontalScrollbar->SetValue(1);
    Game.Frames();
    // At the far end of the scrollbar the view begins behind the last keyframe, so there is room
    // to add more after it.
    EXPECT_GT(Timeline().GetLeftEdgeX(), Timeline().GetAnchoredPositionX(1829));
    // These are more notches than zooming out needs, which checks that the range stops at its
    // maximum.
    for (int i = 0; i < 40; ++i)
        turn(-1);
    EXPECT_LT(Timeline().GetLeftEdgeX(), 0) << "what is seen as a whole begins at 0";
    EXPECT_LE(Timeline().GetCurrentZoomWindowInSeconds(), Timeline().MaxAnimationDurationSeconds + 0.1f);
    Game.TakePicture("Far");
}

TEST_F(TimelineTest, KeyframesShowWhatTheyStartAndHowLongItLasts)
{
    BeginAnimation();
    const auto add = [&](const char* thing, AnimatedPropertyType property, const std::string& value)
    {
        const ObjectPlacedInLevel& placed = *Placement().CreateObjectFromTemplatePath(thing);
        Game.Frames(3);
        // The second keyframe lets the test check that a row has one view per keyframe. Only the
        // first view is returned.
        for (const int frame : {15, 90})
            Animation().AddOrUpdateStringKeyframe(placed.UniqueIndex, property, value, frame);
        Game.Frames(3);
        // The newest object has the last row.
        TimelineKeyframesTrackView& row =
            *Timeline().KeyframeTrackHolder->Self().Child(Rows() - 1).Find<TimelineKeyframesTrackView>();
        EXPECT_EQ(row.GetKeyframeViews().size(), 2u) << thing;
        // Returns a copy, so a result stays valid when the next call adds an object and the rows
        // are built again.
        return row.GetKeyframeViews().front();
    };
    const TimelineKeyframeView sentence =
        add("LevelObjects/Triggers/SpeechSequence", PlaySpeechSentence, "LevelIntro-Story5-0|0");
    EXPECT_EQ(sentence.GetDescription(), "A hammer in a china shop! Who thinks of such a thing?");
    EXPECT_GT(sentence.GetLength(), 1);
    // A sequence that does not exist has no length. It must not log an error either, because the
    // fixture would report that at the end.
    EXPECT_EQ(add("LevelObjects/Triggers/SpeechSequence", PlaySpeechSentence, "no sequence").GetLength(), 0);
    // The limits here are loose. They show that a real duration was found for the sound, the
    // speech and the movement, not how long each is.
    EXPECT_GT(add("LevelObjects/Cutscenes/SoundPlayer", PlaySound, "DoorOpen").GetLength(), 0.2f);
    EXPECT_GT(add("LevelObjects/Cutscenes/PlayerAnimator", Speak, "You are late.").GetLength(), 0.5f);
    EXPECT_GT(add("LevelObjects/Cutscenes/PlayerAnimator", PlayUpperAnimation, "StrikeForward").GetLength(), 0.1f);
    Game.TakePicture("Lengths");
}

TEST_F(TimelineTest, ASpeechSequenceComesAsAKeyframeForEachSentence)
{
    Press("Toggle");
    Press("New");
    ObjectPlacedInLevel& speaker = *Placement().CreateObjectFromTemplatePath("LevelObjects/Triggers/CommentatorSpeech");
    Game.Frames(3);
    // Opens the dialog in which a sequence is chosen. The animation made above is selected, so it
    // receives the keyframes.
    speaker.Find<PlaySpeechSequence>()->TryAddSequence();
    Game.Frames(20);
    const auto choose = [&](const char* name)
    {
        Game.Tap(MenusApp::MiddleOf(MenusApp::Element("LevelEditorUI/Speech/Input")));
        // One stroke has to empty the field, or the second name would be added to the first, wrong
        // one and not be found.
        Game.Strike(Key::Backspace);
        Game.Get<Input>().Type(name), Game.Frames(3);
        EXPECT_TRUE(Game.Choose("LevelEditorUI/Speech/Choose"));
        Game.Frames(10);
    };
    // An unknown name leaves the dialog open, so the player can try another.
    choose("Nobody said that");
    EXPECT_TRUE(Game.Shows("LevelEditorUI/Speech"));
    Game.TakePicture("Speech");
    choose("LevelIntro-Story5-0");
    EXPECT_FALSE(Game.Shows("LevelEditorUI/Speech"));
    ASSERT_EQ(Rows(), 1);
    const auto& keys = Animation().GetTracks()[0]->Keyframes;
    const auto sequence = SpeechAudioManager::Instance()->GetSequence("LevelIntro-Story5-0");
    EXPECT_EQ(keys.size(), sequence->Sentences.size());
    EXPECT_EQ(keys.front()->Frame, 0);
}

TEST_F(TimelineTest, ThePanelKeepsUpWithTheLevel)
{
    BeginAnimation();
    Press("New");
    // Gives an empty text if nothing is chosen, which is the case in a level without animations.
    const auto chosen = []
    { return Panel().AnimationDropDown->Chosen() ? Panel().AnimationDropDown->Chosen()->Text : ""; };
    EXPECT_EQ(chosen(), "Animation 2");
    EXPECT_EQ(Rows(), 0);
    EXPECT_TRUE(Animation().GetObjectPlacedInLevel()->IsCurrentlySelected());
    Game.Tap(MenusApp::MiddleOf(Panel().AnimationDropDown->Self())), Game.Frames(10);
    Game.TakePicture("Dropdown");
    // The open list is part of the panel, so its entries are found by path like other buttons.
    ASSERT_TRUE(Game.Choose("LevelEditorUI/Animation/Dropdown List/Animation 1"));
    Game.Frames(10);
    EXPECT_EQ(chosen(), "Animation 1");
    EXPECT_EQ(Rows(), 2);

    LevelEditorDataManager& levels = *LevelEditorDataManager::Instance();
    const std::string path = levels.GetCurrentlyEditedLevelPath();
    levels.SaveLevel();
    levels.CreateAndLoadNewLevel();
    Game.Frames(10);
    EXPECT_EQ(chosen(), "");
    EXPECT_EQ(Rows(), 0);
    levels.LoadOrCreateAndLoadLevel(path);
    Game.Frames(10);
    // The choice is not saved with the level: "Animation 1" was selected when saving, but after
    // loading the panel starts with the other one. The one with the two tracks is now at the back
    // of the list.
    EXPECT_EQ(chosen(), "Animation 2");
    TheAnimations().SelectAnimation(TheAnimations().GetAnimationsInLevel().back());
    Game.Frames(2);
    EXPECT_EQ(Rows(), 2);

    const float height = Panel().GetHeight();
    const Vector2 edge = MenusApp::MiddleOf(Panel().ResizeHandle->Self());
    // Pulling the upper edge up by 60 makes the panel 60 higher. The camera's picture begins above
    // the panel, at its height as a share of the 720 of the screen.
    Drag(edge, edge - Vector2(0, 60));
    EXPECT_NEAR(Panel().GetHeight(), height + 60, 1);
    EXPECT_NEAR(Camera::Main()->Viewport.Y, (height + 60) / 720, 0.01f);

    Press("Delete");
    EXPECT_TRUE(Game.Choose("LevelEditorUI/Delete/Yes"));
    Game.Frames(10);
    // Deleting the selected animation moves the choice to the one that is left, so the panel does
    // not keep showing something that is gone.
    EXPECT_EQ(chosen(), "Animation 2");
    EXPECT_EQ(TheAnimations().GetAnimationsInLevel().size(), 1u);

    // With no width there is nothing to draw. Afterwards the same range is visible again.
    Rectangle& frame = *Panel().Find<Rectangle>();
    const float width = frame.Width(), seen = Timeline().GetCurrentZoomWindowInSeconds();
    frame.SetWidth(0), Game.Frames(3);
    // Changes the selection while the width is 0, when a range cannot be worked out from the
    // width. The range from before has to return together with the width.
    Timeline().OnSelectedAnimationChanged(), Game.Frames(3);
    frame.SetWidth(width), Game.Frames(3);
    EXPECT_NEAR(Timeline().GetCurrentZoomWindowInSeconds(), seen, 0.01f);

    for (const char* language : {"de", "zh-CN", "en"})
    {
        LocalizationManager::Instance()->SetCurrentLanguage(language);
        Game.Frames(3);
        for (const Label* label : Panel().Self().AllBelow<Label>())
            EXPECT_FALSE(label->CutsAWord() || label->TextArea().Width > label->Frame()->Width() + 1)
                << language << " " << label->Text;
        Game.TakePicture(language);
    }
}

TEST_F(TimelineTest, CutscenesOfTheStoryOpenInIt)
{
    LevelEditorDataManager& levels = *LevelEditorDataManager::Instance();
    Press("Toggle");
    for (const std::string level : {"Home", "Tower", "Cruiser"})
    {
        // Stores a copy of the built-in level under the same name, because the editor opens levels
        // from its own storage.
        levels.SaveLevelData(level, *LevelEditorLevelData::LoadBuiltIn("story/" + level));
        levels.LoadOrCreateAndLoadLevel(level);
        Game.Frames(10);
        const auto all = TheAnimations().GetAnimationsInLevel();
        // Takes the animation with the most tracks. The result is dereferenced at once, so the
        // level needs at least one animation.
        LevelEditorAnimation* longest = *std::ranges::max_element(
            all, {}, [](const LevelEditorAnimation* animation) { return animation->GetTracks().size(); });
        TheAnimations().SelectAnimation(longest);
        Game.Frames(5);
        EXPECT_GT(Rows(), 3) << level;
        // One row per track also means that no folder is closed after loading, since a closed one
        // hides its tracks.
        EXPECT_EQ(Rows(), std::ssize(longest->GetTracks())) << level;
        Game.Click(InHeader(20)), Game.Frames(3);
        EXPECT_EQ(longest->GetCurrentFrame(), 20) << level;
        Game.TakePicture(level);
    }
}

TEST(TimelineRulerTest, LabelsSayTheTimeAndKeepTheirDistance)
{
    // Parts that are zero are left out, so 3600 seconds give "1h", while 3661 are 3600 + 60 + 1
    // and show all three. Time 0 has no label.
    for (const auto& [seconds, text] : std::vector<std::pair<double, std::string>>{
             {0, ""}, {0.7f, "0.7s"}, {2.5, "2.5s"}, {60, "1m"}, {90, "1m 30s"}, {3600, "1h"}, {3661, "1h 1m 1s"}})
        EXPECT_EQ(TimelineRuler::GetLabelText(seconds), text);
    TimelineRuler ruler;
    ruler.HeaderSecondIncrements = {0.1f, 0.5f, 1, 5, 10};
    // Picks the smallest step whose labels are far enough apart. At 100 pixels per second, 0.5
    // seconds would be 50 pixels and is too close, so it takes 1. At 200 the same 0.5 gives 100
    // pixels and fits. If no step is wide enough, as at 1 or 0, the largest is used.
    for (const auto& [pixels, seconds] : {std::pair(100.0f, 1.0f), {200, 0.5f}, {1, 10}, {0, 10}})
        EXPECT_EQ(ruler.GetSecondsBetweenLabels(pixels), seconds) << pixels;
    // The fewer pixels there are, the more frames lie between two lines, in steps of ten: 1, 10,
    // 100.
    for (const auto& [pixels, frames] : {std::pair(300.0f, 1), {100, 10}, {10, 100}})
        EXPECT_EQ(ruler.GetFramesBetweenLines(pixels), frames) << pixels;
}

} // namespace tarnwick
