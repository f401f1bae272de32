#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// The end of the first chapter: the way out through the garbage chute.
class GarbageEscapeCutscene : public Component
{
public:
    void CleanUpCutscene() { NotYet(); }
};

} // namespace tarnwick
