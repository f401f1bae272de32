#include "level/hazards/HazardTypes.h"
#include "level/hazards/AutomatedLaserTrigger.h"
#include "level/hazards/ConveyorBelt.h"
#include "level/hazards/FloorSpike.h"
#include "level/hazards/FloorSpikeManager.h"
#include "level/hazards/JumpPad.h"
#include "level/hazards/LavaFloor.h"
#include "level/hazards/Magnet.h"
#include "level/hazards/MovingPlatform.h"
#include "level/hazards/MovingPlatformStateHolder.h"
#include "level/hazards/PlatformCarriers.h"
#include "level/hazards/SawBlade.h"
#include "level/hazards/fire/FireTrap.h"
#include "level/hazards/fire/SetFireOnTrigger.h"
#include "level/hazards/spikes/FloorSpikePanel.h"
#include "level/hazards/spikes/FloorSpikePlane.h"
#include "level/props/DecorativeProps.h"
#include "level/props/LevelEditorDestructibleBlock.h"
#include "level/props/LevelGravity.h"
#include "level/props/Pushers.h"

namespace tarnwick
{

void AddHazardTypes(Types& types)
{
    types.Add<MovingPlatform, MovingPlatformStateHolder, MovingPlatformCharacterPusher, PlatformMoveArea>();
    types.Add<SawBlade, SawBladeSpawner, Magnet, MagnetSpawner>();
    types.Add<FloorSpikeManager, FloorSpike, FloorSpikePanel, SpikeTrapSpawner, FloorSpikeArea, FloorSpikePlane>();
    types.Add<FireTrap, FireTrapSpawner, LavaFloor, SetFireOnTrigger>();
    types.Add<JumpPad, JumpPadReference, JumpPadSpawner, JumpPadTestBall, ConveyorBelt, ConveyorMoveArea,
              AutomatedLaserTrigger>();
    types.Add<LevelEditorDestructibleBlock, RepulseRigidBodyOnTrigger, WorldImpactCharacterPusher, DisposalArea,
              ShredderBlade>();
    types.Add<SpacewalkActivator, SetGarbageGravity, SetRobotWeight>();
    types.Add<LevelEditorWeldingArmRotator, LevelEditorRandomizeCharacterColor>();
}

} // namespace tarnwick
