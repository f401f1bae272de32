#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// The parent of everything that has left the arena as garbage. It persists between levels.
class GarbageWorldRoot : public Singleton<GarbageWorldRoot>
{
};

} // namespace tarnwick
