#include "game/Game.h"
#include "core/CoreTypes.h"
#include "engine/session/Session.h"
#include "net/schema/SchemaTypes.h"

namespace tarnwick
{

void AddGame(App& app)
{
    App::Entered here(app);
    AddCoreTypes(app.Types);
    AddSchema(app.Get<Session>());
}

} // namespace tarnwick
