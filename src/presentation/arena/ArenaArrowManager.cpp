#include "presentation/arena/ArenaArrowManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "flow/ArenaLiftManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

void ArenaArrowManager::Describe(TypeOf<ArenaArrowManager>& type)
{
    type.Field("TopGotoArenaArrows", &ArenaArrowManager::TopGotoArenaArrows);
    type.Field("TopGotoElevatorArrows", &ArenaArrowManager::TopGotoElevatorArrows);
    type.Field("UpgradeRoomGoToArenaArrows", &ArenaArrowManager::UpgradeRoomGoToArenaArrows);
    type.Field("UpgradeRoomGoToUpgradeArrows", &ArenaArrowManager::UpgradeRoomGoToUpgradeArrows);
    type.Field("GarbageEscapeArrows", &ArenaArrowManager::GarbageEscapeArrows);
}

void ArenaArrowManager::OnStarted()
{
    using namespace GlobalEvents;
    for (Event<> event : {ArenaLiftArrived, ArenaLiftStarted, ArenaLiftPositionSet, PlayerExitedLift,
                          AvailableSkillPointsChanged, LevelDefeated, LevelSpawned})
        GlobalEventManager::Instance()->AddEventListener(event, this, &ArenaArrowManager::RefreshArrowVisibility);
}

void ArenaArrowManager::RefreshArrowVisibility()
{
    bool topToArena = false, topToLift = false, roomToArena = false, roomToUpgrade = false;
    if (!GameModeManager::HidesArenaArrows())
    {
        ArenaLiftManager& lift = *ArenaLiftManager::Instance();
        switch (lift.GetLiftTarget())
        {
        case ArenaLiftPosition::StartArea:
            topToArena = true;
            break;
        case ArenaLiftPosition::UpgradeRoom:
        {
            const UpgradeManager& upgrades = *UpgradeManager::Instance();
            const bool isAnythingOnSale = GameModeManager::IsUpgradeBotUsed() && upgrades.HasAnyUpgradesAvailable();
            topToLift = lift.AreAllPlayersInTheLift();
            // Even if nothing is on sale, the lift only goes up once its passengers have stepped out and back in.
            roomToUpgrade = upgrades.GetAvailableSkillPoints() > 0 && (isAnythingOnSale || topToLift);
            roomToArena = !roomToUpgrade;
            break;
        }
        case ArenaLiftPosition::Arena:
            if (GameFlowManager::Instance()->HasWonRound())
                topToLift = roomToUpgrade = LevelManager::Instance()->ShouldReturnToElevatorAfterVictory();
            else
                topToArena = lift.AreAllPlayersInTheLift(), roomToArena = true;
            break;
        }
    }
    SetVisible(TopGotoArenaArrows, topToArena);
    SetVisible(TopGotoElevatorArrows, topToLift);
    SetVisible(UpgradeRoomGoToArenaArrows, roomToArena);
    SetVisible(UpgradeRoomGoToUpgradeArrows, roomToUpgrade);
}

void ArenaArrowManager::SetVisible(const Group& targets, bool visible)
{
    for (const Ref<Object>& target : targets)
        target->SetActive(visible);
}

} // namespace tarnwick
