#include "match/MatchTypes.h"
#include "match/AntiSpawnCampSphere.h"
#include "match/CharacterNameTagManager.h"
#include "match/EmoteManager.h"
#include "match/MultiplayerCharacterCustomizationManager.h"
#include "match/MultiplayerDamageManager.h"
#include "match/MultiplayerKillsManager.h"
#include "match/MultiplayerLevelStreamingManager.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "match/MultiplayerSpawnPoint.h"
#include "match/MultiplayerSpawnPointInstantiator.h"
#include "match/MultiplayerSpectateManager.h"
#include "match/MultiplayerUpgradeBotController.h"
#include "match/SingleplayerServerStarter.h"
#include "match/TestSphereEntityBehaviour.h"
#include "match/hub/MultiplayerLevelState.h"

namespace tarnwick
{

void AddMatchTypes(Types& types)
{
    types.Add<MultiplayerLevelState, MultiplayerPlayerInfoState>();
    types.Add<AntiSpawnCampSphere, CharacterNameTagManager, MultiplayerLevelStreamingManager, MultiplayerSpawnPoint,
              MultiplayerSpawnPointAnimator, MultiplayerSpawnPointInstantiator, MultiplayerUpgradeBotController,
              TestSphereEntityBehaviour>();
    types.Add<EmoteManager, MultiplayerCharacterCustomizationManager, MultiplayerDamageManager, MultiplayerKillsManager,
              MultiplayerMatchManager, MultiplayerPlayerInfoManager, MultiplayerSpectateManager,
              SingleplayerServerStarter>();
}

} // namespace tarnwick
