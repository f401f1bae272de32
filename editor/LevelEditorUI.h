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

/// The editor's screen: a bar with tools above, files and library to the left, what is selected to the right. It knows
/// all panels, and says how much room they leave the view. There is none before the editor has been opened.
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
    /// Holds the labels that float over placed objects.
    Ref<Object> FloatingTextLayoutContainer;
    Ref<Toggle> HideSpecialItemsToggle;
    Ref<Image> SaveButton;
    std::shared_ptr<Sprite> SaveStatusSavedSprite, SaveStatusChangedSprite;
    Ref<Object> PlayChapter5Button;
    /// That the select tool draws.
    Ref<Rectangle> SelectionFrame;
    /// Says how many objects H has hidden, and how they come back.
    Ref<Object> HiddenNotice;
    /// What the sign below the pointer means.
    Ref<Rectangle> Tip;
    /// The open one, or none.
    Ref<tarnwick::ColorPickerPopup> ColorPickerPopup;

    static void Describe(TypeOf<LevelEditorUI>& type);

    void Show();
    /// One that asks before something is deleted or left unsaved.
    bool AreAnyDialogsOpen() const;
    /// Those, and all others that want to be answered first.
    bool IsAnyDialogueOpen() const;
    bool IsInspectorVisible() const;

    // In units of the interface, and as shares of the screen.
    float GetSidebarScreenWidth() const;
    float GetUIWidth() const;
    float GetInspectorScreenWidth() const;
    float GetProportionOfWidthTakenUpBySidebar() const;
    float GetProportionOfHeightTakenUpByTopPanel() const;
    float GetProportionOfHeightTakenUpByAnimationPanel() const;

    /// Below the sign; the text is an id.
    void ShowTip(const Rectangle& sign, const std::string& text);
    void HideTip();

    /// At once, if everything is saved; else the player is asked.
    void ConfirmSavedBeforeLeavingLevel(const Callback<>& leaveLevelAction);

    // Its buttons.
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
    /// For those who build the game's own levels: it takes the player's story there.
    void OnPlayChapter5ButtonClicked();

    void OnFrame() override;
    /// A drag is not interrupted.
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
