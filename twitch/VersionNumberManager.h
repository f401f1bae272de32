#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Knows which version of the game this is.
class VersionNumberManager : public Singleton<VersionNumberManager>
{
public:
    virtual std::string GetVersionString() const
    {
        NotYet();
        return {};
    }
};

} // namespace tarnwick
