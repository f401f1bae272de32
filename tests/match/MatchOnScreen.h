#pragma once
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "tests/match/hub/MatchPeers.h"
#include "tests/support/game/Gameplay.h"
#include <cstdlib>
#include <gtest/gtest.h>

namespace tarnwick
{

class FirstPersonMover;

/// A match as one of its players sees it, in the whole game. The other players are peers without panels. If
/// TARNWICK_PICTURES names a folder, the tests save pictures there.
class MatchOnScreen : public testing::Test
{
protected:
    MatchOnScreen(GameMode mode, std::string gameModeString, GameRequestType request);

    const char* Folder = std::getenv("TARNWICK_PICTURES");
    MatchPeers Peers;
    Gameplay Game{{}, {.Window = Folder != nullptr, .Width = 1280, .Height = 720}};

    /// Connects the player at the screen, who is called "Quillon".
    void SetUp() override;
    /// Lets others join before that player.
    virtual void letOthersJoinFirst() {}
    void TearDown() override;

    void ticks(int count);
    bool until(const std::function<bool()>& condition, double seconds = 20);
    void picture(const std::string& name);
    Found<FirstPersonMover> serversRobot(const std::string& player);
    void kill(const std::string& victim, const std::string& killer);

private:
    const GameMode _mode;
    const std::string _gameModeString;
    const GameRequestType _request;
    int _count = 0;
};

} // namespace tarnwick
