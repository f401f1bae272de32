/*
 * Moves the lift between the arena and the two places below it, and drives what goes with a ride:
 * sounds, walls, sun shadows, events and messages to clients. On the server, GoToArena and
 * GoToUpgradeRoom start a ride, and the overridden callbacks deal with departure and arrival. A
 * client joins in through FollowServerRide, which starts the same accompanying routine. Each of
 * these paths sets _targetPosition before it announces the ride, because the direction of the
 * events, the shadow strength and the walls are derived from it.
 */
#include "flow/lift/ArenaLift.h"
#include "ai/CharacterTracker.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/audio/WorldAudioSource.h"
#include "core/foundation/DelegateScheduler.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/Collider.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "level/light/DirectionalLightManager.h"
#include "net/schema/MatchEvents.h"
#include "robot/character/FirstPersonMover.h"
#include "story/garbage/GarbageManager.h"
#include "ui/mobile/MobileCtrLib.h"
#include "upgrades/UpgradeManager.h"
#include "upgrades/UpgradeStation.h"

namespace tarnwick
{

namespace
{
bool hasClientsToTell() { return TheSession().IsServer() && !TheSession().IsSinglePlayer(); }
} // namespace

void ArenaLift::Describe(TypeOf<ArenaLift>& type)
{
    type.Base<MovingPlatform>();
    type.Field("UpPosition", &ArenaLift::UpPosition);
    type.Field("UpgradeRoomPosition", &ArenaLift::UpgradeRoomPosition);
    type.Field("StartPosition", &ArenaLift::StartPosition);
    type.Field("MoveUpHash", &ArenaLift::MoveUpHash);
    type.Field("MoveUpFromStartHash", &ArenaLift::MoveUpFromStartHash);
    type.Field("MoveDownHash", &ArenaLift::MoveDownHash);
    type.Field("ArenaSunShadowStrength", &ArenaLift::ArenaSunShadowStrength).Range(0, 1);
    type.Field("UndergroundSunShadowStrength", &ArenaLift::UndergroundSunShadowStrength).Range(0, 1);
    type.Field("WallColliders", &ArenaLift::WallColliders);
    type.Field("LiftFloorCollider", &ArenaLift::LiftFloorCollider);
    type.Field("PlayerSpawnPoint", &ArenaLift::PlayerSpawnPoint);
    type.Field("RestrictPlayerToLocalPosX", &ArenaLift::RestrictPlayerToLocalPosX);
    type.Field("RestrictPlayerToLocalPosZ", &ArenaLift::RestrictPlayerToLocalPosZ);
    type.Field("LiftFloorLocalY", &ArenaLift::LiftFloorLocalY);
}

// --- On the server ---

void ArenaLift::SetToArena()
{
    if (GameModeManager::IsInLevelEditor())
        Self().SetPosition(UpPosition->Position());
    else
        place(ArenaLiftPosition::Arena);
}

void ArenaLift::place(ArenaLiftPosition position)
{
    if (!TheSession().IsServer())
        return;
    CreateStateIfNetworkRunning();
    _targetPosition = position;
    // The upper end is the same for each position. The lower end is the start area only if the
    // lift is placed there, so a lift placed in the arena goes down to the upgrade room.
    SetNewPositions((position == ArenaLiftPosition::StartArea ? StartPosition : UpgradeRoomPosition)->Position(),
                    UpPosition->Position());
    if (isBoundForArena())
        ServerSnapToEnd();
    else
        ServerSnapToStart();
    _ride.Stop(); // the lift may have been moving
    stopHum();
    DirectionalLightManager::Instance()->SetShadowStrengthTo(shadowStrength());
    // A ride that was stopped no longer takes the walls away itself.
    WallColliders->SetActive(false);
    DispatchEvent(GlobalEvents::ArenaLiftPositionSet);
}

void ArenaLift::GoToArena()
{
    // A call during the ride up, or when the lift is already at the top, does nothing. The ride
    // from the start area has its own timing.
    if (TheSession().IsServer() && !isBoundForArena())
        ride(ArenaLiftPosition::Arena,
             _targetPosition == ArenaLiftPosition::StartArea ? MoveUpFromStartHash : MoveUpHash);
}

void ArenaLift::GoToUpgradeRoom()
{
    if (!TheSession().IsServer() || _targetPosition == ArenaLiftPosition::UpgradeRoom)
        return;
    ride(ArenaLiftPosition::UpgradeRoom, MoveDownHash);
    After(5,
          []
          {
              if (MobileCtrLib* controls = MobileCtrLib::Instance())
                  controls->ShowAdInfo(UpgradeManager::Instance()->SkillPointsPerLevel);
          });
}

void ArenaLift::ride(ArenaLiftPosition target, const TweenHash& move)
{
    _targetPosition = target;
    DirectionalLightManager::Instance()->TweenArenaShadowStrengthTo(shadowStrength(), move);
    OverrideTimeAndStartMoving(move.TimeToTravel);
    announceRide();
}

void ArenaLift::onArrivedAtEndPos()
{
    SetNewPositions(UpgradeRoomPosition->Position(), UpPosition->Position()); // never back to the start area
    fetchPlayersLeftBehind();
}

void ArenaLift::fetchPlayersLeftBehind() const
{
    // The room below is switched off now, and with it the animations that put players down.
    for (UpgradeStation* station : UpgradeManager::Instance()->CoopUpgradeStations)
        if (station)
            station->ServerLetGo();
    // With the spawn point at a height of 20, players below 18.5 are fetched. Those within the
    // lift's outline are only raised and keep their X and Z. The others are moved to the spawn
    // point itself.
    constexpr float tooLow = 1.5f;
    const Vector3 aboard = PlayerSpawnPoint->Position();
    for (FirstPersonMover* player : CharacterTracker::Instance()->GetAllPlayers())
        if (const Vector3 at = player->Position(); at.Y < aboard.Y - tooLow)
            player->Self().SetPosition(IsPositionInsideElevatorXZ(at, 0) ? Vector3(at.X, aboard.Y, at.Z) : aboard);
}

void ArenaLift::onArrivedAtStartOrEnd()
{
    GameFlowManager::Instance()->OnLiftArrived();
    DispatchEvent(GlobalEvents::ArenaLiftArrived);
    if (isBoundForArena())
        DispatchEvent(GlobalEvents::ArenaLiftArrivedAtArena);
    if (hasClientsToTell())
    {
        auto arrived = ArenaLiftArrivedEvent::Create(GlobalTargets::AllClients);
        arrived->ArrivedAtArena = isBoundForArena();
        arrived->Send();
    }
}

// --- On every peer ---

void ArenaLift::FollowServerRide(bool targetIsArena)
{
    _targetPosition = targetIsArena ? ArenaLiftPosition::Arena : ArenaLiftPosition::UpgradeRoom;
    announceRide();
    // The garbage goes halfway through the ride up, for example after 4 of 8 seconds, unless the
    // player has died.
    if (GarbageManager* garbage = GarbageManager::Instance();
        targetIsArena && TheSession().IsClient() && !GameFlowManager::Instance()->HasPlayerDied() && !IsDetached())
        DelegateScheduler::Instance()->Schedule(garbage, &GarbageManager::DestroyAllGarbage, GetTimeToTravel() * 0.5);
    onMovingStarted();
}

void ArenaLift::announceRide() const
{
    DispatchEvent(isBoundForArena() ? GlobalEvents::ArenaLiftStartedUp : GlobalEvents::ArenaLiftStartedDown);
    DispatchEvent(GlobalEvents::ArenaLiftStarted);
}

Vector3 ArenaLift::HoldPassenger(const Vector3& place, const Vector3& way) const
{
    // On the way up, the walls decide whether the lift is closed, and accompanyRide removes them
    // after three quarters of the ride. On the way down, it is closed for places less than 8 below
    // the top.
    constexpr float tooDeepToJumpOut = 8, room = 1, speedInwards = 4;
    const bool isClosed =
        isBoundForArena() ? WallColliders->IsActive() : place.Y > UpPosition->Position().Y - tooDeepToJumpOut;
    const bool isAboard = IsPositionInsideElevatorXZ(place, 0) && place.Y > Position().Y - 1;
    if (!isClosed || !isAboard || !IsMoving())
        return way;
    const Vector3 offset = (place - Position()).Flat(), target = offset + way.Flat();
    const float inwards = speedInwards * Time().Step;
    // The limit is 1 inside the edge. Passengers farther out get their own distance minus a small
    // step instead, so they are drawn in gradually. With an edge at 5 and a step of 0.02 seconds,
    // someone standing at 4.8 has the limit 4.72 and is moved by -0.08. Someone at 3.9 who wants
    // to move by 0.3 is stopped at 4 and gets 0.1.
    const Vector3 farthest = Max(Max(offset, -offset) - Vector3(inwards, 0, inwards),
                                 {RestrictPlayerToLocalPosX - room, 0, RestrictPlayerToLocalPosZ - room});
    return way + Max(-farthest, Min(target, farthest)) - target;
}

void ArenaLift::onMovingStarted()
{
    // This is false on a client, so the call from FollowServerRide sends nothing.
    if (hasClientsToTell())
    {
        auto started = ArenaLiftStartedEvent::Create(GlobalTargets::AllClients);
        started->TargetIsArena = isBoundForArena();
        started->Send();
    }
    // If the routine of the last ride were still running, two of them would switch the walls and
    // play sounds.
    _ride.Stop();
    stopHum();
    _ride = Start(accompanyRide(GetTimeToTravel()));
}

Routine ArenaLift::accompanyRide(float seconds)
{
    constexpr float brakingTime = 0.3f;
    const double start = Time().Now;
    // Each wait is measured from the start of the ride, so delays do not add up. In a ride of 10
    // seconds, the halfway event comes at 5, the walls go at 7.5 and the arrival sound plays at
    // 9.7.
    const auto until = [start](double time) { return Seconds(start + time - Time().Now); };
    const AudioLibrary& sounds = *AudioLibrary::Instance();
    WallColliders->SetActive(isBoundForArena());
    AudioManager::Instance()->PlayClipAtTransform(sounds.LiftStarted, Self());
    // The field is cleared when the sound is done, so that stopHum does not stop a source that has
    // already finished.
    if ((_liftHumAudio = AudioManager::Instance()->PlayClipAtTransform(sounds.LiftTravel, Self(), 0, true)))
        _liftHumAudio->SetDoneCallback(Callback<>(*this, [this] { _liftHumAudio = nullptr; }));

    co_await until(seconds * 0.5);
    DispatchEvent(GlobalEvents::ArenaLiftPassedHalfwayPoint);
    co_await until(seconds * 0.75);
    WallColliders->SetActive(false);
    co_await until(seconds - brakingTime);
    AudioManager::Instance()->PlayClipGlobal(sounds.LiftArrived);
    stopHum();
}

void ArenaLift::stopHum()
{
    if (WorldAudioSource* hum = std::exchange(_liftHumAudio, nullptr))
        hum->StopPlaying();
}

bool ArenaLift::IsPositionInsideElevatorXZ(const Vector3& position, float padding) const
{
    // The offset is taken along the world's axes. With an edge at 5 and a padding of 1, an offset
    // of 5.9 is inside and 6 is not.
    const Vector3 offset = position - Position();
    return std::abs(offset.X) < RestrictPlayerToLocalPosX + padding &&
           std::abs(offset.Z) < RestrictPlayerToLocalPosZ + padding;
}

bool ArenaLift::IsMainPlayerTransformInsideElevatorXZ(float padding) const
{
    const FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot();
    return player && IsPositionInsideElevatorXZ(player->Position(), padding);
}

bool ArenaLift::IsAnyoneInTheLift() const
{
    return std::ranges::any_of(CharacterTracker::Instance()->GetAllPlayers(), [this](const FirstPersonMover* player)
                               { return IsPositionInsideElevatorXZ(player->Position(), 0); });
}

bool ArenaLift::AreAllPlayersInTheLift(float padding) const
{
    const std::vector<FirstPersonMover*> players = CharacterTracker::Instance()->GetAllPlayers();
    // all_of is true for an empty list, so the case without players needs its own test.
    return !players.empty() && std::ranges::all_of(players, [&](const FirstPersonMover* player)
                                                   { return IsPositionInsideElevatorXZ(player->Position(), padding); });
}

} // namespace tarnwick
