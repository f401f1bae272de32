#pragma once
#include "level/objects/InspectorInterfaces.h"
#include "level/triggers/ITriggerActivationReceiver.h"

namespace tarnwick
{

/// What receivers share that name their zones in a text of ids with commas, which the editor shows as toggles.
class ZoneReceiver : public ITriggerActivationReceiver, public IStringToggleList
{
public:
    /// Every zone of the level.
    std::vector<ToggleListOption> GetOptions(const std::string& fieldName) override;
    bool HasOptions(const std::string&) override { return true; }

protected:
    /// For a zone that listens to others: it does not listen to itself.
    static std::vector<ToggleListOption> allZonesBut(const std::string& zoneID);
    void bindToZones(const std::string& zoneIDs);
    /// Nothing is bound in the editor.
    void bindToZonesInPlay(const std::string& zoneIDs);
    static bool listsZone(const std::string& zoneIDs, const std::string& zoneID);
};

} // namespace tarnwick
