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

/// Wakes the enemies of a level when the fight begins or when a trigger zone fires, and counts how many enemies target
/// each robot. Also registers other receivers with trigger zones. Ignores robots without an AIController, and ids that
/// do not belong to any zone. Ids must match exactly.
class AIManager : public Singleton<AIManager>
{
public:
    /// Seconds between two recounts of who targets whom.
    float AITargetCountRefreshInterval = 0;

    static void Describe(TypeOf<AIManager>& type);

    // Waking.
    /// The robot sleeps until the fight begins, or until the zone of the spawn point fires.
    void OnEnemySpawnedFromSpawnPoint(Object& spawnedEnemy, const SpawnPoint& spawnPoint);
    /// Depending on the game mode, the robot is awake immediately or sleeps until the fight begins.
    void OnEnemySpawnedWhileCombatActive(Object& spawnedEnemy);
    /// Called when the fight begins. Robots that wait for a zone stay asleep.
    void ActivateEnemyAI();
    /// Puts all enemies to sleep until the next fight begins.
    void DeactivateEnemyAI();
    void OnAIControllerDestroyed(AIController& aIController);

    // Zones. These search the whole scene.
    /// Includes inactive zones.
    static std::vector<LevelEditorBaseTrigger*> GetAllTriggers();
    /// Lets any of these zones wake the robot and its rider.
    void SetUpTriggerZones(Object& spawnedEnemy, const std::vector<std::string>& triggerZoneIDs);
    /// Returns how many of the ids belong to a zone. The others may be those of zones that the author has deleted.
    size_t AddReceiverToTriggerZones(ITriggerActivationReceiver& activationReceiver,
                                     const std::vector<std::string>& triggerZoneIDs);
    /// All zones that the editor offers, sorted by name.
    std::vector<ToggleListOption>
    GetEnableAIZoneIDOptions(const std::optional<std::string>& zoneIDToExclude = {}) const;

    // Who targets whom. Null means nobody.
    void OnStartedToTargetCharacter(Character* character);
    void OnStoppedTargetingCharacter(Character* character);
    int GetNumEnemiesTargetingCharacter(const Character& character) const;

    // A target that all robots of the player's team move to instead of fighting, until it is cleared.
    void SetPlayerTeamOverrideMoveTarget(Object* target);
    void ClearPlayerTeamOverrideMoveTarget() { _playerTeamMoveTarget = nullptr; }
    bool HasPlayerTeamOverrideMoveTarget() const { return _playerTeamMoveTarget; }
    Object* GetPlayerTeamOverrideMoveTarget() const { return _playerTeamMoveTarget; }

    void OnFrame() override;

private:
    void sleepUntilGameStart(AIController& controller);

    std::vector<Ref<AIController>> _aiControllersToActivateOnGameStart;
    /// Keyed by the serial number of the character.
    std::unordered_map<uint64_t, int> _aiEnemyTargetCounts;
    double _nextTargetCountRefresh = 0;
    Ref<Object> _playerTeamMoveTarget;
};

} // namespace tarnwick
