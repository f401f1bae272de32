/*
 * Drives the timeline editor as its tools would and compares what remains on the timeline as text.
 * A test builds a level from a recipe, selects an animation and then changes it by moving objects,
 * through the manager or on the animation itself. The manager and the selected animation are
 * shared state: the current frame decides where a moved object gets its key, and Animation()
 * follows whatever is selected. Tracks() turns the tracks, their order, folders and selected keys
 * into one string, so that an unwanted side effect on another track shows up too. Some tests also
 * save and reload the level to tell stored places from those the timeline shows.
 */
#include "core/input/InputManager.h"
#include "engine/input/Input.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "tests/level/PlacedObjectsTest.h"

namespace tarnwick
{

namespace
{
using Type = AnimatedPropertyType;

/// A level in the editor, with one animation open.
class AnimationEditingTest : public PlacedObjectsTest
{
protected:
    // The order matters: the level must stand before the manager is initialized, and an animation
    // must be selected before Animation() is used. The animation is appended as the last line, so
    // the objects of the recipe come before it.
    void Open(const std::string& recipe)
    {
        Edit(recipe + "\nLevelEditorAnimation");
        Editing().Initialize();
        Editing().SelectFirstAnimation();
    }
    static LevelEditorAnimationManager& Editing() { return *LevelEditorAnimationManager::Instance(); }
    // Looked up anew at each call, so after SelectAnimation it is another object. References taken
    // from it earlier still belong to the former one.
    static LevelEditorAnimation& Animation() { return *Found(Editing().GetSelectedAnimation()); }
    /// Moves an object as the editor's tools do.
    static void Move(ObjectPlacedInLevel& placed, const Vector3& place)
    {
        // The notice has to come while the object still stands at its old place. That place is
        // what the key at frame 0 keeps when the first move is made at a later frame.
        placed.OnPositionAboutToChange();
        placed.Self().SetPosition(place);
        placed.OnPositionChanged();
    }
    // Goes straight to the animation with a frame of its own, so the current frame of the editor
    // plays no part.
    static void Say(const ObjectPlacedInLevel& placed, int frame, const std::string& text, Type type = Type::Speak)
    {
        Animation().AddOrUpdateStringKeyframe(placed.UniqueIndex, type, text, frame);
    }
    /// Returns a line for each track, such as "it Position 0 30*". A star marks selected keyframes.
    std::string Tracks() const
    {
        std::string all;
        for (const auto& track : Animation().GetTracks())
        {
            const ObjectPlacedInLevel* target = track->GetTargetObject();
            // A leading space means the track lies in a folder, and "?" that its object cannot be
            // found.
            all += track->IsFolder() ? "[" + track->GetObjectDisplayName() + "]"
                                     : (track->IsInFolder ? " " : "") + (target ? target->Name() : "?") + " " +
                                           track->GetPropertyTypeString();
            for (const auto& key : track->Keyframes)
                all += " " + std::to_string(key->Frame) + (key->IsSelected() ? "*" : "");
            all += "\n";
        }
        return all;
    }
    // The index is a place in the present order. Adding or dragging tracks shifts it, so the same
    // number may mean another track a line later.
    AnimatedPropertyTrack& Track(size_t index) { return *Animation().GetTracks().at(index); }
    void SelectTracks(std::initializer_list<size_t> indices)
    {
        // Clears the former selection first, since selecting a track does not by itself deselect
        // the others.
        Animation().DeselectAllTracks();
        for (size_t index : indices)
            Track(index).SetSelectedInLevelEditor(true);
    }
    static std::string StoredLevel() { return Levels().LoadLevelData("Edited")->ToJson(); }
};
} // namespace

TEST_F(AnimationEditingTest, WhatIsMovedIsRecordedAndTheLevelKeepsItsPlaces)
{
    Open("Probe as it at 1 2 3 Speed=5");
    ObjectPlacedInLevel& it = The("it");
    Editing().SetCurrentFrameForSelectedAnimation(30);
    Move(it, {1, 2, 9});
    // A second move at the same frame replaces the key at 30 but leaves the one at 0 with the old
    // place, Z 3.
    Move(it, {1, 2, 13});
    Editing().AddOrUpdateFloatKeyFrame(it.UniqueIndex, "LevelProbe", "Speed", 8);
    EXPECT_EQ(Tracks(), "it Position 0 30\nit Speed 30\n");
    EXPECT_TRUE(Levels().CurrentLevelNeedsSaving());
    // Halfway between the keys: Z is 3 + (13 - 3) * 15 / 30 = 8. Speed got a single key, at 30,
    // and its value also holds for the time before it.
    Editing().SetCurrentFrameForSelectedAnimation(15);
    EXPECT_TRUE(IsAbout(it.Position(), {1, 2, 8}));
    EXPECT_EQ(The<LevelProbe>("it").Speed, 8);

    Levels().SaveLevel();
    EXPECT_TRUE(IsAbout(it.Position(), {1, 2, 8})) << "it goes on standing as the timeline has it";
    EXPECT_FALSE(Levels().CurrentLevelNeedsSaving());
    // Deselecting has to stop the playing and put back the values from before the animation,
    // without marking the level as changed.
    Animation().Play();
    Game.Frames(10);
    Editing().SelectAnimation(nullptr);
    Game.Frames(10);
    EXPECT_TRUE(IsAbout(it.Position(), {1, 2, 3})) << "nothing plays on";
    EXPECT_EQ(The<LevelProbe>("it").Speed, 5);
    EXPECT_FALSE(Levels().CurrentLevelNeedsSaving());

    // Reads back what was saved while the probe stood at Z 8. Getting Z 3 shows that the resting
    // place was stored and not the one the timeline had set.
    Levels().LoadOrCreateAndLoadLevel("Edited");
    Game.Frames(2);
    EXPECT_TRUE(IsAbout(The("it").Position(), {1, 2, 3}));
    Editing().SelectFirstAnimation();
    EXPECT_EQ(Tracks(), "it Position 0 30\nit Speed 30\n");
}

TEST_F(AnimationEditingTest, NewAnimationsAreNumberedListedNewestFirstAndCopiedWithAllTheirKeys)
{
    Edit("Probe as it");
    Editing().SelectFirstAnimation();
    EXPECT_FALSE(Editing().HasSelectedAnimation());
    LevelEditorAnimation* first = Editing().CreateNewAnimation();
    Editing().SelectAnimation(first);
    // Made at frame 0, so the old place gets no key of its own, unlike a move at frame 30.
    Move(The("it"), {5, 0, 0});
    // Creating an animation does not select it: the selection stays with the first, which the
    // newest-first list has at index 1.
    LevelEditorAnimation* second = Editing().CreateNewAnimation();
    Game.Frames(2);
    EXPECT_EQ(first->AnimationName + second->AnimationName, "Animation 1Animation 2");
    EXPECT_EQ(Tracks(), "it Position 0\n") << "what came before it started is kept";
    EXPECT_EQ(Editing().GetAnimationsInLevel(), (std::vector{second, first}));
    EXPECT_EQ(Editing().GetSelectedAnimationIndex(), 1);

    Placement().DeselectEverything();
    Placement().Select(*first->GetObjectPlacedInLevel());
    // The copy is the newest animation and so heads the list. The second one has no tracks and
    // could not give the expected text.
    Placement().DuplicateCurrentSelection();
    Game.Frames(2);
    Editing().SelectFirstAnimation();
    EXPECT_EQ(Tracks(), "it Position 0\n");
}

TEST_F(AnimationEditingTest, TracksOfAnObjectStayTogetherInTheirOrderAndInTheirFolder)
{
    Open("Probe as a\nProbe as b");
    ObjectPlacedInLevel &a = The("a"), &b = The("b");
    Move(a, {1, 0, 0});
    Say(a, 0, "Play", Type::CallMethod);
    Move(b, {1, 0, 0});
    Animation().CreateNewFolder();
    // Added last, yet it lands between Position and CallMethod of the same object, ahead of the
    // tracks of b and the folder. Neither the order of calls nor the end of the list decides its
    // place.
    Editing().AddOrUpdateRotationKeyframe(a);
    EXPECT_EQ(Tracks(), "a Position 0\na Rotation 0\na CallMethod 0\nb Position 0\n[New Folder]\n");
    EXPECT_TRUE(Animation().IsFirstTrackForObject(Track(0)) && Animation().IsLastTrackForObject(Track(2)));
    EXPECT_THROW(Animation().CreateTrackForObject(a, Type::Folder), std::logic_error);

    constexpr bool isAbove = false, intoFolder = true;
    // Rotation is dropped on CallMethod, which belongs to the same object. Tracks of an object
    // move as one block, so this must change nothing.
    SelectTracks({1});
    Editing().TryCommitTrackDragging(Track(2), isAbove, intoFolder);
    EXPECT_EQ(Track(1).PropertyType, Type::Rotation) << "nothing lands on itself";
    // Only Rotation is selected, but the other tracks of a follow it into the folder. The Scale
    // track made afterwards joins them there, in its usual place after Rotation.
    Editing().TryCommitTrackDragging(Track(4), isAbove, intoFolder);
    Editing().AddOrUpdateScaleKeyframe(a);
    EXPECT_EQ(Tracks(), "b Position 0\n[New Folder]\n a Position 0\n a Rotation 0\n a Scale 0\n a CallMethod 0\n");
    EXPECT_EQ(Editing().GetAllTracksInFolder(Track(1)).size(), 4u);
    SelectTracks({0});
    // Dropped below the folder's heading but not into it, b has to pass the four tracks inside.
    // Landing right under the heading would cut them off from their folder.
    Editing().TryCommitTrackDragging(Track(1), isAbove, !intoFolder);
    EXPECT_EQ(Tracks(), "[New Folder]\n a Position 0\n a Rotation 0\n a Scale 0\n a CallMethod 0\nb Position 0\n")
        << "a folder loses nothing to what is dropped below it";

    SelectTracks({0});
    // The dialog must exist before deletion is asked for, as the tracks go once Yes is clicked.
    // Only the folder is selected, and its contents go with it.
    DeleteConfirmationDialog& dialog = AddDeleteDialog();
    Editing().TryDeleteCurrentlySelectedPropertyTracks();
    dialog.OnYesDeleteClicked();
    EXPECT_EQ(Tracks(), "b Position 0\n");
    Placement().Select(b);
    // Follows the course of a deletion: notice while the object still exists, its destruction,
    // then the event after which no track of it may be left.
    b.OnObjectAboutToBeDeleted();
    b.Self().DestroyNow();
    DispatchEvent(GlobalEvents::LevelEditorObjectDeleted);
    EXPECT_EQ(Tracks(), "");
}

TEST_F(AnimationEditingTest, OfObjectsThatAreNotThereOnlyThoseOfAnotherVersionKeepTheirTracks)
{
    Edit("LevelEditorAnimation\nProbe as unknown\nProbe as gone");
    Editing().Initialize();
    Editing().SelectFirstAnimation();
    for (const char* name : {"unknown", "gone"})
        Move(The(name), {1, 0, 0});
    Levels().SaveLevel();
    const auto level = Levels().LoadLevelData("Edited");
    std::vector<LevelEditorLevelObject>& objects = level->RootLevelObject->Children;
    // Indices run from 1: the animation, "unknown" as 2 and "gone" as 3. With its entry erased,
    // nothing in the stored level claims 3 any more.
    std::erase_if(objects, [](const auto& object) { return object.Name == "gone"; });
    // Child 0 is the animation, so this is "unknown". It keeps its entry and index but names an
    // object that cannot be made here.
    objects.at(1).LevelObjectEntry->PathUnderResources = "LevelObjects/Tests/OfTomorrow";
    Levels().SaveLevelData("Edited", *level);

    Levels().LoadOrCreateAndLoadLevel("Edited");
    Game.Frames(2);
    // The lamp takes over index 3. A track left behind by "gone" would now move the lamp, and
    // would show as a second line in the text below.
    const ObjectPlacedInLevel& lamp = *Placement().CreateObjectFromTemplatePath("LevelObjects/Lights/Lamp");
    EXPECT_EQ(lamp.UniqueIndex, 3) << "the id of the missing object";
    Game.Frames(2);
    DispatchEvent(GlobalEvents::LevelEditorObjectDeleted);
    Editing().SelectFirstAnimation();
    EXPECT_EQ(Tracks(), "? Position 0\n");
}

TEST_F(AnimationEditingTest, DraggedKeysReplaceWhatTheyMeetAndStopAtTheBeginning)
{
    Open("Probe as it");
    for (int frame : {10, 20, 30, 40})
        Say(The("it"), frame, std::to_string(frame));
    AnimatedPropertyTrack& track = Track(0);
    track.SetSelectedOnKeyframesBetween(10, 20, true);
    EXPECT_EQ(Editing().GetMinFrameOfSelectedKeyFrames(), 10);
    EXPECT_EQ(Editing().GetObjectIDsForSelectedKeyframes(), std::vector{The("it").UniqueIndex});
    // Keys 10 and 20 move to 20 and 30. The unselected key at 30 gives way, while the one at 40 is
    // not met and stays.
    Editing().CommitDraggedKeyframeValues(10);
    EXPECT_EQ(Tracks(), "it Speak 20* 30* 40\n");
    // The shift is cut to -20 for the whole selection, so the first key stops at 0 and the second
    // keeps its distance of 10. Cutting each key by itself would put both at 0.
    Editing().CommitDraggedKeyframeValues(-1000);
    EXPECT_EQ(Tracks(), "it Speak 0* 10* 40\n");
    EXPECT_EQ(Editing().GetStringValueForSelectedAnimation(The("it"), Type::Speak), "10");
    Hear({GlobalEvents::LevelEditorAnimationKeyframesDeleted});
    Editing().DeleteSelectedKeyFrames();
    // The last argument is in seconds, at 30 frames each: 1 means frame 30, where no key stands
    // after the drag.
    Editing().AddOrUpdateStringKeyframe(The("it"), "", Type::Speak, 1);
    EXPECT_EQ(Tracks(), "it Speak 40\n");
    EXPECT_EQ(Heard.size(), 1u) << "there was none at that second";
    // 1.33 s is 39.9 frames, which must be rounded to 40 and not cut to 39 to meet the last key.
    // The track stays although it has no keys left.
    Editing().AddOrUpdateStringKeyframe(The("it"), "", Type::Speak, 1.33f);
    EXPECT_EQ(Tracks(), "it Speak\n");
}

TEST_F(AnimationEditingTest, ADistantObjectDoesNotSpoilTheAnimation)
{
    Open("Probe as it");
    Animation().AddOrUpdateVector3Keyframe(The("it").UniqueIndex, Type::Position, {-4e6f, 7, 4e6f}, 5);
    // Limits are applied to each coordinate, so 7 survives. Reading rejects places too far out,
    // and one such key would otherwise cost the animation its tracks at the next load.
    Animation().StoreTracks();
    constexpr float farthest = LevelEditorTransform::Farthest;
    const AnimatedTracks stored = ReadTrackData(Animation().TrackData);
    EXPECT_EQ(dynamic_cast<AnimatedVector3Track&>(*stored.at(0)).GetValueAt(5), Vector3(-farthest, 7, farthest));
}

TEST_F(AnimationEditingTest, CopiedKeysKeepTheirDistancesAndGoWhereTheyAreWanted)
{
    Open("Probe as a\nProbe as b at 9 0 0\nPlayerAnimator as hero");
    ObjectPlacedInLevel &a = The("a"), &b = The("b");
    const int id = a.UniqueIndex;
    for (int frame : {10, 12, 20})
        Animation().AddOrUpdateVector3Keyframe(id, Type::Position, {float(frame), 0, 0}, frame);
    Animation().AddOrUpdateFloatKeyframe(id, "LevelProbe", "Speed", 3, 12);
    Animation().AddOrUpdateBoolKeyframe(id, "LevelProbe", "IsOn", true, 15);
    // No object has this index, so no track may come of it. The text expected below would
    // otherwise have a fourth line.
    Animation().AddOrUpdateFloatKeyframe(999, "LevelProbe", "Speed", 3, 12);
    for (size_t i = 0; i < 3; ++i)
        Track(i).SetSelectedOnKeyframesBetween(12, 20, true);
    Editing().CopySelectedKeyframes();
    // The earliest copied key, at 12, goes to 40 and the rest keep their distance across tracks:
    // 20 becomes 48, and IsOn at 15 becomes 43. Pasting twice replaces the same keys and does not
    // double them.
    Editing().SetCurrentFrameForSelectedAnimation(40);
    for (int i = 0; i < 2; ++i)
        Editing().PasteKeyframes();
    EXPECT_EQ(Tracks(), "a Position 10 12 20 40* 48*\na Speed 12 40*\na IsOn 15 43*\n");
    EXPECT_TRUE(IsAbout(a.Position(), {12, 0, 0})) << "what was pasted is shown";

    // With Alt held, they are pasted to the only other object that is selected.
    Placement().DeselectEverything();
    Placement().Select(b, false);
    // The frame lets the input system take notice of the key before duplicating asks for it.
    Game.Hold(Key::LeftAlt), Game.Frames();
    Editing().SetCurrentFrameForSelectedAnimation(0);
    // The keys pasted before are still selected, so 40, 48 and 43 become 0, 8 and 3, in tracks
    // newly made for b.
    Editing().DuplicateSelectedFrames();
    Game.Release(Key::LeftAlt), Game.Frames();
    EXPECT_EQ(Tracks(), "a Position 10 12 20 40 48\na Speed 12 40\na IsOn 15 43\n"
                        "b Position 0* 8*\nb Speed 0*\nb IsOn 3*\n");

    // Only the most recent copy can be pasted.
    EXPECT_TRUE(Editing().HasCopiedKeyframes());
    Placement().CopyCurrentSelection();
    EXPECT_FALSE(Editing().HasCopiedKeyframes());

    const int hero = The("hero").UniqueIndex;
    Animation().AddOrUpdateChildRotationKeyframe(hero, "UpperArmR", {0, 90, 0}, true, 5);
    Editing().DeselectAllKeyframesForSelectedAnimation();
    // Three tracks each of a and b come first, so index 6 is the hero's. With Alt released, the
    // copy stays with the hero although b is selected, and its track must keep the upper body flag
    // passed above.
    Track(6).SetSelectedOnKeyframesBetween(0, 9, true);
    Editing().DuplicateSelectedFrames();
    EXPECT_TRUE(Tracks().ends_with("hero UpperArmR rotation 0* 5\n"));
    EXPECT_TRUE(Animation().GetChildRotationTrackForObject(hero, Type::ChildRotation, "UpperArmR")->IsUpperBody);
}

TEST_F(AnimationEditingTest, TheKeyButtonRepeatsWhatIsShown)
{
    Open("Probe as it at 4 0 0 Speed=5");
    const int id = The("it").UniqueIndex;
    Animation().AddOrUpdateVector3Keyframe(id, Type::Position, {0, 0, 0}, 0);
    Animation().AddOrUpdateVector3Keyframe(id, Type::Position, {10, 0, 0}, 10);
    Animation().AddOrUpdateFloatKeyframe(id, "LevelProbe", "Speed", 2, 0);
    // Speed is track 1 for now and is left without keys. The Speak track made next goes before it,
    // which makes Speed track 2 further down.
    Track(1).SetSelectedOnKeyframesBetween(0, 0, true);
    Editing().DeleteSelectedKeyFrames();
    Say(The("it"), 0, "Hello");
    Animation().CreateNewFolder();
    Editing().SetCurrentFrameForSelectedAnimation(5);
    SelectTracks({0, 1, 2, 3});
    // Each kind finds its value differently: Position takes 5, halfway from 0 to 10, and Speed,
    // having no keys, takes the 5 of the object itself. Speak has no text at frame 5 to repeat,
    // and a folder holds no keys.
    Editing().TryPlaceKeyframesForSelectedTracks();
    EXPECT_EQ(Tracks(), "it Position 0 5 10\nit Speak 0\nit Speed 5\n[New Folder]\n");
    EXPECT_EQ(dynamic_cast<AnimatedVector3Track&>(Track(0)).GetValueAt(5).X, 5);
    EXPECT_EQ(dynamic_cast<AnimatedFloatTrack&>(Track(2)).GetValueAt(5), 5) << "it had lost all its keys";
}

} // namespace tarnwick
