#include "match/MultiplayerCharacterCustomizationManager.h"
#include "ai/HumanFactsManager.h"
#include "core/foundation/ExperimentalBranchManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/render/Texture.h"
#include "engine/ui/Sprite.h"
#include "flow/GameplayAchievementManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

void CharacterModelCustomizationEntry::Describe(TypeOf<CharacterModelCustomizationEntry>& type)
{
    using T = CharacterModelCustomizationEntry;
    type.Field("Name", &T::Name);
    type.Field("ImageSprite", &T::ImageSprite);
    type.Field("CharacterModelTemplate", &T::CharacterModelTemplate);
    type.Field("UnlockedByAchievementID", &T::UnlockedByAchievementID);
}

bool CharacterModelCustomizationEntry::IsLockedByAchievement() const
{
    return !UnlockedByAchievementID.empty() &&
           !GameplayAchievementManager::Instance()->HasUnlockedAchievement(UnlockedByAchievementID);
}

bool CharacterModelCustomizationEntry::IsValidOption() const
{
    const ExperimentalBranchManager* branch = ExperimentalBranchManager::Instance();
    return (branch && branch->ShowChapter5) || Name != "Emperor";
}

void MultiplayerCharacterCustomizationManager::Describe(TypeOf<MultiplayerCharacterCustomizationManager>& type)
{
    using T = MultiplayerCharacterCustomizationManager;
    type.Field("FavColorRandomSprite", &T::FavColorRandomSprite);
    type.Field("CharacterModels", &T::CharacterModels);
}

// --- Looks ---

const CharacterModelCustomizationEntry&
MultiplayerCharacterCustomizationManager::entryFor(int characterModelIndex) const
{
    const bool isThere = characterModelIndex >= 0 && characterModelIndex < std::ssize(CharacterModels);
    const CharacterModelCustomizationEntry& chosen =
        CharacterModels.at(isThere ? static_cast<size_t>(characterModelIndex) : 0);
    return chosen.IsValidOption() ? chosen : CharacterModels.front();
}

CharacterModel* MultiplayerCharacterCustomizationManager::GetCharacterModel(int characterModelIndex) const
{
    return App::Current().Resources.Template<CharacterModel>(entryFor(characterModelIndex).CharacterModelTemplate);
}

bool MultiplayerCharacterCustomizationManager::IsCharacterModelReady(const std::string& playFabID)
{
    const std::string& path = entryOf(playFabID).CharacterModelTemplate;
    std::shared_ptr<const TemplateLoad>& load = _characterModelLoads[path];
    if (!load)
        load = App::Current().Resources.TemplateInBackground(path);
    return load->IsDone();
}

CharacterModel* MultiplayerCharacterCustomizationManager::GetCharacterModel(const std::string& playFabID) const
{
    return App::Current().Resources.Template<CharacterModel>(entryOf(playFabID).CharacterModelTemplate);
}

const CharacterModelCustomizationEntry&
MultiplayerCharacterCustomizationManager::entryOf(const std::string& playFabID) const
{
    const MultiplayerPlayerInfoState* player = MultiplayerPlayerInfoManager::Instance()->GetPlayerInfoState(playFabID);
    return entryFor(player && !player->IsDetached() ? player->State()->CharacterModelIndex.Get() : 0);
}

const CharacterModelCustomizationEntry*
MultiplayerCharacterCustomizationManager::GetCharacterModelUnlockedByAchievement(const std::string& achievementID)
{
    if (!_achievementIDToCharacterModel)
    {
        _achievementIDToCharacterModel.emplace();
        for (size_t i = 0; i < CharacterModels.size(); ++i)
            if (!CharacterModels[i].UnlockedByAchievementID.empty())
                (*_achievementIDToCharacterModel)[CharacterModels[i].UnlockedByAchievementID] = i;
    }
    const auto found = _achievementIDToCharacterModel->find(achievementID);
    return found == _achievementIDToCharacterModel->end() ? nullptr : &CharacterModels[found->second];
}

std::vector<DropdownOption> MultiplayerCharacterCustomizationManager::GetCharacterModelDropdownOptions() const
{
    const LocalizationManager& texts = *LocalizationManager::Instance();
    std::vector<DropdownOption> options;
    for (size_t i = 0; i < CharacterModels.size(); ++i)
        if (const CharacterModelCustomizationEntry& entry = CharacterModels[i]; !entry.IsLockedByAchievement())
            options.push_back({texts.GetTranslatedString(entry.Name), entry.ImageSprite, static_cast<int>(i)});
    return options;
}

int MultiplayerCharacterCustomizationManager::GetDropdownIndex() const
{
    const int stored = SettingsManager::Instance()->GetMultiplayerCharacterModelIndex();
    const std::vector<DropdownOption> options = GetCharacterModelDropdownOptions();
    for (size_t i = 0; i < options.size(); ++i)
        if (std::any_cast<int>(options[i].Data) == stored)
            return static_cast<int>(i);
    return 0;
}

int MultiplayerCharacterCustomizationManager::getListIndexFromDropDownIndex(int dropdownIndex) const
{
    const std::vector<DropdownOption> options = GetCharacterModelDropdownOptions();
    return dropdownIndex >= 0 && dropdownIndex < std::ssize(options)
               ? std::any_cast<int>(options[static_cast<size_t>(dropdownIndex)].Data)
               : 0;
}

void MultiplayerCharacterCustomizationManager::SetCharacterModelIndexFromDropdownIndex(int dropdownIndex)
{
    SettingsManager::Instance()->SetMultiplayerCharacterModelIndex(getListIndexFromDropDownIndex(dropdownIndex));
}

// --- Colours ---

std::vector<DropdownOption> MultiplayerCharacterCustomizationManager::GetColorDropdownOptions() const
{
    const LocalizationManager& texts = *LocalizationManager::Instance();
    std::vector<DropdownOption> options{{texts.GetTranslatedString("Random"), FavColorRandomSprite, {}}};
    for (const HumanFavouriteColor& color : HumanFactsManager::Instance()->FavouriteColors)
    {
        const std::vector<Colour32> pixels(4, color.ColorValue.Bytes());
        options.push_back(
            {texts.GetTranslatedString(color.ColorName), Sprite::Of(Texture::Make(2, 2, pixels.data()), {0, 0}), {}});
    }
    return options;
}

int MultiplayerCharacterCustomizationManager::GetMultiplayerFavColorIndex() const
{
    return SettingsManager::Instance()->GetMultiplayerFavColorIndex();
}

void MultiplayerCharacterCustomizationManager::SetMultiplayerFavColorIndex(int index)
{
    SettingsManager::Instance()->SetMultiplayerFavColorIndex(index);
}

// --- Other networks ---

bool MultiplayerCharacterCustomizationManager::GetMultiplayerCrossNetworkPlayEnabled() const
{
    return SettingsManager::Instance()->GetCachedMultiplayerCrossNetworkPlayEnabled() ==
           CrossNetworkEnabledState::Enabled;
}

void MultiplayerCharacterCustomizationManager::SetMultiplayerCrossNetworkPlayEnabled(bool enabled)
{
    SettingsManager::Instance()->SetMultiplayerCrossNetworkPlayEnabled(enabled);
}

} // namespace tarnwick
