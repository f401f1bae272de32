#pragma once
#include "engine/describe/TypeOf.h"
#include "level/hazards/PlatformMotion.h"
#include "level/triggers/ZoneReceiver.h"
#include "net/schema/GlobalEventListener.h"
#include <deque>

namespace tarnwick
{

class MovingPlatformState;
class MovingPlatformStateHolder;

/// Travels between where it is placed and the end of its track: shuttles, elevators, the arena's lift. The server
/// writes a few numbers when the platform starts, stops or turns. Every peer computes the position from them and the
/// server's clock. Functions that change the motion do nothing on a client. The colliders that carry robots are the
/// platform's direct children. PlatformUnderside decides what happens to anyone below it.
class MovingPlatform : public GlobalEventListener, public ZoneReceiver
{
public:
    static constexpr float LeastTimeToTravel = 0.1f;

    /// The end of the track, as the local position of EndLocationPreview.
    float TravelX = 0, TravelY = 0, TravelZ = 0;
    /// Seconds from one end to the other.
    float TimeToTravel = 1;
    bool GoToStartOnLevelOver = false;
    bool GoToStartOnDeath = false;
    /// If true, the start of a fight does not set it in motion.
    bool StartInactive = false;
    bool GoToEndOnLevelOver = false;
    bool StopAtStart = false, StopAtEnd = false;
    /// The ids of the zones that start it, separated by commas.
    std::string MoveTriggerZones;
    bool EnableTriggerAtEndPos = true, EnableTriggerAtStartPos = true, EnableTriggerAfterLevelEnd = false;
    /// Accelerates and brakes smoothly.
    bool EaseInOut = false;
    /// Shows the end of the track in the editor. Without it, the travel is relative to the platform itself.
    Ref<Object> EndLocationPreview;

    static void Describe(TypeOf<MovingPlatform>& type);

    // On the server.
    /// Creates the state only once. The platform is then at its start.
    void CreateStateIfNetworkRunning();
    void SetNewPositions(const Vector3& startPosition, const Vector3& endPosition);
    /// When these return, the platform is at that end and at rest.
    void ServerSnapToStart();
    void ServerSnapToEnd();
    /// Moves back and forth, beginning at the nearer end.
    void OverrideTimeAndStartMoving(float newTimeToTravel);
    void OverrideTimeAndMoveStartToEndAndStop(float newTimeToTravel);

    bool IsCurrentlyMoving() const;
    /// Like IsCurrentlyMoving, but false on a client that has lost its server.
    bool IsMoving() const;
    bool IsAtStartPosition() const;
    bool IsAtEndPosition() const;
    bool IsDetached() const;
    bool HasState() const { return _state != nullptr; }
    float GetTimeSinceMovingStarted() const;
    float GetTimeToTravel() const;
    /// Clients use it to find the platform that a state belongs to.
    virtual int GetUniqueIndex() const;

    // For riders. For times within the last few seconds, these use the motion that was valid then.
    /// How far it moves between two points in server time.
    Vector3 GetPositionDiff(float startTime, float endTime) const;
    /// How far it moves in the tick that begins at that time.
    Vector3 GetMoveVelocityPerFrameDelta(float velocityAtTime) const;
    /// True if it moves in that tick, even if only for the rest of its way.
    bool MovesInFrame(int serverFrame) const;
    static float TimeOfFrame(int serverFrame);
    /// Its position at the end of that tick.
    Vector3 GetPositionInFrame(int serverFrame) const;
    /// Moves the platform to that position.
    void StandAsInFrame(int serverFrame);
    /// How far it is from where its level has placed it.
    Vector3 GetOffsetFromStart() const;

    // For its MovingPlatformStateHolder.
    void SetNetworkState(MovingPlatformState* state) { _state = state; }
    void SetPlatformStateHolder(MovingPlatformStateHolder* holder);
    bool IsFedBy(const MovingPlatformStateHolder& holder) const { return _stateHolder.Get() == &holder; }

    void ActivateFromTrigger(const std::string& zoneID) override;
    bool IsOptionSelected(const std::string& option, const std::string& fieldName) override;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnStarted() override;
    void OnPhysicsStep() override;
    void OnDestroyed() override;

protected:
    /// Starts from the current position.
    void goToEndAndStop();
    void snapToEnd() { ServerSnapToEnd(); }
    bool isCloserToStart() const;

    // Called on the server.
    virtual void onArrivedAtEndPos() {}
    virtual void onArrivedAtStartOrEnd() {}
    virtual void onMovingStarted() {}

private:
    /// A motion, and the last tick in which it determined the platform's position.
    struct Followed
    {
        PlatformMotion Motion;
        int LastFrame;
    };

    bool mayWrite() const;
    PlatformMotion motion() const;
    PlatformMotion motionSoFar() const;
    float shownTime() const;
    PlatformMotion motionInFrame(int serverFrame) const;
    Vector3 getPositionAtServerTime(float time) const;
    void follow();
    void placeEndMarker();

    void setTimes(float startTime, float endTime);
    void serverTrackTurnArounds(float time);
    void serverStartMovingBackAndForth();
    void serverMoveToOneEndAndStop(bool towardsEnd);
    void serverOnMovingStarted();

    void startUnlessInactive();
    void onDuelProgressUpdated();
    void onGameRestarted();
    void onPlayerKilled();
    void onLevelDefeated();

    bool _serverLastWasMovingTowardsEnd = true;
    mutable bool _hasRefreshedUniqueIndex = false;
    mutable int _uniqueLevelIndex = 0;
    MovingPlatformState* _state = nullptr;
    Ref<MovingPlatformStateHolder> _stateHolder;
    /// Oldest first. Cleared when the platform jumps.
    std::deque<Followed> _followed;
};

} // namespace tarnwick
