/*
 * Edits one challenge at a time through a pointer shared with the list in
 * ChallengeEditorDataManager, so a change made here is part of what that manager saves. Show()
 * picks a challenge, PopulateWithChallenge() copies it into the widgets, and the handlers write
 * changes back through SaveChallengeData(). The two text fields can be ahead of the data, so
 * storeTypedTexts() runs before the challenge is switched, playtested or published and before the
 * panel is hidden. Changes to levels, difficulties or modifiers also raise the version number
 * before they are saved. Playtesting and publishing both validate the challenge first and then
 * export it to a folder.
 */
#include "editor/challenges/ChallengeConfigUI.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/localization/LocalizedTextField.h"
#include "editor/LevelEditorFilesManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/SteamWorkshopItem.h"
#include "editor/WorkshopService.h"
#include "editor/challenges/ChallengeEditorDataManager.h"
#include "editor/challenges/ChallengeRows.h"
#include "editor/challenges/ExportedChallenge.h"
#include "editor/challenges/WorkshopChallengeManager.h"
#include "editor/files/LevelEditorLevelSelectionUI.h"
#include "editor/screen/DeleteConfirmationDialog.h"
#include "engine/base/Text.h"
#include "engine/input/Window.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include "level/document/LevelEditorDataManager.h"
#include "ui/GameUIRoot.h"
#include "ui/upgrades/UpgradeUI.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
constexpr int firstNumberOfMindTransfers = 5;

// The manager is dereferenced without a check, so it must exist before this panel is used.
ChallengeEditorDataManager& challenges() { return *ChallengeEditorDataManager::Instance(); }

/// Scrolls to the end of the list, because new items are added there and may be out of sight.
void showLast(Object& list)
{
    // An empty list has no last child: ChildCount() - 1 would be -1.
    if (list.ChildCount() > 0)
        list.FindAbove<ScrollView>()->Show(*list.Child(list.ChildCount() - 1).Find<Rectangle>());
}
} // namespace

// Registers members under names given as strings. The compiler does not compare a string with its
// member, so renaming one does not rename the other.
void ChallengeConfigUI::Describe(TypeOf<ChallengeConfigUI>& type)
{
    using T = ChallengeConfigUI;
    type.Base<GamePanel>();
    type.Field("ChallengeListContainer", &T::ChallengeListContainer);
    type.Field("ChallengeListItemDisplayTemplate", &T::ChallengeListItemDisplayTemplate);
    type.Field("EditChallengeTitle", &T::EditChallengeTitle);
    type.Field("EditChallengeDescription", &T::EditChallengeDescription);
    type.Field("ChallengeLevelsContainer", &T::ChallengeLevelsContainer);
    type.Field("LevelEditorChallengeLevelDisplayTemplate", &T::LevelEditorChallengeLevelDisplayTemplate);
    type.Field("AddLevelButton", &T::AddLevelButton);
    type.Field("PlaytestChallengeButton", &T::PlaytestChallengeButton);
    type.Field("ChallengeExportErrorArea", &T::ChallengeExportErrorArea);
    type.Field("ChallengeExportErrorText", &T::ChallengeExportErrorText);
    type.Field("MustBeatChallengeUI", &T::MustBeatChallengeUI);
    type.Field("PublishToWorkshopButton", &T::PublishToWorkshopButton);
    type.Field("PublishingToWorkshopStatus", &T::PublishingToWorkshopStatus);
    type.Field("OpenInWorkshopButton", &T::OpenInWorkshopButton);
    type.Field("RemoveWorkshopButton", &T::RemoveWorkshopButton);
    type.Field("GameModifierSelectionScreen", &T::GameModifierSelectionScreen);
    type.Field("GameModifierArmorToggle", &T::GameModifierArmorToggle);
    type.Field("GameModifierGreatswordToggle", &T::GameModifierGreatswordToggle);
    type.Field("GameModifierRandomUpgradeToggle", &T::GameModifierRandomUpgradeToggle);
    type.Field("GameModifierMindTransferToggle", &T::GameModifierMindTransferToggle);
    type.Field("MindTransferSliderRoot", &T::MindTransferSliderRoot);
    type.Field("GameModifierMindTransferSlider", &T::GameModifierMindTransferSlider);
    type.Field("GameModifierMindTransferLabel", &T::GameModifierMindTransferLabel);
    type.Method("CreateAndEditNewChallenge", &T::CreateAndEditNewChallenge);
    type.Method("OnDeleteChallengePressed", &T::OnDeleteChallengePressed);
    type.Method("OnAddLevelButtonPressed", &T::OnAddLevelButtonPressed);
    type.Method("OnConfigureUpgradesClicked", &T::OnConfigureUpgradesClicked);
    type.Method("ShowGameModifierDisplay", &T::ShowGameModifierDisplay);
    type.Method("OnGameModifierUIElementsUpdated", &T::OnGameModifierUIElementsUpdated);
    type.Method("OnCloseGameModifierDialogClicked", &T::OnCloseGameModifierDialogClicked);
    type.Method("PlaytestCurrentChallenge", &T::PlaytestCurrentChallenge);
    type.Method("OnPublishToWorkshopPressed", &T::OnPublishToWorkshopPressed);
    type.Method("OnOpenInWorkshopClicked", &T::OnOpenInWorkshopClicked);
    type.Method("OnRemoveFromWorkshopButtonClicked", &T::OnRemoveFromWorkshopButtonClicked);
}

void ChallengeConfigUI::OnCreated()
{
    // CreateAndEditNewChallenge() relies on this listener to make the row for the new challenge.
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::ChallengeEditorListChanged, this,
                                                     &ChallengeConfigUI::populateChallengeList);
    for (TextInput* input : {EditChallengeTitle.Get(), EditChallengeDescription.Get()})
        input->EndEdit.Add({*this, [this](const std::string&) { storeTypedTexts(); }});
    // Quitting can come while a text is still being typed, before EndEdit has stored it. There may
    // be no window, so the result of the search is checked.
    if (Window* window = App::Current().Find<Window>())
        window->QuitAsked.Add({*this, [this] { storeTypedTexts(); }});
}

void ChallengeConfigUI::OnFrame() { FollowTabKey(Self()); }

void ChallengeConfigUI::Show()
{
    Self().SetActive(true);
    LoadLatestOrCreateChallenge();
    DispatchEvent(GlobalEvents::LevelEditorDialogueOpenedOrClosed);
}

void ChallengeConfigUI::Hide()
{
    // Must come first, while the fields still hold what the player typed.
    storeTypedTexts();
    // Levels may be edited while the panel is closed, so they are read again the next time it is
    // open. This also gives a level that could not be read another chance.
    _levels.clear();
    GamePanel::Hide();
    DispatchEvent(GlobalEvents::LevelEditorDialogueOpenedOrClosed);
}

// --- The challenges ---

void ChallengeConfigUI::populateChallengeList()
{
    // Keep the existing rows: one of them may be the target of the press that has just ended the editing of a title.
    const auto& all = challenges().GetChallenges();
    const std::vector<ChallengeListItemDisplay*> rows =
        ChallengeListContainer->AllBelow<ChallengeListItemDisplay>(Look::Everywhere);
    // Runs over the longer of the two lists. With 3 challenges and 5 rows, rows 0 to 2 are filled
    // again and rows 3 and 4 are destroyed; with 5 challenges and 3 rows, two rows are added.
    for (size_t i = 0; i < std::max(all.size(), rows.size()); ++i)
        if (i >= all.size())
            rows[i]->Self().Destroy();
        else if (i < rows.size())
            rows[i]->Populate(all[i]);
        else
            App::Current()
                .World.Instantiate(*ChallengeListItemDisplayTemplate, Placement(*ChallengeListContainer))
                .Populate(all[i]);
}

// Leaves the panel with a challenge to edit in either case, which the other methods need because
// they use the current challenge without checking for null. The latest is the last in the list,
// not the one that was edited last.
void ChallengeConfigUI::LoadLatestOrCreateChallenge()
{
    populateChallengeList();
    if (challenges().GetChallenges().empty())
        CreateAndEditNewChallenge();
    else
        PopulateWithChallenge(challenges().GetChallenges().back());
}

void ChallengeConfigUI::CreateAndEditNewChallenge()
{
    const auto created = LevelEditorChallengeData::CreateNew();
    challenges().AddChallenge(created);
    PopulateWithChallenge(created);
    // The listener adds the row during this event, so scrolling to the last row has to come
    // afterwards.
    DispatchEvent(GlobalEvents::ChallengeEditorListChanged);
    showLast(*ChallengeListContainer);
}

// The argument must not be null. The order of the steps matters: the old texts are stored first,
// then the challenge is replaced, then the fields are filled.
void ChallengeConfigUI::PopulateWithChallenge(std::shared_ptr<LevelEditorChallengeData> levelEditorChallengeData)
{
    // The fields still belong to the previous challenge here. Once the pointer has changed, the
    // same call would write the old title and description into the new challenge.
    storeTypedTexts();
    ChallengeExportErrorArea->SetActive(false);
    _currentChallengeData = std::move(levelEditorChallengeData);
    // Sent after the pointer has changed, so that listeners who ask for the edited challenge get
    // the new one.
    DispatchEvent(GlobalEvents::ChallengeEditorSelectionChanged);
    EditChallengeTitle->SetText(_currentChallengeData->Title);
    EditChallengeDescription->SetText(_currentChallengeData->Description);
    GameModifierSelectionScreen->SetActive(false);
    RefreshButtonsBasedOnChallengeBeaten();
    PublishingToWorkshopStatus->Self().SetActive(false);
    refreshLevelsList();
}

// Does nothing before the first challenge is chosen, or while one is being deleted. Comparing the
// texts first avoids a save when nothing was typed, so this can be called freely.
void ChallengeConfigUI::storeTypedTexts()
{
    if (_currentChallengeData && (_currentChallengeData->Title != EditChallengeTitle->Text() ||
                                  _currentChallengeData->Description != EditChallengeDescription->Text()))
        SaveChallengeData();
}

void ChallengeConfigUI::SaveChallengeData()
{
    // Keeps the old title while storing the new one, to find out below whether the list is out of
    // date.
    const std::string titleBefore = std::exchange(_currentChallengeData->Title, EditChallengeTitle->Text());
    _currentChallengeData->Description = EditChallengeDescription->Text();
    challenges().SaveData();
    // The rows are refreshed only for a new title. A changed description alone leaves the list as
    // it is.
    if (titleBefore != _currentChallengeData->Title)
        populateChallengeList();
    // A raised version number can mean that the challenge has to be beaten again, so the buttons
    // are brought up to date with each save.
    RefreshButtonsBasedOnChallengeBeaten();
}

void ChallengeConfigUI::OnDeleteChallengePressed()
{
    const std::string name = ChallengeListItemDisplay::NameOf(*_currentChallengeData);
    LevelEditorUI::Instance()->DeleteConfirmationDialog->Show(
        Format(Translated("challengeDelete"), name), {*this, [this]
                                                      {
                                                          // Clears the current challenge before the next one
                                                          // is loaded. Otherwise PopulateWithChallenge() would
                                                          // first store the typed texts in the challenge that
                                                          // has just been removed.
                                                          const auto deleted = std::exchange(_currentChallengeData, {});
                                                          challenges().RemoveChallenge(*deleted);
                                                          LoadLatestOrCreateChallenge();
                                                      }});
}

// --- Levels ---

std::shared_ptr<const LevelEditorLevelData> ChallengeConfigUI::GetLevel(const std::string& levelPath)
{
    // A null entry is a valid result too: a level that could not be read is remembered as missing,
    // and is not read again for each row or refresh.
    const auto known = _levels.find(levelPath);
    if (known != _levels.end())
        return known->second;
    std::shared_ptr<LevelEditorLevelData> level;
    try
    {
        level = LevelEditorDataManager::Instance()->LoadLevelData(levelPath);
        // Only the data about the level is needed here, so its objects are not kept in memory
        // while the panel is open.
        level->RootLevelObject.reset();
    }
    catch (const std::runtime_error&) // the row shows that the level is missing
    {
    }
    // Still null if loading threw a runtime_error. Other exceptions leave the method before
    // anything is remembered.
    return _levels[levelPath] = level;
}

// Builds all rows anew, because each row is given its index when it is populated. Call this
// whenever levels are added, removed or reordered.
void ChallengeConfigUI::refreshLevelsList()
{
    ChallengeLevelsContainer->DestroyChildren();
    _levelDisplays.clear();
    const int count = static_cast<int>(_currentChallengeData->LevelsAndDifficulties.size());
    for (int i = 0; i < count; ++i)
    {
        LevelEditorChallengeLevelDisplay& row = App::Current().World.Instantiate(
            *LevelEditorChallengeLevelDisplayTemplate, Placement(*ChallengeLevelsContainer));
        row.Populate(*this, i);
        // The first level cannot move up and the last cannot move down. Of three levels, row 0
        // gets only down, row 1 both, and row 2 only up; a single level gets neither.
        row.ShowUpDown(i > 0, i < count - 1);
        _levelDisplays.emplace_back(row);
    }
    PlaytestChallengeButton->SetActive(count > 0);
    // The limit is kept by hiding the button: AddLevelFileEntry() itself does not check the count.
    AddLevelButton->SetActive(count < ExportedChallengeData::MostLevels);
}

// Returns null and logs a warning for an index out of range. The pointer leads into the vector, so
// it must not be kept once levels are added or removed.
LevelAndDifficulty* ChallengeConfigUI::itemAt(int index) const
{
    std::vector<LevelAndDifficulty>& items = _currentChallengeData->LevelsAndDifficulties;
    if (index >= 0 && index < std::ssize(items))
        return &items[static_cast<size_t>(index)];
    TheLog().Warning("The challenge has no level " + std::to_string(index));
    return nullptr;
}

void ChallengeConfigUI::OnAddLevelButtonPressed()
{
    LevelEditorUI::Instance()->LevelSelectorUI->Show(
        {*this, [this](const LevelFileEntry& entry) { AddLevelFileEntry(entry); }});
}

void ChallengeConfigUI::AddLevelFileEntry(const LevelFileEntry& levelFileEntry)
{
    // Comes before the save, so that the new number is stored together with the new level.
    BumpSavedVersionNumber();
    _currentChallengeData->LevelsAndDifficulties.push_back({levelFileEntry.PathUnderLevelsFolder});
    SaveChallengeData();
    refreshLevelsList();
    showLast(*ChallengeLevelsContainer);
}

void ChallengeConfigUI::RemoveItemAtIndex(int i)
{
    // Also protects the erase below, which would be undefined for an index out of range.
    if (!itemAt(i))
        return;
    std::vector<LevelAndDifficulty>& items = _currentChallengeData->LevelsAndDifficulties;
    items.erase(items.begin() + i);
    BumpSavedVersionNumber();
    // The rows after the removed one were given indices that are now one too high.
    refreshLevelsList();
    SaveChallengeData();
}

void ChallengeConfigUI::swapIndices(int a, int b)
{
    // Moving the first level up asks for index -1, and moving the last one down asks for the index
    // after the end. Both give null here, and nothing is changed or saved.
    LevelAndDifficulty *one = itemAt(a), *other = itemAt(b);
    if (!one || !other)
        return;
    // Swaps the whole entries, so a level takes its difficulty and its dialogue tag along.
    std::swap(*one, *other);
    BumpSavedVersionNumber();
    refreshLevelsList();
    SaveChallengeData();
}

void ChallengeConfigUI::SetItemDifficulty(int itemIndex, int difficultyIndex)
{
    LevelAndDifficulty* item = itemAt(itemIndex);
    // Choosing the same difficulty again must not raise the version number, since the player would
    // have to beat an unchanged challenge again.
    if (!item || item->DifficultyIndex == difficultyIndex)
        return;
    item->DifficultyIndex = difficultyIndex;
    BumpSavedVersionNumber();
    SaveChallengeData();
}

void ChallengeConfigUI::SetItemDialogueTagOverride(int itemIndex, const std::string& tagOverride)
{
    LevelAndDifficulty* item = itemAt(itemIndex);
    if (!item)
        return;
    // The version number stays the same, unlike after a change of difficulty.
    item->DialogueTagOverride = tagOverride;
    SaveChallengeData();
}

// --- Rules ---

void ChallengeConfigUI::OnConfigureUpgradesClicked()
{
    GameUIRoot::Instance()->UpgradeUI->Show({.ChallengeUpgradeConfigMode = true});
}

void ChallengeConfigUI::ShowGameModifierDisplay()
{
    // Setting the toggles and the slider can report a change. Without this flag,
    // OnGameModifierUIElementsUpdated() would read toggles that are only partly filled, and
    // overwrite the stored modifiers with them.
    _isPopulatingGameModifierToggles = true;
    GameModifierSelectionScreen->SetActive(true);
    std::optional<std::vector<GameplayModifierType>>& modifiers = _currentChallengeData->GameplayModifiers;
    // No list means that modifiers were never set up, which differs from an empty list, where all
    // are off. Only the first case gets the starting number of mind transfers; later visits keep
    // the player's number.
    if (!modifiers)
    {
        modifiers.emplace();
        _currentChallengeData->NumMindTransfers = firstNumberOfMindTransfers;
    }
    const auto show = [&](Toggle& toggle, GameplayModifierType modifier)
    { toggle.SetOn(std::ranges::find(*modifiers, modifier) != modifiers->end()); };
    show(*GameModifierArmorToggle, GameplayModifierType::EnemiesHaveArmor);
    show(*GameModifierGreatswordToggle, GameplayModifierType::SwordIsGreatsword);
    show(*GameModifierRandomUpgradeToggle, GameplayModifierType::UpgradesAreRandom);
    show(*GameModifierMindTransferToggle, GameplayModifierType::TransferConsciousnessToKiller);
    GameModifierMindTransferSlider->SetValue(static_cast<float>(_currentChallengeData->NumMindTransfers));
    refreshMindTransfers();
    _isPopulatingGameModifierToggles = false;
}

void ChallengeConfigUI::refreshMindTransfers()
{
    // Reads the toggle but takes the number from the challenge, so callers must set the toggle and
    // store the number before calling this.
    MindTransferSliderRoot->SetActive(GameModifierMindTransferToggle->IsOn());
    GameModifierMindTransferLabel->Text = std::to_string(_currentChallengeData->NumMindTransfers);
}

void ChallengeConfigUI::OnGameModifierUIElementsUpdated()
{
    if (_isPopulatingGameModifierToggles)
        return;
    // Starts again from an empty list, so a modifier disappears when its toggle is off and none is
    // listed twice. A modifier without a toggle in the loop below would be lost here; a new one
    // needs an entry there and in ShowGameModifierDisplay().
    std::vector<GameplayModifierType>& modifiers = _currentChallengeData->GameplayModifiers.emplace();
    for (const auto& [toggle, modifier] :
         {std::pair(&GameModifierArmorToggle, GameplayModifierType::EnemiesHaveArmor),
          {&GameModifierGreatswordToggle, GameplayModifierType::SwordIsGreatsword},
          {&GameModifierRandomUpgradeToggle, GameplayModifierType::UpgradesAreRandom},
          {&GameModifierMindTransferToggle, GameplayModifierType::TransferConsciousnessToKiller}})
        if ((*toggle)->IsOn())
            modifiers.push_back(modifier);
    // The cast drops any fraction, so 5.9 becomes 5. The number is stored even while the toggle is
    // off, and is still there when it is turned on again.
    _currentChallengeData->NumMindTransfers = static_cast<int>(GameModifierMindTransferSlider->Value());
    refreshMindTransfers();
    BumpSavedVersionNumber();
    SaveChallengeData();
}

bool ChallengeConfigUI::StepBack(const BackPress& press)
{
    // While the modifiers are shown, the step ends here and does not reach GamePanel, so the panel
    // itself stays open.
    if (!GameModifierSelectionScreen->IsActive())
        return GamePanel::StepBack(press);
    OnCloseGameModifierDialogClicked();
    return true;
}

void ChallengeConfigUI::OnCloseGameModifierDialogClicked() { GameModifierSelectionScreen->SetActive(false); }

// --- Playtesting ---

void ChallengeConfigUI::PlaytestCurrentChallenge()
{
    // The check and the export both read the challenge and not the fields, so text that is still
    // being typed has to be stored first.
    storeTypedTexts();
    if (ValidateChallengeAndDisplayError())
        return;
    LevelEditorFilesManager::Attempt(
        [this]
        {
            // The path has to be handed over before the scene is left. The export runs first, as
            // an argument: if it throws, no path is set and the player stays in the editor.
            WorkshopChallengeManager::SetAfterSceneLoadPlaytestPath(
                ChallengeEditorDataManager::CreateExportedChallengeFolder(*_currentChallengeData),
                _currentChallengeData->UniqueChallengeID);
            SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
        });
}

bool ChallengeConfigUI::ValidateChallengeAndDisplayError()
{
    const std::string error = ChallengeEditorDataManager::CheckChallengeForError(*_currentChallengeData);
    // An empty error also hides the message of an earlier attempt.
    ChallengeExportErrorArea->SetActive(!error.empty());
    ChallengeExportErrorText->Text = error;
    if (!error.empty())
        showStatus(""); // the status would be in the same place
    return !error.empty();
}

// Works out all the buttons from four facts: whether there is a service, whether the challenge has
// an item, whether it is beaten, and whether an upload is running. For a beaten challenge with
// upload ID 0 and no upload running, only the publish button is shown. With an ID, that button
// offers an update, and the button for removal joins it. Without a service, all of them are
// hidden.
void ChallengeConfigUI::RefreshButtonsBasedOnChallengeBeaten()
{
    const bool isThere = WorkshopService::Current().IsThere(), isPublished = isThere && HasCreatedWorkshopItem();
    MustBeatChallengeUI->SetActive(isThere && !_currentChallengeData->IsBeaten());
    // There is one flag for the whole panel, so an upload hides this button for whichever
    // challenge is selected.
    PublishToWorkshopButton->SetActive(isThere && _currentChallengeData->IsBeaten() && !_isPublishing);
    PublishToWorkshopButton->FindBelow<LocalizedTextField>(Look::Everywhere)
        ->ChangeIDAndTryLocalize(isPublished ? "workshopUpdate" : "challengePublish");
    // If a published challenge has to be beaten again, its page remains, but a hint takes the place of these buttons.
    const bool hasRoom = isPublished && _currentChallengeData->IsBeaten() && !_isPublishing;
    RemoveWorkshopButton->SetActive(hasRoom);
    OpenInWorkshopButton->SetActive(hasRoom &&
                                    !SteamWorkshopItem::GetURL(_currentChallengeData->WorkshopUploadID).empty());
}

// --- Publishing ---

void ChallengeConfigUI::showStatus(const std::string& text)
{
    PublishingToWorkshopStatus->SetText(text);
    PublishingToWorkshopStatus->Self().SetActive(!text.empty());
}

void ChallengeConfigUI::OnPublishToWorkshopPressed()
{
    storeTypedTexts();
    if (!ValidateChallengeAndDisplayError())
        LevelEditorFilesManager::Attempt([this] { createAndUpdateWorkshopItem(); });
}

void ChallengeConfigUI::createAndUpdateWorkshopItem()
{
    // An upload ID of 0 makes a new item; any other ID updates the existing one.
    const std::shared_ptr<LevelEditorChallengeData> challenge = _currentChallengeData;
    const WorkshopUpdateData item{.WorkshopUploadID = challenge->WorkshopUploadID,
                                  .Title = challenge->Title,
                                  .Description = challenge->Description,
                                  .ContentFolderPath =
                                      ChallengeEditorDataManager::CreateExportedChallengeFolder(*challenge),
                                  .Tags = {SteamWorkshopItemTag::Challenge}};
    // Set only after the export above has succeeded: if that throws, the buttons stay usable. It
    // is also set before the request, because a service may call back before Publish() returns,
    // and the callback clears it.
    _isPublishing = true;
    RefreshButtonsBasedOnChallengeBeaten();
    showStatus(Translated("workshopPublishing"));
    // The callback keeps the ID of the challenge instead of a pointer to it, and a reference to
    // the panel that it can test. An upload that finishes late is therefore still recorded when
    // the panel is gone. A refusal gives 0, which leaves the stored upload ID as it was.
    WorkshopService::Current().Publish(
        item,
        [screen = Ref<ChallengeConfigUI>(*this), challengeID = challenge->UniqueChallengeID](uint64_t id)
        {
            // The player may have left the editor in the meantime, and returning to it reloads the challenges.
            for (const std::shared_ptr<LevelEditorChallengeData>& own : challenges().GetChallenges())
                if (id != 0 && own->UniqueChallengeID == challengeID)
                    own->WorkshopUploadID = id, challenges().SaveData();
            // From here on only the display is concerned, and the result has already been saved.
            if (!screen)
                return;
            screen->_isPublishing = false;
            screen->RefreshButtonsBasedOnChallengeBeaten();
            screen->showStatus(Translated(id != 0 ? "workshopPublished" : "workshopRefused"));
        });
}

void ChallengeConfigUI::OnOpenInWorkshopClicked()
{
    OpenInBrowser(SteamWorkshopItem::GetURL(_currentChallengeData->WorkshopUploadID));
}

void ChallengeConfigUI::OnRemoveFromWorkshopButtonClicked()
{
    LevelEditorUI::Instance()->DeleteConfirmationDialog->Show(
        Format(Translated("workshopRemoveQuestion"), ChallengeListItemDisplay::NameOf(*_currentChallengeData)),
        {*this, [this]
         {
             // Hands over the old ID and clears it in one step. For ID 42, the service is asked to
             // remove 42 and the challenge keeps 0, so publishing it again makes a new item.
             WorkshopService::Current().Remove(std::exchange(_currentChallengeData->WorkshopUploadID, 0));
             showStatus("");
             // Stores the cleared ID, and also refreshes the buttons, which then offer to publish
             // instead of to update.
             SaveChallengeData();
         }});
}

} // namespace tarnwick
