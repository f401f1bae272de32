#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// The parent of all that has left the arena as garbage. It stays from level to level.
class GarbageWorldRoot : public Singleton<GarbageWorldRoot>
{
};

} // namespace tarnwick
