#include "game/Game.h"

namespace tarnwick
{

void AddGame(App& app)
{
    App::Entered here(app);
}

} // namespace tarnwick
