/*
 * Registers the component classes of robot bodies in one call, so that the caller needs none of
 * their headers.
 */
#include "robot/body/RobotBodyTypes.h"
#include "robot/body/AdaptivePerformanceManager.h"
#include "robot/body/CharacterModelRepairer.h"
#include "robot/body/DamageSerializationManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/body/MindSpaceBodyPart.h"
#include "robot/body/OverrideBodyPartMaterials.h"
#include "robot/body/ReplaceVoxelColorOnDeath.h"
#include "robot/body/SeveredVolumeGenerator.h"

namespace tarnwick
{

void AddRobotBodyTypes(Types& types)
{
    // SeveredBodyPart has no include of its own here; its definition comes with
    // SeveredVolumeGenerator.h.
    types.Add<CharacterModelRepairer, AdaptivePerformanceManager, DamageSerializationManager, MechBodyPart,
              MindSpaceBodyPart, OverrideBodyPartMaterials, ReplaceVoxelColorOnDeath, SeveredBodyPart,
              SeveredVolumeGenerator>();
}

} // namespace tarnwick
