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
/// What the main thread does in a frame about a chat of 10,000 viewers who write 500 lines a second.
void HearingACrowd(benchmark::State& state)
{
    constexpr int viewers = 10'000;
    constexpr double linesAFrame = 500.0 / 60;
    static constexpr const char* said[] = {"Kappa what a fight", "!coins", "lol", "!spawn sword1", "!bet gold 5", "hi"};
    Gameplay game;
    GameFlowManager::Instance()->StartTwitchModeGame();
    game.RunFor(1);
    TwitchChatClient& chat = *TwitchChatClient::Instance();
    int spoken = 0;
    const auto next = [&]
    {
        const int viewer = spoken * 7919 % viewers;
        const std::string name = "viewer" + ToText(viewer);
        const std::string line =
            Format("@badge-info=subscriber/12;badges=subscriber/12;color=#FF7F50;display-name={0};emotes=25:0-4;mod=0;"
                   "subscriber=1 :{0}!{0}@{0}.test PRIVMSG #ida :{1}",
                   name, said[static_cast<size_t>(spoken) % std::size(said)]);
        ++spoken;
        return line;
    };
    for (int i = 0; i < viewers; ++i) // all have been seen
        chat.Deliver(ChatLine(next()).Said());
    double owed = 0;
    for (auto _ : state)
    {
        std::vector<std::string> lines;
        for (owed += linesAFrame; owed >= 1; --owed)
            lines.push_back(next());
        const auto began = std::chrono::steady_clock::now();
        for (const std::string& line : lines)
            chat.Deliver(ChatLine(line).Said());
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count());
    }
}
BENCHMARK(HearingACrowd)
    ->Name(FIGURE("a frame's share of 500 chat lines a second from 10,000 viewers | 1 ms"))
    ->Unit(benchmark::kMillisecond)
    ->Iterations(3000)
    ->UseManualTime();
} // namespace

} // namespace tarnwick
