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
    /// Others' commands are not heard before.
    bool IsListening() const
    {
        NotYet();
        return false;
    }

    // Names in any case. 0 for a viewer of whom nothing is known.
    int GetNumCoins(const std::string& /*userName*/) const
    {
        NotYet();
        return 0;
    }
    /// Whoever calls has made sure that he has as many.
    void DeductCoins(const std::string& /*userName*/, int /*numCoins*/) { NotYet(); }
    void IncreaseCoinsForWatcher(const std::string& /*userName*/, int /*numCoins*/) { NotYet(); }
    void EnsureWatcherForUserName(const std::string& /*userName*/) { NotYet(); }
    int GetCurrentAnonymousCoins() const
    {
        NotYet();
        return 0;
    }
};

} // namespace tarnwick
