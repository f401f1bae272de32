#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

enum class ArenaLiftPosition
{
    StartArea,
    UpgradeRoom,
    Arena
};

/// Decides when the lift goes up and down.
class ArenaLiftManager : public Singleton<ArenaLiftManager>
{
public:
    ArenaLiftPosition GetLiftTarget() const
    {
        NotYet();
        return ArenaLiftPosition::StartArea;
    }
};

} // namespace tarnwick
