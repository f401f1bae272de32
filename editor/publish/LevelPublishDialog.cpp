#include "editor/publish/LevelPublishDialog.h"
#include "editor/LevelEditorDialogueManager.h"
#include "editor/LevelEditorManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/publish/LevelTagSelector.h"
#include "editor/screen/DifficultyConfigurationPanel.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include "level/document/LevelEditorDataManager.h"
#include "modes/BattleRoyaleManager.h"
#include "modes/lastbot/BattleRoyaleFinalZone.h"
#include "modes/lastbot/BattleRoyalePlaces.h"
#include "modes/lastbot/UpgradeDropRobotStationSpawner.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
template <class T>
int countInScene()
{
    return static_cast<int>(App::Current().World.All<T>().size());
}

bool isArenaLevel(const LevelEditorLevelData& level) { return level.LevelType == LevelType::ArenaLevel; }

bool areAllRequiredDifficultiesBeaten(const LevelEditorLevelData& level)
{
    return !isArenaLevel(level) ||
           std::ranges::all_of(level.DifficultyConfigurations, &LevelEditorDifficultyData::IsBeaten);
}
} // namespace

void LevelPublishDialog::Describe(TypeOf<LevelPublishDialog>& type)
{
    using T = LevelPublishDialog;
    type.Base<GamePanel>();
    type.Field("TitleInput", &T::TitleInput);
    type.Field("DescriptionInput", &T::DescriptionInput);
    type.Field("PublishButton", &T::PublishButton);
    type.Field("BeatDifficultiesPanel", &T::BeatDifficultiesPanel);
    type.Field("UnbeatenDifficultiesDropdown", &T::UnbeatenDifficultiesDropdown);
    type.Field("DialoguePanel", &T::DialoguePanel);
    type.Field("DialogueLabel", &T::DialogueLabel);
    type.Field("RequiredTitle", &T::RequiredTitle);
    type.Field("RequiredDescription", &T::RequiredDescription);
    type.Field("RequiredDialogue", &T::RequiredDialogue);
    type.Field("UploadResponseLabel", &T::UploadResponseLabel);
    type.Field("LastBotStandingChecklistHolder", &T::LastBotStandingChecklistHolder);
    type.Field("LastBotStandingChecklistErrorLabel", &T::LastBotStandingChecklistErrorLabel);
    type.Field("SpawnTargetsToggle", &T::SpawnTargetsToggle);
    type.Field("WaitingRoomToggle", &T::WaitingRoomToggle);
    type.Field("UpgradeDropsToggle", &T::UpgradeDropsToggle);
    type.Field("FinalAreaToggle", &T::FinalAreaToggle);
    type.Method("OnTitleInputChanged", &T::OnTitleInputChanged);
    type.Method("OnDescriptionInputChanged", &T::OnDescriptionInputChanged);
    type.Method("OnDialogueSelectButtonClicked", &T::OnDialogueSelectButtonClicked);
    type.Method("OnRandomizeButtonClicked", &T::OnRandomizeButtonClicked);
    type.Method("PlaytestLevelClicked", &T::PlaytestLevelClicked);
    type.Method("OnPublishToWorkshopPressed", &T::OnPublishToWorkshopPressed);
}

void LevelPublishDialog::Show()
{
    // As by the button: what has changed has to be beaten again.
    if (LevelEditorDataManager::Instance()->CurrentLevelNeedsSaving())
        LevelEditorDataManager::Instance()->SaveLevel();
    Self().SetActive(true);
    PopulateFields();
}

void LevelPublishDialog::Hide()
{
    if (std::exchange(_hasChanged, false))
        save();
    GamePanel::Hide();
}

void LevelPublishDialog::save() { LevelEditorDataManager::Instance()->SaveCurrentLevelWithoutBumpingVersion(); }

void LevelPublishDialog::PopulateFields()
{
    _initializingValues = true;
    _currentLevel = LevelEditorDataManager::Instance()->GetCurrentLevelData();
    TitleInput->SetText(_currentLevel->Title);
    DescriptionInput->SetText(_currentLevel->Description);
    DialogueLabel->SetText(LevelTagSelector::ShownTag(_currentLevel->DialogueTag));
    const bool isArena = isArenaLevel(*_currentLevel), isBeaten = areAllRequiredDifficultiesBeaten(*_currentLevel);
    DialoguePanel->SetActive(isArena);
    PublishButton->SetActive(isBeaten);
    BeatDifficultiesPanel->SetActive(!isBeaten);
    UploadResponseLabel->SetText("");
    if (!isBeaten)
        fillUnbeatenDifficulties();
    SetShown({RequiredTitle, RequiredDescription, RequiredDialogue, LastBotStandingChecklistErrorLabel}, false);
    LastBotStandingChecklistHolder->SetActive(!isArena);
    if (!isArena)
        checkLastBotStandingObjects();
    _initializingValues = false;
}

void LevelPublishDialog::fillUnbeatenDifficulties()
{
    _unbeatenDropdownIndexToDifficultyIndex.clear();
    std::vector<DropdownOption>& options = UnbeatenDifficultiesDropdown->Options;
    options.clear();
    const std::vector<DropdownOption> all = DifficultyConfigurationPanel::GetDropDownOptionData(*_currentLevel);
    for (size_t i = 0; i < all.size(); ++i)
        if (!_currentLevel->DifficultyConfigurations[i].IsBeaten())
        {
            _unbeatenDropdownIndexToDifficultyIndex[static_cast<int>(options.size())] = static_cast<int>(i);
            options.push_back(all[i]);
        }
    UnbeatenDifficultiesDropdown->SetValue(0);
    UnbeatenDifficultiesDropdown->RefreshShownValue();
}

void LevelPublishDialog::checkLastBotStandingObjects()
{
    SpawnTargetsToggle->SetOn(countInScene<BattleRoyaleSpawnTarget>() >= BattleRoyaleManager::MaxPlayers);
    WaitingRoomToggle->SetOn(countInScene<BattleRoyaleTransportBotLocation>() > 0);
    UpgradeDropsToggle->SetOn(countInScene<UpgradeDropRobotStationSpawner>() > 0);
    FinalAreaToggle->SetOn(countInScene<BattleRoyaleFinalZoneSpawner>() > 0);
    LastBotStandingChecklistErrorLabel->SetActive(!SpawnTargetsToggle->IsOn() || !WaitingRoomToggle->IsOn() ||
                                                  !UpgradeDropsToggle->IsOn() || !FinalAreaToggle->IsOn());
}

bool LevelPublishDialog::HasEnoughLastBotStandingElementsToPlaytest() const
{
    return !LevelEditorDataManager::Instance()->IsCurrentLevelLastBotStanding() ||
           (countInScene<BattleRoyaleSpawnTarget>() > 0 && countInScene<BattleRoyaleTransportBotLocation>() > 0);
}

void LevelPublishDialog::OnTitleInputChanged()
{
    if (_initializingValues)
        return;
    _currentLevel->Title = TitleInput->Text();
    _hasChanged = true;
    RequiredTitle->SetActive(_currentLevel->Title.empty());
}

void LevelPublishDialog::OnDescriptionInputChanged()
{
    if (_initializingValues)
        return;
    _currentLevel->Description = DescriptionInput->Text();
    _hasChanged = true;
    RequiredDescription->SetActive(_currentLevel->Description.empty());
}

void LevelPublishDialog::OnDialogueSelectButtonClicked()
{
    LevelEditorUI::Instance()->LevelTagSelector->Show({this, &LevelPublishDialog::OnDialogueTagselected});
}

void LevelPublishDialog::OnRandomizeButtonClicked()
{
    if (const std::string tag = LevelEditorDialogueManager::Instance()->GetRandomTag(); !tag.empty())
        OnDialogueTagselected(tag);
}

void LevelPublishDialog::OnDialogueTagselected(const std::string& tag)
{
    DialogueLabel->SetText(LevelTagSelector::ShownTag(tag));
    _currentLevel->DialogueTag = tag;
    RequiredDialogue->SetActive(tag.empty());
    save();
}

void LevelPublishDialog::PlaytestLevelClicked()
{
    const int difficulty = _unbeatenDropdownIndexToDifficultyIndex.at(UnbeatenDifficultiesDropdown->Value());
    Hide();
    LevelEditorManager::GoToPlaytest(difficulty);
}

void LevelPublishDialog::refreshRequiredFields()
{
    RequiredTitle->SetActive(_currentLevel->Title.empty());
    RequiredDescription->SetActive(_currentLevel->Description.empty());
    RequiredDialogue->SetActive(isArenaLevel(*_currentLevel) && _currentLevel->DialogueTag.empty());
}

bool LevelPublishDialog::hasMissingRequiredFields() const
{
    return RequiredTitle->IsActiveSelf() || RequiredDescription->IsActiveSelf() || RequiredDialogue->IsActiveSelf() ||
           LastBotStandingChecklistErrorLabel->IsActiveSelf();
}

void LevelPublishDialog::OnPublishToWorkshopPressed()
{
    refreshRequiredFields();
    UploadResponseLabel->SetText("");
    if (hasMissingRequiredFields())
        return;
    save();
    _hasChanged = false;
    UploadResponseLabel->SetText(Translated("editorLevelComplete"));
}

} // namespace tarnwick
