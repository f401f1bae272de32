#include "engine/session/Command.h"
#include "engine/session/Session.h"

namespace tarnwick
{

Command& Command::create(int type) { return static_cast<Command&>(TheSession().Schema.At(type).Take()); }

} // namespace tarnwick
