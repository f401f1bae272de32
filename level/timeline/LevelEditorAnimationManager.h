#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "level/timeline/AnimatedPropertyType.h"

namespace tarnwick
{

class AnimatedPropertyTrack;
class CustomInspectorBoolValue;
class CustomInspectorFloatValue;
class LevelEditorAnimation;
class ObjectPlacedInLevel;

/// Knows how long a frame of a level's animations is and, in the editor, which of them is being edited, and what is
/// selected in it.
class LevelEditorAnimationManager : public Singleton<LevelEditorAnimationManager>
{
public:
    /// Levels store frames: this never changes.
    static constexpr int SamplesPerSecond = 30;

    /// In seconds, as the track's object plays it; -1 for a sound that the library lacks, or without such an object.
    static float GetDurationForPlaySoundKeyframe(const std::string& clipName, const AnimatedPropertyTrack& track);

    // For the editor.
    virtual bool HasSelectedAnimation() const
    {
        NotYet();
        return false;
    }
    /// The selected animation drives that value of its object.
    bool HasSelectedAnimationWithFloatTrackFor(const CustomInspectorFloatValue&) const
    {
        NotYet();
        return false;
    }
    bool HasSelectedAnimationWithBoolTrackFor(const CustomInspectorBoolValue&) const
    {
        NotYet();
        return false;
    }
    LevelEditorAnimation* GetSelectedAnimation() const
    {
        NotYet();
        return nullptr;
    }
    /// Of the key at the frame that is shown; empty where there is none.
    std::string GetStringValueForSelectedAnimation(const ObjectPlacedInLevel&, AnimatedPropertyType) const
    {
        NotYet();
        return {};
    }
    std::vector<int> GetObjectIDsForSelectedKeyframes() const
    {
        NotYet();
        return {};
    }
    void DeselectAllTracksOfSelectedAnimation() { NotYet(); }
    void DeselectKeyframesNotBeloningToObject(int /*uniqueIndex*/) { NotYet(); }
    bool HasSelectedKeyframes() const
    {
        NotYet();
        return false;
    }
    bool HasSelectedPropertyTracks() const
    {
        NotYet();
        return false;
    }
    bool HasCopiedKeyframes() const
    {
        NotYet();
        return false;
    }
    void ClearCopiedKeyframes() { NotYet(); }
    void DuplicateSelectedFrames() { NotYet(); }
    void CopySelectedKeyframes() { NotYet(); }
    void PasteKeyframes() { NotYet(); }
    void DeleteSelectedKeyFrames() { NotYet(); }
    void TryDeleteCurrentlySelectedPropertyTracks() { NotYet(); }

    // Keys at the frame that is shown. Without a selected animation nothing happens.
    void AddOrUpdatePositionKeyframe(ObjectPlacedInLevel&) { NotYet(); }
    void AddOrUpdateRotationKeyframe(ObjectPlacedInLevel&) { NotYet(); }
    void AddOrUpdateScaleKeyframe(ObjectPlacedInLevel&) { NotYet(); }
    void AddOrUpdateChildRotationKeyFrame(ObjectPlacedInLevel&, const std::string& /*childName*/,
                                          const Vector3& /*localEulerAngles*/, bool /*isUpperBody*/)
    {
        NotYet();
    }
    void AddOrUpdateFloatKeyFrame(int /*uniqueIndex*/, const std::string& /*className*/,
                                  const std::string& /*fieldName*/, float /*value*/)
    {
        NotYet();
    }
    void AddOrUpdateBoolKeyFrame(int /*uniqueIndex*/, const std::string& /*className*/,
                                 const std::string& /*fieldName*/, bool /*value*/)
    {
        NotYet();
    }
    /// So many seconds after that frame. An empty text takes the key away.
    void AddOrUpdateStringKeyframe(ObjectPlacedInLevel&, const std::string& /*value*/, AnimatedPropertyType,
                                   float /*timeFromCurrentKeyFrame*/ = 0)
    {
        NotYet();
    }
};

} // namespace tarnwick
