/*
 * Hands the component types of space combat to the type registry that the caller passes in, and
 * keeps no state of its own. The first group holds the ships with their shields, markers and
 * repair robots, the second the camera and flight effects, and the third the AI controller with
 * its behaviours.
 */
#include "story/space/ShipTypes.h"
#include "engine/describe/Types.h"
#include "story/space/BattleCruiserCharacterModel.h"
#include "story/space/BattleCruiserController.h"
#include "story/space/BattleCruiserCutsceneAnimationController.h"
#include "story/space/BattleCruiserLocationUIMarker.h"
#include "story/space/BattleCruiserShieldUI.h"
#include "story/space/BattleCruiserShields.h"
#include "story/space/GlobalBattleCruiserParticleSystem.h"
#include "story/space/ShipCamera.h"
#include "story/space/SpaceRepairRobot.h"
#include "story/space/ai/BattleCruiserAIController.h"
#include "story/space/ai/BattleCruiserBehaviours.h"

namespace tarnwick
{

// The classes are template arguments, not strings, so renaming or removing one of them stops the
// build here.
void AddShipTypes(Types& types)
{
    types.Add<BattleCruiserController, BattleCruiserCharacterModel, BattleCruiserShields, SpaceRepairRobot,
              BattleCruiserShieldUI, BattleCruiserLocationUIMarker, GlobalBattleCruiserParticleSystem,
              OverrideBattlecruiserShieldPower, BattleCruiserCutsceneAnimationController>();
    types.Add<ShipCamera, SpaceDust, HorizonKeeper>();
    types.Add<BattleCruiserAIController, BoostTowardsPlayerBehaviour, RamBattleCruiserBehaviour,
              DashAwayFromPlayerBattleCruiserBehaviour, EvasiveManeuversBattleCruiserBehaviour,
              RollAndStrafeRandomlyBattleCruiserBehaviour, EscortAllyBattleCruiserBehaviour,
              CommentOnPlayerShieldLossBehaviour>();
}

} // namespace tarnwick
