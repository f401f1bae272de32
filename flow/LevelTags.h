#pragma once

namespace tarnwick
{

/// What is special about a level of a list. Lists name them.
enum class LevelTags : int
{
    None,
    GarbageEscape,
    GarbageBotEscape,
    NoTwitch,
    LevelEditor,
    ShowBigArenaTVOnStart,
    WaitingRoom,
    TransferConsciousnessToKiller,
    DebugCoop,
    CoopWaitingRoom,
    ResetDifficultyTracking,
    SwapOutForDemo
};

} // namespace tarnwick
