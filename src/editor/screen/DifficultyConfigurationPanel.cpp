#include "editor/screen/DifficultyConfigurationPanel.h"
#include "ai/EnemyFactory.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/TweenMover.h"
#include "core/localization/LocalizationManager.h"
#include "editor/LevelEditorDifficultyManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/screen/DeleteConfirmationDialog.h"
#include "editor/timeline/LevelEditorAnimationPanel.h"
#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "robot/character/Character.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void DifficultyConfigurationPanel::Describe(TypeOf<DifficultyConfigurationPanel>& type)
{
    using T = DifficultyConfigurationPanel;
    type.Base<GamePanel>();
    type.Field("ExpandImage", &T::ExpandImage);
    type.Field("HiddenPosition", &T::HiddenPosition);
    type.Field("ShowHash", &T::ShowHash);
    type.Field("HideHash", &T::HideHash);
    type.Field("DifficultiesDropdown", &T::DifficultiesDropdown);
    type.Field("EnemyCostLabel", &T::EnemyCostLabel);
    type.Method("OnExpandClicked", &T::OnExpandClicked);
    type.Method("OnNewButtonClicked", &T::OnNewButtonClicked);
    type.Method("OnDeleteButtonClicked", &T::OnDeleteButtonClicked);
    type.Method("OnDropdownValueChanged", &T::OnDropdownValueChanged);
}

void DifficultyConfigurationPanel::Initialize()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::LevelEditorSelectionChanged, this,
                            &DifficultyConfigurationPanel::onSelectionChanged);
    for (Event<> event : {GlobalEvents::LevelEditorDifficultyConfigurationsChanged, GlobalEvents::UILanguageChanged})
        events.AddEventListener(event, this, &DifficultyConfigurationPanel::onDifficultiesChanged);
    _visibilePosition = Find<Rectangle>()->AnchoredPosition();
    hide();
    refresh();
}

void DifficultyConfigurationPanel::show()
{
    ExpandImage->Self().SetLocalEuler({});
    Find<TweenMover>()->AnchoredPositionTo(_visibilePosition, ShowHash);
    refresh();
}

void DifficultyConfigurationPanel::hide()
{
    ExpandImage->Self().SetLocalEuler({0, 0, 180});
    Find<TweenMover>()->AnchoredPositionTo(HiddenPosition, HideHash);
    _isExpandedFromButton = _isAutoExpanded = false;
}

void DifficultyConfigurationPanel::HideIfOpen()
{
    if (_isExpandedFromButton || _isAutoExpanded)
        hide();
}

void DifficultyConfigurationPanel::refresh()
{
    _isRefreshing = true;
    DifficultiesDropdown->Options = GetDropDownOptionData(*LevelEditorDataManager::Instance()->GetCurrentLevelData());
    DifficultiesDropdown->SetValue(LevelEditorDifficultyManager::Instance()->GetCurrentDifficultyIndex());
    DifficultiesDropdown->RefreshShownValue();
    _isRefreshing = false;
    refreshCostLabel();
}

void DifficultyConfigurationPanel::refreshCostLabel()
{
    EnemyCostLabel->Text =
        GetCostLabelText(LevelEditorDifficultyManager::Instance()->GetSelectedDifficultyData().EnemiesInLevel);
}

std::vector<DropdownOption> DifficultyConfigurationPanel::GetDropDownOptionData(const LevelEditorLevelData& levelData)
{
    const LocalizationManager& texts = *LocalizationManager::Instance();
    std::vector<DropdownOption> options;
    for (const LevelEditorDifficultyData& difficulty : levelData.DifficultyConfigurations)
    {
        const std::string name = EnumName(difficulty.DifficultyTier);
        const std::string tier = texts.HasTranslatedString(name) ? texts.GetTranslatedString(name) : name;
        const int cost = LevelEditorDifficultyManager::Instance()->GetCostOfAllEnemies(difficulty.EnemiesInLevel);
        options.push_back(
            {.Text = std::to_string(options.size() + 1) + " - " + tier + " (" + std::to_string(cost) + ")",
             .Picture = {},
             .Data = {}});
    }
    return options;
}

std::string DifficultyConfigurationPanel::GetCostLabelText(const std::vector<EnemyCount>& enemyCountList)
{
    const LevelEditorDifficultyManager& difficulties = *LevelEditorDifficultyManager::Instance();
    const LocalizationManager& texts = *LocalizationManager::Instance();
    std::string text;
    for (const EnemyCount& enemies : enemyCountList)
    {
        // Use the names from the library.
        const Character* kind = EnemyFactory::Instance()->GetEnemyTemplate(enemies.EnemyType);
        const std::string id = "thing" + EnumName(enemies.EnemyType);
        const std::string name = texts.HasTranslatedString(id) ? texts.GetTranslatedString(id)
                                 : kind                        ? kind->SpawnID
                                                               : "";
        text += (text.empty() ? "" : "\n") + std::to_string(enemies.Count) + " x " + name + " = " +
                std::to_string(difficulties.GetCostOfAllEnemies({enemies}));
    }
    return text;
}

bool DifficultyConfigurationPanel::wouldCoverSelection() const
{
    if (!Camera::Main())
        return false;
    constexpr float margin = 40; // around the centre of a robot
    const Rectangle& frame = *Find<Rectangle>();
    const Canvas& canvas = *frame.OnCanvas();
    const Vector2 corner(_visibilePosition.X, canvas.Height() + _visibilePosition.Y);
    return std::ranges::any_of(LevelEditorObjectPlacementManager::Instance()->GetSelectedSceneObjects(),
                               [&](const ObjectPlacedInLevel* placed)
                               {
                                   const Vector3 pixel = Camera::Main()->ToPixels(placed->GetCenterOfBoundsPosition());
                                   const Vector2 at = canvas.FromScreen({pixel.X, pixel.Y});
                                   return at.X > corner.X - margin && at.X < corner.X + frame.Width() + margin &&
                                          at.Y > corner.Y - frame.Height() - margin;
                               });
}

void DifficultyConfigurationPanel::onSelectionChanged()
{
    if (_isExpandedFromButton)
        return;
    const bool isWanted = LevelEditorObjectPlacementManager::Instance()->HasEnemySelected() &&
                          !LevelEditorAnimationManager::Instance()->HasSelectedAnimation() && !wouldCoverSelection();
    if (isWanted == _isAutoExpanded)
        return;
    isWanted ? show() : hide();
    _isAutoExpanded = isWanted;
}

void DifficultyConfigurationPanel::OnExpandClicked()
{
    if (_isExpandedFromButton || _isAutoExpanded)
        return hide();
    _isExpandedFromButton = true;
    show();
    LevelEditorUI::Instance()->AnimationPanel->HideIfOpen();
}

void DifficultyConfigurationPanel::OnNewButtonClicked()
{
    LevelEditorDifficultyManager::Instance()->AddNewDifficultyConfiguration();
}

void DifficultyConfigurationPanel::OnDeleteButtonClicked()
{
    LevelEditorDifficultyManager& difficulties = *LevelEditorDifficultyManager::Instance();
    const auto remove = [&difficulties]
    {
        LevelEditorObjectPlacementManager::Instance()->DeselectEverything();
        difficulties.DeleteCurrentDifficultyConfiguration();
    };
    // Ask first, because the enemies cannot be restored.
    if (const int enemies = difficulties.CountEnemiesOfCurrentDifficultyAlone(); enemies > 0)
        LevelEditorUI::Instance()->DeleteConfirmationDialog->Show(
            Format(Translated("editorDeleteDifficulty"), std::to_string(enemies)), remove);
    else
        remove();
}

void DifficultyConfigurationPanel::OnDropdownValueChanged()
{
    if (_isRefreshing)
        return;
    LevelEditorDifficultyManager::Instance()->SetCurrentDifficultyIndex(DifficultiesDropdown->Value());
    LevelEditorObjectPlacementManager::Instance()->DeselectEverything();
    refreshCostLabel();
}

} // namespace tarnwick
