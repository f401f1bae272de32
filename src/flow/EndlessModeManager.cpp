#include "flow/EndlessModeManager.h"
#include "core/localization/LocalizationManager.h"
#include "editor/WorkshopLevelManager.h"
#include "engine/base/Text.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Sprite.h"
#include "flow/LevelManager.h"

namespace tarnwick
{

void EndlessTierDescription::Describe(TypeOf<EndlessTierDescription>& type)
{
    type.Field("Tier", &EndlessTierDescription::Tier);
    type.Field("TierDescription", &EndlessTierDescription::TierDescription);
    type.Field("TextColor", &EndlessTierDescription::TextColor);
    type.Field("NumRounds", &EndlessTierDescription::NumRounds).AtLeast(-1);
    type.Field("LabelSprite", &EndlessTierDescription::LabelSprite);
}

void EndlessModeManager::Describe(TypeOf<EndlessModeManager>& type)
{
    type.Field("TierDescriptions", &EndlessModeManager::TierDescriptions);
}

const EndlessTierDescription* EndlessModeManager::GetNextLevelDifficultyTierDescription(int numLevelsWon) const
{
    int sum = 0;
    for (const EndlessTierDescription& row : TierDescriptions)
        if (sum += row.NumRounds; numLevelsWon < sum || row.NumRounds == -1)
            return &row;
    TheLog().Error("Could not find a difficulty tier for levels won: " + ToText(numLevelsWon));
    return nullptr;
}

DifficultyTier EndlessModeManager::GetNextLevelDifficultyTier(int numLevelsWon) const
{
    const EndlessTierDescription* row = GetNextLevelDifficultyTierDescription(numLevelsWon);
    return row ? row->Tier : DifficultyTier::None;
}

DifficultyTier EndlessModeManager::GetCurrentDifficultyTier() const
{
    const LevelManager& levels = *LevelManager::Instance();
    if (!WorkshopLevelManager::Instance()->IsPlaytestActive())
        return GetNextLevelDifficultyTier(levels.GetNumberOfLevelsWon());
    const LevelDescription* level = levels.GetCurrentLevelDescription();
    return level ? level->DifficultyTier : DifficultyTier::None;
}

const EndlessTierDescription* EndlessModeManager::GetCurrentDifficultyDescription() const
{
    return GetTierDescriptionFromTier(GetNextLevelDifficultyTier(LevelManager::Instance()->GetNumberOfLevelsWon()));
}

const EndlessTierDescription* EndlessModeManager::GetTierDescriptionFromTier(DifficultyTier currentTier) const
{
    const auto row = std::ranges::find(TierDescriptions, currentTier, &EndlessTierDescription::Tier);
    return row == TierDescriptions.end() ? nullptr : &*row;
}

int EndlessModeManager::GetNumLevelsToBeatToStartDifficultyTierDescription(
    const EndlessTierDescription& endlessTierDescription) const
{
    int sum = 0;
    for (const EndlessTierDescription& row : TierDescriptions)
    {
        if (&row == &endlessTierDescription)
            return sum;
        sum += row.NumRounds;
    }
    TheLog().Error("Could not find a num levels to beat for tier: " + endlessTierDescription.TierDescription);
    return 0;
}

int EndlessModeManager::GetNumLevelsToBeatToStartDifficultyTier(DifficultyTier difficultyTier) const
{
    const EndlessTierDescription* row = GetTierDescriptionFromTier(difficultyTier);
    const EndlessTierDescription absent{.TierDescription = EnumName(difficultyTier)};
    return GetNumLevelsToBeatToStartDifficultyTierDescription(row ? *row : absent);
}

bool EndlessModeManager::IsCurrentLevelFirstInDifficultyTier() const
{
    const int won = LevelManager::Instance()->GetNumberOfLevelsWon();
    return won == 0 || GetCurrentDifficultyTier() != GetNextLevelDifficultyTier(won - 1);
}

int EndlessModeManager::GetDifficultyIndex(DifficultyTier tier) const
{
    const EndlessTierDescription* row = GetTierDescriptionFromTier(tier);
    return row ? static_cast<int>(row - TierDescriptions.data()) : -1;
}

DifficultyTier EndlessModeManager::GetDifficultyTier(int index) const
{
    const bool isThere = index >= 0 && index < std::ssize(TierDescriptions);
    return isThere ? TierDescriptions[static_cast<size_t>(index)].Tier : DifficultyTier::None;
}

std::vector<DropdownOption> EndlessModeManager::GetDifficultyTierDropdownOptions() const
{
    std::vector<DropdownOption> options;
    for (const EndlessTierDescription& row : TierDescriptions)
        options.push_back({.Text = LocalizationManager::Instance()->GetTranslatedString(row.TierDescription)});
    return options;
}

} // namespace tarnwick
