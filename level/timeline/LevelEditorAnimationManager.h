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

/// Knows how long a frame of a level's animations is and, in the editor, which of them is being edited. All that
/// changes its tracks goes through here. Without a selected animation nothing happens, and there is nothing to know.
///
/// While one is selected, its objects stand as its current frame has them; they go back to their places when another
/// one is selected, or none, and for the moment in which their level is saved.
class LevelEditorAnimationManager : public Singleton<LevelEditorAnimationManager>
{
public:
    /// Levels store frames: this never changes.
    static constexpr int SamplesPerSecond = 30;
    /// What new animations are placed from.
    std::string AnimationTemplatePath;

    static void Describe(TypeOf<LevelEditorAnimationManager>& type);
    /// When the editor starts.
    void Initialize();
    void OnDestroyed() override;

    /// In seconds, as the track's object plays it; -1 for a sound that the library lacks, or without such an object.
    static float GetDurationForPlaySoundKeyframe(const std::string& clipName, const AnimatedPropertyTrack& track);
    /// In seconds, with the voice of the track's object; 0 without one.
    static float GetRealtimeSpeechLength(const AnimatedPropertyTrack& track, const std::string& keyframe);

    // The animation.
    bool HasSelectedAnimation() const { return _selectedAnimation; }
    /// Null for none.
    LevelEditorAnimation* GetSelectedAnimation() const { return _selectedAnimation; }
    /// The newest first.
    std::vector<LevelEditorAnimation*> GetAnimationsInLevel() const;
    /// In that list; -1 for none.
    int GetSelectedAnimationIndex() const;
    void SelectAnimation(LevelEditorAnimation* animation);
    void SelectFirstAnimation();
    /// Null, with an error in the log, where the library has no animations.
    LevelEditorAnimation* CreateNewAnimation();
    /// It stops there.
    void SetCurrentFrameForSelectedAnimation(int targetFrame);
    /// Unless it plays.
    void RefreshCurrentFrameForSelectedAnimation();

    // Keys at the frame that is shown.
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
    /// So many seconds after that frame. An empty text takes the key away.
    void AddOrUpdateStringKeyframe(const ObjectPlacedInLevel& placed, const std::string& value,
                                   AnimatedPropertyType propertyType, float timeFromCurrentKeyFrame = 0);

    // For the inspector.
    /// With a part of its body selected, rotation means that of the part.
    bool HasSelectedAnimationWithTrackFor(TransformValueType transformValueType,
                                          const ObjectPlacedInLevel& placed) const;
    /// The selected animation drives that value of its object.
    bool HasSelectedAnimationWithFloatTrackFor(const CustomInspectorFloatValue& value) const;
    bool HasSelectedAnimationWithBoolTrackFor(const CustomInspectorBoolValue& value) const;
    /// Of the key at the frame that is shown; empty where there is none.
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
    /// Each once, in the order of the tracks.
    std::vector<int> GetObjectIDsForSelectedKeyframes() const;
    /// -1 for none.
    int GetMinFrameOfSelectedKeyFrames() const;
    /// Selects the objects of the selected tracks in the scene, and the part of a body that a single one turns.
    void SynchSceneObjectSelectionToSelectedTracks();

    // What the timeline and its keys do.
    void TryPlaceKeyframesForSelectedTracks();
    void DeleteSelectedKeyFrames();
    /// Asks first.
    void TryDeleteCurrentlySelectedPropertyTracks();
    void DeleteSelectedPropertyTracks();
    void CopySelectedKeyframes();
    void ClearCopiedKeyframes() { _copiedTracksWithKeyframes.clear(); }
    bool HasCopiedKeyframes() const { return !_copiedTracksWithKeyframes.empty(); }
    /// From the current frame on, as often as wanted, into any animation.
    void PasteKeyframes();
    /// Leaves what was copied as it is.
    void DuplicateSelectedFrames();
    void CommitDraggedKeyframeValues(int dragOffset);
    void TryCommitTrackDragging(const AnimatedPropertyTrack& targetTrack, bool isPlacementAbove, bool dragIntoFolder);
    void TryCreateNewFolderForCurrentAnimation();
    AnimatedTracks GetAllTracksInFolder(const AnimatedPropertyTrack& folder) const;

private:
    AnimatedTracks copyOfSelection() const;
    static void restoreObjects();
    void onObjectDeleted();
    void onAboutToSave();
    void onSaved();
    void onEdited();

    Ref<LevelEditorAnimation> _selectedAnimation;
    bool _hasAddedEventListeners = false;
    /// Of no animation; each with copies of the keys that were selected.
    AnimatedTracks _copiedTracksWithKeyframes;
};

} // namespace tarnwick
