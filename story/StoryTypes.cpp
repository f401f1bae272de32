/*
 * Hands the story's types to the registry that the caller passes in, cutscenes, garbage and
 * checkpoints among them. It keeps no state: each type is just a template argument of Add, so this
 * function registers a class only if it is listed here.
 */
#include "story/StoryTypes.h"
#include "story/CentauriStationCinematicManager.h"
#include "story/ConstructionProps.h"
#include "story/CutSceneManager.h"
#include "story/CutsceneMarker.h"
#include "story/EmperorArrivalManager.h"
#include "story/ExplodingElevator.h"
#include "story/FleetOverseerJumpPoint.h"
#include "story/GarbageBotEscapeScene.h"
#include "story/GarbageEscapeCutscene.h"
#include "story/GarbageManager.h"
#include "story/GarbagePusher.h"
#include "story/GarbageTarget.h"
#include "story/GhostLowerForcefieldCutscene.h"
#include "story/GhostWin1Cutscene.h"
#include "story/OutsideArenaSpawnPoint.h"
#include "story/StoryCheckpoint.h"
#include "story/StoryModeMusicMonitor.h"

namespace tarnwick
{

void AddStoryTypes(Types& types)
{
    types.Add<CutsceneMarker>();
    types.Add<ExplodingElevator, FleetOverseerJumpPoint>();
    types.Add<ConstructionProps>();
    types.Add<CutSceneManager, GarbagePusher, GarbageTarget>();
    // StoryModeMusicMonitor and GarbageEscapeCutscene declare no Describe of their own, yet go
    // through the same call as types that do.
    types.Add<GarbageManager, EmperorArrivalManager, CentauriStationCinematicManager, StoryModeMusicMonitor,
              StoryCheckpoint, OutsideArenaSpawnPoint, GarbageBotEscapeScene, GarbageEscapeCutscene,
              GhostLowerForcefieldCutscene, GhostWin1Cutscene>();
}

} // namespace tarnwick
