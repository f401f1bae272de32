#include "robot/control/RobotControlTypes.h"
#include "engine/world/App.h"
#include "robot/control/CameraShaker.h"
#include "robot/control/FirstPersonMover.h"
#include "robot/control/PlayerCameraManager.h"
#include "robot/control/PlayerCameraMover.h"
#include "robot/control/PlayerInputController.h"
#include "robot/control/PlayerInputReader.h"
#include "robot/control/RobotPosture.h"
#include "robot/control/TemporaryPlayerCamera.h"
#include "upgrades/EnergySource.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

void AddRobotControl(App& app)
{
    app.Types.Add<FirstPersonMover>();
    app.Types.Add<CameraShaker, PlayerCameraManager, PlayerCameraMover, PlayerInputController, TemporaryPlayerCamera>();
    app.Types.Add<EnergySource>();
    app.Types.Add<PreconfiguredUpgradeCollection>();
    app.Add<PlayerInputReader>();
    app.Add<RobotPosture>();
}

} // namespace tarnwick
