#pragma once

namespace tarnwick
{

/// The current mode of the game. The values are stored and sent over the network.
enum class GameMode
{
    None = 0, // the title screen
    Story = 1,
    Endless = 2,
    Twitch = 3,
    Challenge = 4,
    LevelEditor = 5,
    SingleLevelPlaytest = 6,
    MultiplayerDuel = 7,
    BattleRoyale = 8,
    EndlessCoop = 9,
    CoopChallenge = 10
};

} // namespace tarnwick
