#include "level/hazards/MovingPlatform.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/PhysicsManager.h"
#include "editor/LevelEditorScreenshotManager.h"
#include "engine/physics/BoxCollider.h"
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
/// Nearer than this to an end of its track, a platform is there.
constexpr float trackEndTolerance = 0.1f;
constexpr float neverStops = -1;

float timeOfFrame(int serverFrame) { return static_cast<float>(serverFrame * double{Time().Step}); }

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

// --- Life ---

void MovingPlatform::OnEnabled() { App::Current().Get<MovingPlatforms>().Add(*this); }

void MovingPlatform::OnDisabled() { App::Current().Get<MovingPlatforms>().Remove(*this); }

void MovingPlatform::OnStarted()
{
    TimeToTravel = soundTravelTime(TimeToTravel);
    bindToZones(MoveTriggerZones);
    if (GameModeManager::IsInLevelEditor() || LevelEditorScreenshotManager::IsTakingScreenshots())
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
    events.Dispatch(GlobalEvents::MovingPlatformCreated, this);
}

void MovingPlatform::OnDestroyed()
{
    if (mayWrite())
        _stateHolder->Self().Destroy();
}

void MovingPlatform::CreateStateIfNetworkRunning()
{
    if (!TheSession().IsServer() || !IsDetached())
        return;
    if (_stateHolder)
        _stateHolder->Self().Destroy(); // of a session that is over
    TheSession()
        .Instantiate(EntityTemplateTable::MovingPlatformStateHolder)
        .Find<MovingPlatformStateHolder>()
        ->SetOwner(*this);
    _state->UniqueIndex = GetUniqueIndex();
    _state->TimeToTravel = soundTravelTime(TimeToTravel);
    setTimes(Time().ServerTime(), Time().ServerTime());
    _serverLastWasMovingTowardsEnd = true;
    _state->StartPosition = Position();
    if (GameFlowManager::Instance() && !GameModeManager::IsInLevelEditor())
    {
        placeEndMarker();
        _state->EndPosition =
            EndLocationPreview ? EndLocationPreview->Position() : Self().PointToWorld({TravelX, TravelY, TravelZ});
    }
    _state->HasStoredPositions = true;
}

void MovingPlatform::SetPlatformStateHolder(MovingPlatformStateHolder* holder)
{
    _stateHolder = holder;
    _followed.clear();
}

int MovingPlatform::GetUniqueIndex() const
{
    if (!_hasRefreshedUniqueIndex)
    {
        const ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>();
        _uniqueLevelIndex = placed ? placed->UniqueIndex : 0;
        _hasRefreshedUniqueIndex = HasStarted(); // a level that is still being read may not have given it yet
    }
    return _uniqueLevelIndex;
}

// --- Where it is ---

bool MovingPlatform::IsDetached() const { return !_stateHolder || _stateHolder->IsDetached() || !_state; }

bool MovingPlatform::mayWrite() const { return !IsDetached() && _stateHolder->IsOwner(); }

PlatformMotion MovingPlatform::motion() const
{
    return {_state->StartPosition, _state->EndPosition, soundTravelTime(_state->TimeToTravel), _state->StartTime,
            _state->EndTime};
}

PlatformMotion MovingPlatform::motionInFrame(int serverFrame) const
{
    for (const Followed& followed : _followed)
        if (serverFrame <= followed.LastFrame)
            return followed.Motion;
    return motion();
}

Vector3 MovingPlatform::getPositionAtServerTime(float time) const
{
    // Platforms move before robots, so in each tick they are already where it ends.
    return IsDetached() ? Vector3() : motionInFrame(RoundToInt(time / Time().Step) - 1).PositionAt(time, EaseInOut);
}

/// The moment for which it was placed last: up to a tick ahead of the clock.
float MovingPlatform::shownTime() const
{
    return timeOfFrame(Time().ServerFrame + (!_followed.empty() && _followed.back().LastFrame == Time().ServerFrame));
}

/// The motion to go on from: one that was seen to arrive has stopped now.
PlatformMotion MovingPlatform::motionSoFar() const
{
    PlatformMotion soFar = motion();
    if (soFar.IsStoppedAt(shownTime()))
    {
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

bool MovingPlatform::MovesInFrame(int serverFrame) const
{
    const float time = timeOfFrame(serverFrame);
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

Vector3 MovingPlatform::GetMoveVelocityPerFrameDelta(float velocityAtTime) const
{
    return GetPositionDiff(velocityAtTime, velocityAtTime + Time().Step);
}

void MovingPlatform::StandAsInFrame(int serverFrame)
{
    if (IsDetached() || !_state->HasStoredPositions)
        return;
    if (const Vector3 position = getPositionAtServerTime(timeOfFrame(serverFrame + 1)); position != Position())
        Self().SetPosition(position);
}

void MovingPlatform::follow()
{
    // In a tick or two no platform gets so far by travelling.
    constexpr float leastJump = 1.5f;
    const int frame = Time().ServerFrame;
    const PlatformMotion present = motion();
    if (_followed.empty() || _followed.back().Motion != present)
    {
        const float time = timeOfFrame(frame);
        if (!_followed.empty() && Distance(_followed.back().Motion.PositionAt(time, EaseInOut),
                                           present.PositionAt(time, EaseInOut)) > leastJump)
            _followed.clear();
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
        serverTrackTurnArounds(timeOfFrame(Time().ServerFrame + 1));
}

// --- What stands in its way ---

/// What robots bump into: along the platform's own axes, from its origin, in units of the world.
std::vector<Bounds> MovingPlatform::solidBoxes() const
{
    std::vector<Bounds> boxes;
    const Quaternion back = Rotation().Inverse();
    for (const BoxCollider* collider : Self().AllBelow<BoxCollider>())
    {
        if (collider->IsTrigger() || !collider->IsEnabled() || !PhysicsManager::IsEnvironment(collider->Self().Layer()))
            continue;
        Bounds& box = boxes.emplace_back();
        for (int corner = 0; corner < 8; ++corner)
        {
            const Vector3 side(corner & 1 ? 0.5f : -0.5f, corner & 2 ? 0.5f : -0.5f, corner & 4 ? 0.5f : -0.5f);
            box.Add(back *
                    (collider->Self().PointToWorld(collider->Centre() + Scale(collider->Size(), side)) - Position()));
        }
    }
    return boxes;
}

Bounds MovingPlatform::solidBox() const
{
    Bounds all;
    for (const Bounds& box : solidBoxes())
        all.Add(box);
    return all;
}

bool MovingPlatform::IsAbove(const Vector3& point) const
{
    const Bounds box = solidBox();
    return !box.IsEmpty() && (Rotation().Inverse() * (point - Position())).Y < box.Min.Y;
}

Vector3 MovingPlatform::GetWayOutFromBelow(const Vector3& feet, float radius, float height, int serverFrame) const
{
    constexpr float speed = 20, clearance = 0.1f, spareTime = 0.15f;
    const float now = timeOfFrame(serverFrame + 1);
    if (!MovesInFrame(serverFrame) || GetMoveVelocityPerFrameDelta(now).Y >= 0)
        return {};
    const Bounds box = solidBox();
    const Vector3 at = Rotation().Inverse() * (feet - getPositionAtServerTime(now));
    if (box.IsEmpty() || at.Y >= box.Min.Y)
        return {};

    const float room = radius + clearance;
    std::array<std::pair<float, Vector3>, 4> ways{{{at.X - box.Min.X + room, -Right()},
                                                   {box.Max.X - at.X + room, Right()},
                                                   {at.Z - box.Min.Z + room, -Forward()},
                                                   {box.Max.Z - at.Z + room, Forward()}}};
    std::ranges::stable_sort(ways, {}, &std::pair<float, Vector3>::first);
    if (ways[0].first <= 0)
        return {}; // beside it
    for (const auto& [length, direction] : ways)
    {
        const Cast way = Cast::Along(feet + Vector3(0, height / 2, 0), direction.Flat(), length + radius / 2);
        const Hit wall = App::Current().Get<Physics>().First(
            Cast(way).In(static_cast<uint32_t>(PhysicsManager::GetEnvironmentLayerMask())));
        if (wall && !wall.What().IsBelow(Self()))
            continue;
        // It goes at the last moment, and so not at all when the platform stops or turns above its head.
        const float time = length / speed + spareTime;
        const float drop = -std::min(GetPositionDiff(now, now + time).Y, GetPositionDiff(now, now + time / 2).Y);
        const bool isThreatened = box.Min.Y - drop < at.Y + height;
        return isThreatened ? way.Direction * std::min(length, speed * Time().Step) : Vector3();
    }
    return {};
}

bool MovingPlatform::ComesDownOn(const Vector3& feet, float radius, float height, int serverFrame) const
{
    // So much of it is a graze: who walks against a platform's lower edge gets a little way below it.
    constexpr float grazedHeight = 0.08f, grazedRadius = 0.5f;
    const Vector3 from = getPositionAtServerTime(timeOfFrame(serverFrame)),
                  to = getPositionAtServerTime(timeOfFrame(serverFrame + 1));
    if (to.Y >= from.Y)
        return false;
    const Vector3 before = Rotation().Inverse() * (feet - from), at = Rotation().Inverse() * (feet - to);
    const float reach = radius * (1 - grazedRadius);
    return std::ranges::any_of(solidBoxes(),
                               [&](const Bounds& box)
                               {
                                   return box.Min.Y > before.Y + height / 2 &&
                                          box.Min.Y < at.Y + height * (1 - grazedHeight) && at.X > box.Min.X - reach &&
                                          at.X < box.Max.X + reach && at.Z > box.Min.Z - reach &&
                                          at.Z < box.Max.Z + reach;
                               });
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
    setTimes(Time().ServerTime(), Time().ServerTime());
    _serverLastWasMovingTowardsEnd = true;
    follow();
}

void MovingPlatform::ServerSnapToEnd()
{
    if (!mayWrite())
        return;
    setTimes(Time().ServerTime() - GetTimeToTravel(), Time().ServerTime());
    _serverLastWasMovingTowardsEnd = false;
    follow();
}

void MovingPlatform::OverrideTimeAndStartMoving(float newTimeToTravel)
{
    if (!mayWrite())
        return;
    _state->TimeToTravel = soundTravelTime(newTimeToTravel);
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
    if (towardsEnd == _serverLastWasMovingTowardsEnd)
        return;
    _serverLastWasMovingTowardsEnd = towardsEnd;
    // One that has stopped by itself is left alone: a snap would shift the end of a ride that clients have yet to see.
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
    const float length = before.TimeToTravel, setOff = now - before.TimeInLengthAt(now);
    // Where it will stop is said now: a client that heard of it on arrival would see it bounce, and its rider with it.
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
    if (towardsEnd ? IsAtEndPosition() : IsAtStartPosition())
        return towardsEnd ? ServerSnapToEnd() : ServerSnapToStart();
    const float now = Time().ServerTime();
    const PlatformMotion before = motionSoFar();
    const float length = before.TimeToTravel, spent = before.TimeInLengthAt(now);
    // One that heads the other way turns where it is: what it has behind it lies ahead.
    const float left = before.IsHeadingForEndAt(now) == towardsEnd ? length - spent : spent;
    setTimes(now + left - (towardsEnd ? length : 2 * length), now + left);
    _serverLastWasMovingTowardsEnd = towardsEnd;
    serverOnMovingStarted();
}

void MovingPlatform::serverOnMovingStarted()
{
    onMovingStarted();
    const bool justStartedMoving = std::abs(GetTimeSinceMovingStarted()) < 0.1f;
    if (StopAtStart && IsAtStartPosition() && !justStartedMoving)
        ServerSnapToStart();
}

// --- What sets it off ---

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
    if (GoToStartOnLevelOver || GoToEndOnLevelOver)
        serverMoveToOneEndAndStop(!GoToStartOnLevelOver);
}

void MovingPlatform::ActivateFromTrigger(const std::string&)
{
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
