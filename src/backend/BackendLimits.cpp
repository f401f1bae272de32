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

double BackendLimits::CountOf(const std::string& who, int64_t now) const
{
    const auto found = _spent.find(who);
    return found == _spent.end() ? 0 : left(found->second, now);
}

void BackendLimits::TakeBack(const std::string& who)
{
    if (const auto found = _spent.find(who); found != _spent.end())
        found->second.Count = std::max(0.0, found->second.Count - 1);
}

} // namespace tarnwick
