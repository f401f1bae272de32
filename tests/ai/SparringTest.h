#pragma once
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/SparringFloor.h"
#include <gtest/gtest.h>

namespace tarnwick
{

class SparringTest : public testing::Test
{
protected:
    SparringFloor ring;

    void TearDown() override { EXPECT_EQ(ring.Errors, std::vector<std::string>()); }
};

} // namespace tarnwick
