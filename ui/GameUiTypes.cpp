#include "ui/GameUiTypes.h"
#include "ui/GameUIRoot.h"

namespace tarnwick
{

void AddGameUiTypes(Types& types) { types.Add<GameUIRoot>(); }

} // namespace tarnwick
