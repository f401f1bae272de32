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
    ObjectPlacedInLevel* GetObjectPlacedInLevel() const { return _placed; }
    Object* GetLevelRoot() const;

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
    void writeTracks();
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

    AnimatedTracks _tracks;
    bool _isTrackDataBroken = false;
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
