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

/// Switches and commands for developers, and a server's answer to the commands of administrators.
class DebugManager : public Singleton<DebugManager, GlobalListener>, public Listener<BattleRoyaleAdminCommandEvent>
{
public:
    /// Body parts show where they hang together.
    bool ShowBodyPartSeams = false;
    /// No energy bar.
    bool HideUI = false;
    bool DisableRotationSmoothing = false;

    static void Describe(TypeOf<DebugManager>& type);

    void KillPlayer();
    void KillClosestEnemy();
    void KillAllEnemies();
    void MakeOneEnemyBeOnPlayerTeam();
    void CreateClone();
    void MakePlayInvulnerable();
    /// Also one that the tree does not offer.
    void DebugAddUpgrade(UpgradeType upgradeType, int level);
    void RemoveAllSectionsAndMoveGroups();

    /// On a server with clients only: in front of that player's robot.
    void SpawnEnemyFromAdminCommand(EnemyType enemyType, const std::string& requestedByPlayfabID);

    // Lines of a server's log that all clients hear, once that is switched on.
    void EnableServerLogging();
    bool IsServerLoggingEnabled() const { return _isServerLoggingEnabled; }
    void TryLogServerDebugMessage(const std::string& message);
    /// One a second at the most.
    void TryLogServerDebugMessageThrottled(const std::string& message);

    /// Whose commands a server obeys: nobody's until this is set. No command stops the server.
    void SetAdministratorTest(std::function<bool(const Connection&)> test) { _isAdministrator = std::move(test); }
    void OnEvent(BattleRoyaleAdminCommandEvent& event) override;

private:
    std::function<bool(const Connection&)> _isAdministrator;
    bool _isServerLoggingEnabled = false;
    int _lastThrottledServerDebugMessageSeconds = 0;
};

/// Marks places in the world.
class DebugSphereManager : public Singleton<DebugSphereManager>
{
public:
    Ref<Object> DebugSphereTemplate;

    static void Describe(TypeOf<DebugSphereManager>& type);

    void SpawnDebugSphere(const Vector3& worldPosition);
};

} // namespace tarnwick
