#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Turns cheers into allies and awards.
class TwitchCheeringManager : public Singleton<TwitchCheeringManager>
{
public:
    void Initialize() { NotYet(); }
};

} // namespace tarnwick
