#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class AIController;
class Character;
class ITriggerActivationReceiver;
class LevelEditorBaseTrigger;
class SpawnPoint;
struct ToggleListOption;

/// Wakes the enemies of a level, when the fight begins or when a trigger zone fires, and knows whom each is after. It
/// also hands whatever else waits for a zone to that zone. Robots without an AIController are passed over, and so are
/// ids that no zone has; ids are compared exactly.
class AIManager : public Singleton<AIManager>
{
public:
    /// Seconds after which it counts anew who is after whom.
    float AITargetCountRefreshInterval = 0;

    static void Describe(TypeOf<AIManager>& type);

    // Waking.
    /// It sleeps until the fight begins, or until the spawn point's zone fires.
    void OnEnemySpawnedFromSpawnPoint(Object& spawnedEnemy, const SpawnPoint& spawnPoint);
    /// It is awake at once or sleeps until the fight begins, as the game mode wants it.
    void OnEnemySpawnedWhileCombatActive(Object& spawnedEnemy);
    /// The fight begins. Those that wait for a zone sleep on.
    void ActivateEnemyAI();
    /// All enemies sleep until it begins again.
    void DeactivateEnemyAI();
    void OnAIControllerDestroyed(AIController& aIController);

    // Zones. These search the whole scene.
    /// Inactive ones too.
    static std::vector<LevelEditorBaseTrigger*> GetAllTriggers();
    /// Any of these zones wakes the robot and its rider.
    void SetUpTriggerZones(Object& spawnedEnemy, const std::vector<std::string>& triggerZoneIDs);
    void AddReceiverToTriggerZones(ITriggerActivationReceiver& activationReceiver,
                                   const std::vector<std::string>& triggerZoneIDs);
    /// All zones for the editor to choose from, in the order of their names.
    std::vector<ToggleListOption>
    GetEnableAIZoneIDOptions(const std::optional<std::string>& zoneIDToExclude = {}) const;

    // Who is after whom. Null is nobody.
    void OnStartedToTargetCharacter(Character* character);
    void OnStoppedTargetingCharacter(Character* character);
    int GetNumEnemiesTargetingCharacter(const Character& character) const;

    // Where all robots of the player's team go in place of fighting, until it is cleared.
    void SetPlayerTeamOverrideMoveTarget(Object* target);
    void ClearPlayerTeamOverrideMoveTarget() { _playerTeamMoveTarget = nullptr; }
    bool HasPlayerTeamOverrideMoveTarget() const { return _playerTeamMoveTarget; }
    Object* GetPlayerTeamOverrideMoveTarget() const { return _playerTeamMoveTarget; }

    void OnFrame() override;

private:
    void sleepUntilGameStart(AIController& controller);

    std::vector<Ref<AIController>> _aiControllersToActivateOnGameStart;
    /// By the serial number of the character.
    std::unordered_map<uint64_t, int> _aiEnemyTargetCounts;
    double _nextTargetCountRefresh = 0;
    Ref<Object> _playerTeamMoveTarget;
};

} // namespace tarnwick
