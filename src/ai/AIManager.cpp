#include "ai/AIManager.h"
#include "ai/AIController.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/TransformUtils.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/SpawnPoint.h"
#include "level/objects/InspectorInterfaces.h"
#include "level/triggers/EnableAITrigger.h"
#include "robot/character/FirstPersonMover.h"
#include <set>

namespace tarnwick
{

namespace
{
void leaveToZone(AIController& controller, LevelEditorBaseTrigger& zone)
{
    zone.AddControllerToActivate(controller);
    controller.SetWaitingOnTrigger(true);
}

/// All zones of the scene. When a level starts, dozens of objects look for theirs in the same frame, and searching the
/// whole scene takes a third of a millisecond. So the result is kept until the frame ends or the scene changes.
class KnownZones
{
public:
    const std::vector<Ref<LevelEditorBaseTrigger>>& Get()
    {
        const World& world = App::Current().World;
        const std::tuple now{Time().FrameCount, world.ObjectCount(), world.ComponentCount()};
        const auto isThere = [](const Ref<LevelEditorBaseTrigger>& zone) { return static_cast<bool>(zone); };
        if (std::exchange(_when, now) != now || !std::ranges::all_of(_zones, isThere))
        {
            const std::vector<LevelEditorBaseTrigger*> all = AIManager::GetAllTriggers();
            _zones.assign(all.begin(), all.end());
        }
        return _zones;
    }

private:
    std::tuple<int64_t, size_t, size_t> _when{-1, 0, 0};
    std::vector<Ref<LevelEditorBaseTrigger>> _zones;
};

/// Returns, for each id in order, every zone with that id.
std::vector<LevelEditorBaseTrigger*> zonesNamed(const std::vector<std::string>& zoneIDs)
{
    std::vector<LevelEditorBaseTrigger*> named;
    if (zoneIDs.empty())
        return named;
    const std::vector<Ref<LevelEditorBaseTrigger>>& all = App::Current().Kept<KnownZones>().Get();
    for (const std::string& id : zoneIDs)
        for (const Ref<LevelEditorBaseTrigger>& zone : all)
            if (zone->ZoneID == id)
                named.push_back(zone);
    return named;
}
} // namespace

void AIManager::Describe(TypeOf<AIManager>& type)
{
    type.Field("AITargetCountRefreshInterval", &AIManager::AITargetCountRefreshInterval);
}

// --- Waking ---

void AIManager::sleepUntilGameStart(AIController& controller)
{
    controller.SetEnabled(false);
    _aiControllersToActivateOnGameStart.emplace_back(controller);
}

void AIManager::OnEnemySpawnedFromSpawnPoint(Object& spawnedEnemy, const SpawnPoint& spawnPoint)
{
    AIController* controller = spawnedEnemy.Find<AIController>();
    if (!controller)
        return;
    sleepUntilGameStart(*controller);
    if (spawnPoint.ActivationTrigger)
        leaveToZone(*controller, *spawnPoint.ActivationTrigger->Find<EnableAITrigger>());
}

void AIManager::OnEnemySpawnedWhileCombatActive(Object& spawnedEnemy)
{
    AIController* controller = spawnedEnemy.Find<AIController>();
    if (!controller)
        return;
    controller->SetEnabled(false);
    if (GameModeManager::ShouldActivateAIOnGameStart())
        sleepUntilGameStart(*controller);
    if (GameModeManager::ShouldEnemiesSpawnActive())
        controller->SetEnabled(true);
}

void AIManager::ActivateEnemyAI()
{
    for (const Ref<AIController>& controller : std::exchange(_aiControllersToActivateOnGameStart, {}))
        if (controller && !controller->IsWaitingOnTrigger())
            controller->SetEnabled(true);
}

void AIManager::DeactivateEnemyAI()
{
    for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
        if (AIController* controller = enemy->Find<AIController>())
            sleepUntilGameStart(*controller);
}

void AIManager::OnAIControllerDestroyed(AIController& aIController)
{
    std::erase(_aiControllersToActivateOnGameStart, Ref<AIController>(aIController));
}

// --- Zones ---

std::vector<LevelEditorBaseTrigger*> AIManager::GetAllTriggers()
{
    return TransformUtils::FindObjectsOfTypeAll<LevelEditorBaseTrigger>();
}

void AIManager::SetUpTriggerZones(Object& spawnedEnemy, const std::vector<std::string>& triggerZoneIDs)
{
    AIController* controller = spawnedEnemy.Find<AIController>();
    if (!controller || triggerZoneIDs.empty() || triggerZoneIDs[0].empty())
        return;
    const FirstPersonMover* mount = spawnedEnemy.Find<FirstPersonMover>();
    AIController* rider =
        mount && mount->HasCharacterRiding() ? mount->GetCharacterRidingUs()->GetAIController() : nullptr;
    for (LevelEditorBaseTrigger* zone : zonesNamed(triggerZoneIDs))
    {
        leaveToZone(*controller, *zone);
        if (rider)
            leaveToZone(*rider, *zone);
    }
}

size_t AIManager::AddReceiverToTriggerZones(ITriggerActivationReceiver& activationReceiver,
                                            const std::vector<std::string>& triggerZoneIDs)
{
    std::set<std::string_view> known;
    for (LevelEditorBaseTrigger* zone : zonesNamed(triggerZoneIDs))
    {
        zone->AddTriggerReceiverToActivate(activationReceiver);
        known.insert(zone->ZoneID);
    }
    return static_cast<size_t>(
        std::ranges::count_if(triggerZoneIDs, [&](const std::string& id) { return known.contains(id); }));
}

std::vector<ToggleListOption>
AIManager::GetEnableAIZoneIDOptions(const std::optional<std::string>& zoneIDToExclude) const
{
    std::vector<ToggleListOption> options;
    for (const LevelEditorBaseTrigger* zone : GetAllTriggers())
        if (zone->ZoneID != zoneIDToExclude)
        {
            ToggleListOption& option = options.emplace_back();
            option.DisplayName = zone->DisplayName;
            option.Value = zone->ZoneID;
        }
    std::ranges::stable_sort(options, {}, &ToggleListOption::DisplayName);
    return options;
}

// --- Who targets whom ---

void AIManager::OnStartedToTargetCharacter(Character* character)
{
    if (character)
        ++_aiEnemyTargetCounts[character->Serial()];
}

void AIManager::OnStoppedTargetingCharacter(Character* character)
{
    if (!character)
        return;
    if (const auto count = _aiEnemyTargetCounts.find(character->Serial()); count != _aiEnemyTargetCounts.end())
        --count->second;
}

int AIManager::GetNumEnemiesTargetingCharacter(const Character& character) const
{
    const auto count = _aiEnemyTargetCounts.find(character.Serial());
    return count == _aiEnemyTargetCounts.end() ? 0 : count->second;
}

void AIManager::OnFrame()
{
    if (Time().Now <= _nextTargetCountRefresh || !GameFlowManager::Instance()->HasRoundStarted())
        return;
    // Robots that were destroyed while alive never reported that they had stopped targeting.
    _aiEnemyTargetCounts.clear();
    for (const Character* character : CharacterTracker::Instance()->GetAllLivingCharacters())
        if (const AIController* controller = character->Find<AIController>())
            OnStartedToTargetCharacter(controller->GetTargetOpponentCharacter());
    _nextTargetCountRefresh = Time().Now + AITargetCountRefreshInterval;
}

void AIManager::SetPlayerTeamOverrideMoveTarget(Object* target)
{
    _playerTeamMoveTarget = target;
    DispatchEvent(GlobalEvents::PlayerTeamOverrideMoveTargetSet);
}

} // namespace tarnwick
