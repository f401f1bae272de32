#include "game/Game.h"
#include "core/CoreTypes.h"

namespace tarnwick
{

void AddGame(App& app)
{
    App::Entered here(app);
    AddCoreTypes(app.Types);
}

} // namespace tarnwick
