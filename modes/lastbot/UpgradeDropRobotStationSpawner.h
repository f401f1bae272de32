#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class UpgradeDropRobotStation;

/// Where stations with upgrades may fall.
class UpgradeDropRobotStationSpawner : public Component
{
public:
    /// Stands there while the level is edited.
    Ref<Object> PreviewRoot;

    static void Describe(TypeOf<UpgradeDropRobotStationSpawner>& type);

    // On the server.
    void SetClaimedByUpgradeStation(UpgradeDropRobotStation* upgradeStation);
    /// How many stations have come here.
    int GetClaimCount() const { return _claimCount; }
    /// A station that is gone claims nothing.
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
