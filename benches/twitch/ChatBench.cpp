/*
 * Finds the cost of a busy chat by subtraction. It first averages frames without chat, then lets
 * every viewer speak once, and at last times frames with chat lines and reports what they take
 * beyond the quiet average. One counter of spoken lines picks both the speaker and the text, so
 * each run hears the same lines in the same order.
 */
#include "benches/Figure.h"
#include "engine/base/Text.h"
#include "flow/GameFlowManager.h"
#include "tests/support/game/Gameplay.h"
#include "twitch/ChatLine.h"
#include "twitch/TwitchChatClient.h"
#include <benchmark/benchmark.h>
#include <chrono>

namespace tarnwick
{

namespace
{
/// Measures how much time a chat of 10,000 viewers who write 500 lines a second adds to a frame, including everything
/// that their commands cause.
void HearingACrowd(benchmark::State& state)
{
    using Clock = std::chrono::steady_clock;
    constexpr int viewers = 10'000, quietFrames = 600;
    constexpr double linesAFrame = 500.0 / 60;
    static constexpr const char* said[] = {"Kappa what a fight", "!coins", "lol", "!spawn sword1", "!bet gold 5", "hi"};
    Gameplay game;
    GameFlowManager::Instance()->StartTwitchModeGame();
    game.RunFor(20); // until the robot has spawned
    const auto frame = [&](const std::vector<std::string>& lines)
    {
        // The lines are already built when the clock starts; parsing and delivering them counts,
        // and so does the frame.
        const auto began = Clock::now();
        for (const std::string& line : lines)
            TwitchChatClient::Instance()->Deliver(ChatLine(line).Said());
        game.Frames();
        return std::chrono::duration<double>(Clock::now() - began).count();
    };
    double quiet = 0;
    for (int i = 0; i < quietFrames; ++i)
        quiet += frame({}) / quietFrames;

    int spoken = 0;
    double owed = 0;
    const auto crowd = [&](double count)
    {
        std::vector<std::string> lines;
        // Carries the fraction over to the next call: 8.33 lines a frame come out as 8 in most
        // frames and as 9 in about every third.
        for (owed += count; owed >= 1; --owed, ++spoken)
        {
            const size_t kind = static_cast<size_t>(spoken) % std::size(said);
            // As 7919 shares no factor with 10,000, any 10,000 lines in a row come from 10,000
            // different viewers. The emote range 0-4 covers the five letters of "Kappa", so only
            // that text gets it.
            lines.push_back(Format("@badges=subscriber/12;color=#FF7F50;display-name={0};emotes={1};mod=0;subscriber=1 "
                                   ":{0}!{0}@{0}.test PRIVMSG #ida :{2}",
                                   "viewer" + ToText(spoken * 7919 % viewers), kind == 0 ? "25:0-4" : "", said[kind]));
        }
        return lines;
    };
    while (spoken < viewers) // until every viewer has been seen once
        frame(crowd(100));
    for (auto _ : state)
        state.SetIterationTime(std::max(frame(crowd(linesAFrame)) - quiet, 1e-9));
}
BENCHMARK(HearingACrowd)
    ->Name(FIGURE("what 500 chat lines a second from 10,000 viewers add to a frame | 1 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1200)
    ->UseManualTime();
} // namespace

} // namespace tarnwick
