#include "ui/GameUiTypes.h"
#include "ui/GameUIRoot.h"
#include "ui/mobile/MobileTypes.h"

namespace tarnwick
{

void AddGameUiTypes(Types& types)
{
    types.Add<GameUIRoot>();
    AddMobileTypes(types);
}

} // namespace tarnwick
