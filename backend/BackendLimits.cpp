#include "backend/BackendLimits.h"
#include <algorithm>

namespace tarnwick
{

double BackendLimits::left(const Spent& spent, int64_t now) const
{
    return std::max(0.0, spent.Count - _aSecond * static_cast<double>(now - spent.When));
}

bool BackendLimits::Allows(const std::string& who, int64_t now)
{
    if (_spent.size() > 20'000)
        std::erase_if(_spent, [&](const auto& each) { return left(each.second, now) == 0; });
    Spent& spent = _spent[who];
    spent = {left(spent, now), now};
    if (spent.Count >= _atOnce)
        return false;
    ++spent.Count;
    return true;
}

bool BackendLimits::WouldAllow(const std::string& who, int64_t now) const
{
    const auto found = _spent.find(who);
    return found == _spent.end() || left(found->second, now) < _atOnce;
}

} // namespace tarnwick
