#pragma once
#include "level/objects/ToldToLatecomers.h"
#include "level/timeline/AnimatedPropertyTrack.h"
#include "level/triggers/ZoneReceiver.h"

namespace tarnwick
{

class FirstPersonMover;

/// A placed object that animates others with keyframes: their transforms and values, the poses of robots, method calls,
/// sounds and speech. Every peer plays it by itself, and derives the current frame from the server's clock. The server
/// tells the others when it has started, and where it has been stopped.
class LevelEditorAnimation : public ToldToLatecomers, public ZoneReceiver
{
public:
    std::string AnimationName;
    /// See ReadTrackData.
    std::string TrackData;
    bool Looping = false;
    /// Once it has reached its end, it never plays again.
    bool OnlyPlayOnce = false;
    /// Starts when its level starts.
    bool AutoPlay = false;
    /// The ids of the zones that start and stop it, separated by commas.
    std::string PlayTriggers, StopTriggers;
    /// Keeps running during pause and slow motion. Each peer then uses its own clock.
    bool IgnoreTimeScale = false;

    static void Describe(TypeOf<LevelEditorAnimation>& type);

    /// Continues where it was stopped, or starts again if it had reached its end.
    void Play();
    void StopPlaying();
    bool IsPlaying() const { return _isPlaying; }
    int GetCurrentFrame() const { return _currentFrame; }
    /// Shows that frame, and makes the calls that are due in it.
    void SetCurrentFrame(int frame) { show(frame); }
    int GetMaxFrame() const;

    const AnimatedTracks& GetTracks() const { return _tracks; }
    /// Without duplicates.
    std::vector<ObjectPlacedInLevel*> GetAllObjectsReferencedByTracks() const;
    bool HasTransformTracksForObject(const ObjectPlacedInLevel& object) const;
    ObjectPlacedInLevel* GetObjectPlacedInLevel() const;
    Object* GetLevelRoot() const;

    // Editing; see LevelEditorAnimationManager. The tracks are in the order in which the timeline shows them, and those
    // of one object are next to each other. Functions that change something raise one event per call.

    /// The first match, or null.
    AnimatedPropertyTrack* GetTrackForObject(int objectID, AnimatedPropertyType propertyType) const;
    AnimatedPropertyTrack* GetTrackForObject(const ObjectPlacedInLevel* object,
                                             AnimatedPropertyType propertyType) const;
    AnimatedVector3ChildTrack* GetChildRotationTrackForObject(int objectID, AnimatedPropertyType propertyType,
                                                              std::string_view bodyPartName) const;
    AnimatedFloatTrack* GetFloatTrackForObject(int objectID, AnimatedPropertyType propertyType,
                                               std::string_view className, std::string_view fieldName) const;
    AnimatedBoolTrack* GetBoolTrackForObject(int objectID, AnimatedPropertyType propertyType,
                                             std::string_view className, std::string_view fieldName) const;
    AnimatedTracks GetSelectedTracks() const;
    AnimatedTracks GetAllTracksInFolder(const AnimatedPropertyTrack& folder) const;
    bool IsFirstTrackForObject(const AnimatedPropertyTrack& track) const;
    bool IsLastTrackForObject(const AnimatedPropertyTrack& track) const;
    bool HasSelectedKeyframes() const;
    /// Sorts the newest first.
    static bool CompareByObjectID(const LevelEditorAnimation* a, const LevelEditorAnimation* b);

    /// For a newly placed animation.
    void BeginWithoutTracks();
    /// Throws std::logic_error for a folder. For a body part, pass its name as `fieldName` and no class name.
    AnimatedPropertyTrack& CreateTrackForObject(int objectID, AnimatedPropertyType propertyType,
                                                const std::string& className = {}, const std::string& fieldName = {});
    AnimatedPropertyTrack& CreateTrackForObject(const ObjectPlacedInLevel& object, AnimatedPropertyType propertyType,
                                                const std::string& className = {}, const std::string& fieldName = {});
    AnimatedTracksFolder& CreateNewFolder();

    // These create the track if it does not exist.
    void AddOrUpdateVector3Keyframe(int objectID, AnimatedPropertyType propertyType, const Vector3& value, int frame);
    /// If this creates the track's first key, at a later frame than 0, also adds a key at frame 0 with the value that
    /// the object had before.
    void AddOrUpdateVector3KeyframeAtCurrentFrame(const ObjectPlacedInLevel& object, AnimatedPropertyType propertyType,
                                                  const Vector3& value);
    void AddOrUpdateVector3KeyframeAtCurrentFrame(int objectID, AnimatedPropertyType propertyType,
                                                  const Vector3& value);
    void AddOrUpdateChildRotationKeyframe(int objectID, const std::string& bodyPartName, const Vector3& value,
                                          bool isUpperBody, int frame);
    void AddOrUpdateStringKeyframe(int objectID, AnimatedPropertyType propertyType, const std::string& value,
                                   int frame);
    /// These two do nothing if the object does not exist.
    void AddOrUpdateFloatKeyframe(int objectID, const std::string& className, const std::string& fieldName, float value,
                                  int frame);
    void AddOrUpdateBoolKeyframe(int objectID, const std::string& className, const std::string& fieldName, bool value,
                                 int frame);

    void TrySelectKeyFrameAt(int objectID, AnimatedPropertyType propertyType, int frame);
    void DeselectAllKeyframes();
    void DeselectKeyframesNotBeloningToObject(int objectID);
    void DeselectAllTracks();

    void DeleteSelectedKeyframes();
    void TryDeleteKeyframeAt(int objectID, AnimatedPropertyType propertyType, int frame);
    /// Deletes a folder together with its tracks.
    void DeleteSelectedProtertyTracks();
    /// Keeps those of objects that exist only in the level's file, because this version does not know them.
    void RemoveTracksWithObjectMissing();

    /// Moves the selected keys. No key is moved to a negative frame.
    void CommitDraggedKeyframeValues(int dragOffset);
    /// Pastes from the current frame on. With Alt, keys that were copied from one object go to the selected object
    /// instead. In another level, all others are left out, because the ids of their objects mean something else there.
    void PasteKeyframes(const AnimatedTracks& copiedTracks, bool isInAnotherLevel);
    /// Moves the selected tracks together with all other tracks of their objects, and folders together with their
    /// contents.
    void TryCommitTrackDragging(const AnimatedPropertyTrack& dragTargetTrack, bool isPlacementAbove,
                                bool dragIntoFolder);
    /// For a new copy of an animation. `copies` maps the ids of the objects that were copied with it to those of their
    /// copies, which it animates instead. In another level, it forgets all other objects, because their ids mean
    /// something else there.
    void AnimateCopies(const std::map<int, int>& copies, bool isInAnotherLevel);
    /// Writes the current tracks to the level's document.
    void StoreTracks();

    void ActivateFromTrigger(const std::string& zoneID) override;
    bool IsOptionSelected(const std::string& option, const std::string& fieldName) override;
    bool HasOptions(const std::string& fieldName) override;

    void OnStarted() override;
    void OnPostStart() override;
    void OnPhysicsStep() override;
    void OnFrame() override;
    using ToldToLatecomers::OnEvent;
    void OnEvent(FireTrapStartTimeEvent& event) override;

protected:
    void tell(const Route& route) const override;
    int64_t numberOfLastChange() const override { return _lastChange; }

private:
    using Keys = AnimatedStringTrack::Keys;

    double clock() const;
    /// By that clock.
    double timeOfEnd() const;
    void readTracks();
    void refreshKeyframes();
    void refreshDisplayName();
    void advance();
    /// Where it is, in frames. May be between two of them.
    double moment() const;
    /// Stops there, as the server's has some time ago.
    void standAt(double moment);

    void show(double moment);
    void apply(AnimatedPropertyTrack& track, ObjectPlacedInLevel& target, double moment);
    bool isLeftToServer(const ObjectPlacedInLevel& target) const;
    /// While playing, the keys passed since the last call. Otherwise, the key at the current frame.
    Keys dueKeys(const AnimatedStringTrack& track) const;
    void animateRobot(const AnimatedStringTrack& track, ObjectPlacedInLevel& target) const;
    void playSounds(const AnimatedStringTrack& track, ObjectPlacedInLevel& target) const;
    void speak(const AnimatedStringTrack& track, ObjectPlacedInLevel& target);
    float secondsSince(const AnimatedStringKeyframe& key) const;
    /// True on a client if it was due some time ago. Somebody who comes late, or for whom the animation was hidden,
    /// then passes it in a single frame.
    bool isPast(const AnimatedStringKeyframe& key) const;

    /// Stops moving robots that can act for themselves again.
    void releaseRobots();
    /// Ends the animation for good, so that no cutscene continues the story behind the defeat panel. Looping animations
    /// are only scenery, and continue.
    void onRunLost();

    AnimatedPropertyTrack* findTrack(int objectID, AnimatedPropertyType propertyType, std::string_view className,
                                     std::string_view fieldName) const;
    AnimatedPropertyTrack& addTrack(int objectID, AnimatedPropertyType propertyType, const std::string& className,
                                    const std::string& fieldName);
    /// Does not raise an event; see tellKeyframesChanged.
    template <class K, class T>
    AnimatedPropertyKeyframe& putKey(int objectID, AnimatedPropertyType propertyType, const T& value, int frame,
                                     const std::string& className = {}, const std::string& fieldName = {});
    /// Returns null if the object does not exist.
    template <class K, class T>
    AnimatedPropertyKeyframe* putValue(int objectID, const std::string& className, const std::string& fieldName,
                                       const T& value, int frame);
    AnimatedPropertyKeyframe* putCopy(const AnimatedPropertyTrack& copied, const AnimatedPropertyKeyframe& keyframe,
                                      int objectID, int frame);
    void tellTrackAdded() const;
    void tellKeyframesChanged();
    void showAgain();

    AnimatedTracks _tracks;
    bool _hasTracks = false, _isTrackDataBroken = false;
    /// True if tracks were added since the last event about it.
    bool _hasNewTracks = false;
    Ref<ObjectPlacedInLevel> _placed;
    /// The objects that were notified of the start.
    std::vector<Ref<ObjectPlacedInLevel>> _moved;
    bool _isPlaying = false, _shouldStartPlayingNextUpdate = false;
    bool _hasEndedWithRun = false;
    bool _isCatchingUp = false;
    bool _hasShownFrame = false;
    int _currentFrame = 0, _lastFrameRendered = -1, _maxFrame = 0;
    int64_t _lastChange = 0;
    double _startTime = 0;
    /// Frames since the start, counted over all loops. Never decreases, even if the clock is set back.
    double _passed = 0;
};

} // namespace tarnwick
