#pragma once
#include "engine/world/App.h"
#include <map>

namespace tarnwick
{

/// Remembers the ids of attacks for a fifth of a second.
class RecentAttacks
{
public:
    void Add(int attackID)
    {
        const double now = Time().Now;
        if (now - std::exchange(_newest, now) > Memory)
            _times.clear();
        _times[attackID] = now;
    }
    bool Has(int attackID) const
    {
        const auto found = _times.find(attackID);
        return found != _times.end() && Time().Now - found->second < Memory;
    }

private:
    static constexpr double Memory = 0.2;

    std::map<int, double> _times;
    double _newest = 0;
};

} // namespace tarnwick
