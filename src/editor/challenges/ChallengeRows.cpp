#include "editor/challenges/ChallengeRows.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorFilesManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/challenges/ChallengeConfigUI.h"
#include "editor/publish/LevelTagSelector.h"
#include "editor/screen/DifficultyConfigurationPanel.h"
#include "engine/base/Text.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "level/document/LevelEditorLevelData.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

// --- ChallengeListItemDisplay ---

void ChallengeListItemDisplay::Describe(TypeOf<ChallengeListItemDisplay>& type)
{
    type.Field("Name", &ChallengeListItemDisplay::Name);
    type.Field("HighlightImage", &ChallengeListItemDisplay::HighlightImage);
    type.Method("OnClick", &ChallengeListItemDisplay::OnClick);
}

std::string ChallengeListItemDisplay::NameOf(const LevelEditorChallengeData& challenge)
{
    return challenge.Title.empty() ? Translated("challengeWithoutName") : challenge.Title;
}

void ChallengeListItemDisplay::OnCreated()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::ChallengeEditorSelectionChanged, this,
                                                     &ChallengeListItemDisplay::refreshHighlight);
}

void ChallengeListItemDisplay::Populate(std::shared_ptr<LevelEditorChallengeData> challenge)
{
    _challengeItem = std::move(challenge);
    Name->Text = NameOf(*_challengeItem);
    refreshHighlight();
}

void ChallengeListItemDisplay::refreshHighlight()
{
    HighlightImage->SetActive(FindAbove<ChallengeConfigUI>()->GetCurrentlyEditedChallenge() == _challengeItem);
}

void ChallengeListItemDisplay::OnClick() { FindAbove<ChallengeConfigUI>()->PopulateWithChallenge(_challengeItem); }

// --- LevelEditorChallengeLevelDisplay ---

void LevelEditorChallengeLevelDisplay::Describe(TypeOf<LevelEditorChallengeLevelDisplay>& type)
{
    using T = LevelEditorChallengeLevelDisplay;
    type.Field("DeleteButton", &T::DeleteButton);
    type.Field("MoveUpButton", &T::MoveUpButton);
    type.Field("MoveDownButton", &T::MoveDownButton);
    type.Field("LevelName", &T::LevelName);
    type.Field("DifficultiesDropdown", &T::DifficultiesDropdown);
    type.Field("EnemiesListLabel", &T::EnemiesListLabel);
    type.Field("LowestHeight", &T::LowestHeight);
    type.Field("DialogueTagLabel", &T::DialogueTagLabel);
    type.Field("LevelInfoBox", &T::LevelInfoBox);
    type.Field("LevelNotFoundBox", &T::LevelNotFoundBox);
    type.Field("LevelNotFoundMessage", &T::LevelNotFoundMessage);
    type.Method("OnDeleteClicked", &T::OnDeleteClicked);
    type.Method("OnMoveUpClicked", &T::OnMoveUpClicked);
    type.Method("OnMoveDownClicked", &T::OnMoveDownClicked);
    type.Method("OnSelectedDiffiultyChanged", &T::OnSelectedDiffiultyChanged);
    type.Method("OnDialogueButtonClicked", &T::OnDialogueButtonClicked);
}

void LevelEditorChallengeLevelDisplay::Populate(ChallengeConfigUI& editor, int index)
{
    const LevelAndDifficulty& item =
        editor.GetCurrentlyEditedChallenge()->LevelsAndDifficulties.at(static_cast<size_t>(index));
    _editor = editor;
    _index = index;
    _levelData = editor.GetLevel(item.LevelPath);
    LevelInfoBox->SetActive(_levelData != nullptr);
    LevelNotFoundBox->SetActive(!_levelData);
    const bool exists = LevelEditorFilesManager::Instance()->LevelFileExists(item.LevelPath);
    LevelNotFoundMessage->Text =
        Format(Translated(exists ? "challengeLevelUnreadable" : "challengeLevelNotFound"), item.FullPath());
    if (!_levelData)
        return;
    LevelName->Text = item.LevelPath.substr(item.LevelPath.rfind('/') + 1);
    // If the level no longer has this difficulty, nothing is selected, so that any of the others can be chosen. The
    // value comes first, because the options would limit it.
    DifficultiesDropdown->SetValue(item.DifficultyIndex);
    DifficultiesDropdown->Options = DifficultyConfigurationPanel::GetDropDownOptionData(*_levelData);
    DifficultiesDropdown->RefreshShownValue();
    refreshEnemies();
    DialogueTagLabel->Text = LevelTagSelector::ShownTag(item.DialogueTagOverride.empty() ? _levelData->DialogueTag
                                                                                         : item.DialogueTagOverride);
}

void LevelEditorChallengeLevelDisplay::ShowUpDown(bool up, bool down)
{
    MoveUpButton->SetActive(up);
    MoveDownButton->SetActive(down);
}

void LevelEditorChallengeLevelDisplay::refreshEnemies()
{
    const auto index = static_cast<size_t>(DifficultiesDropdown->Value());
    const std::vector<LevelEditorDifficultyData>& difficulties = _levelData->DifficultyConfigurations;
    EnemiesListLabel->Text = index < difficulties.size()
                                 ? DifficultyConfigurationPanel::GetCostLabelText(difficulties[index].EnemiesInLevel)
                                 : "";
    const float needed = EnemiesListLabel->Find<Rectangle>()->PreferredHeight() + 16;
    Find<Rectangle>()->SetHeight(std::max(LowestHeight, needed));
}

void LevelEditorChallengeLevelDisplay::OnDeleteClicked() { _editor->RemoveItemAtIndex(_index); }
void LevelEditorChallengeLevelDisplay::OnMoveUpClicked() { _editor->MoveItemAtIndexUp(_index); }
void LevelEditorChallengeLevelDisplay::OnMoveDownClicked() { _editor->MoveItemAtIndexDown(_index); }

void LevelEditorChallengeLevelDisplay::OnSelectedDiffiultyChanged()
{
    _editor->SetItemDifficulty(_index, DifficultiesDropdown->Value());
    refreshEnemies();
}

void LevelEditorChallengeLevelDisplay::OnDialogueButtonClicked()
{
    LevelEditorUI::Instance()->LevelTagSelector->Show({*this, [this](const std::string& tag)
                                                       {
                                                           DialogueTagLabel->Text = LevelTagSelector::ShownTag(tag);
                                                           _editor->SetItemDialogueTagOverride(_index, tag);
                                                       }});
}

} // namespace tarnwick
