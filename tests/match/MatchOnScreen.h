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

/// A match as one of its players sees it, in the whole game; the others are peers of his without panels. With
/// TARNWICK_PICTURES set to a folder, it leaves pictures there.
class MatchOnScreen : public testing::Test
{
protected:
    MatchOnScreen(GameMode mode, std::string gameModeString, GameRequestType request);

    const char* Folder = std::getenv("TARNWICK_PICTURES");
    MatchPeers Peers;
    Gameplay Game{{}, {.Window = Folder != nullptr, .Width = 1280, .Height = 720}};

    /// The player of the screen is "Quillon", and connected.
    void SetUp() override;
    void TearDown() override;

    void ticks(int count);
    bool until(const std::function<bool()>& condition, double seconds = 20);
    void picture(const std::string& name);
    FirstPersonMover* serversRobot(const std::string& player);
    void kill(const std::string& victim, const std::string& killer);

private:
    const GameMode _mode;
    const std::string _gameModeString;
    const GameRequestType _request;
    int _count = 0;
};

} // namespace tarnwick
