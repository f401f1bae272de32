/*
 * Adds the editor's types to the collection that the caller passes in. The one function is a plain
 * list without conditions, split over several calls. It needs the headers of all the types it
 * names, while its own header only declares Types, so callers do not have to include the editor's
 * classes.
 */
#include "editor/EditorTypes.h"
#include "editor/Draggable.h"
#include "editor/LevelEditorCameraController.h"
#include "editor/LevelEditorDialogueManager.h"
#include "editor/LevelEditorDraggingManager.h"
#include "editor/LevelEditorInputManager.h"
#include "editor/LevelEditorManager.h"
#include "editor/LevelEditorPlaytestSpawnpoint.h"
#include "editor/LevelEditorScreenshotManager.h"
#include "editor/NowPlayingWorkshopManager.h"
#include "editor/WorkshopLevelManager.h"
#include "editor/challenges/ChallengeConfigUI.h"
#include "editor/challenges/ChallengeManager.h"
#include "editor/challenges/ChallengeRows.h"
#include "editor/challenges/WorkshopChallengeManager.h"
#include "editor/files/DraggedItemDisplay.h"
#include "editor/files/LevelEditorLevelFilesUI.h"
#include "editor/files/LevelEditorLevelSelectionUI.h"
#include "editor/files/LevelFileRows.h"
#include "editor/files/LevelFolderDropTarget.h"
#include "editor/inspector/CustomInspectorColorField.h"
#include "editor/inspector/InspectorVector3Panel.h"
#include "editor/inspector/LevelEditorInspector.h"
#include "editor/library/LevelEditorLibraryUI.h"
#include "editor/publish/LevelPublishDialog.h"
#include "editor/publish/LevelTagSelector.h"
#include "editor/screen/ChangeLevelLosePlaytestDialog.h"
#include "editor/screen/CinematicCameraPreviewPanel.h"
#include "editor/screen/DeleteConfirmationDialog.h"
#include "editor/screen/DifficultyConfigurationPanel.h"
#include "editor/screen/LevelEditorMultiselectInspector.h"
#include "editor/screen/LevelEditorPerformanceStatsPanel.h"
#include "editor/screen/LevelEditorTypeDropDown.h"
#include "editor/screen/ResizablePanel.h"
#include "editor/screen/SaveBeforeActionDialog.h"
#include "editor/screen/SectionConfigPanel.h"
#include "editor/screen/SignTip.h"
#include "editor/timeline/LevelEditorAnimationPanel.h"
#include "editor/timeline/LevelEditorAnimationTimeline.h"
#include "editor/timeline/TimelineKeyframesTrackView.h"
#include "editor/timeline/TimelinePropertyNameView.h"
#include "editor/timeline/TimelineRuler.h"
#include "editor/tools/LevelEditorToolButton.h"
#include "editor/tools/MoveToolArrows.h"
#include "editor/tools/RotationTool.h"
#include "editor/tools/ScaleTool.h"
#include "editor/tools/SceneViewRotator.h"

namespace tarnwick
{

// A new type needs its header above and its name in one of the calls. No type is named twice, so
// search the whole function before adding one.
void AddEditorTypes(Types& types)
{
    types.Add<ChallengeManager, WorkshopLevelManager>();
    types.Add<LevelEditorPlaytestSpawnpoint, SignTip>();
    types.Add<WorkshopChallengeManager, LevelEditorManager, LevelEditorDialogueManager>();
    // The headers are not always named after their types. ChallengeRows.h and LevelFileRows.h, for
    // example, match no name in these lists.
    types.Add<ChallengeConfigUI, ChallengeListItemDisplay, LevelEditorChallengeLevelDisplay>();
    // Many of these types, such as CustomInspectorInputField and CustomInspectorCheckBox, have no
    // include of their own name. They come in through the other headers, so an include that looks
    // unused may still be needed here.
    types.Add<CustomInspectorInputField, CustomInspectorDropdownField, CustomInspectorCheckBox,
              CustomInspectorStringToggleListDisplay, CustomInspectorStringToggleChild, LevelEditorMethodButton,
              CustomInspectorDescriptionBox, CustomInspectorColorField, ColorPickerPopup,
              CustomInspectorMethodCalledFromAnimationDropdown, LevelEditorInspector, InspectorVector3Panel,
              InspectorValueDragger>();
    types.Add<LevelEditorDraggingManager, LevelEditorInputManager, LevelEditorCameraController>();
    types.Add<LevelEditorToolButton, MoveToolArrows, MoveToolArrow, RotationTool, RotationAxisWheel, ScaleTool,
              ScaleToolControlCube, ScaleToolLine, SelectTool, SceneViewRotator, SceneViewRotatorSpoke>();
    // ResizeHandle and TimelineFolderView also have no include of their own name.
    types.Add<ResizablePanel, ResizeHandle, LevelEditorAnimationPanel, LevelEditorAnimationTimeline, TimelineRuler,
              TimelinePropertyNameView, TimelineFolderView, TimelineKeyframesTrackView>();
    types.Add<Draggable>();
    types.Add<LevelEditorLevelFilesUI, LevelFilesFolderDisplay, LevelFilesLevelDisplay, LevelFolderDropTarget,
              DraggedItemDisplay, LevelEditorLevelSelectionUI>();
    // Related names can be spread over several calls: LevelTagCategoryList and LevelTagButton are
    // added here, but LevelTagSelector in the next call.
    types.Add<LevelEditorLibraryUI, LibraryFolderDisplay, LibraryListItemDisplay, LevelTagCategoryList, LevelTagButton,
              NowPlayingWorkshopManager, LevelEditorScreenshotManager>();
    // SectionListItem is the one type in this call without an include of its own name.
    types.Add<LevelEditorMultiselectInspector, DeleteConfirmationDialog, SaveBeforeActionDialog,
              ChangeLevelLosePlaytestDialog, LevelPublishDialog, DifficultyConfigurationPanel, SectionConfigPanel,
              SectionListItem, CinematicCameraPreviewPanel, LevelTagSelector, LevelEditorTypeDropDown,
              LevelEditorPerformanceStatsPanel>();
}

} // namespace tarnwick
