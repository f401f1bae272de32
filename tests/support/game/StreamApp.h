#pragma once
#include "tests/support/ChatServer.h"
#include "tests/support/game/GameApp.h"

namespace tarnwick
{

/// A streamer, "ida", whose game has begun, though there is no level; and the chat that she reads.
class StreamApp : public GameApp
{
public:
    /// With these files in its save folder, by name.
    explicit StreamApp(const std::map<std::string, std::string>& saves = {}, int coinsEarnedPerMinute = 0);

    /// What the game answers, in the order in which it does.
    std::vector<std::string> Say(const std::string& userName, const std::string& text, bool isMod = false);
    /// What it has said since the last question.
    std::vector<std::string> Answers();

    ChatServerByHand There;
};

} // namespace tarnwick
