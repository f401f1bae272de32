/*
 * Times three jobs of the stream game's economy with a full crowd: paying everybody, saving the
 * coins, and saving coins and bets together. Each benchmark builds its own Crowd before the timing
 * starts, so none sees the balances that another has left. The two saving jobs change a single
 * viewer first, so that there is something new to save.
 */
#include "benches/Figure.h"
#include "benches/OnceAFrame.h"
#include "engine/base/Text.h"
#include "tests/support/game/StreamApp.h"
#include "twitch/TwitchBettingManager.h"
#include "twitch/TwitchCurrencyManager.h"

namespace tarnwick
{

namespace
{
/// 10,000 viewers, each of whom has bet on one of ten robots.
struct Crowd
{
    static constexpr int Viewers = 10'000;
    // Must stay above the two references: members are initialised in this order, and the managers
    // are asked for only once the game exists.
    StreamApp Game;
    TwitchCurrencyManager& Coins = *TwitchCurrencyManager::Instance();
    TwitchBettingManager& Bets = *TwitchBettingManager::Instance();

    Crowd()
    {
        for (int i = 0; i < Viewers; ++i)
        {
            Coins.OnUserSeen("viewer" + ToText(i));
            // The last digit picks the robot, which gives each of the ten robots 1,000 bets.
            Bets.IncreaseBetOnCharacterID("viewer" + ToText(i), "sword" + ToText(i % 10), 10);
        }
    }
};

void PayingACrowd(benchmark::State& state)
{
    Crowd crowd;
    TimeOnceAFrame(state, [&] { crowd.Coins.IncreaseCoinsForActiveWatchers(1); });
}
BENCHMARK(PayingACrowd)
    ->Name(FIGURE("a coin for each of 10,000 viewers | 1 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(100)
    ->UseManualTime();

void SavingTheCoinsOfACrowd(benchmark::State& state)
{
    Crowd crowd;
    TimeOnceAFrame(state,
                   [&]
                   {
                       // Without this coin, nothing would have changed since the last pass, and
                       // SaveIfChanged would have no reason to write.
                       crowd.Coins.IncreaseCoinsForWatcher("viewer1", 1);
                       crowd.Coins.SaveIfChanged();
                   });
}
BENCHMARK(SavingTheCoinsOfACrowd)
    ->Name(FIGURE("saving the coins of 10,000 viewers | 1 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(100)
    ->UseManualTime();

void SavingTheBetsOfACrowd(benchmark::State& state)
{
    Crowd crowd;
    TimeOnceAFrame(state,
                   [&]
                   {
                       crowd.Coins.DeductCoins("viewer1", 1);
                       // The constructor has already placed a bet of viewer1 on sword1 (1 % 10 =
                       // 1), so this raises a bet that exists.
                       crowd.Bets.IncreaseBetOnCharacterID("viewer1", "sword1", 1);
                       // Moves the clock on by hand, so that the late frame finds time gone by
                       // since the last pass without waiting for it.
                       crowd.Game.Time.UnscaledNow += 20;
                       crowd.Bets.OnLateFrame();
                   });
}
BENCHMARK(SavingTheBetsOfACrowd)
    ->Name(FIGURE("saving the coins and bets of 10,000 viewers | 1 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(100)
    ->UseManualTime();
} // namespace

} // namespace tarnwick
