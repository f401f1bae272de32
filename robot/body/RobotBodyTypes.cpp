#include "robot/body/RobotBodyTypes.h"
#include "robot/body/AdaptivePerformanceManager.h"
#include "robot/body/DamageSerializationManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/body/SeveredVolumeGenerator.h"

namespace tarnwick
{

void AddRobotBodyTypes(Types& types)
{
    types.Add<AdaptivePerformanceManager, DamageSerializationManager, MechBodyPart, SeveredBodyPart,
              SeveredVolumeGenerator>();
}

} // namespace tarnwick
