#include "game/Game.h"
#include "core/CoreTypes.h"
#include "engine/session/Session.h"
#include "net/schema/SchemaTypes.h"
#include "ui/GameUiTypes.h"
#include "voxel/VoxelTypes.h"

namespace tarnwick
{

void AddGame(App& app)
{
    App::Entered here(app);
    AddCoreTypes(app.Types);
    AddSchema(app.Get<Session>());
    AddVoxels(app);
    AddGameUiTypes(app.Types);
}

} // namespace tarnwick
