#include "online/OnlineTypes.h"
#include "online/MultiplayerLoginManager.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "online/PlayFabPlayerDataManager.h"
#include "online/PlayFabPlayerStatsManager.h"
#include "online/PlayfabLevelDownloadManager.h"
#include "online/matchmaking/ExpandingMatchFinder.h"
#include "online/matchmaking/QuickJoinMatchFinder.h"
#include "online/matchmaking/RegionPinger.h"

namespace tarnwick
{

void AddOnlineTypes(Types& types)
{
    types.Add<ExpandingMatchFinder, QuickJoinMatchFinder, RegionPinger>();
    types.Add<MultiplayerMatchmakingManager, MultiplayerLoginManager, PlayFabPlayerStatsManager,
              PlayFabPlayerDataManager, PlayfabLevelDownloadManager>();
}

} // namespace tarnwick
