#pragma once
#include "level/objects/InspectorInterfaces.h"
#include "level/triggers/ITriggerActivationReceiver.h"

namespace tarnwick
{

/// Base of receivers that store their zones as a string of ids separated by commas. The editor shows the list as
/// toggles.
class ZoneReceiver : public ITriggerActivationReceiver, public IStringToggleList
{
public:
    /// Lists every zone of the level.
    std::vector<ToggleListOption> GetOptions(const std::string& fieldName) override;
    bool HasOptions(const std::string&) override { return true; }

protected:
    /// For zones that react to other zones. Excludes the zone itself.
    static std::vector<ToggleListOption> allZonesBut(const std::string& zoneID);
    /// Returns how many of the zones exist.
    size_t bindToZones(const std::string& zoneIDs);
    /// Does nothing in the editor.
    size_t bindToZonesInPlay(const std::string& zoneIDs);
    static bool listsZone(const std::string& zoneIDs, const std::string& zoneID);
};

} // namespace tarnwick
