#pragma once
#include "core/foundation/GlobalEventManager.h"
#include "story/space/BattleCruiserCharacterModel.h"
#include "story/space/BattleCruiserController.h"
#include "story/space/BattleCruiserShields.h"
#include "story/space/SpaceCombatManager.h"
#include "tests/support/game/SpaceYard.h"
#include "upgrades/EnergySource.h"
#include <gtest/gtest.h>

namespace tarnwick
{

class SpaceTest : public testing::Test
{
protected:
    SpaceYard space;
    BattleCruiserController& ship = *space.Player;

    void TearDown() override { EXPECT_EQ(space.Errors, std::vector<std::string>()); }

    static BattleCruiserShields& shieldOf(const BattleCruiserController& of) { return *of.GetCharacterModel()->Shield; }
    /// Removes the ship's shields for the rest of the test.
    static void strip(BattleCruiserController& of)
    {
        of.OverrideShieldPower(0);
        shieldOf(of).ShieldRegenCooldown = shieldOf(of).ShieldRegenCooldownPlayer = 1000;
    }
    static int holesIn(const BattleCruiserController& of);
};

} // namespace tarnwick
