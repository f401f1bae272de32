/*
 * Ties two sliders to the stored spawn numbers. Initialize copies the settings into the sliders;
 * from then on each slider change is stored at once and the labels are refreshed. The range of
 * enemies comes from the spawn manager and not from the sliders, so a setting is stored before the
 * labels are refreshed.
 */
#include "ui/twitch/TwitchEnemiesPerRoundSlider.h"
#include "core/settings/SettingsManager.h"
#include "engine/base/Text.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "twitch/TwitchEnemySpawnManager.h"

namespace tarnwick
{

void TwitchEnemiesPerRoundSlider::Describe(TypeOf<TwitchEnemiesPerRoundSlider>& type)
{
    using T = TwitchEnemiesPerRoundSlider;
    type.Field("StartEnemiesSlider", &T::StartEnemiesSlider);
    type.Field("EnemiesPerRoundSlider", &T::EnemiesPerRoundSlider);
    type.Field("TierLabel", &T::TierLabel);
    type.Field("StartLabel", &T::StartLabel);
    type.Field("PerTierLabel", &T::PerTierLabel);
    type.Method("OnStartEnemiesSliderChanged", &T::OnStartEnemiesSliderChanged);
    type.Method("OnPerTierSliderChanged", &T::OnPerTierSliderChanged);
}

void TwitchEnemiesPerRoundSlider::Initialize()
{
    const SettingsManager& settings = *SettingsManager::Instance();
    // Setting a slider can call its change handler. The flag makes the handlers return at once, so
    // that filling the sliders neither writes to the settings nor refreshes the labels while the
    // second slider still has its old value.
    _isInitializing = true;
    StartEnemiesSlider->SetValue(static_cast<float>(settings.GetTwitchSpawnsStartNumber()));
    EnemiesPerRoundSlider->SetValue(static_cast<float>(settings.GetTwitchSpawnsAddedPerDifficultyPerTier()));
    _isInitializing = false;
    refreshLabel();
}

void TwitchEnemiesPerRoundSlider::OnStartEnemiesSliderChanged()
{
    if (_isInitializing)
        return;
    SettingsManager::Instance()->SetTwitchSpawnsStartNumber(static_cast<int>(StartEnemiesSlider->Value()));
    refreshLabel();
}

void TwitchEnemiesPerRoundSlider::OnPerTierSliderChanged()
{
    if (_isInitializing)
        return;
    SettingsManager::Instance()->SetTwitchSpawnsAddedPerDifficultyTier(
        static_cast<int>(EnemiesPerRoundSlider->Value()));
    refreshLabel();
}

void TwitchEnemiesPerRoundSlider::refreshLabel()
{
    const TwitchEnemySpawnManager& spawner = *TwitchEnemySpawnManager::Instance();
    // Only the two ends are asked for: 3 for Bronze and 15 for Insanium give "3 - 15".
    TierLabel->Text = Format("{0} - {1}", spawner.GetNumEnemiesToSpawn(DifficultyTier::Bronze),
                             spawner.GetNumEnemiesToSpawn(DifficultyTier::Insanium));
    if (StartLabel)
        StartLabel->Text = ToText(static_cast<int>(StartEnemiesSlider->Value()));
    if (PerTierLabel)
        PerTierLabel->Text = "+" + ToText(static_cast<int>(EnemiesPerRoundSlider->Value()));
}

} // namespace tarnwick
