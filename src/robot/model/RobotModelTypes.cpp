#include "robot/model/RobotModelTypes.h"
#include "robot/model/AnalysisBotCharacterModel.h"
#include "robot/model/CharacterAnimationManager.h"
#include "robot/model/DanglingAppendage.h"
#include "robot/model/FourLeggedBalancer.h"
#include "robot/model/HindLegs.h"
#include "robot/model/LegGroundPointTracker.h"
#include "robot/model/MechLegsAnimator.h"
#include "robot/model/RaptorCharacterModel.h"
#include "robot/model/ShowIfBodyPartDamaged.h"
#include "robot/model/UpperBodyAnimator.h"

namespace tarnwick
{

void AddRobotModelTypes(Types& types)
{
    types.Add<CharacterModel, RaptorCharacterModel, AnalysisBotCharacterModel, MechLegsAnimator, UpperBodyAnimator,
              CharacterAnimationManager, LegGroundPointTracker, DanglingAppendage, FourLeggedBalancer, HindLegs,
              ShowIfBodyPartDamaged>();
}

} // namespace tarnwick
