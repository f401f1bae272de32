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
/// writes a few numbers when it starts, stops or turns, and every peer computes its place from them and the server's
/// clock. What changes the motion does nothing on a client. The colliders that carry robots are its direct children.
/// What it does to those who stand below it is up to PlatformUnderside.
class MovingPlatform : public GlobalEventListener, public ZoneReceiver
{
public:
    static constexpr float LeastTimeToTravel = 0.1f;

    /// Where the track ends: the local position of EndLocationPreview.
    float TravelX = 0, TravelY = 0, TravelZ = 0;
    /// Seconds from one end to the other.
    float TimeToTravel = 1;
    bool GoToStartOnLevelOver = false;
    bool GoToStartOnDeath = false;
    /// The beginning of a fight does not start it.
    bool StartInactive = false;
    bool GoToEndOnLevelOver = false;
    bool StopAtStart = false, StopAtEnd = false;
    /// The zones that start it.
    std::string MoveTriggerZones;
    bool EnableTriggerAtEndPos = true, EnableTriggerAtStartPos = true, EnableTriggerAfterLevelEnd = false;
    /// It starts and stops softly.
    bool EaseInOut = false;
    /// Shows the end of the track in the editor. Without one, the travel counts from the platform itself.
    Ref<Object> EndLocationPreview;

    static void Describe(TypeOf<MovingPlatform>& type);

    // On the server.
    /// Once; it then stands at its start.
    void CreateStateIfNetworkRunning();
    void SetNewPositions(const Vector3& startPosition, const Vector3& endPosition);
    /// It is there, and stands, when these return.
    void ServerSnapToStart();
    void ServerSnapToEnd();
    /// Back and forth, from the nearer end.
    void OverrideTimeAndStartMoving(float newTimeToTravel);
    void OverrideTimeAndMoveStartToEndAndStop(float newTimeToTravel);

    bool IsCurrentlyMoving() const;
    /// The same, but never on a client that has lost its server.
    bool IsMoving() const;
    bool IsAtStartPosition() const;
    bool IsAtEndPosition() const;
    bool IsDetached() const;
    bool HasState() const { return _state != nullptr; }
    float GetTimeSinceMovingStarted() const;
    float GetTimeToTravel() const;
    /// By which clients find the platform that a state belongs to.
    virtual int GetUniqueIndex() const;

    // For those who ride. Moments of the last seconds are answered by the motion that held then.
    /// How far it goes between two moments of server time.
    Vector3 GetPositionDiff(float startTime, float endTime) const;
    /// How far it goes in the tick that begins then.
    Vector3 GetMoveVelocityPerFrameDelta(float velocityAtTime) const;
    /// Whether it travels in that tick, be it the last bit of its way.
    bool MovesInFrame(int serverFrame) const;
    static float TimeOfFrame(int serverFrame);
    /// Where it stands at the end of that tick.
    Vector3 GetPositionInFrame(int serverFrame) const;
    /// Puts it there.
    void StandAsInFrame(int serverFrame);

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
    /// From where it is.
    void goToEndAndStop();
    void snapToEnd() { ServerSnapToEnd(); }
    bool isCloserToStart() const;

    // Called on the server.
    virtual void onArrivedAtEndPos() {}
    virtual void onArrivedAtStartOrEnd() {}
    virtual void onMovingStarted() {}

private:
    /// A motion, and the last tick in which it has placed the platform.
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
    /// Oldest first; begins anew when the platform jumps.
    std::deque<Followed> _followed;
};

} // namespace tarnwick
