/*
 * Checks how the list of character models is offered for choice when an achievement locks some of
 * them. A place in the dropdown and a model's index are different numbers, and the test goes from
 * one to the other and back, with SettingsManager holding the chosen index in between. One game
 * without a network is enough.
 */
#include "core/settings/SettingsManager.h"
#include "flow/GameplayAchievementManager.h"
#include "match/MultiplayerCharacterCustomizationManager.h"
#include "robot/model/CharacterModel.h"
#include "tests/support/game/GameApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
TEST(LooksOfPlayers, PlacesInTheListPassOverWhatIsLocked)
{
    GameApp app;
    MultiplayerCharacterCustomizationManager& looks = *MultiplayerCharacterCustomizationManager::Instance();
    const std::vector<CharacterModelCustomizationEntry> all = looks.CharacterModels;
    ASSERT_GE(all.size(), 8u);
    // Without a locked model this would be all.size(). The next check excludes that and also
    // demands a model after the locked one, which the dropdown can offer instead.
    const auto locked = static_cast<size_t>(
        std::ranges::find_if(all, &CharacterModelCustomizationEntry::IsLockedByAchievement) - all.begin());
    ASSERT_LT(locked + 1, all.size());
    EXPECT_EQ(looks.GetCharacterModelUnlockedByAchievement(all[locked].UnlockedByAchievementID),
              &looks.CharacterModels[locked]);

    const auto place = static_cast<int>(locked);
    const auto optionAt = [&](int at)
    { return std::any_cast<int>(looks.GetCharacterModelDropdownOptions().at(static_cast<size_t>(at)).Data); };
    // If the first locked model is at 3, place 3 in the dropdown has to lead to model 4 or a later
    // one.
    EXPECT_GT(optionAt(place), place);
    looks.SetCharacterModelIndexFromDropdownIndex(place);
    EXPECT_EQ(SettingsManager::Instance()->GetMultiplayerCharacterModelIndex(), optionAt(place));
    EXPECT_EQ(looks.GetDropdownIndex(), place);
    // A place beyond the list chooses model 0.
    looks.SetCharacterModelIndexFromDropdownIndex(99);
    EXPECT_EQ(SettingsManager::Instance()->GetMultiplayerCharacterModelIndex(), 0);

    // Neither an index on either side of the list nor an unknown name gives null. Both lead to the
    // first model.
    for (int outside : {-1, 99})
        EXPECT_EQ(looks.GetCharacterModel(outside), looks.GetCharacterModel(0));
    EXPECT_EQ(looks.GetCharacterModel("a stranger"), looks.GetCharacterModel(0));
    for (size_t i = 0; i < all.size(); ++i)
        EXPECT_TRUE(looks.GetCharacterModel(static_cast<int>(i))) << all[i].Name;
    EXPECT_EQ(app.Errors, std::vector<std::string>());
}
} // namespace

} // namespace tarnwick
