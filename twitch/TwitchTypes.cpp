#include "twitch/TwitchTypes.h"
#include "twitch/VersionNumberManager.h"

namespace tarnwick
{

void AddTwitchTypes(Types& types) { types.Add<VersionNumberManager>(); }

} // namespace tarnwick
