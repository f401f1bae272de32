#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Keeps the player's spare bodies.
class CloneManager : public Singleton<CloneManager>
{
public:
    /// Of a new run.
    virtual int GetNumStartingClones() const
    {
        NotYet();
        return 0;
    }
};

} // namespace tarnwick
