#include "core/foundation/GlobalEventManager.h"
#include "editor/SteamWorkshopItem.h"
#include "engine/ui/Label.h"
#include "tests/support/game/MenusApp.h"
#include "twitch/TwitchWorkshopSuggestionManager.h"
#include "ui/GameUIRoot.h"
#include "ui/twitch/TwitchWorkshopSuggestionUI.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(SuggestionsTest, TheStreamerDecidesOnOneAfterTheOther)
{
    MenusApp game;
    game.Frames(2);
    TwitchWorkshopSuggestionUI& panel = *game.Root().TwitchWorkshopSuggestionUI;
    EXPECT_TRUE(panel.IsOpen());
    EXPECT_FALSE(panel.IsShowing());
    panel.AcceptSuggestion(); // there is nothing to accept
    for (const char* viewer : {"Ann", "<size=90>Bo</size>"})
    {
        const auto level = std::make_shared<SteamWorkshopItem>();
        level->Title = std::string("Level of ") + viewer;
        TwitchWorkshopSuggestionManager::Instance()->AddSuggestion({viewer, level});
    }
    EXPECT_TRUE(panel.IsShowing());
    EXPECT_EQ(panel.TitleText->Text, "Level of Ann");
    EXPECT_EQ(panel.QueueLengthText->Text, "2");

    panel.AcceptSuggestion();
    panel.RejectSuggestion(); // it is already closing
    EXPECT_EQ(panel.QueueLengthText->Text, "1");
    ASSERT_TRUE(game.RunUntil([&] { return panel.TitleText->Text == "Level of <size=90>Bo</size>"; }, 3));
    EXPECT_EQ(panel.ViewerWhoSuggestedText->Text, "<size=90>Bo</size> suggests:");
    EXPECT_FALSE(panel.ViewerWhoSuggestedText->Markup);
    panel.RejectSuggestion();
    EXPECT_TRUE(game.RunUntil([&] { return !panel.IsShowing(); }, 3));
    EXPECT_TRUE(TwitchWorkshopSuggestionManager::Instance()->GetSuggestions().empty());

    DispatchEvent(GlobalEvents::PlayerGrabbedForUpgrade);
    EXPECT_TRUE(panel.IsPlayerHeldForUpgrade());
    DispatchEvent(GlobalEvents::PlayerReleasedFromUpgradeGrip);
    EXPECT_FALSE(panel.IsPlayerHeldForUpgrade());
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

} // namespace tarnwick
