#pragma once
#include "ui/widgets/GamePanel.h"
#include <map>

namespace tarnwick
{

class Dropdown;
class Label;
class TextInput;
class Toggle;
struct LevelEditorLevelData;

/// Shows what a level needs before others can play it: a title, a description, a tag for the commentators, and a win at
/// each of its difficulties. If there is a workshop, the level is published from here; otherwise its file can be
/// shared.
class LevelPublishDialog final : public GamePanel
{
public:
    Ref<TextInput> TitleInput, DescriptionInput;
    /// The button checks that nothing is missing, and publishes the level if that is possible. It is shown once every
    /// difficulty has been beaten; until then, BeatDifficultiesPanel is shown.
    Ref<Object> PublishButton, BeatDifficultiesPanel;
    Ref<Dropdown> UnbeatenDifficultiesDropdown;
    /// Only arena levels have a tag.
    Ref<Object> DialoguePanel;
    Ref<Label> DialogueLabel;
    /// Shown next to a missing entry.
    Ref<Object> RequiredTitle, RequiredDescription, RequiredDialogue;
    /// Says that nothing is missing, or shows the workshop's response.
    Ref<Label> UploadResponseLabel;
    /// Shown while waiting for the workshop's response.
    Ref<Object> PublishingToWorkshopDisplay;
    /// Shown for published levels.
    Ref<Object> OpenInWorkshopButton, RemoveButton;
    /// Shown because the workshop accepts nothing from players who have not agreed to its terms.
    Ref<Object> SteamSubscriberErrorDialog;
    /// Levels for last bot standing need certain objects. The switches only show whether those exist.
    Ref<Object> LastBotStandingChecklistHolder, LastBotStandingChecklistErrorLabel;
    Ref<Toggle> SpawnTargetsToggle, WaitingRoomToggle, UpgradeDropsToggle, FinalAreaToggle;

    static void Describe(TypeOf<LevelPublishDialog>& type);

    void Show();
    void Hide() override;
    void PopulateFields();
    bool HasEnoughLastBotStandingElementsToPlaytest() const;

    void OnTitleInputChanged();
    void OnDescriptionInputChanged();
    void OnDialogueSelectButtonClicked();
    void OnDialogueTagselected(const std::string& tag);
    void OnRandomizeButtonClicked();
    void PlaytestLevelClicked();
    void OnPublishToWorkshopPressed();

    bool HasCreatedWorkshopItem() const;
    void OnOpenInWorkshopClicked();
    void OnRemoveFromWorkshopPressed();
    void HideWorkshopAgreementDialog();

    void OnCreated() override;
    void OnFrame() override;

private:
    void createAndUpdateWorkshopItem();
    void onUpdateCallReturned();
    void onUploadFailedFromSubscriberAgreement();
    void refreshWorkshopButtons();
    void fillUnbeatenDifficulties();
    void checkLastBotStandingObjects();
    void refreshRequiredFields();
    bool hasMissingRequiredFields() const;
    void save();

    std::shared_ptr<LevelEditorLevelData> _currentLevel;
    std::map<int, int> _unbeatenDropdownIndexToDifficultyIndex;
    bool _initializingValues = false, _hasChanged = false, _isPublishing = false;
};

} // namespace tarnwick
