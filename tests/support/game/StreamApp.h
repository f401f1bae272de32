#pragma once
#include "tests/support/ChatServer.h"
#include "tests/support/game/GameApp.h"

namespace tarnwick
{

/// A streamer, "ida", whose game has started without a level, and the chat that she reads.
class StreamApp : public GameApp
{
public:
    /// `saves` are files for the save folder, by name.
    explicit StreamApp(const std::map<std::string, std::string>& saves = {}, int coinsEarnedPerMinute = 0);

    /// Returns the game's answers, in the order in which it sends them.
    std::vector<std::string> Say(const std::string& userName, const std::string& text, bool isMod = false);
    /// Returns what the game has said since the last call.
    std::vector<std::string> Answers();

    ChatServerByHand There;
};

} // namespace tarnwick
