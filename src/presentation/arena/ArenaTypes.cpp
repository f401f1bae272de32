/*
 * Adds the component types of the arena to the given `Types` in one call, so that callers need a
 * single function and none of the component headers.
 */
#include "presentation/arena/ArenaTypes.h"
#include "presentation/arena/ArenaArrowManager.h"
#include "presentation/arena/ArenaCameraManager.h"
#include "presentation/arena/ArenaCameraTarget.h"
#include "presentation/arena/ArenaCustomizationManager.h"
#include "presentation/arena/ArenaPieces.h"
#include "presentation/arena/ArenaTVManager.h"
#include "presentation/arena/ArrowBlinker.h"
#include "presentation/arena/LevelCameras.h"
#include "presentation/arena/LevelEditorArenaSettings.h"

namespace tarnwick
{

void AddArenaTypes(Types& types)
{
    // Three groups by theme: the looks of the stadium, then the cameras and screens, then the
    // arrows. A new arena component belongs in one of these lists.
    types.Add<ArenaCustomizationManager, LevelEditorArenaSettings, ArenaMaterialSwapper, ArenaBannerSwapper,
              ShowHideArenaMesh, HideIfLevelHidesArena, SpreadsLayer, HideArenaToggle>();
    types.Add<ArenaCameraManager, ArenaCameraTarget, ArenaTVManager, ArenaTV, RenderTextureManager,
              ReleaseRenderTextureOnMainMenuExit, LevelEditorCameraOptionsTweaker, LevelEditorArenaCamera,
              LevelEditorPreviewCamera>();
    types.Add<ArenaArrowManager, ArrowBlinker, GroundArrow>();
}

} // namespace tarnwick
