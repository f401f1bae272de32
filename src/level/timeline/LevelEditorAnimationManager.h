#pragma once
#include "core/foundation/Singleton.h"
#include "level/timeline/AnimatedPropertyTrack.h"
#include "level/timeline/TransformValueType.h"

namespace tarnwick
{

class CustomInspectorBoolValue;
class CustomInspectorFloatValue;
class LevelEditorAnimation;
class ObjectPlacedInLevel;

/// Defines the frame rate of level animations and, in the editor, keeps track of which animation is being edited. All
/// changes to its tracks go through this class. If no animation is selected, the functions do nothing and return empty
/// results.
///
/// While an animation is selected, its objects are shown as they are at its current frame. They return to their own
/// state when another animation or none is selected, and temporarily while their level is being saved.
class LevelEditorAnimationManager : public Singleton<LevelEditorAnimationManager>
{
public:
    /// Must never change, because levels store frame numbers.
    static constexpr int SamplesPerSecond = 30;
    /// The template of new animations.
    std::string AnimationTemplatePath;

    static void Describe(TypeOf<LevelEditorAnimationManager>& type);
    /// Call this when the editor starts.
    void Initialize();

    /// The duration in seconds, as played by the track's object; -1 if the library has no such sound, or if there is no
    /// such object.
    static float GetDurationForPlaySoundKeyframe(const std::string& clipName, const AnimatedPropertyTrack& track);
    /// The duration in seconds, with the voice of the track's object; 0 if there is none.
    static float GetRealtimeSpeechLength(const AnimatedPropertyTrack& track, const std::string& keyframe);

    // The animation.
    bool HasSelectedAnimation() const { return _selectedAnimation; }
    /// Null if none is selected.
    LevelEditorAnimation* GetSelectedAnimation() const { return _selectedAnimation; }
    /// Newest first.
    std::vector<LevelEditorAnimation*> GetAnimationsInLevel() const;
    /// The index in that list; -1 if none is selected.
    int GetSelectedAnimationIndex() const;
    void SelectAnimation(LevelEditorAnimation* animation);
    void SelectFirstAnimation();
    /// Returns null if the library has no animations, or the level no room for another one.
    LevelEditorAnimation* CreateNewAnimation();
    /// Stops playing at that frame.
    void SetCurrentFrameForSelectedAnimation(int targetFrame);
    /// Does nothing while the animation is playing.
    void RefreshCurrentFrameForSelectedAnimation();
    /// Until the selected animation shows its next frame.
    static void ShowObjectsAtRest();

    // Keys at the current frame.
    void AddOrUpdatePositionKeyframe(const ObjectPlacedInLevel& placed);
    void AddOrUpdateRotationKeyframe(const ObjectPlacedInLevel& placed);
    void AddOrUpdateScaleKeyframe(const ObjectPlacedInLevel& placed);
    void AddOrUpdateKeyframe(const ObjectPlacedInLevel& placed, AnimatedPropertyType propertyType, float x, float y,
                             float z);
    void AddOrUpdateChildRotationKeyFrame(const ObjectPlacedInLevel& placed, const std::string& childName,
                                          const Vector3& localEulerAngles, bool isUpperBody);
    void AddOrUpdateFloatKeyFrame(int uniqueIndex, const std::string& className, const std::string& fieldName,
                                  float value);
    void AddOrUpdateBoolKeyFrame(int uniqueIndex, const std::string& className, const std::string& fieldName,
                                 bool value);
    /// Adds the key `timeFromCurrentKeyFrame` seconds after the current frame. An empty text removes the key.
    void AddOrUpdateStringKeyframe(const ObjectPlacedInLevel& placed, const std::string& value,
                                   AnimatedPropertyType propertyType, float timeFromCurrentKeyFrame = 0);

    // For the inspector.
    /// If a body part of the object is selected, rotation refers to that part.
    bool HasSelectedAnimationWithTrackFor(TransformValueType transformValueType,
                                          const ObjectPlacedInLevel& placed) const;
    /// True if the selected animation drives that value of its object.
    bool HasSelectedAnimationWithFloatTrackFor(const CustomInspectorFloatValue& value) const;
    bool HasSelectedAnimationWithBoolTrackFor(const CustomInspectorBoolValue& value) const;
    /// The value of the key at the current frame; empty if there is none.
    std::string GetStringValueForSelectedAnimation(const ObjectPlacedInLevel& placed,
                                                   AnimatedPropertyType propertyType) const;
    static AnimatedPropertyType GetAnimatedPropertyType(TransformValueType transformValueType);

    // Selected keys and tracks.
    bool HasSelectedKeyframes() const;
    bool HasSelectedPropertyTracks() const { return !GetSelectedPropertyTracks().empty(); }
    AnimatedTracks GetSelectedPropertyTracks() const;
    void DeselectAllTracksOfSelectedAnimation();
    void DeselectAllKeyframesForSelectedAnimation();
    void DeselectKeyframesNotBeloningToObject(int objectID);
    /// Without duplicates, in the order of the tracks.
    std::vector<int> GetObjectIDsForSelectedKeyframes() const;
    /// -1 if no key is selected.
    int GetMinFrameOfSelectedKeyFrames() const;
    /// Selects the objects of the selected tracks in the scene. If a single track is selected and it rotates a body
    /// part, selects that part as well.
    void SynchSceneObjectSelectionToSelectedTracks();

    // Commands of the timeline and its keyboard shortcuts.
    void TryPlaceKeyframesForSelectedTracks();
    void DeleteSelectedKeyFrames();
    /// Asks for confirmation first.
    void TryDeleteCurrentlySelectedPropertyTracks();
    void DeleteSelectedPropertyTracks();
    void CopySelectedKeyframes();
    void ClearCopiedKeyframes() { _copiedTracksWithKeyframes.clear(); }
    bool HasCopiedKeyframes() const { return !_copiedTracksWithKeyframes.empty(); }
    /// Pastes from the current frame on. Works repeatedly, and with any animation.
    void PasteKeyframes();
    /// Does not affect the copied keys.
    void DuplicateSelectedFrames();
    void CommitDraggedKeyframeValues(int dragOffset);
    void TryCommitTrackDragging(const AnimatedPropertyTrack& targetTrack, bool isPlacementAbove, bool dragIntoFolder);
    void TryCreateNewFolderForCurrentAnimation();
    AnimatedTracks GetAllTracksInFolder(const AnimatedPropertyTrack& folder) const;

private:
    AnimatedTracks copyOfSelection() const;
    void onObjectDeleted();
    void onAboutToSave();
    void onSaved();
    void onEdited();

    Ref<LevelEditorAnimation> _selectedAnimation;
    bool _hasAddedEventListeners = false;
    /// Tracks that belong to no animation, each with copies of the keys that were selected.
    AnimatedTracks _copiedTracksWithKeyframes;
};

} // namespace tarnwick
