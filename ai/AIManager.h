#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "level/objects/InspectorInterfaces.h"
#include "level/triggers/LevelEditorBaseTrigger.h"

namespace tarnwick
{

class Character;

/// Wakes the enemies of a level, and knows whom each is after.
class AIManager : public Singleton<AIManager>
{
public:
    void AddReceiverToTriggerZones(ITriggerActivationReceiver& receiver, const std::vector<std::string>& zoneIDs)
    {
        for (const std::string& id : zoneIDs)
            for (LevelEditorBaseTrigger* zone : App::Current().World.All<LevelEditorBaseTrigger>(Look::Everywhere))
                if (zone->ZoneID == id)
                    zone->AddTriggerReceiverToActivate(receiver);
    }
    std::vector<ToggleListOption> GetEnableAIZoneIDOptions() const
    {
        NotYet();
        return {};
    }
    void ClearPlayerTeamOverrideMoveTarget() { NotYet(); }
    int GetNumEnemiesTargetingCharacter(const Character&) const
    {
        NotYet();
        return 0;
    }
};

} // namespace tarnwick
