#include "match/MatchTypes.h"
#include "match/EmoteManager.h"
#include "match/MultiplayerCharacterCustomizationManager.h"
#include "match/MultiplayerDamageManager.h"
#include "match/MultiplayerLevelStreamingManager.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "match/MultiplayerSpawnPointInstantiator.h"
#include "match/MultiplayerSpectateManager.h"
#include "match/SingleplayerServerStarter.h"
#include "match/hub/MultiplayerLevelState.h"

namespace tarnwick
{

void AddMatchTypes(Types& types)
{
    types.Add<MultiplayerLevelState, MultiplayerPlayerInfoState>();
    types.Add<MultiplayerLevelStreamingManager, MultiplayerSpawnPointInstantiator>();
    types.Add<EmoteManager, MultiplayerCharacterCustomizationManager, MultiplayerDamageManager, MultiplayerMatchManager,
              MultiplayerPlayerInfoManager, MultiplayerSpectateManager, SingleplayerServerStarter>();
}

} // namespace tarnwick
