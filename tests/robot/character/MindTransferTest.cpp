#include "ai/AIController.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/render/Camera.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "robot/body/ReplaceVoxelColorOnDeath.h"
#include "robot/character/ConsciousnessTransferTriggerActivator.h"
#include "story/CutSceneManager.h"
#include "tests/robot/character/Ring.h"
#include "tests/support/game/PlayChallenge.h"
#include "tests/support/game/ZoneCounter.h"
#include "upgrades/EnergySource.h"
#include "voxel/VoxelMaterialManager.h"

namespace tarnwick
{

namespace
{
using U = UpgradeType;

struct MindTransferTest : RingTest
{
    GameDataManager& Run = *GameDataManager::Instance();
    const int& Arrivals = Count(GlobalEvents::ConsciousnessTransferComplete);
    const int& Deaths = Count(GlobalEvents::PlayerDied);

    void allowTransfers(int count)
    {
        PlayChallenge({.GameplayModifiers = {GameplayModifierType::TransferConsciousnessToKiller}});
        App.SetMode(GameMode::Challenge);
        Run.IntializeChallengeData("Minds");
        Run.SetNumConsciousnessTransfersLeft(count);
    }
};

TEST_F(MindTransferTest, ThePlayerFliesIntoHisKillerAsLongAsHeMay)
{
    allowTransfers(1);
    FirstPersonMover &player = SpawnPlayer({{U::SwordUnlock}}),
                     &killer = Spawn({{U::SwordUnlock}, {U::EnergyCapacity}}, {0, 0, 30}, 180);
    Spawn({{U::SwordUnlock}}, {5, 0, 0});
    killer.ReplaceEyeColorWithEnemyColor(false);
    Cut(killer, "LowerLegL");
    EnergySource& energy = *killer.Find<EnergySource>();
    energy.HasInfiniteEnergy = true; // like every enemy's
    energy.SetCurrentEnergy(0);
    killer.MaxSpeed = 8;
    killer.OverrideBaseMoveSpeed(4);               // it wears magnetic boots
    const ZoneCounter zone(App.World, {0, 3, 39}); // where the player's camera will be
    App.RunFor(1);
    const Vector3 view = player.GetPlayerCamera()->Position();
    Cut(player, "Neck", &killer);
    EXPECT_TRUE(killer.IsMainPlayer() && killer.IsPlayer());
    EXPECT_FALSE(killer.IsPlayerInputEnabled());
    EXPECT_LT(Distance(Camera::Main()->Position(), view), 0.5f);
    EXPECT_FLOAT_EQ(App.Time.Scale, 0.02f);
    App.RunFor(0.9);
    EXPECT_EQ(Arrivals, 0);
    EXPECT_TRUE(killer.FindBelow<ConsciousnessTransferTriggerActivator>());
    App.RunFor(0.2);
    EXPECT_EQ(Arrivals, 1);
    EXPECT_EQ(Deaths, 0);
    EXPECT_FALSE(killer.FindBelow<ConsciousnessTransferTriggerActivator>());
    EXPECT_GT(Camera::Main()->Position().Z, 35); // behind its new robot
    EXPECT_EQ(zone.Calls(), 1);
    EXPECT_TRUE(killer.IsPlayerInputEnabled() && killer.IsImmuneToDamage() && killer.HasUpgrade(U::Dash));
    EXPECT_EQ(killer.MaxSpeed, GameFlowManager::Instance()->PlayerTemplate->MaxSpeed);
    EXPECT_EQ(killer.GetBaseMoveSpeed(), killer.MaxSpeed / 2);
    EXPECT_FALSE(energy.HasInfiniteEnergy);
    EXPECT_EQ(energy.GetCurrentEnergy(), energy.GetMaxEnergy());
    EXPECT_EQ(killer.FindBelow<ReplaceVoxelColorOnDeath>()->New, VoxelMaterialManager::Instance()->PlayerEyeColor);
    EXPECT_EQ(Run.GetTransferredToEnemyType(), EnemyType::Swordsman1);
    EXPECT_TRUE(std::ranges::any_of(Run.GetPlayerBodyPartDamages(), [](const MechBodyPartDamage& wound)
                                    { return wound.BodyPartID.Type == MechBodyPartType::LeftLeg; }));
    App.RunFor(1.6);
    EXPECT_FALSE(killer.IsImmuneToDamage());

    Cut(killer, "Neck");
    EXPECT_EQ(Deaths, 1);
}

TEST_F(MindTransferTest, AFriendlyKillerIsSparedAndAScriptedDeathMovesNobody)
{
    allowTransfers(2);
    FirstPersonMover &player = SpawnPlayer({}), &friendly = Spawn({}, {4, 0, 0});
    Spawn({}, {40, 0, 0});
    FirstPersonMover& nearest = Spawn({}, {-20, 0, 0});
    friendly.IsPlayerTeam = true;
    player.Kill(&friendly, DamageSourceType::Sword, 1);
    EXPECT_TRUE(nearest.IsMainPlayer());
    player.Self().Destroy(); // it disappears with its level, while the mind is still on its way
    App.RunFor(1.1);
    EXPECT_EQ(Arrivals, 1);

    CutSceneManager::Instance()->SetShouldGameIgnoreCharacterDeaths(true);
    nearest.Kill(nullptr, DamageSourceType::ScriptedKill, 2);
    EXPECT_TRUE(nearest.IsMainPlayer());
    EXPECT_EQ(Run.GetNumConsciousnessTransfersLeft(), 1);
}

TEST_F(MindTransferTest, InTheThirdChapterAKeyChangesPlacesWithAnAllyWhoIsAwake)
{
    struct Idler : AIController
    {
    };
    App.Types.Add<Idler>();
    Template.Self().Add<Idler>();
    App.SetMode(GameMode::Story);
    MetagameProgressManager::Instance()->SetProgress(MetagameProgress::P5_DestroyedAlphaCentauri);
    FirstPersonMover &player = SpawnPlayer({}), &ally = Spawn({}, {10, 0, 0});
    ally.IsPlayerTeam = true;
    player.EnableMainPlayerInput(true);
    for (const bool isAwake : {false, true})
    {
        isAwake ? ally.EnableAI() : ally.DisableAI();
        player.SetTransferConciousnessButtonDown(true);
        App.RunFor(1.2);
        EXPECT_EQ(ally.IsMainPlayer(), isAwake);
        EXPECT_EQ(player.IsAIEnabled(), isAwake);
    }
}
} // namespace

} // namespace tarnwick
