#pragma once
#include "core/foundation/Singleton.h"
#include "engine/world/Callback.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class ChallengeConfigUI;
class ChangeLevelLosePlaytestDialog;
class CinematicCameraPreviewPanel;
class ColorPickerPopup;
class DeleteConfirmationDialog;
class DifficultyConfigurationPanel;
class DraggedItemDisplay;
class Image;
class LevelEditorAnimationPanel;
class LevelEditorLevelFilesUI;
class LevelEditorLevelSelectionUI;
class LevelEditorLibraryUI;
class LevelEditorMultiselectInspector;
class LevelEditorPerformanceStatsPanel;
class LevelEditorTypeDropDown;
class LevelPublishDialog;
class LevelTagSelector;
class Rectangle;
class SaveBeforeActionDialog;
class SectionConfigPanel;
class SpeechSequenceSelectorUI;
class Sprite;
class Toggle;

/// The editor's screen: the toolbar at the top, files and library on the left, and the inspector on the right. It knows
/// all panels, and how much room they leave for the view. It does not exist until the editor has been opened.
class LevelEditorUI : public Singleton<LevelEditorUI, GamePanel>
{
public:
    Ref<Rectangle> LeftSideBar, TopToolbar, InspectorTransform, ColorPickerHolder;
    Ref<LevelEditorMultiselectInspector> MultiselectInspectorWindow;
    Ref<LevelEditorLevelFilesUI> FilesUI;
    Ref<LevelEditorLibraryUI> LibraryUI;
    Ref<tarnwick::ChangeLevelLosePlaytestDialog> ChangeLevelLosePlaytestDialog;
    Ref<tarnwick::DeleteConfirmationDialog> DeleteConfirmationDialog;
    Ref<tarnwick::SaveBeforeActionDialog> SaveBeforeActionDialog;
    Ref<tarnwick::LevelPublishDialog> LevelPublishDialog;
    Ref<tarnwick::ChallengeConfigUI> ChallengeConfigUI;
    Ref<tarnwick::DraggedItemDisplay> DraggedItemDisplay;
    Ref<tarnwick::DifficultyConfigurationPanel> DifficultyConfigurationPanel;
    Ref<tarnwick::SectionConfigPanel> SectionConfigPanel;
    Ref<LevelEditorAnimationPanel> AnimationPanel;
    Ref<CinematicCameraPreviewPanel> CinematicPreviewPanel;
    Ref<LevelEditorLevelSelectionUI> LevelSelectorUI;
    Ref<tarnwick::LevelTagSelector> LevelTagSelector;
    Ref<LevelEditorTypeDropDown> LevelTypeDropDown;
    Ref<LevelEditorPerformanceStatsPanel> PerformancePanel;
    Ref<SpeechSequenceSelectorUI> SpeechSequenceSelector;
    /// Parent of the labels that float above placed objects.
    Ref<Object> FloatingTextLayoutContainer;
    Ref<Toggle> HideSpecialItemsToggle;
    Ref<Image> SaveButton;
    std::shared_ptr<Sprite> SaveStatusSavedSprite, SaveStatusChangedSprite;
    Ref<Object> PlayChapter5Button;
    /// The frame that the select tool draws.
    Ref<Rectangle> SelectionFrame;
    /// Shows how many objects the H key has hidden, and how to show them again.
    Ref<Object> HiddenNotice;
    /// Explains the icon under the pointer.
    Ref<Rectangle> Tip;
    /// The open colour picker, or null.
    Ref<tarnwick::ColorPickerPopup> ColorPickerPopup;

    static void Describe(TypeOf<LevelEditorUI>& type);

    void Show();
    /// True if a dialog is asking for confirmation before something is deleted or left unsaved.
    bool AreAnyDialogsOpen() const;
    /// Also true for all other dialogs that must be closed first.
    bool IsAnyDialogueOpen() const;
    bool IsInspectorVisible() const;

    // Widths are in interface units, proportions are fractions of the screen.
    float GetSidebarScreenWidth() const;
    float GetUIWidth() const;
    float GetInspectorScreenWidth() const;
    float GetProportionOfWidthTakenUpBySidebar() const;
    float GetProportionOfHeightTakenUpByTopPanel() const;
    float GetProportionOfHeightTakenUpByAnimationPanel() const;

    /// Shows the tip below `sign`. `text` is a text id.
    void ShowTip(const Rectangle& sign, const std::string& text);
    void HideTip();

    /// Calls the action at once if everything is saved, and otherwise asks the player first.
    void ConfirmSavedBeforeLeavingLevel(const Callback<>& leaveLevelAction);

    // Buttons.
    void OnSaveButtonClicked();
    void OnNewButtonClicked();
    void OnNewFolderButtonClicked();
    void OnExitButtonClicked();
    void OnLightSettingsButtonClicked();
    void OnArenaSettingsButtonClicked();
    void OnIsHidingSpecialObjectsToggleChanged();
    void ToggleSectionsPanel();
    void OnChallengeConfigButtonClicked();
    void OnPublishLevelClicked();
    void OnPlayButtonClicked();
    /// For developers of the game's own levels: sets the player's story progress to that chapter, and starts the story.
    void OnPlayChapter5ButtonClicked();

    void OnFrame() override;
    /// Cancels a drag, if there is one.
    bool StepBack(const BackPress& press) override;

private:
    void setUp();
    void useRoomOfScreen();
    void onHiddenObjectsChanged() { _shouldCountHidden = true; }
    void showHowManyAreHidden();
    void onLevelOpened() { _hasAskedAboutPlaytests = false; }
    void showChanged();
    void showSaved();

    bool _isInitialized = false, _shouldCountHidden = false;
    bool _wantsToAskAboutPlaytests = false, _hasAskedAboutPlaytests = false;
};

} // namespace tarnwick
