#include "editor/publish/LevelPublishDialog.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizedTextField.h"
#include "editor/LevelEditorDialogueManager.h"
#include "editor/LevelEditorFilesManager.h"
#include "editor/LevelEditorManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/SteamWorkshopItem.h"
#include "editor/WorkshopLevelManager.h"
#include "editor/WorkshopService.h"
#include "editor/publish/LevelTagSelector.h"
#include "editor/screen/DeleteConfirmationDialog.h"
#include "editor/screen/DifficultyConfigurationPanel.h"
#include "engine/base/Text.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include "level/document/LevelEditorDataManager.h"
#include "modes/BattleRoyaleManager.h"
#include "modes/lastbot/BattleRoyaleFinalZone.h"
#include "modes/lastbot/BattleRoyalePlaces.h"
#include "modes/lastbot/UpgradeDropRobotStationSpawner.h"
#include "ui/widgets/MenuHelpers.h"
#include <set>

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

/// Tags that tell other players' games where the level belongs.
std::vector<std::string> tagsOf(const LevelEditorLevelData& level)
{
    if (!isArenaLevel(level))
        return {SteamWorkshopItemTag::LastBotStandingLevel};
    std::set<std::string> tiers;
    for (const LevelEditorDifficultyData& difficulty : level.DifficultyConfigurations)
        tiers.insert(EnumName(difficulty.DifficultyTier));
    return {tiers.begin(), tiers.end()};
}

/// Stores the id in the level's file, whatever the player is editing by now.
void storeWorkshopID(const std::string& levelPath, uint64_t id)
{
    const LevelEditorDataManager& levels = *LevelEditorDataManager::Instance();
    const std::shared_ptr<LevelEditorLevelData> stored = levels.LoadLevelData(levelPath),
                                                open = levels.GetCurrentLevelData();
    stored->WorkshopUploadID = id;
    levels.SaveLevelData(levelPath, *stored);
    if (open && levels.GetCurrentlyEditedLevelPath() == levelPath)
        open->WorkshopUploadID = id;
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
    type.Field("PublishingToWorkshopDisplay", &T::PublishingToWorkshopDisplay);
    type.Field("OpenInWorkshopButton", &T::OpenInWorkshopButton);
    type.Field("RemoveButton", &T::RemoveButton);
    type.Field("SteamSubscriberErrorDialog", &T::SteamSubscriberErrorDialog);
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
    type.Method("OnOpenInWorkshopClicked", &T::OnOpenInWorkshopClicked);
    type.Method("OnRemoveFromWorkshopPressed", &T::OnRemoveFromWorkshopPressed);
    type.Method("HideWorkshopAgreementDialog", &T::HideWorkshopAgreementDialog);
}

void LevelPublishDialog::OnCreated()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::WorkshopUploadFailForSubscriberAgreement, this,
                                                     &LevelPublishDialog::onUploadFailedFromSubscriberAgreement);
}

void LevelPublishDialog::OnFrame() { FollowTabKey(Self()); }

void LevelPublishDialog::Show()
{
    // Save in the same way as the save button, so that changed difficulties have to be beaten again.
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
    BeatDifficultiesPanel->SetActive(!isBeaten);
    UploadResponseLabel->SetText("");
    SteamSubscriberErrorDialog->SetActive(false);
    refreshWorkshopButtons();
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
    if (WorkshopService::Current().IsThere())
        createAndUpdateWorkshopItem();
    else
        UploadResponseLabel->SetText(Translated("editorLevelComplete"));
}

// --- Publishing ---

bool LevelPublishDialog::HasCreatedWorkshopItem() const { return _currentLevel->WorkshopUploadID != 0; }

void LevelPublishDialog::createAndUpdateWorkshopItem()
{
    LevelEditorFilesManager::Attempt(
        [this]
        {
            const WorkshopUpdateData item{.WorkshopUploadID = _currentLevel->WorkshopUploadID,
                                          .Title = _currentLevel->Title,
                                          .Description = _currentLevel->Description,
                                          .ContentFolderPath =
                                              LevelEditorDataManager::CreateExportedLevelFolder(*_currentLevel),
                                          .Tags = tagsOf(*_currentLevel)};
            _isPublishing = true;
            refreshWorkshopButtons();
            WorkshopService::Current().Publish(
                item,
                [dialog = Ref<LevelPublishDialog>(*this),
                 path = LevelEditorDataManager::Instance()->GetCurrentlyEditedLevelPath()](uint64_t id)
                {
                    if (id != 0)
                        LevelEditorFilesManager::Attempt([&] { storeWorkshopID(path, id); });
                    if (!dialog)
                        return;
                    dialog->UploadResponseLabel->SetText(Translated(id != 0 ? "workshopPublished" : "workshopRefused"));
                    dialog->onUpdateCallReturned();
                });
        });
}

void LevelPublishDialog::onUpdateCallReturned()
{
    _isPublishing = false;
    refreshWorkshopButtons();
}

void LevelPublishDialog::onUploadFailedFromSubscriberAgreement()
{
    if (!_isPublishing)
        return; // it was a challenge that could not be published
    SteamSubscriberErrorDialog->SetActive(true);
    onUpdateCallReturned();
}

void LevelPublishDialog::HideWorkshopAgreementDialog() { SteamSubscriberErrorDialog->SetActive(false); }

void LevelPublishDialog::refreshWorkshopButtons()
{
    const bool isThere = WorkshopService::Current().IsThere(), isPublished = isThere && HasCreatedWorkshopItem();
    PublishingToWorkshopDisplay->SetActive(_isPublishing);
    PublishButton->SetActive(!_isPublishing && areAllRequiredDifficultiesBeaten(*_currentLevel));
    PublishButton->FindBelow<LocalizedTextField>(Look::Everywhere)
        ->ChangeIDAndTryLocalize(isPublished ? "workshopUpdate"
                                 : isThere   ? "challengePublish"
                                             : "editorCheckLevel");
    RemoveButton->SetActive(isPublished && !_isPublishing);
    OpenInWorkshopButton->SetActive(isPublished && !SteamWorkshopItem::GetURL(_currentLevel->WorkshopUploadID).empty());
}

void LevelPublishDialog::OnOpenInWorkshopClicked()
{
    OpenInBrowser(SteamWorkshopItem::GetURL(_currentLevel->WorkshopUploadID));
}

void LevelPublishDialog::OnRemoveFromWorkshopPressed()
{
    LevelEditorUI::Instance()->DeleteConfirmationDialog->Show(
        Format(Translated("workshopRemoveQuestion"), _currentLevel->Title),
        {*this, [this]
         {
             WorkshopService::Current().Remove(_currentLevel->WorkshopUploadID);
             LevelEditorFilesManager::Attempt(
                 [] { storeWorkshopID(LevelEditorDataManager::Instance()->GetCurrentlyEditedLevelPath(), 0); });
             UploadResponseLabel->SetText("");
             refreshWorkshopButtons();
         }});
}

} // namespace tarnwick
