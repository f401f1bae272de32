#pragma once
#include "level/timeline/AnimatedPropertyTrack.h"
#include "level/triggers/ZoneReceiver.h"
#include "net/schema/GlobalEventListener.h"

namespace tarnwick
{

class FirstPersonMover;

/// A placed object that moves others, key by key: their places and values, the poses of robots, calls, sounds and
/// speech. Every peer plays it by itself, and reads from the server's clock which frame it is; who comes later is told
/// when it began.
class LevelEditorAnimation : public GlobalEventListener, public ZoneReceiver
{
public:
    std::string AnimationName;
    /// See ReadTrackData.
    std::string TrackData;
    bool Looping = false;
    /// Once it has come to its end it never plays again.
    bool OnlyPlayOnce = false;
    /// It begins with its level.
    bool AutoPlay = false;
    /// Ids of the zones that start and stop it, with commas.
    std::string PlayTriggers, StopTriggers;
    /// It runs on in pause and slow motion; each peer then has a clock of its own.
    bool IgnoreTimeScale = false;

    static void Describe(TypeOf<LevelEditorAnimation>& type);

    /// Goes on where it was stopped; after its end it begins again.
    void Play();
    void StopPlaying();
    bool IsPlaying() const { return _isPlaying; }
    int GetCurrentFrame() const { return _currentFrame; }
    /// Shows that frame, and calls what is due in it.
    void SetCurrentFrame(int frame) { show(frame); }
    int GetMaxFrame() const;

    const AnimatedTracks& GetTracks() const { return _tracks; }
    /// Each once.
    std::vector<ObjectPlacedInLevel*> GetAllObjectsReferencedByTracks() const;
    bool HasTransformTracksForObject(const ObjectPlacedInLevel& object) const;
    ObjectPlacedInLevel* GetObjectPlacedInLevel() const;
    Object* GetLevelRoot() const;

    // Editing; see LevelEditorAnimationManager. The tracks stand in the order in which the timeline shows them, those
    // of an object one below the other. Whoever has changed something says so on the event bus, once for each call.

    /// The first that fits, or null.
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
    /// The newest comes first.
    static bool CompareByObjectID(const LevelEditorAnimation* a, const LevelEditorAnimation* b);

    /// For one that has just been placed.
    void BeginWithoutTracks();
    /// Throws std::logic_error for a folder. A part of a body is a field without a class.
    AnimatedPropertyTrack& CreateTrackForObject(int objectID, AnimatedPropertyType propertyType,
                                                const std::string& className = {}, const std::string& fieldName = {});
    AnimatedPropertyTrack& CreateTrackForObject(const ObjectPlacedInLevel& object, AnimatedPropertyType propertyType,
                                                const std::string& className = {}, const std::string& fieldName = {});
    AnimatedTracksFolder& CreateNewFolder();

    // The track is made where there is none.
    void AddOrUpdateVector3Keyframe(int objectID, AnimatedPropertyType propertyType, const Vector3& value, int frame);
    /// The first key of an object that was something else before gets one of that at the beginning.
    void AddOrUpdateVector3KeyframeAtCurrentFrame(const ObjectPlacedInLevel& object, AnimatedPropertyType propertyType,
                                                  const Vector3& value);
    void AddOrUpdateVector3KeyframeAtCurrentFrame(int objectID, AnimatedPropertyType propertyType,
                                                  const Vector3& value);
    void AddOrUpdateChildRotationKeyframe(int objectID, const std::string& bodyPartName, const Vector3& value,
                                          bool isUpperBody, int frame);
    void AddOrUpdateStringKeyframe(int objectID, AnimatedPropertyType propertyType, const std::string& value,
                                   int frame);
    /// These two do nothing for an object that is not there.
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
    /// A folder goes with all that is in it.
    void DeleteSelectedProtertyTracks();
    void RemoveTracksWithObjectMissing();

    /// Of the selected keys; none comes to lie before the beginning.
    void CommitDraggedKeyframeValues(int dragOffset);
    /// From the current frame on. With Alt, what was copied from one object goes to the other one that is selected.
    void PasteKeyframes(const AnimatedTracks& copiedTracks);
    /// Moves the selected ones with all other tracks of their objects, and folders with what is in them.
    void TryCommitTrackDragging(const AnimatedPropertyTrack& dragTargetTrack, bool isPlacementAbove,
                                bool dragIntoFolder);
    /// The level's document gets the tracks as they are.
    void StoreTracks();

    void ActivateFromTrigger(const std::string& zoneID) override;
    bool IsOptionSelected(const std::string& option, const std::string& fieldName) override;
    bool HasOptions(const std::string& fieldName) override;

    void OnStarted() override;
    void OnPhysicsStep() override;
    void OnFrame() override;
    using GlobalEventListener::OnEvent;
    void OnEvent(ClientLoadedLevelEvent& event) override;
    void OnEvent(FireTrapStartTimeEvent& event) override;

private:
    using Keys = AnimatedStringTrack::Keys;

    double clock() const;
    void readTracks();
    void refreshKeyframes();
    void refreshDisplayName();
    void advance();

    /// In frames; moments between two of them, too.
    void show(double moment);
    void apply(AnimatedPropertyTrack& track, ObjectPlacedInLevel& target, double moment);
    /// The keys that were passed since the last time or, while it stands, lie in this frame.
    Keys dueKeys(const AnimatedStringTrack& track) const;
    void animateRobot(const AnimatedStringTrack& track, ObjectPlacedInLevel& target) const;
    void playSounds(const AnimatedStringTrack& track, ObjectPlacedInLevel& target) const;
    void speak(const AnimatedStringTrack& track, ObjectPlacedInLevel& target) const;
    float secondsSince(const AnimatedStringKeyframe& key) const;

    /// Robots that got their own will back go where they want.
    void releaseRobots();

    AnimatedPropertyTrack* findTrack(int objectID, AnimatedPropertyType propertyType, std::string_view className,
                                     std::string_view fieldName) const;
    AnimatedPropertyTrack& addTrack(int objectID, AnimatedPropertyType propertyType, const std::string& className,
                                    const std::string& fieldName);
    /// Without a word; see tellKeyframesChanged.
    template <class K, class T>
    AnimatedPropertyKeyframe& putKey(int objectID, AnimatedPropertyType propertyType, const T& value, int frame,
                                     const std::string& className = {}, const std::string& fieldName = {});
    /// Of an object that is there.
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
    /// Since that was told last.
    bool _hasNewTracks = false;
    Ref<ObjectPlacedInLevel> _placed;
    /// Those that were told that it plays.
    std::vector<Ref<ObjectPlacedInLevel>> _moved;
    bool _isPlaying = false, _shouldStartPlayingNextUpdate = false;
    /// It has just been told when it began: sounds from before are over.
    bool _isCatchingUp = false;
    bool _hasShownFrame = false;
    int _currentFrame = 0, _lastFrameRendered = -1, _maxFrame = 0;
    double _startTime = 0;
    /// In frames since the start, over all rounds. A clock that is set back does not turn it back.
    double _passed = 0;
};

} // namespace tarnwick
