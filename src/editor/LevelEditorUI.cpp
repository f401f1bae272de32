/*
 * Connects the editor's panels and buttons to the managers that do the work, and keeps little
 * state of its own. The first Show also runs setUp, which subscribes to the editor's events. Their
 * handlers either repaint the save button or set flags, and OnFrame acts on those flags later, so
 * that a burst of events costs one count and a dialog can wait for a quiet moment. The exit button
 * goes through ConfirmSavedBeforeLeavingLevel, which holds the leaving action back until the level
 * is saved or the player gives up the changes. The size getters read the current rectangles each
 * time and cache nothing.
 */
#include "editor/LevelEditorUI.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/input/InputManager.h"
#include "editor/LevelEditorDifficultyManager.h"
#include "editor/LevelEditorDraggingManager.h"
#include "editor/LevelEditorFilesManager.h"
#include "editor/LevelEditorManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorToolManager.h"
#include "editor/challenges/ChallengeConfigUI.h"
#include "editor/files/DraggedItemDisplay.h"
#include "editor/files/LevelEditorLevelFilesUI.h"
#include "editor/files/LevelEditorLevelSelectionUI.h"
#include "editor/inspector/CustomInspectorColorField.h"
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
#include "editor/screen/SaveBeforeActionDialog.h"
#include "editor/screen/SectionConfigPanel.h"
#include "editor/timeline/LevelEditorAnimationPanel.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "flow/GameFlowManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/light/LevelEditorLightManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/sections/SectionMember.h"
#include "presentation/arena/ArenaCustomizationManager.h"
#include "ui/GameUIRoot.h"
#include "ui/editor/SpeechSequenceSelectorUI.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
template <class... Panels>
bool isAnyOpen(const Panels&... panels)
{
    // Stops at the first active panel. An empty list would give false.
    return (panels->Self().IsActive() || ...);
}
} // namespace

// Registers members under string names, so a renamed member needs its string considered too: the
// compiler does not compare the two. ColorPickerPopup is left out because it is not a fixed part
// of the screen but is null while no picker is open.
void LevelEditorUI::Describe(TypeOf<LevelEditorUI>& type)
{
    using T = LevelEditorUI;
    type.Field("LeftSideBar", &T::LeftSideBar);
    type.Field("TopToolbar", &T::TopToolbar);
    type.Field("InspectorTransform", &T::InspectorTransform);
    type.Field("ColorPickerHolder", &T::ColorPickerHolder);
    type.Field("MultiselectInspectorWindow", &T::MultiselectInspectorWindow);
    type.Field("FilesUI", &T::FilesUI);
    type.Field("LibraryUI", &T::LibraryUI);
    type.Field("ChangeLevelLosePlaytestDialog", &T::ChangeLevelLosePlaytestDialog);
    type.Field("DeleteConfirmationDialog", &T::DeleteConfirmationDialog);
    type.Field("SaveBeforeActionDialog", &T::SaveBeforeActionDialog);
    type.Field("LevelPublishDialog", &T::LevelPublishDialog);
    type.Field("ChallengeConfigUI", &T::ChallengeConfigUI);
    type.Field("DraggedItemDisplay", &T::DraggedItemDisplay);
    type.Field("DifficultyConfigurationPanel", &T::DifficultyConfigurationPanel);
    type.Field("SectionConfigPanel", &T::SectionConfigPanel);
    type.Field("AnimationPanel", &T::AnimationPanel);
    type.Field("CinematicPreviewPanel", &T::CinematicPreviewPanel);
    type.Field("LevelSelectorUI", &T::LevelSelectorUI);
    type.Field("LevelTagSelector", &T::LevelTagSelector);
    type.Field("LevelTypeDropDown", &T::LevelTypeDropDown);
    type.Field("PerformancePanel", &T::PerformancePanel);
    type.Field("SpeechSequenceSelector", &T::SpeechSequenceSelector);
    type.Field("FloatingTextLayoutContainer", &T::FloatingTextLayoutContainer);
    type.Field("HideSpecialItemsToggle", &T::HideSpecialItemsToggle);
    type.Field("SaveButton", &T::SaveButton);
    type.Field("SaveStatusSavedSprite", &T::SaveStatusSavedSprite);
    type.Field("SaveStatusChangedSprite", &T::SaveStatusChangedSprite);
    type.Field("PlayChapter5Button", &T::PlayChapter5Button);
    type.Field("SelectionFrame", &T::SelectionFrame);
    type.Field("HiddenNotice", &T::HiddenNotice);
    type.Field("Tip", &T::Tip);
    type.Method("OnSaveButtonClicked", &T::OnSaveButtonClicked);
    type.Method("OnNewButtonClicked", &T::OnNewButtonClicked);
    type.Method("OnNewFolderButtonClicked", &T::OnNewFolderButtonClicked);
    type.Method("OnExitButtonClicked", &T::OnExitButtonClicked);
    type.Method("OnLightSettingsButtonClicked", &T::OnLightSettingsButtonClicked);
    type.Method("OnArenaSettingsButtonClicked", &T::OnArenaSettingsButtonClicked);
    type.Method("OnIsHidingSpecialObjectsToggleChanged", &T::OnIsHidingSpecialObjectsToggleChanged);
    type.Method("ToggleSectionsPanel", &T::ToggleSectionsPanel);
    type.Method("OnChallengeConfigButtonClicked", &T::OnChallengeConfigButtonClicked);
    type.Method("OnPublishLevelClicked", &T::OnPublishLevelClicked);
    type.Method("OnPlayButtonClicked", &T::OnPlayButtonClicked);
    type.Method("OnPlayChapter5ButtonClicked", &T::OnPlayChapter5ButtonClicked);
}

void LevelEditorUI::Show()
{
    // The exchange returns the old value, so setUp runs on the first call only, and the flag is
    // already set while it runs.
    if (!std::exchange(_isInitialized, true))
        setUp();
    Self().SetActive(true);
    useRoomOfScreen();
    FilesUI->Populate();
    LibraryUI->Populate();
    // These two may still be open from the last time the editor was shown.
    DraggedItemDisplay->Hide();
    ChallengeConfigUI->Hide();
    // The button is for the game's own levels, so it appears only while the data manager works on
    // the resources folder. This is checked at each Show because the answer can differ between
    // visits.
    PlayChapter5Button->SetActive(LevelEditorDataManager::Instance()->IsUsingResourcesFolder());
    DispatchEvent(GlobalEvents::ScreenDimensionsChanged); // the view has less room now
}

// Must run once only, because it adds listeners and nothing here removes them. It also brings the
// panels into their starting state, with the dialogs and selectors closed.
void LevelEditorUI::setUp()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::LevelEditorLevelChanged, this, &LevelEditorUI::showChanged);
    events.AddEventListener(GlobalEvents::LevelEditorLevelSaved, this, &LevelEditorUI::showSaved);
    events.AddEventListener(GlobalEvents::LevelEditorLevelOpened, this, &LevelEditorUI::onLevelOpened);
    // Four different events can change the number or the wording of the notice. Their shared
    // handler only sets _shouldCountHidden, so several of them in one frame lead to a single pass
    // over the level's objects in OnFrame.
    for (Event<> event : {GlobalEvents::LevelEditorSelectionChanged, GlobalEvents::LevelEditorObjectCountChanged,
                          GlobalEvents::LevelEditorUnhideTemporarilyHiddenItems, GlobalEvents::UILanguageChanged})
        events.AddEventListener(event, this, &LevelEditorUI::onHiddenObjectsChanged);
    // The proportions that this class reports depend on its own rectangle, so a new size is
    // announced like a change of the screen.
    Find<Rectangle>()->SizeChanged.Add({*this, [] { DispatchEvent(GlobalEvents::ScreenDimensionsChanged); }});
    App::Current().Get<Interface>().ScreenSizeChanged.Add(this, &LevelEditorUI::useRoomOfScreen);

    DeleteConfirmationDialog->Hide();
    DifficultyConfigurationPanel->Initialize();
    LibraryUI->Initialize();
    LevelPublishDialog->Hide();
    LevelSelectorUI->Hide();
    LevelTagSelector->Hide();
    LevelTypeDropDown->Initialize();
    PerformancePanel->Initialize();
    AnimationPanel->Initialize();
    MultiselectInspectorWindow->Initialize();
    SpeechSequenceSelector->Hide();
    CinematicPreviewPanel->Initalize();
    ChangeLevelLosePlaytestDialog->Hide();
    // The placement manager owns this setting. The toggle copies it here and writes it back in
    // OnIsHidingSpecialObjectsToggleChanged.
    HideSpecialItemsToggle->SetOn(LevelEditorObjectPlacementManager::Instance()->IsHidingSpecialObjects());
}

/// Uses a screen that is larger than the minimum both to enlarge the panels and to leave more room between them.
void LevelEditorUI::useRoomOfScreen()
{
    // Taken from a newly made Canvas, not from the one in use. Otherwise each call would multiply
    // a size that had already been enlarged, and the panels would shrink with every change of the
    // screen.
    const Vector2 least = Canvas().LeastSize;
    const Screen& screen = App::Current().Kept<Screen>();
    // The tighter direction decides: a screen 4 times the least width and 5 times the least height
    // gives 4.
    const float larger =
        std::min(static_cast<float>(screen.Width) / least.X, static_cast<float>(screen.Height) / least.Y);
    // The square root splits the gain evenly. With a factor of 4, the least size doubles, which
    // gives twice the room, and the remaining factor of 2 enlarges the panels. A screen below the
    // minimum counts as 1 and keeps the default size.
    FindAbove<Canvas>()->LeastSize = least * std::sqrt(std::max(larger, 1.0f));
}

void LevelEditorUI::showHowManyAreHidden()
{
    const auto hidden = std::ranges::count_if(LevelEditorObjectPlacementManager::Instance()->GetAllObjectsInLevel(),
                                              [](const ObjectPlacedInLevel* placed)
                                              {
                                                  // Objects without a SectionMember cannot be hidden
                                                  // this way and are not counted.
                                                  const SectionMember* member = placed->Find<SectionMember>();
                                                  return member && member->IsTemporarilyHidden();
                                              });
    // The notice disappears at a count of 0. Its text is still rewritten then, which also keeps it
    // in the current language.
    HiddenNotice->SetActive(hidden > 0);
    HiddenNotice->FindBelow<Label>(Look::Everywhere)
        ->SetText(Format(Translated("editorHidden"), std::to_string(hidden)));
}

// Cancels one drag per press and returns true if there was one. A dragged row comes first, and the
// tools are left alone in that case.
bool LevelEditorUI::StepBack(const BackPress&)
{
    if (LevelEditorDraggingManager& rows = *LevelEditorDraggingManager::Instance(); rows.IsDragging())
        return rows.CancelDrag(), true;
    LevelEditorToolManager& tools = *LevelEditorToolManager::Instance();
    // Read before CancelDrag, because afterwards the tool may no longer be active and the press
    // would be reported as unused.
    const bool isDragging = tools.IsAnyToolActive();
    if (isDragging)
        tools.CancelDrag();
    return isDragging;
}

void LevelEditorUI::showChanged()
{
    SaveButton->Sprite = SaveStatusChangedSprite;
    // Looks for dependent playtests only at the first change after a level was opened;
    // onLevelOpened resets the flag. Later edits skip the search, whatever its result was. The
    // dialog is not shown here, because a change often happens in the middle of a drag, but is
    // left to OnFrame.
    if (!std::exchange(_hasAskedAboutPlaytests, true))
        _wantsToAskAboutPlaytests = LevelEditorDataManager::Instance()->AnyPlaytestsDependentOnThisLevel();
}

void LevelEditorUI::OnFrame()
{
    // The flag is cleared before the count, so an event that arrives during the count causes
    // another one in the next frame.
    if (std::exchange(_shouldCountHidden, false))
        showHowManyAreHidden();
    // Wait while the mouse button is held or somebody is typing, because the dialog would interrupt that.
    if (!_wantsToAskAboutPlaytests || App::Current().Get<Input>().IsMouseHeld(0) ||
        !InputManager::Instance()->HotKeysEnabled())
        return;
    // Without this, the dialog would be shown again in every frame.
    _wantsToAskAboutPlaytests = false;
    ChangeLevelLosePlaytestDialog->Show();
}

// Asks the data manager instead of assuming success, so the button keeps the changed sprite if the
// level still needs saving after the event.
void LevelEditorUI::showSaved()
{
    SaveButton->Sprite =
        LevelEditorDataManager::Instance()->CurrentLevelNeedsSaving() ? SaveStatusChangedSprite : SaveStatusSavedSprite;
}

bool LevelEditorUI::AreAnyDialogsOpen() const { return isAnyOpen(DeleteConfirmationDialog, SaveBeforeActionDialog); }

bool LevelEditorUI::IsAnyDialogueOpen() const
{
    return AreAnyDialogsOpen() || isAnyOpen(ChallengeConfigUI, ChangeLevelLosePlaytestDialog, LevelPublishDialog);
}

bool LevelEditorUI::IsInspectorVisible() const
{
    return InspectorTransform->Self().IsActiveSelf() || MultiselectInspectorWindow->Self().IsActive();
}

float LevelEditorUI::GetSidebarScreenWidth() const { return LeftSideBar->Width(); }
float LevelEditorUI::GetUIWidth() const { return Find<Rectangle>()->Width(); }
float LevelEditorUI::GetInspectorScreenWidth() const { return InspectorTransform->Width(); }
// Both widths are in interface units, so the unit cancels out: a sidebar of 300 in an interface of
// 1200 gives 0.25.
float LevelEditorUI::GetProportionOfWidthTakenUpBySidebar() const { return GetSidebarScreenWidth() / GetUIWidth(); }
float LevelEditorUI::GetProportionOfHeightTakenUpByTopPanel() const
{
    return TopToolbar->Height() / Find<Rectangle>()->Height();
}
float LevelEditorUI::GetProportionOfHeightTakenUpByAnimationPanel() const
{
    // A closed animation panel keeps its height, but takes no room from the view.
    return AnimationPanel->IsShowing() ? AnimationPanel->GetHeight() / Find<Rectangle>()->Height() : 0;
}

void LevelEditorUI::ShowTip(const Rectangle& sign, const std::string& text)
{
    Tip->Self().SetActive(true);
    Tip->FindBelow<Label>()->SetText(Translated(text));
    const Rect place = sign.OnScreen();
    // The middle of the sign's lower edge. Y grows downwards on the screen but upwards on the
    // canvas, which is why the height is added here and the gap is subtracted below.
    const Vector2 below = sign.OnCanvas()->FromScreen({place.X + place.Width / 2, place.Y + place.Height});
    constexpr float gap = 6;
    // The least distance from the tip's centre to either side of the interface.
    const float half = Tip->Width() / 2 + gap;
    // Keeps the whole tip visible beside an edge. With a tip 200 wide, half is 106, so in an
    // interface 1000 wide the centre stays between 106 and 894, and a sign at 40 gets its tip at
    // 106. The inner max is needed because std::clamp is undefined if the upper bound is below the
    // lower one, as in an interface narrower than the tip and its gaps.
    Tip->SetAnchoredPosition({std::clamp(below.X, half, std::max(half, GetUIWidth() - half)), below.Y - gap});
}

void LevelEditorUI::HideTip() { Tip->Self().SetActive(false); }

// The action can run now, later from the dialog, or not at all, so callers must put everything
// that depends on leaving inside it.
void LevelEditorUI::ConfirmSavedBeforeLeavingLevel(const Callback<>& leaveLevelAction)
{
    const LevelEditorDataManager& levels = *LevelEditorDataManager::Instance();
    if (!levels.CurrentLevelNeedsSaving())
        return leaveLevelAction();
    // The dialog shows only the last part of the path, so "a/b" becomes "b". Without a slash,
    // rfind returns npos, adding 1 wraps to 0, and the whole path is used.
    const std::string path = levels.GetCurrentlyEditedLevelPath();
    // The first callback saves and then leaves, the second leaves without saving. The lambda holds
    // its own copy of the action, because it runs after this method has returned.
    SaveBeforeActionDialog->Show(
        path.substr(path.rfind('/') + 1),
        {*this,
         [this, leaveLevelAction]
         {
             // SaveLevel reports nothing back here, so whether it worked is read from
             // CurrentLevelNeedsSaving afterwards. If the level still needs saving, the action is
             // dropped and the player stays.
             OnSaveButtonClicked();
             if (LevelEditorDataManager::Instance()->CurrentLevelNeedsSaving())
                 GameUIRoot::Instance()->ShowCannotSave(); // so that the player does not leave without knowing it
             else
                 leaveLevelAction();
         }},
        leaveLevelAction);
}

void LevelEditorUI::OnSaveButtonClicked() { LevelEditorDataManager::Instance()->SaveLevel(); }
void LevelEditorUI::OnNewButtonClicked() { LevelEditorDataManager::Instance()->CreateAndLoadNewLevel(); }
void LevelEditorUI::OnNewFolderButtonClicked()
{
    LevelEditorFilesManager::Attempt([] { LevelEditorFilesManager::Instance()->CreateNewFolder(); });
}

void LevelEditorUI::OnExitButtonClicked()
{
    ConfirmSavedBeforeLeavingLevel([] { SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu(); });
}

void LevelEditorUI::OnLightSettingsButtonClicked()
{
    LevelEditorLightManager::Instance()->OnLightSettingsButtonClickedInLevelEditor();
}

void LevelEditorUI::OnArenaSettingsButtonClicked()
{
    ArenaCustomizationManager::Instance()->OnArenaSettingsButtonClickedInLevelEditor();
}

void LevelEditorUI::OnIsHidingSpecialObjectsToggleChanged()
{
    LevelEditorObjectPlacementManager::Instance()->SetIsHidingSpecialObjects(HideSpecialItemsToggle->IsOn());
}

void LevelEditorUI::OnChallengeConfigButtonClicked()
{
    // Saved first, so that the panel opens on a level whose latest edits are stored.
    OnSaveButtonClicked();
    ChallengeConfigUI->Show();
}

void LevelEditorUI::OnPublishLevelClicked() { LevelPublishDialog->Show(); }

// Playtests the difficulty that is selected in the editor. If the level lacks elements that the
// playtest needs, the publish dialog opens instead.
void LevelEditorUI::OnPlayButtonClicked()
{
    if (LevelPublishDialog->HasEnoughLastBotStandingElementsToPlaytest())
        LevelEditorManager::GoToPlaytest(LevelEditorDifficultyManager::Instance()->GetCurrentDifficultyIndex());
    else
        LevelPublishDialog->Show();
}

void LevelEditorUI::OnPlayChapter5ButtonClicked()
{
    // The order matters: the level is stored and the progress set before the story scene loads,
    // since the story starts from both.
    OnSaveButtonClicked();
    MetagameProgressManager::Instance()->SetProgress(MetagameProgress::P10_ConqueredBattlecruiser);
    GameFlowManager::Instance()->LoadGameplaySceneAndStartStoryMode();
}

void LevelEditorUI::ToggleSectionsPanel() { SectionConfigPanel->TogglePanel(); }

} // namespace tarnwick
