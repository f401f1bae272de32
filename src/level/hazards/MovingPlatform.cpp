/*
 * Computes a platform's place from two positions, a travel time, a start time and an end time,
 * which the server writes and clients read. In each physics step of a running game, follow records
 * the motion that applies to the tick and moves the platform to its place at the tick's end. After
 * that, the server looks for a change of direction and reports arrivals. Events, zones and direct
 * calls start or stop the platform by rewriting those numbers. The recorded motions let riders ask
 * about past ticks. A platform resting at its start counts as heading for the end, and the other
 * way round.
 */
#include "level/hazards/MovingPlatform.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorScreenshotManager.h"
#include "engine/session/Session.h"
#include "engine/world/RefValue.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "level/hazards/MovingPlatformStateHolder.h"
#include "level/hazards/MovingPlatforms.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "match/MultiplayerMatchManager.h"
#include "modes/GameFlow1v1Manager.h"
#include "net/schema/EntityTemplateTable.h"

namespace tarnwick
{

namespace
{
/// A platform counts as being at an end of its track within this distance.
constexpr float trackEndTolerance = 0.1f;
// As an end time, this means that no stop is planned.
constexpr float neverStops = -1;

// Replaces zero, negative, infinite and NaN times by 0.1. Other values pass unchanged. It is
// applied when the time is written and again when motion reads it, so a motion always has a usable
// length.
float soundTravelTime(float seconds)
{
    return std::isfinite(seconds) && seconds > 0 ? seconds : MovingPlatform::LeastTimeToTravel;
}
} // namespace

void MovingPlatform::Describe(TypeOf<MovingPlatform>& type)
{
    type.Field("TravelX", &MovingPlatform::TravelX).IncludeInLevelEditor();
    type.Field("TravelY", &MovingPlatform::TravelY).IncludeInLevelEditor();
    type.Field("TravelZ", &MovingPlatform::TravelZ).IncludeInLevelEditor();
    type.Field("TimeToTravel", &MovingPlatform::TimeToTravel).IncludeInLevelEditor({.MinValue = LeastTimeToTravel});
    type.Field("GoToStartOnLevelOver", &MovingPlatform::GoToStartOnLevelOver).IncludeInLevelEditor();
    type.Field("GoToStartOnDeath", &MovingPlatform::GoToStartOnDeath).IncludeInLevelEditor();
    type.Field("StartInactive", &MovingPlatform::StartInactive).IncludeInLevelEditor();
    type.Field("GoToEndOnLevelOver", &MovingPlatform::GoToEndOnLevelOver).IncludeInLevelEditor();
    type.Field("StopAtStart", &MovingPlatform::StopAtStart).IncludeInLevelEditor();
    type.Field("StopAtEnd", &MovingPlatform::StopAtEnd).IncludeInLevelEditor();
    type.Field("MoveTriggerZones", &MovingPlatform::MoveTriggerZones).IncludeInLevelEditor();
    type.Field("EnableTriggerAtEndPos", &MovingPlatform::EnableTriggerAtEndPos).IncludeInLevelEditor();
    type.Field("EnableTriggerAtStartPos", &MovingPlatform::EnableTriggerAtStartPos).IncludeInLevelEditor();
    type.Field("EnableTriggerAfterLevelEnd", &MovingPlatform::EnableTriggerAfterLevelEnd).IncludeInLevelEditor();
    type.Field("EaseInOut", &MovingPlatform::EaseInOut).IncludeInLevelEditor();
    type.Field("EndLocationPreview", &MovingPlatform::EndLocationPreview);
}

// --- Lifecycle ---

void MovingPlatform::OnEnabled() { App::Current().Get<MovingPlatforms>().Add(*this); }

void MovingPlatform::OnDisabled() { App::Current().Get<MovingPlatforms>().Remove(*this); }

void MovingPlatform::OnStarted()
{
    TimeToTravel = soundTravelTime(TimeToTravel);
    bindToZones(MoveTriggerZones);
    if (GameModeManager::IsInLevelEditorOrTakingScreenshots())
        return;
    if (EndLocationPreview)
        EndLocationPreview->SetActive(false);
    CreateStateIfNetworkRunning();
    GlobalEventManager& events = *GlobalEventManager::Instance();
    if (TheSession().IsServer())
    {
        events.AddEventListener(GlobalEvents::ArenaLiftArrivedAtArena, this, &MovingPlatform::startUnlessInactive);
        events.AddEventListener(GlobalEvents::Multiplayer1v1GameProgressUpdated, this,
                                &MovingPlatform::onDuelProgressUpdated);
        events.AddEventListener(GlobalEvents::PlayerKilled, this, &MovingPlatform::onPlayerKilled);
        events.AddEventListener(GlobalEvents::LevelDefeated, this, &MovingPlatform::onLevelDefeated);
        events.AddEventListener(GlobalEvents::GameRestarted, this, &MovingPlatform::onGameRestarted);
        if (GameModeManager::ShouldMovingPlatformStartOnLevelSpawned())
            After(2, [this] { startUnlessInactive(); });
    }
    // Comes last because a client's state holder may have arrived before its platform. It waits
    // for this event to find the platform by its index.
    events.Dispatch(GlobalEvents::MovingPlatformCreated, this);
}

void MovingPlatform::OnDestroyed()
{
    if (mayWrite())
        _stateHolder->Self().Destroy();
}

void MovingPlatform::CreateStateIfNetworkRunning()
{
    // A platform that still has an attached state keeps it, so repeated calls do not create a
    // second holder.
    if (!TheSession().IsServer() || !IsDetached())
        return;
    if (_stateHolder)
        _stateHolder->Self().Destroy(); // it belongs to a session that has ended
    TheSession()
        .Instantiate(EntityTemplateTable::MovingPlatformStateHolder)
        .Find<MovingPlatformStateHolder>()
        ->SetOwner(*this);
    _state->UniqueIndex = GetUniqueIndex();
    _state->TimeToTravel = soundTravelTime(TimeToTravel);
    // With both times equal to now, no travel time has passed, so the platform rests at its start.
    setTimes(Time().ServerTime(), Time().ServerTime());
    _serverLastWasMovingTowardsEnd = true;
    _state->StartPosition = Position();
    if (GameFlowManager::Instance() && !GameModeManager::IsInLevelEditor())
    {
        // The marker has to be in place first, since the next statement reads its world position.
        placeEndMarker();
        _state->EndPosition =
            EndLocationPreview ? EndLocationPreview->Position() : Self().PointToWorld({TravelX, TravelY, TravelZ});
    }
    // Until this is set, OnPhysicsStep and StandAsInFrame leave the platform where it is.
    _state->HasStoredPositions = true;
}

void MovingPlatform::SetPlatformStateHolder(MovingPlatformStateHolder* holder)
{
    _stateHolder = holder;
    // The recorded motions came from the previous holder's state and say nothing about the new
    // one.
    _followed.clear();
}

int MovingPlatform::GetUniqueIndex() const
{
    if (!_hasRefreshedUniqueIndex)
    {
        const ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>();
        _uniqueLevelIndex = placed ? placed->UniqueIndex : 0;
        _hasRefreshedUniqueIndex = HasStarted(); // while a level is being read, the index may not be set yet
    }
    return _uniqueLevelIndex;
}

// --- Position ---

float MovingPlatform::TimeOfFrame(int serverFrame) { return static_cast<float>(serverFrame * double{Time().Step}); }

bool MovingPlatform::IsDetached() const { return !_stateHolder || _stateHolder->IsDetached() || !_state; }

bool MovingPlatform::mayWrite() const { return !IsDetached() && _stateHolder->IsOwner(); }

PlatformMotion MovingPlatform::motion() const
{
    return {_state->StartPosition, _state->EndPosition, soundTravelTime(_state->TimeToTravel), _state->StartTime,
            _state->EndTime};
}

// Finds the oldest recorded motion that was still valid in that tick. With records that end at
// ticks 100 and 107, tick 98 gets the first, tick 103 the second, and tick 108 the present state.
// Ticks before the whole record also get the first.
PlatformMotion MovingPlatform::motionInFrame(int serverFrame) const
{
    for (const Followed& followed : _followed)
        if (serverFrame <= followed.LastFrame)
            return followed.Motion;
    return motion();
}

// Takes the end of a tick as its time, hence the subtraction: the time of frame 11 is looked up in
// the motion of tick 10. Rounding absorbs float errors in the division. A detached platform gives
// zero, so differences between two times are zero too.
Vector3 MovingPlatform::getPositionAtServerTime(float time) const
{
    // Platforms move before robots. During a tick, they are therefore already at their position for its end.
    return IsDetached() ? Vector3() : motionInFrame(RoundToInt(time / Time().Step) - 1).PositionAt(time, EaseInOut);
}

/// The time for which the platform was last positioned: up to one tick ahead of the clock.
float MovingPlatform::shownTime() const
{
    // Once follow has run in tick 10, the platform stands where it belongs at the time of frame
    // 11. Before that, it still stands at the time of frame 10.
    return TimeOfFrame(Time().ServerFrame + (!_followed.empty() && _followed.back().LastFrame == Time().ServerFrame));
}

/// The motion that a new one continues from. A platform that has been seen to arrive counts as having stopped just now.
PlatformMotion MovingPlatform::motionSoFar() const
{
    PlatformMotion soFar = motion();
    if (soFar.IsStoppedAt(shownTime()))
    {
        // Moves the arrival to the present, so that the next ride begins with its whole length
        // ahead. For a length of 4 at time 100, a platform at its start gets 100 as its start
        // time, and one at its end gets 96.
        soFar.EndTime = Time().ServerTime();
        soFar.StartTime = soFar.EndTime - (motion().IsHeadingForEndAt(shownTime()) ? 0 : soFar.TimeToTravel);
    }
    return soFar;
}

bool MovingPlatform::IsCurrentlyMoving() const
{
    return TheSession().IsConnected() && !IsDetached() && !motion().IsStoppedAt(shownTime());
}

bool MovingPlatform::IsMoving() const
{
    const MultiplayerMatchManager* match = MultiplayerMatchManager::Instance();
    return !(match && match->HasClientDisconnected()) && IsCurrentlyMoving();
}

// Asks both the motion of the tick before and that of the tick itself. If a snap brings the
// platform to rest during this tick, the earlier motion was still under way, so the last bit of
// the ride counts.
bool MovingPlatform::MovesInFrame(int serverFrame) const
{
    const float time = TimeOfFrame(serverFrame);
    return !IsDetached() &&
           !(motionInFrame(serverFrame - 1).IsStoppedAt(time) && motionInFrame(serverFrame).IsStoppedAt(time));
}

bool MovingPlatform::IsAtStartPosition() const
{
    return !IsDetached() && Distance(Position(), motion().StartPosition) < trackEndTolerance;
}

bool MovingPlatform::IsAtEndPosition() const
{
    return !IsDetached() && Distance(Position(), motion().EndPosition) < trackEndTolerance;
}

bool MovingPlatform::isCloserToStart() const
{
    return !IsDetached() &&
           SquaredDistance(Position(), motion().StartPosition) < SquaredDistance(Position(), motion().EndPosition);
}

float MovingPlatform::GetTimeSinceMovingStarted() const
{
    return IsDetached() ? 0 : Time().ServerTime() - motion().StartTime;
}

float MovingPlatform::GetTimeToTravel() const { return IsDetached() ? TimeToTravel : motion().TimeToTravel; }

Vector3 MovingPlatform::GetPositionDiff(float startTime, float endTime) const
{
    return getPositionAtServerTime(endTime) - getPositionAtServerTime(startTime);
}

// The result is a distance per tick, not per second. Without easing, a track of 10 units in 5
// seconds gives 0.04 at a step of 0.02.
Vector3 MovingPlatform::GetMoveVelocityPerFrameDelta(float velocityAtTime) const
{
    return GetPositionDiff(velocityAtTime, velocityAtTime + Time().Step);
}

Vector3 MovingPlatform::GetPositionInFrame(int serverFrame) const
{
    return getPositionAtServerTime(TimeOfFrame(serverFrame + 1));
}

Vector3 MovingPlatform::GetOffsetFromStart() const
{
    return !IsDetached() && _state->HasStoredPositions ? Position() - _state->StartPosition : Vector3();
}

void MovingPlatform::StandAsInFrame(int serverFrame)
{
    if (IsDetached() || !_state->HasStoredPositions)
        return;
    if (const Vector3 position = GetPositionInFrame(serverFrame); position != Position())
        Self().SetPosition(position);
}

void MovingPlatform::follow()
{
    // No platform travels this far within one or two ticks, so it must have jumped.
    constexpr float leastJump = 1.5f;
    const int frame = Time().ServerFrame;
    const PlatformMotion present = motion();
    if (_followed.empty() || _followed.back().Motion != present)
    {
        const float time = TimeOfFrame(frame);
        // Compares both motions at the start of this tick. After a jump the old record is dropped,
        // so riders are not carried across the gap.
        if (!_followed.empty() && Distance(_followed.back().Motion.PositionAt(time, EaseInOut),
                                           present.PositionAt(time, EaseInOut)) > leastJump)
            _followed.clear();
        // This can be the second call in the same tick, for example after a snap. The earlier
        // motion then gives up this tick, or lookups would keep finding it first.
        for (Followed& earlier : _followed)
            earlier.LastFrame = std::min(earlier.LastFrame, frame - 1);
        _followed.push_back({present, frame});
    }
    _followed.back().LastFrame = frame;
    while (_followed.front().LastFrame < frame - 2 * MovingPlatforms::FramesBelieved)
        _followed.pop_front();
    StandAsInFrame(frame);
}

void MovingPlatform::placeEndMarker()
{
    if (EndLocationPreview)
        EndLocationPreview->SetLocalPosition({TravelX, TravelY, TravelZ});
}

void MovingPlatform::OnPhysicsStep()
{
    if (GameModeManager::IsInLevelEditor())
        return placeEndMarker();
    if (LevelEditorScreenshotManager::IsTakingScreenshots() || IsDetached() || !_state->HasStoredPositions)
        return;
    follow();
    if (mayWrite())
        serverTrackTurnArounds(TimeOfFrame(Time().ServerFrame + 1));
}

// --- On the server ---

void MovingPlatform::setTimes(float startTime, float endTime)
{
    _state->StartTime = startTime;
    _state->EndTime = endTime;
}

void MovingPlatform::SetNewPositions(const Vector3& startPosition, const Vector3& endPosition)
{
    if (!_state)
        return TheLog().Error("MovingPlatform.SetNewPositions called with null state!");
    if (!mayWrite())
        return;
    _state->StartPosition = startPosition;
    _state->EndPosition = endPosition;
    _state->HasStoredPositions = true;
}

void MovingPlatform::ServerSnapToStart()
{
    if (!mayWrite())
        return;
    // Setting the direction here as well keeps serverTrackTurnArounds from reporting the snap as
    // an arrival. The call to follow moves the platform at once instead of in the next step.
    setTimes(Time().ServerTime(), Time().ServerTime());
    _serverLastWasMovingTowardsEnd = true;
    follow();
}

void MovingPlatform::ServerSnapToEnd()
{
    if (!mayWrite())
        return;
    // The outward ride is dated back by one length. With a length of 4 at time 100, it runs from
    // 96 to 100 and is just over.
    setTimes(Time().ServerTime() - GetTimeToTravel(), Time().ServerTime());
    _serverLastWasMovingTowardsEnd = false;
    follow();
}

void MovingPlatform::OverrideTimeAndStartMoving(float newTimeToTravel)
{
    if (!mayWrite())
        return;
    _state->TimeToTravel = soundTravelTime(newTimeToTravel);
    // Under the new travel time, the old start time would put the platform somewhere else on its
    // track. It therefore begins again from an end, chosen by where it stands now.
    if (isCloserToStart())
        ServerSnapToStart();
    else
        ServerSnapToEnd();
    serverStartMovingBackAndForth();
}

void MovingPlatform::OverrideTimeAndMoveStartToEndAndStop(float newTimeToTravel)
{
    if (!mayWrite())
        return;
    _state->TimeToTravel = soundTravelTime(newTimeToTravel);
    setTimes(Time().ServerTime(), Time().ServerTime() + GetTimeToTravel());
    _serverLastWasMovingTowardsEnd = true;
    serverOnMovingStarted();
}

void MovingPlatform::serverTrackTurnArounds(float time)
{
    const bool towardsEnd = motion().IsHeadingForEndAt(time);
    // A change of direction is the sign of an arrival, also for a platform that has stopped, since
    // one that rests at an end already counts as heading for the other.
    if (towardsEnd == _serverLastWasMovingTowardsEnd)
        return;
    _serverLastWasMovingTowardsEnd = towardsEnd;
    // Leaves a platform alone that has already stopped: snapping it would shift the end of a ride that clients have yet
    // to see.
    if (IsCurrentlyMoving() && towardsEnd && StopAtStart)
        ServerSnapToStart();
    else if (IsCurrentlyMoving() && !towardsEnd && StopAtEnd)
        ServerSnapToEnd();
    if (!towardsEnd)
        onArrivedAtEndPos();
    onArrivedAtStartOrEnd();
}

void MovingPlatform::serverStartMovingBackAndForth()
{
    if (!mayWrite())
        return;
    const float now = Time().ServerTime();
    const PlatformMotion before = motionSoFar();
    const bool towardsEnd = before.IsHeadingForEndAt(now);
    // setOff is when the present length began. With a length of 4, at time 100 and 1 second into
    // the way to the end, it is 99. The stop is then at 103 with StopAtEnd, at 107 with only
    // StopAtStart, and otherwise never. On the way back the start time lies one length earlier, at
    // 95, because it always marks the beginning of an outward ride.
    const float length = before.TimeToTravel, setOff = now - before.TimeInLengthAt(now);
    // Sends the stop time in advance. A client that learnt of it only on arrival would see the platform bounce,
    // together with its rider.
    const bool stopsAhead = towardsEnd ? StopAtEnd : StopAtStart, stopsBehind = towardsEnd ? StopAtStart : StopAtEnd;
    setTimes(towardsEnd ? setOff : setOff - length, stopsAhead    ? setOff + length
                                                    : stopsBehind ? setOff + 2 * length
                                                                  : neverStops);
    serverOnMovingStarted();
}

void MovingPlatform::goToEndAndStop() { serverMoveToOneEndAndStop(true); }

void MovingPlatform::serverMoveToOneEndAndStop(bool towardsEnd)
{
    if (!mayWrite())
        return;
    // Within the tolerance there is no ride worth starting, so it snaps and onMovingStarted is not
    // called.
    if (towardsEnd ? IsAtEndPosition() : IsAtStartPosition())
        return towardsEnd ? ServerSnapToEnd() : ServerSnapToStart();
    const float now = Time().ServerTime();
    const PlatformMotion before = motionSoFar();
    const float length = before.TimeToTravel, spent = before.TimeInLengthAt(now);
    // A platform that is moving the other way turns around where it is. The distance that it has covered is then the
    // distance ahead.
    const float left = before.IsHeadingForEndAt(now) == towardsEnd ? length - spent : spent;
    // Counts back from the arrival. With a length of 4 at time 100, a platform 1 second into its
    // way back has 1 second to go to the end. The times become 97 and 101, which puts it 3 seconds
    // into an outward ride, exactly where it is. A ride to the start counts back two lengths,
    // since it is the second half of a round trip.
    setTimes(now + left - (towardsEnd ? length : 2 * length), now + left);
    _serverLastWasMovingTowardsEnd = towardsEnd;
    serverOnMovingStarted();
}

void MovingPlatform::serverOnMovingStarted()
{
    onMovingStarted();
    // A platform that has just left its start is still within the tolerance of it. Without this
    // check, StopAtStart would hold it there for good.
    const bool justStartedMoving = std::abs(GetTimeSinceMovingStarted()) < 0.1f;
    if (StopAtStart && IsAtStartPosition() && !justStartedMoving)
        ServerSnapToStart();
}

// --- What starts it ---

void MovingPlatform::startUnlessInactive()
{
    if (!StartInactive)
        serverStartMovingBackAndForth();
}

void MovingPlatform::onDuelProgressUpdated()
{
    const GameFlow1v1Manager* duel = GameFlow1v1Manager::Instance();
    if (duel && !IsCurrentlyMoving() &&
        (duel->IsProgress(MatchProgress1v1::Fighting) || duel->IsProgress(MatchProgress1v1::SelectingUpgrades)))
        startUnlessInactive();
}

void MovingPlatform::onGameRestarted()
{
    if (GameModeManager::Is(GameMode::SingleLevelPlaytest) && LevelManager::Instance()->IsCurrentLevelHidingTheArena())
        startUnlessInactive();
}

void MovingPlatform::onPlayerKilled()
{
    if (GoToStartOnDeath)
        serverMoveToOneEndAndStop(false);
}

void MovingPlatform::onLevelDefeated()
{
    // If both options are set, the start wins.
    if (GoToStartOnLevelOver || GoToEndOnLevelOver)
        serverMoveToOneEndAndStop(!GoToStartOnLevelOver);
}

void MovingPlatform::ActivateFromTrigger(const std::string&)
{
    // Zones have no effect during a ride, so stepping in again cannot change its times.
    if (!mayWrite() || IsCurrentlyMoving() ||
        (!EnableTriggerAfterLevelEnd && GameFlowManager::Instance()->HasWonRound()))
        return;
    if ((EnableTriggerAtStartPos && IsAtStartPosition()) || (EnableTriggerAtEndPos && IsAtEndPosition()))
        serverStartMovingBackAndForth();
}

bool MovingPlatform::IsOptionSelected(const std::string& option, const std::string& fieldName)
{
    if (fieldName != "MoveTriggerZones")
        throw std::logic_error("IsOptionSelected not implemented for other field name!");
    return listsZone(MoveTriggerZones, option);
}

} // namespace tarnwick
