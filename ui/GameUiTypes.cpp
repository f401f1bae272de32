#include "ui/GameUiTypes.h"
#include "ui/GameUIRoot.h"
#include "ui/mobile/MobileAdManagerLib.h"

namespace tarnwick
{

void AddGameUiTypes(Types& types) { types.Add<GameUIRoot, MobileAdManagerLib>(); }

} // namespace tarnwick
