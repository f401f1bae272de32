#include "robot/character/RobotCharacterTypes.h"
#include "ai/EscortSlotTracker.h"
#include "engine/world/App.h"
#include "robot/character/CameraShaker.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/MovingGrounds.h"
#include "robot/character/PlayerCameraManager.h"
#include "robot/character/PlayerCameraMover.h"
#include "robot/character/PlayerInputController.h"
#include "robot/character/PlayerInputReader.h"
#include "robot/character/RobotPosture.h"
#include "robot/character/TemporaryPlayerCamera.h"
#include "upgrades/EnergySource.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

void AddRobotCharacter(App& app)
{
    app.Types.Add<FirstPersonMover, EscortSlotTracker>();
    app.Types.Add<CameraShaker, PlayerCameraManager, PlayerCameraMover, PlayerInputController, TemporaryPlayerCamera>();
    app.Types.Add<EnergySource>();
    app.Types.Add<PreconfiguredUpgradeCollection>();
    app.Add<PlayerInputReader>();
    app.Add<RobotPosture>();
    app.Add<MovingGrounds>();
}

} // namespace tarnwick
