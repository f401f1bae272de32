#pragma once
#include "core/input/TweenHash.h"
#include "flow/ArenaLiftManager.h"
#include "level/hazards/MovingPlatform.h"

namespace tarnwick
{

class Collider;
class WorldAudioSource;

/// The platform that carries the players up into the arena, from the start area or the upgrade room, and back down to
/// the upgrade room. On a client, the functions that place or move it do nothing.
class ArenaLift : public MovingPlatform
{
public:
    Ref<Object> UpPosition, UpgradeRoomPosition, StartPosition;
    TweenHash MoveUpHash, MoveUpFromStartHash, MoveDownHash;
    float ArenaSunShadowStrength = 1, UndergroundSunShadowStrength = 0;
    /// Keep the players inside on the way up.
    Ref<Object> WallColliders;
    Ref<Collider> LiftFloorCollider;
    /// Where a player is placed if the lift has left without them.
    Ref<Object> PlayerSpawnPoint;
    /// Distances from the centre of the lift to its edges, within which a player counts as inside. A ride begins by
    /// moving players at the edges inwards.
    float RestrictPlayerToLocalPosX = 0, RestrictPlayerToLocalPosZ = 0;
    float LiftFloorLocalY = 0;

    static void Describe(TypeOf<ArenaLift>& type);

    void SetToStartArea() { place(ArenaLiftPosition::StartArea); }
    void SetToUpgradeRoom() { place(ArenaLiftPosition::UpgradeRoom); }
    void SetToArena();
    void GoToArena();
    void GoToUpgradeRoom();
    ArenaLiftPosition GetTargetPosition() const { return _targetPosition; }
    /// Called on a client when the server's lift has started to move.
    void FollowServerRide(bool targetIsArena);

    // At any height.
    bool IsPositionInsideElevatorXZ(const Vector3& position, float padding) const;
    bool IsMainPlayerTransformInsideElevatorXZ(float padding) const;
    bool IsAnyoneInTheLift() const;
    /// False if there are no players.
    bool AreAllPlayersInTheLift(float padding = 0) const;

    /// Returns how far a player at `place` can really move who wants to move by `way`. Whoever is on the platform as it
    /// leaves goes along, even if they jump or dash. The platform fills its shaft, so passengers at the rim are moved
    /// inwards. Otherwise, the floor around it would hold them back.
    Vector3 HoldPassenger(const Vector3& place, const Vector3& way) const;

    int GetUniqueIndex() const override { return -500; }

protected:
    void onArrivedAtEndPos() override;
    void onArrivedAtStartOrEnd() override;
    void onMovingStarted() override;

private:
    bool isBoundForArena() const { return _targetPosition == ArenaLiftPosition::Arena; }
    float shadowStrength() const { return isBoundForArena() ? ArenaSunShadowStrength : UndergroundSunShadowStrength; }
    void place(ArenaLiftPosition position);
    void ride(ArenaLiftPosition target, const TweenHash& move);
    void announceRide() const;
    Routine accompanyRide(float seconds);
    void stopHum();
    void fetchPlayersLeftBehind() const;

    ArenaLiftPosition _targetPosition = ArenaLiftPosition::StartArea;
    Running _ride;
    Ref<WorldAudioSource> _liftHumAudio;
};

} // namespace tarnwick
