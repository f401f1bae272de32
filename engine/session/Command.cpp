#include "engine/session/Command.h"
#include "engine/session/Session.h"

namespace tarnwick
{

Command& Command::create(int type) { return static_cast<Command&>(TheSession().Schema.Find(type)->Take()); }

} // namespace tarnwick
