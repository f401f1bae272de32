/*
 * Lists the classes of the game modes for the Types registry in a single function, one batch per
 * Add call. The duel classes among them each have a static Describe that names their configurable
 * fields. MatchLeader is not in the list because it is only an interface; the managers that
 * implement it, such as GameFlow1v1Manager, are added instead.
 */
#include "modes/ModeTypes.h"
#include "modes/ArenaCoopManager.h"
#include "modes/BattleRoyaleCustomGameManager.h"
#include "modes/BattleRoyaleDialogueManager.h"
#include "modes/BattleRoyaleManager.h"
#include "modes/BattleRoyaleUpgradeDropManager.h"
#include "modes/CoopCustomGameManager.h"
#include "modes/CoopTrigger.h"
#include "modes/GameFlow1v1Manager.h"
#include "modes/Multiplayer1v1CustomGameManager.h"
#include "modes/Multiplayer1v1DialogueManager.h"
#include "modes/lastbot/BattleRoyaleFinalZone.h"
#include "modes/lastbot/BattleRoyaleGarbageBotCustomizationManager.h"
#include "modes/lastbot/BattleRoyalePlaces.h"
#include "modes/lastbot/BattleRoyaleTransportBot.h"
#include "modes/lastbot/BattleRoyaleTrigger.h"
#include "modes/lastbot/UpgradeDropRobotStation.h"
#include "modes/lastbot/UpgradeDropRobotStationSpawner.h"
#include "upgrades/UpgradeDropRobotStationLaserTarget.h"

namespace tarnwick
{

void AddModeTypes(Types& types)
{
    types.Add<BattleRoyaleManager, GameFlow1v1Manager>();
    types.Add<ArenaCoopManager, CoopTrigger, Multiplayer1v1CustomGameManager, Multiplayer1v1DialogueManager,
              BattleRoyaleCustomGameManager, CoopCustomGameManager>();
    // Last Bot Standing.
    types.Add<BattleRoyaleDialogueManager, BattleRoyaleGarbageBotCustomizationManager, BattleRoyaleTournamentManager,
              BattleRoyaleUpgradeDropManager>();
    // Several of these classes, such as BattleRoyaleSpawnTarget, have no header of their own among
    // the includes; they come in with another one.
    types.Add<BattleRoyaleFinalZone, BattleRoyaleFinalZoneSpawner, BattleRoyaleSpawnTarget, BattleRoyaleTransportBot,
              BattleRoyaleTransportBotLocation, BattleRoyaleTransportBotPathfindingHint, BattleRoyaleTrigger,
              BattleRoyaleWaitingRoomTransportBotAnchor>();
    // The laser target belongs to this batch although its header is under upgrades.
    types.Add<UpgradeDropRobotStation, UpgradeDropRobotStationBeamText, UpgradeDropRobotStationLaserTarget,
              UpgradeDropRobotStationSpawner>();
}

} // namespace tarnwick
