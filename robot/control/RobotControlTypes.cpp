#include "robot/control/RobotControlTypes.h"
#include "engine/world/App.h"
#include "robot/control/FirstPersonMover.h"
#include "robot/control/PlayerInputController.h"
#include "robot/control/RobotPosture.h"
#include "upgrades/EnergySource.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

void AddRobotControl(App& app)
{
    app.Types.Add<FirstPersonMover>();
    app.Types.Add<PlayerInputController>();
    app.Types.Add<EnergySource>();
    app.Types.Add<PreconfiguredUpgradeCollection>();
    app.Add<RobotPosture>();
}

} // namespace tarnwick
