#pragma once

#include "ai/EnemyType.h"
#include "core/foundation/Singleton.h"
#include "engine/session/Event.h"
#include "engine/session/GlobalListener.h"
#include "net/schema/PlayerEvents.h"
#include "net/schema/UpgradeType.h"

namespace tarnwick
{

class Connection;

/// Switches and commands for developers. On a server, it also carries out the commands of administrators.
class DebugManager : public Singleton<DebugManager, GlobalListener>, public Listener<BattleRoyaleAdminCommandEvent>
{
public:
    /// Shows where body parts are connected.
    bool ShowBodyPartSeams = false;
    /// Hides the energy bar.
    bool HideUI = false;
    bool DisableRotationSmoothing = false;

    static void Describe(TypeOf<DebugManager>& type);

    void KillPlayer();
    void KillClosestEnemy();
    void KillAllEnemies();
    void MakeOneEnemyBeOnPlayerTeam();
    void CreateClone();
    void MakePlayInvulnerable();
    /// Also adds upgrades that the tree does not offer.
    void DebugAddUpgrade(UpgradeType upgradeType, int level);
    void RemoveAllSectionsAndMoveGroups();

    /// Spawns the enemy in front of that player's robot. Works only on a server with clients.
    void SpawnEnemyFromAdminCommand(EnemyType enemyType, const std::string& requestedByPlayfabID);

    // From here on, lines that the server logs for debugging are sent to all clients.
    void EnableServerLogging();
    bool IsServerLoggingEnabled() const { return _isServerLoggingEnabled; }
    void TryLogServerDebugMessage(const std::string& message);
    /// Sends at most one message per second.
    void TryLogServerDebugMessageThrottled(const std::string& message);

    /// Sets the test for whose commands a server obeys. Until it is set, the server obeys nobody. No command can stop
    /// the server.
    void SetAdministratorTest(std::function<bool(const Connection&)> test) { _isAdministrator = std::move(test); }
    void OnEvent(BattleRoyaleAdminCommandEvent& event) override;

private:
    std::function<bool(const Connection&)> _isAdministrator;
    bool _isServerLoggingEnabled = false;
    int _lastThrottledServerDebugMessageSeconds = 0;
};

/// Marks positions in the world.
class DebugSphereManager : public Singleton<DebugSphereManager>
{
public:
    Ref<Object> DebugSphereTemplate;

    static void Describe(TypeOf<DebugSphereManager>& type);

    void SpawnDebugSphere(const Vector3& worldPosition);
};

} // namespace tarnwick
