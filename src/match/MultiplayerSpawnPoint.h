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

/// A spawn station of a match. The player's robot waits in it, out of sight, while the player chooses upgrades. Then
/// the robot is assembled in front of everyone. Until the player has left the station, a sphere keeps the other teams
/// away. Only the server writes its state: which team it serves, and whether its screen is open and its sphere active.
class MultiplayerSpawnPoint : public EntityEventListener<MultiplayerSpawnSpoint>
{
public:
    /// Where the robot stands in the station.
    Ref<Object> SpawnLocation;
    /// The animator has the states "Idle", "Open", "Close", "Constructing" and "Hide".
    Ref<Animator> ScreenAnimator;
    Ref<tarnwick::AntiSpawnCampSphere> AntiSpawnSphere;
    Ref<Object> AntiCampingRepulseVFXTemplate;
    /// Seconds that the sphere stays active after the player has left.
    int WaitBeforeDisablingSpawnCampSphere = 0;
    /// From a template. Each robot wears a copy while it is being assembled.
    Ref<tarnwick::ConstructionProps> ConstructionProps;
    /// Minimum seconds between two repulsion effects.
    float TimeBetweenVFXEvents = 2;

    static void Describe(TypeOf<MultiplayerSpawnPoint>& type);

    /// Returns the enabled stations, in the order in which they were enabled.
    static const std::vector<MultiplayerSpawnPoint*>& multiplayerSpawnPoints();

    // For the server.
    /// Reserves the station for this team until its sphere is switched off.
    void SetCurrentlySpawningTeamIndex(int teamIndex);
    bool IsCurrentlySpawningTeamIndex(int teamIndex) const;
    /// True if the station is free and serves this team.
    bool CanSpawnPlayerWithTeam(int teamIndex) const;
    /// True for robots of the team that is being spawned. Always false for robots without a player.
    bool ShouldBeImmuneToSpawnCampShield(const Character& character) const;
    void WaitThenDisableAntiSpawnCampSphere();
    /// Also frees the station.
    void DisableSpawnCampSphereServer();
    void CloseScreenDueToDisconnectServer();
    /// Shows to all peers how the sphere repelled something, unless it has only just done so.
    void CreateVFXEvent(const Vector3& position, const Vector3& repulseDirection);

    // For every peer.
    /// After a few seconds, the player can control the robot. Does nothing if the robot is gone by then.
    void PlayConstructionSequenceForPlayer(FirstPersonMover& player);
    /// Shows the robot complete and armed immediately.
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
    /// Counts the players that the station has served.
    int _spawn = 0;
    std::optional<double> _timeOfLastVFXEvent;
};

/// On the station's model, for its animation clips.
class MultiplayerSpawnPointAnimator : public Component
{
public:
    static void Describe(TypeOf<MultiplayerSpawnPointAnimator>& type);
    void HideModel() { Self().SetActive(false); }
};

} // namespace tarnwick
