#include "online/OnlineTypes.h"
#include "online/MultiplayerLoginManager.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "online/PlayFabPlayerDataManager.h"
#include "online/PlayFabPlayerStatsManager.h"
#include "online/PlayfabLevelDownloadManager.h"

namespace tarnwick
{

void AddOnlineTypes(Types& types)
{
    types.Add<MultiplayerMatchmakingManager, MultiplayerLoginManager, PlayFabPlayerStatsManager,
              PlayFabPlayerDataManager, PlayfabLevelDownloadManager>();
}

} // namespace tarnwick
