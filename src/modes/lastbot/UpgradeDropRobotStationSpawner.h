#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class UpgradeDropRobotStation;

/// A place where stations with upgrades can land.
class UpgradeDropRobotStationSpawner : public Component
{
public:
    /// Only visible in the level editor.
    Ref<Object> PreviewRoot;

    static void Describe(TypeOf<UpgradeDropRobotStationSpawner>& type);

    // On the server.
    void SetClaimedByUpgradeStation(UpgradeDropRobotStation* upgradeStation);
    /// The number of stations that have landed here so far.
    int GetClaimCount() const { return _claimCount; }
    /// False if the station has been destroyed.
    bool IsClaimedByAnyRobotStation() const { return _claimedByRobotStation; }
    bool IsClaimedBy(const UpgradeDropRobotStation& upgradeStation) const;
    UpgradeDropRobotStation* GetClaimedByRobotStation() const { return _claimedByRobotStation; }

    void OnStarted() override;
    void OnFrame() override;

private:
    Ref<UpgradeDropRobotStation> _claimedByRobotStation;
    int _claimCount = 0;
};

} // namespace tarnwick
