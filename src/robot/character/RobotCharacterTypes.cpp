#include "robot/character/RobotCharacterTypes.h"
#include "engine/world/App.h"
#include "level/hazards/MovingPlatforms.h"
#include "robot/character/AnalysisBotCharacter.h"
#include "robot/character/CameraShaker.h"
#include "robot/character/ConsciousnessTransferTriggerActivator.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/PlayerCameraManager.h"
#include "robot/character/PlayerCameraMover.h"
#include "robot/character/PlayerInputController.h"
#include "robot/character/PlayerInputReader.h"
#include "robot/character/RidableCharacter.h"
#include "robot/character/RidingManager.h"
#include "robot/character/RobotPosture.h"
#include "robot/character/TemporaryPlayerCamera.h"
#include "robot/walkers/MortarWalker.h"
#include "robot/walkers/SpiderBodyBalancer.h"
#include "robot/walkers/SpiderLegIKController.h"
#include "robot/walkers/SummonWalker.h"

namespace tarnwick
{

void AddRobotCharacter(App& app)
{
    app.Types.Add<FirstPersonMover, AnalysisBotCharacter, RidableCharacter, RidingManager,
                  ConsciousnessTransferTriggerActivator>();
    app.Types.Add<MortarWalker, SummonWalker, SpiderBodyBalancer, SpiderLegIKController>();
    app.Types.Add<CameraShaker, PlayerCameraManager, PlayerCameraMover, PlayerInputController, TemporaryPlayerCamera>();
    app.Add<PlayerInputReader>();
    app.Add<RobotPosture>();
    app.Add<MovingPlatforms>();
}

} // namespace tarnwick
