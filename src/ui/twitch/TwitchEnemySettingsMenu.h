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

/// Settings for one kind of robot: how many of them viewers may send into a fight, and from which tier on.
class TwitchEnemySettingDiplay : public Component
{
public:
    Ref<Slider> MaxEnemiesSlider;
    Ref<Dropdown> MinTierForSpawnDropdown;
    std::vector<DifficultyTier> SelectableDifficultyTiers;
    Ref<Label> EnemyLabel, MaxCountLabel;

    static void Describe(TypeOf<TwitchEnemySettingDiplay>& type);

    void Initialize(TwitchEnemySettingsMenu& ownerMenu, const std::string& enemySpawnID);
    /// -1 if the tier cannot be selected.
    int GetIndexForTier(DifficultyTier tier) const;
    void OnMinTierForSpawnDropdownChanged();
    void OnSliderValueChanged();

private:
    Ref<TwitchEnemySettingsMenu> _ownerMenu;
    /// Empty while the controls are being filled.
    std::string _enemySpawnID;
};

/// Settings for the robots that viewers may send.
class TwitchEnemySettingsMenu : public GamePanel
{
public:
    Ref<Object> TwitchEnemyDisplayTemplate, GridContainer;
    Ref<TwitchEnemiesPerRoundSlider> EnemiesPerRoundSlider;

    static void Describe(TypeOf<TwitchEnemySettingsMenu>& type);

    void Show();
};

} // namespace tarnwick
