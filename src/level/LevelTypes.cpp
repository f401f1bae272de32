/*
 * Adds the types of levels and of their editor to the list passed in, through one function whose
 * calls group them by subject. The types are template arguments, so a misspelled or undeclared
 * name stops the build instead of failing at run time. The function keeps no state of its own; its
 * whole effect is on the list.
 */
#include "level/LevelTypes.h"
#include "editor/EditorVisibility.h"
#include "editor/LevelEditorCameraManager.h"
#include "editor/LevelEditorDifficultyManager.h"
#include "editor/LevelEditorFilesManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorSelectionManager.h"
#include "editor/LevelEditorToolRestriction.h"
#include "editor/LevelEditorUI.h"
#include "editor/challenges/ChallengeEditorDataManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/light/ColorGradingSwapper.h"
#include "level/light/DirectionalLightManager.h"
#include "level/light/FlareManager.h"
#include "level/light/LevelEditorLightManager.h"
#include "level/light/LevelLightSettings.h"
#include "level/light/PlacedLights.h"
#include "level/light/SkyBoxManager.h"
#include "level/objects/LevelEditorRenameItem.h"
#include "level/objects/LevelObjectsLibraryManager.h"
#include "level/objects/ReplaceMaterial.h"
#include "level/objects/SharedMaterialManager.h"
#include "level/objects/TriggerWorksInLevelEditor.h"
#include "level/sections/LevelSection.h"
#include "level/sections/LevelSectionManager.h"
#include "level/sections/SectionMember.h"

namespace tarnwick
{

void AddLevelTypes(Types& types)
{
    // A type from a new header needs both an include above and a place in one of these lists; the
    // include alone registers nothing.
    types.Add<LevelEditorDataManager, LevelObjectsLibraryManager, SharedMaterialManager, ReplaceMaterial,
              LevelEditorRenameItem, LevelEditorRenameItemInEditor, LevelEditorComponentDescription,
              TriggerWorksInLevelEditor>();
    types.Add<LevelSectionManager, LevelSection, SectionDisableSelector, SectionMember>();
    types.Add<LevelEditorLightManager, DirectionalLightManager, SkyBoxManager, FlareManager, FlareInstance,
              LevelLightSettings, LevelEditorPointLight, LevelEditorSpotLight, ColorGradingSwapper>();
    types.Add<DisableRigidBodyInLevelEditor, ShowRendererOnlyInLevelEditor, LevelEditorDisableColliders,
              LevelEditorHideWithSpecialObjects, ToggleVisibilityFromLevelEditor, HidePartsInLevelEditor,
              AlwaysHideFromLevelEditor, AlwaysShowWhenLevelEditorActive, HideFromLevelEditor,
              LevelEditorUIInstantiator>();
    // ChallengeEditorDataManager is listed with these managers although its header lies in the
    // challenges folder, so look here for it and not in a list of its own.
    types.Add<LevelEditorObjectPlacementManager, LevelEditorFilesManager, LevelEditorToolManager,
              LevelEditorToolRestriction, LevelEditorToolRestrictionOverride, LevelEditorSelectionManager,
              LevelEditorCameraManager, LevelEditorDifficultyManager, LevelEditorUI, ChallengeEditorDataManager>();
}

} // namespace tarnwick
