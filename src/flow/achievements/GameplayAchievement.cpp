/*
 * Links an achievement to the manager that stores its progress. The component itself holds only
 * the target and whether its listeners are registered; completion, newness and progress are asked
 * of or sent to GameplayAchievementManager. Text and picture of the reward are looked up by
 * achievement id, first among emotes and then among character models.
 */
#include "flow/achievements/GameplayAchievement.h"
#include "engine/base/Text.h"
#include "flow/GameplayAchievementManager.h"
#include "match/EmoteManager.h"
#include "match/MultiplayerCharacterCustomizationManager.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void GameplayAchievement::Describe(TypeOf<GameplayAchievement>& type)
{
    type.Field("AchievementID", &GameplayAchievement::AchievementID);
    type.Field("Name", &GameplayAchievement::Name);
    type.Field("Description", &GameplayAchievement::Description);
    type.Field("SteamAchievementID", &GameplayAchievement::SteamAchievementID);
    type.Field("Image", &GameplayAchievement::Image);
    // A target of 0 would make the achievement complete from the start, because `IsComplete` tests
    // `progress >= TargetProgress`.
    type.Field("TargetProgress", &GameplayAchievement::TargetProgress).AtLeast(1);
    type.Field("IsHidden", &GameplayAchievement::IsHidden);
    type.Field("IsHiddenUntilChapter5Released", &GameplayAchievement::IsHiddenUntilChapter5Released);
}

bool GameplayAchievement::IsComplete() const
{
    return IsComplete(GameplayAchievementManager::Instance()->GetProgress(AchievementID));
}

void GameplayAchievement::InitializeMonitoring()
{
    // Does not look at the flag, so a second call without `StopMonitoring` in between would add
    // the listeners again.
    addEventListeners();
    _hasAddedEventListeners = true;
}

void GameplayAchievement::StopMonitoring()
{
    // Reads and clears the flag in one step. Repeated calls, or a call before monitoring began,
    // therefore remove nothing.
    if (std::exchange(_hasAddedEventListeners, false))
        removeEventListeners();
}

void GameplayAchievement::CompleteThisAchievement(bool silentCompletion)
{
    // Jumps to the target whatever the progress was, while `increaseProgress` leaves the new value
    // to the manager.
    GameplayAchievementManager::Instance()->SetAchievementProgress(*this, TargetProgress, silentCompletion);
}

void GameplayAchievement::increaseProgress()
{
    GameplayAchievementManager::Instance()->IncreaseAchievementProgress(*this);
}

bool GameplayAchievement::IsAchievementNew() const
{
    return GameplayAchievementManager::Instance()->IsAchievementNew(AchievementID);
}

std::string GameplayAchievement::GetRewardText() const
{
    if (const EmoteDefinition* emote = EmoteManager::Instance()->GetEmoteUnlockedByAchievement(AchievementID))
        return Translated("Emote:") + " " + emote->GetDisplayName();
    if (const CharacterModelCustomizationEntry* model =
            MultiplayerCharacterCustomizationManager::Instance()->GetCharacterModelUnlockedByAchievement(AchievementID))
        return Format(Translated("skinReward"), Translated(model->Name));
    return {};
}

std::shared_ptr<Sprite> GameplayAchievement::GetImageSprite() const
{
    if (const EmoteDefinition* emote = EmoteManager::Instance()->GetEmoteUnlockedByAchievement(AchievementID))
        return emote->ImageSprite;
    if (const CharacterModelCustomizationEntry* model =
            MultiplayerCharacterCustomizationManager::Instance()->GetCharacterModelUnlockedByAchievement(AchievementID))
        return model->ImageSprite;
    // Reached only if the achievement unlocks neither an emote nor a model.
    return Image;
}

} // namespace tarnwick
