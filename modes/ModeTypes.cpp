#include "modes/ModeTypes.h"
#include "modes/ArenaCoopManager.h"
#include "modes/BattleRoyaleCustomGameManager.h"
#include "modes/BattleRoyaleManager.h"
#include "modes/BattleRoyaleSpawnTarget.h"
#include "modes/CoopCustomGameManager.h"
#include "modes/GameFlow1v1Manager.h"
#include "modes/Multiplayer1v1CustomGameManager.h"

namespace tarnwick
{

void AddModeTypes(Types& types)
{
    types.Add<BattleRoyaleManager, GameFlow1v1Manager>();
    types.Add<ArenaCoopManager, Multiplayer1v1CustomGameManager, BattleRoyaleCustomGameManager, CoopCustomGameManager,
              BattleRoyaleSpawnTarget>();
}

} // namespace tarnwick
