#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Keeps the coins of the viewers.
class TwitchCurrencyManager : public Singleton<TwitchCurrencyManager>
{
public:
    void Initialize() { NotYet(); }
};

} // namespace tarnwick
