/*
 * Shows one row of controls for each kind of enemy that viewers can spawn, and stores each change
 * as soon as it is made. Show throws away the old rows and builds new ones, so the menu starts
 * from the current settings each time it opens. A row gets its spawn ID only after its controls
 * are filled; until then its handlers do nothing.
 */
#include "ui/twitch/TwitchEnemySettingsMenu.h"
#include "ai/EnemyFactory.h"
#include "core/settings/SettingsManager.h"
#include "engine/describe/EnumNames.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Slider.h"
#include "ui/twitch/TwitchEnemiesPerRoundSlider.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

// --- One kind ---

void TwitchEnemySettingDiplay::Describe(TypeOf<TwitchEnemySettingDiplay>& type)
{
    using T = TwitchEnemySettingDiplay;
    type.Field("MaxEnemiesSlider", &T::MaxEnemiesSlider);
    type.Field("MinTierForSpawnDropdown", &T::MinTierForSpawnDropdown);
    type.Field("SelectableDifficultyTiers", &T::SelectableDifficultyTiers);
    type.Field("EnemyLabel", &T::EnemyLabel);
    type.Field("MaxCountLabel", &T::MaxCountLabel);
    type.Method("OnMinTierForSpawnDropdownChanged", &T::OnMinTierForSpawnDropdownChanged);
    type.Method("OnSliderValueChanged", &T::OnSliderValueChanged);
}

// Meant for a fresh row, as the menu makes it: on a second call the old ID would still be set, and
// filling the controls could write to the settings of the previous enemy.
void TwitchEnemySettingDiplay::Initialize(TwitchEnemySettingsMenu& ownerMenu, const std::string& enemySpawnID)
{
    const SettingsManager& settings = *SettingsManager::Instance();
    _ownerMenu = ownerMenu;
    EnemyLabel->Text = enemySpawnID;
    MinTierForSpawnDropdown->Options.clear();
    // The options keep the order of SelectableDifficultyTiers, because the position in the
    // dropdown is the only link back to the tier.
    for (DifficultyTier tier : SelectableDifficultyTiers)
        MinTierForSpawnDropdown->Options.push_back({.Text = Translated(EnumName(tier))});
    MinTierForSpawnDropdown->SetValue(GetIndexForTier(settings.GetMinTierForTwitchEnemy(enemySpawnID)));
    MinTierForSpawnDropdown->RefreshShownValue();
    const int most = settings.GetMaxNumTwitchEnemiesPerRound(enemySpawnID);
    // Set here as well, since OnSliderValueChanged, which otherwise updates the label, returns
    // early while the ID is empty.
    MaxCountLabel->Text = std::to_string(most);
    MaxEnemiesSlider->SetValue(static_cast<float>(most));
    _enemySpawnID = enemySpawnID;
}

int TwitchEnemySettingDiplay::GetIndexForTier(DifficultyTier tier) const
{
    const auto found = std::ranges::find(SelectableDifficultyTiers, tier);
    return found == SelectableDifficultyTiers.end() ? -1 : static_cast<int>(found - SelectableDifficultyTiers.begin());
}

void TwitchEnemySettingDiplay::OnMinTierForSpawnDropdownChanged()
{
    // An index of -1, which GetIndexForTier gives for a tier that is not in the list, would become
    // a huge number here and fail the range check, so the stored tier would be kept.
    const size_t index = static_cast<size_t>(MinTierForSpawnDropdown->Value());
    if (!_enemySpawnID.empty() && index < SelectableDifficultyTiers.size())
        SettingsManager::Instance()->SetMinTierForTwitchEnemy(_enemySpawnID, SelectableDifficultyTiers[index]);
}

void TwitchEnemySettingDiplay::OnSliderValueChanged()
{
    if (_enemySpawnID.empty())
        return;
    const int most = static_cast<int>(MaxEnemiesSlider->Value());
    SettingsManager::Instance()->SetMaxNumTwitchEnemiesPerRound(_enemySpawnID, most);
    MaxCountLabel->Text = std::to_string(most);
}

// --- The menu ---

void TwitchEnemySettingsMenu::Describe(TypeOf<TwitchEnemySettingsMenu>& type)
{
    using T = TwitchEnemySettingsMenu;
    type.Base<GamePanel>();
    type.Field("TwitchEnemyDisplayTemplate", &T::TwitchEnemyDisplayTemplate);
    type.Field("GridContainer", &T::GridContainer);
    type.Field("EnemiesPerRoundSlider", &T::EnemiesPerRoundSlider);
}

void TwitchEnemySettingsMenu::Show()
{
    Self().SetActive(true);
    GridContainer->DestroyChildren();
    EnemiesPerRoundSlider->Initialize();
    for (const std::string& id : EnemyFactory::Instance()->GetAllTwitchSpawnIDs())
    {
        Object& row = App::Current().World.Instantiate(*TwitchEnemyDisplayTemplate, Placement(*GridContainer));
        row.Find<TwitchEnemySettingDiplay>()->Initialize(*this, id);
    }
}

} // namespace tarnwick
