#include "story/StoryTypes.h"
#include "story/CentauriStationCinematicManager.h"
#include "story/CentauriStationScene.h"
#include "story/CheckpointComputer.h"
#include "story/ConstructionProps.h"
#include "story/CutSceneManager.h"
#include "story/CutsceneMarker.h"
#include "story/DramaticPillar.h"
#include "story/ExplodingElevator.h"
#include "story/FleetOverseerJumpPoint.h"
#include "story/FleetOverseerTVSet.h"
#include "story/GhostWin1Cutscene.h"
#include "story/HideoutBuilding.h"
#include "story/MindTransferIntoClosestCharacter.h"
#include "story/OutsideArenaSpawnPoint.h"
#include "story/StoredHumansCounter.h"
#include "story/Story3_ConsiousnessTransferTutorial.h"
#include "story/Story3_EndCutscene.h"
#include "story/Story3_IntroCutScene.h"
#include "story/StoryCheckpoint.h"
#include "story/StoryModeMusicMonitor.h"
#include "story/WarCubeController.h"
#include "story/emperor/EmperorArrivalManager.h"
#include "story/emperor/EmperorFloatingHeadSpeechAnimator.h"
#include "story/emperor/EmperorHolder.h"
#include "story/emperor/EmperorMindSpaceHead.h"
#include "story/emperor/EmperorSectionAnimationCallbacks.h"
#include "story/garbage/AIGarbageRobotController.h"
#include "story/garbage/AIGarbageRobotEscapeController.h"
#include "story/garbage/GarbageBotEscapeScene.h"
#include "story/garbage/GarbageCleanArea.h"
#include "story/garbage/GarbageEscapeCutscene.h"
#include "story/garbage/GarbageForceField.h"
#include "story/garbage/GarbageManager.h"
#include "story/garbage/GarbagePusher.h"
#include "story/garbage/GarbageRobot.h"
#include "story/garbage/GarbageShute.h"
#include "story/garbage/GarbageSorter.h"
#include "story/garbage/GarbageTarget.h"
#include "story/garbage/GarbageWorldRoot.h"
#include "story/garbage/GhostFace.h"
#include "story/garbage/GhostLowerForcefieldCutscene.h"
#include "story/space/ShipTypes.h"
#include "story/space/SpaceTypes.h"
#include "story/triggers/MetagameLevelTrigger.h"
#include "story/triggers/StoryAnimationCalls.h"
#include "story/triggers/StorySpeechTrigger.h"

namespace tarnwick
{

void AddStoryTypes(Types& types)
{
    types.Add<CutsceneMarker>();
    types.Add<ExplodingElevator, FleetOverseerJumpPoint, FleetOverseerTVSet>();
    types.Add<MindTransferIntoClosestCharacter, Story3_ConsiousnessTransferTutorial, Story3_EndCutscene,
              Story3_IntroCutScene>();
    types.Add<ConstructionProps, StoredHumansCounter>();
    types.Add<CheckpointComputer, WarCubeController, DramaticPillar>();
    types.Add<MetagameLevelTrigger, StorySpeechTrigger, AnimatedMetagameSetter, SetChapter4Completed,
              SetConsciousnessTransferCountFromAnimation, LevelEditorShowCredits>();
    types.Add<CutSceneManager>();
    types.Add<EmperorArrivalManager, EmperorSectionAnimationCallbacks, EmperorFloatingHeadSpeechAnimator, EmperorHolder,
              EmperorMindSpaceHead>();
    types.Add<GarbageManager, GarbageWorldRoot, GarbageTarget, GarbagePusher, GarbageShute, GarbageShuteEnterTrigger,
              GarbageForceField, GarbageSorter, GarbageSorterTrigger, GarbageCleanArea, GarbageRobot,
              AIGarbageRobotController, AIGarbageRobotEscapeController>();
    types.Add<CentauriStationCinematicManager, StoryModeMusicMonitor, StoryCheckpoint, OutsideArenaSpawnPoint>();
    types.Add<GhostFace, GhostFaceAnimator, GhostLowerForcefieldCutscene, GarbageEscapeCutscene,
              GarbageEscapeCutsceneTrigger, GhostWin1Cutscene, GarbageBotEscapeScene>();
    types.Add<CentauriStationScene, CentauriJetpackMover, HideoutBuilding, HideoutPlayerTrigger,
              HideoutAnimationTrigger>();
    AddShipTypes(types);
    AddSpaceTypes(types);
}

} // namespace tarnwick
