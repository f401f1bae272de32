#include "core/foundation/GlobalEventManager.h"
#include "engine/ui/Label.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "tests/support/game/Gameplay.h"
#include "tests/support/game/StreamApp.h"
#include "twitch/TwitchBettingManager.h"
#include "twitch/TwitchChatClient.h"
#include "twitch/TwitchCurrencyManager.h"
#include "ui/GameUIRoot.h"
#include "ui/results/EndlessResultScreen.h"
#include "ui/twitch/TwitchBetAlternativeDisplay.h"
#include "ui/twitch/TwitchBetPoolDisplay.h"
#include "ui/twitch/TwitchBetWinUI.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
using Words = std::vector<std::string>;

TwitchBettingManager& bets() { return *TwitchBettingManager::Instance(); }

std::string textOf(const std::vector<TwitchBetAlternative>& alternatives)
{
    std::string text;
    for (const TwitchBetAlternative& one : alternatives)
        text += one.BetName + " " + std::to_string(one.BetAmount) + " ";
    return text;
}
} // namespace

TEST(Bets, ArePaidFromTheCoinsOfWhoeverMakesThem)
{
    StreamApp app;
    const struct
    {
        const char *What, *Answer;
        int Coins;
    } cases[] = {
        {"!bet", "", 100},
        {"!bets sword1 10", "", 100},
        {"!BetKiller SWORD1", "Bo DxCat Default Bet (10) Placed! DxCat", 90},
        {"!betkiller swordsman1 20", "Bo DxCat Bet Placed! DxCat", 70},
        {"!bet Arena 5", "Bo DxCat Bet Placed! DxCat", 65},
        {"!bet pod 5", "Bo DxCat Bet Placed! DxCat", 60},
        {"!betkiller", "Bo Command usage: !betkiller [enemyType] [coinAmount]", 60},
        {"!bet  sword1 5", "Bo Command usage: !bet [enemy or difficulty] [coinAmount]", 60},
        {"!bet gold ten", "Bo Command usage: !betgameover [difficulty] [coinAmount]", 60},
        {"!bet sword1 9999999999", "Bo Command usage: !betkiller [enemyType] [coinAmount]", 60},
        {"!bet sword1 -50", "Bo Minimum bet: 5 Zindle Coins.", 60},
        {"!bet sword1 61", "Bo Bet too big: 61, You have: 60", 60},
        {"!bet <size=99> 5", "Bo No such enemy or difficulty tier: ", 60},
        {"!betkiller buy:shop.example 5", "Bo No such enemy: ", 60},
        {"!betkiller nobody 5", "Bo No such enemy: nobody", 60},
        {"!betgameover none 5", "Bo Valid difficulty tiers are: Bronze, Silver, Gold, Diamond, Titanium", 60},
        {"!betgameover 3 5", "Bo Valid difficulty tiers are: Bronze, Silver, Gold, Diamond, Titanium", 60},
        {"!bet GOLD", "Bo DxCat Default Bet of 10 Placed! DxCat", 50},
        {"!bet insanium 5", "Bo DxCat Bet Placed! DxCat", 45},
        {"!bet silver 5", "Bo You've bet on two other tiers already. YouWHY", 45},
        {"!bet gold 5", "Bo DxCat Bet Placed! DxCat", 40},
    };
    for (const auto& one : cases)
    {
        EXPECT_EQ(app.Say("Bo", one.What), *one.Answer ? Words{one.Answer} : Words()) << one.What;
        EXPECT_EQ(TwitchCurrencyManager::Instance()->GetNumCoins("bo"), one.Coins) << one.What;
    }
    EXPECT_EQ(app.Say("BO", "!bet silver 5").size(), 1u) << "the same viewer";
    EXPECT_EQ(TwitchCurrencyManager::Instance()->GetNumCoins("bo"), 40);
    EXPECT_EQ(textOf(bets().GetKillerBetAmounts()), "sword1 30 arena 10 ");
    EXPECT_EQ(textOf(bets().GetGameOverBetAmounts()), "Gold 15 Insanium 5 ");
    EXPECT_EQ(app.Errors, Words());
}

TEST(Bets, ShareThePoolAmongThoseWhoWereRight)
{
    const int most = std::numeric_limits<int>::max();
    const struct
    {
        TwitchBetPool::Bets Staked;
        std::vector<int> Won;
    } cases[] = {{{{"a", {{"Bo", 30}, {"Jo", 10}}}, {"b", {{"Mo", 60}}}}, {75, 25}},
                 {{{"a", {{"Bo", 1}, {"Jo", 2}}}, {"b", {{"Mo", 7}}}}, {4, 7}},
                 {{{"a", {{"Bo", 10}, {"bO", 10}, {"Jo", -5}}}}, {20}},
                 {{{"a", {{"Bo", most}}}, {"b", {{"Mo", most}}}}, {most}},
                 {{{"a", {{"Bo", 0}}}, {"b", {{"Mo", 5}}}}, {}},
                 {{{"b", {{"Mo", 5}}}}, {}}};
    for (const auto& one : cases)
    {
        TwitchBetPool pool;
        pool.Set(one.Staked);
        const size_t before = pool.All().size();
        std::vector<int> won;
        for (const TwitchBet& winner : pool.Settle("a"))
            won.push_back(winner.BetAmount);
        EXPECT_EQ(won, one.Won);
        EXPECT_EQ(pool.All().size(), won.empty() ? before : 0);
    }
}

TEST(Bets, OnTiersToComeGrowWithEachLevelThatIsWon)
{
    StreamApp app;
    bets().GameOverPoolRoundWinMultiplier = 1.5f;
    const auto win = [&](int levels)
    {
        for (int i = 0; i < levels; ++i)
            GameDataManager::Instance()->MarkCurrentLevelAsWon();
        DispatchEvent(GlobalEvents::LevelDefeated);
    };
    bets().IncreaseBetOnGameOverTier("Bo", DifficultyTier::Bronze, 10);
    bets().IncreaseBetOnGameOverTier("Bo", DifficultyTier::Gold, 3);
    win(1);
    EXPECT_EQ(textOf(bets().GetGameOverBetAmounts()), "Bronze 15 Gold 5 ");
    while (EndlessModeManager::Instance()->GetCurrentDifficultyTier() == DifficultyTier::Bronze)
        GameDataManager::Instance()->MarkCurrentLevelAsWon();
    win(0);
    EXPECT_EQ(textOf(bets().GetGameOverBetAmounts()), "Bronze 15 Gold 8 ");
    EXPECT_EQ(app.Say("Bo", "!bet bronze 5"), Words{"Bo Can't bet on a diffculty that's already beaten!"});
    while (EndlessModeManager::Instance()->GetCurrentDifficultyTier() != DifficultyTier::Insanium)
        GameDataManager::Instance()->MarkCurrentLevelAsWon();
    EXPECT_EQ(app.Say("Bo", "!bet insanium 5"), Words{"Bo Betting on tiers is OVER! We're in Insanium! Kappa Kappa"});
    app.SetMode(GameMode::Endless);
    win(0);
    EXPECT_EQ(textOf(bets().GetGameOverBetAmounts()), "Bronze 15 Gold 8 ");
}

TEST(Bets, ArePaidInTheGameWhenTheStreamerFalls)
{
    Gameplay game;
    GameFlowManager::Instance()->StartTwitchModeGame();
    game.WaitForControl();
    const auto say = [](const char* who, const char* what)
    { TwitchChatClient::Instance()->Deliver({.UserName = who, .PlainText = what}); };
    say("Bo", "!bet arena 30"), say("Jo", "!bet sword1 50"), say("Mo", "!bet bronze 40");
    const GameUIRoot& panels = *GameUIRoot::Instance();
    const auto bars = [](const GamePanel& panel)
    { return panel.Self().AllBelow<TwitchBetAlternativeDisplay>().size(); };
    EXPECT_EQ(bars(*panels.TwitchKillerBetPoolDisplay), 2u);
    game.KillPlayer(); // nobody gets the kill
    EXPECT_TRUE(game.RunUntil([&] { return panels.TwitchKillerBetWinUI->IsOpen(); }, 20));
    game.Frames(2);
    EXPECT_EQ(bars(*panels.TwitchKillerBetPoolDisplay), 0u);
    EXPECT_EQ(panels.TwitchKillerBetWinUI->PrizePoolNumberLabel->Text, "80");
    EXPECT_GE(TwitchCurrencyManager::Instance()->GetNumCoins("Bo"), 150);
    EXPECT_TRUE(game.RunUntil([&] { return panels.TwitchGameOverBetWinUI->IsOpen(); }, 20));
    EXPECT_EQ(panels.TwitchGameOverBetWinUI->WinningBetIDLabel->Text, "Bronze");
    EXPECT_GE(TwitchCurrencyManager::Instance()->GetNumCoins("Mo"), 100);
    const auto coins = [] { return TwitchCurrencyManager::Instance()->GetNumCoins("Mo"); };
    int before = coins();
    say("Mo", "!bet bronze 5");
    EXPECT_EQ(coins(), before) << "everybody can see the tier";
    panels.EndlessResultScreen->OnNextHumanClicked();
    game.RunFor(1);
    EXPECT_FALSE(panels.TwitchGameOverBetWinUI->IsOpen()) << "it would be in the way";
    game.WaitForControl();
    before = coins();
    say("Mo", "!bet bronze 5");
    EXPECT_EQ(coins(), before - 5);
    EXPECT_EQ(game.Errors, Words());
}

} // namespace tarnwick
