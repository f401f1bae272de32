#pragma once

namespace tarnwick
{

/// Special properties of a level. The level lists contain their names.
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
