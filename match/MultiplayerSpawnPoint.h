#pragma once
#include "net/schema/EntityEventListener.h"
#include "net/schema/PlayerStates.h"

namespace tarnwick
{

class Animator;
class AntiSpawnCampSphere;
class Character;
class ConstructionProps;
class FirstPersonMover;

/// A station of a match. A player's robot waits in it, out of sight, while he chooses upgrades; then it is built before
/// everybody's eyes. Until he has left, a sphere keeps the other teams away.
///
/// Only the server writes its state: whom it serves, whether its screen is open and its sphere there.
class MultiplayerSpawnPoint : public EntityEventListener<MultiplayerSpawnSpoint>
{
public:
    /// Where a robot stands in it.
    Ref<Object> SpawnLocation;
    /// States "Idle", "Open", "Close", "Constructing" and "Hide".
    Ref<Animator> ScreenAnimator;
    Ref<tarnwick::AntiSpawnCampSphere> AntiSpawnSphere;
    Ref<Object> AntiCampingRepulseVFXTemplate;
    /// Seconds for which the sphere stays once the player has left.
    int WaitBeforeDisablingSpawnCampSphere = 0;
    /// Of a template. Each robot wears a copy while it is built.
    Ref<tarnwick::ConstructionProps> ConstructionProps;
    /// Seconds between two repulsions that are shown.
    float TimeBetweenVFXEvents = 2;

    static void Describe(TypeOf<MultiplayerSpawnPoint>& type);

    /// Those that are switched on, in the order in which they were.
    static const std::vector<MultiplayerSpawnPoint*>& multiplayerSpawnPoints();

    // On the server.
    /// From then on it belongs to that team, until its sphere is switched off.
    void SetCurrentlySpawningTeamIndex(int teamIndex);
    bool IsCurrentlySpawningTeamIndex(int teamIndex) const;
    /// It is free, and serves that team.
    bool CanSpawnPlayerWithTeam(int teamIndex) const;
    /// Robots of the team that is being spawned are; nobody else's, and none without a player.
    bool ShouldBeImmuneToSpawnCampShield(const Character& character) const;
    void WaitThenDisableAntiSpawnCampSphere();
    /// It is free again.
    void DisableSpawnCampSphereServer();
    void CloseScreenDueToDisconnectServer();
    /// Shows everybody how the sphere threw something back, unless it has just done so.
    void CreateVFXEvent(const Vector3& position, const Vector3& repulseDirection);

    // On every peer.
    /// In some seconds the robot is its player's. It does nothing for one that is gone by then.
    void PlayConstructionSequenceForPlayer(FirstPersonMover& player);
    /// The robot stands there whole and armed, all at once.
    static void ShowBuilt(FirstPersonMover& player);
    void WaitThenEnableRestorePlayer(FirstPersonMover& player, float timeToWaitBeforeSpawningPlayer);

    using EntityEventListener::OnEvent;
    void OnEvent(AntiSpawnCampRepulsionEvent& event) override;
    void OnEnabled() override;
    void OnDisabled() override;
    void Attached() override;

private:
    void onScreenChanged();
    void onSphereChanged();
    void onHiddenChanged();
    void onSectionChanged();
    void playOnScreen(const char* state);
    Routine construct(Ref<FirstPersonMover> player, float wait);

    int _serverCurrentlySpawningTeamIndex = -1;
    /// Counts whom it has served.
    int _spawn = 0;
    std::optional<double> _timeOfLastVFXEvent;
};

/// On the station's model, for its clips.
class MultiplayerSpawnPointAnimator : public Component
{
public:
    static void Describe(TypeOf<MultiplayerSpawnPointAnimator>& type);
    void HideModel() { Self().SetActive(false); }
};

} // namespace tarnwick
