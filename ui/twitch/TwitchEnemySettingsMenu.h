#pragma once
#include "core/settings/DifficultyTier.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Dropdown;
class Label;
class Slider;
class TwitchEnemiesPerRoundSlider;
class TwitchEnemySettingsMenu;

/// One kind of robot: how many viewers may send into a fight, and from which tier on.
class TwitchEnemySettingDiplay : public Component
{
public:
    Ref<Slider> MaxEnemiesSlider;
    Ref<Dropdown> MinTierForSpawnDropdown;
    std::vector<DifficultyTier> SelectableDifficultyTiers;
    Ref<Label> EnemyLabel, MaxCountLabel;

    static void Describe(TypeOf<TwitchEnemySettingDiplay>& type);

    void Initialize(TwitchEnemySettingsMenu& ownerMenu, const std::string& enemySpawnID);
    /// -1 for one that cannot be chosen.
    int GetIndexForTier(DifficultyTier tier) const;
    void OnMinTierForSpawnDropdownChanged();
    void OnSliderValueChanged();

private:
    Ref<TwitchEnemySettingsMenu> _ownerMenu;
    /// Empty until it shows what is set.
    std::string _enemySpawnID;
};

/// What viewers may send.
class TwitchEnemySettingsMenu : public GamePanel
{
public:
    Ref<Object> TwitchEnemyDisplayTemplate, GridContainer;
    Ref<TwitchEnemiesPerRoundSlider> EnemiesPerRoundSlider;

    static void Describe(TypeOf<TwitchEnemySettingsMenu>& type);

    void Show();
};

} // namespace tarnwick
