#include "twitch/TwitchTypes.h"
#include "twitch/TwitchAudienceEmoteManager.h"
#include "twitch/TwitchAudienceEmoteSprite.h"
#include "twitch/TwitchBettingManager.h"
#include "twitch/TwitchChatClient.h"
#include "twitch/TwitchChatThrottlingManager.h"
#include "twitch/TwitchCheerAwardPresentation.h"
#include "twitch/TwitchCheeringManager.h"
#include "twitch/TwitchCommandDocsManager.h"
#include "twitch/TwitchCurrencyManager.h"
#include "twitch/TwitchEnemySpawnManager.h"
#include "twitch/TwitchExtensionManager.h"
#include "twitch/TwitchManager.h"
#include "twitch/TwitchSpawnPlaces.h"
#include "twitch/TwitchSpawnRequestReference.h"
#include "twitch/TwitchWhoIsLiveManager.h"
#include "twitch/TwitchWorkshopSuggestionManager.h"
#include "twitch/VersionNumberManager.h"

namespace tarnwick
{

void AddTwitchTypes(Types& types)
{
    types.Add<VersionNumberManager>();
    types.Add<TwitchCheerAwardPresentation, AwardCheerPresentOnDeath>();
    types.Add<TwitchChatClient, TwitchManager, TwitchCurrencyManager, TwitchAudienceEmoteManager,
              TwitchAudienceEmoteSprite, TwitchCheeringManager, TwitchEnemySpawnManager, TwitchBettingManager,
              TwitchExtensionManager, TwitchWhoIsLiveManager, TwitchChatThrottlingManager, TwitchCommandDocsManager,
              TwitchWorkshopSuggestionManager>();
    types.Add<TwitchSpawnRequestReference, TwitchSpawnPoint, TwitchSpawnArea, TwitchNoSpawnArea>();
}

} // namespace tarnwick
