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

/// What a level needs before others can play it: a title, a description, a tag for the commentators, and that each of
/// its difficulties has been beaten. With a workshop it is published from here; without one, its file can be passed on.
class LevelPublishDialog final : public GamePanel
{
public:
    Ref<TextInput> TitleInput, DescriptionInput;
    /// Checks that all is there, and publishes it where that can be done. Seen once every difficulty is beaten; until
    /// then, the other panel is.
    Ref<Object> PublishButton, BeatDifficultiesPanel;
    Ref<Dropdown> UnbeatenDifficultiesDropdown;
    /// Arena levels have a tag.
    Ref<Object> DialoguePanel;
    Ref<Label> DialogueLabel;
    /// Beside what is missing.
    Ref<Object> RequiredTitle, RequiredDescription, RequiredDialogue;
    /// Says that nothing is, or what the workshop has answered.
    Ref<Label> UploadResponseLabel;
    /// While the workshop has not answered yet.
    Ref<Object> PublishingToWorkshopDisplay;
    /// For a level that is published.
    Ref<Object> OpenInWorkshopButton, RemoveButton;
    /// The workshop takes nothing from players who have not agreed to its terms.
    Ref<Object> SteamSubscriberErrorDialog;
    /// Levels of last bot standing need some objects. The switches only show whether they are there.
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
