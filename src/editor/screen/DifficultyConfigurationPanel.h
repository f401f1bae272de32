#pragma once
#include "core/input/TweenHash.h"
#include "engine/ui/Dropdown.h"
#include "level/document/LevelEditorLevelData.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Shows a level's difficulties: which one is being edited, and what its enemies cost. A button rolls it down. It also
/// opens while an enemy is selected, unless it would cover that enemy.
class DifficultyConfigurationPanel final : public GamePanel
{
public:
    Ref<Rectangle> ExpandImage;
    Vector2 HiddenPosition;
    TweenHash ShowHash, HideHash;
    Ref<Dropdown> DifficultiesDropdown;
    Ref<Label> EnemyCostLabel;

    static void Describe(TypeOf<DifficultyConfigurationPanel>& type);

    /// Called once, when the editor's screen is first shown.
    void Initialize();
    void HideIfOpen();

    // Its controls.
    void OnExpandClicked();
    void OnNewButtonClicked();
    void OnDeleteButtonClicked();
    void OnDropdownValueChanged();

    static std::vector<DropdownOption> GetDropDownOptionData(const LevelEditorLevelData& levelData);
    static std::string GetCostLabelText(const std::vector<EnemyCount>& enemyCountList);

private:
    void onSelectionChanged();
    bool wouldCoverSelection() const;
    void onDifficultiesChanged() { refresh(); }
    void show();
    void hide();
    void refresh();
    void refreshCostLabel();

    Vector2 _visibilePosition;
    bool _isExpandedFromButton = false, _isAutoExpanded = false, _isRefreshing = false;
};

} // namespace tarnwick
