#include "match/MatchTypes.h"
#include "match/SingleplayerServerStarter.h"

namespace tarnwick
{

void AddMatchTypes(Types& types) { types.Add<SingleplayerServerStarter>(); }

} // namespace tarnwick
