#include "ai/AiTypes.h"
#include "ai/CharacterTracker.h"

namespace tarnwick
{

void AddAiTypes(Types& types) { types.Add<CharacterTracker>(); }

} // namespace tarnwick
