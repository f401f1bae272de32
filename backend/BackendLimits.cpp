#include "backend/BackendLimits.h"
#include <algorithm>

namespace tarnwick
{

bool BackendLimits::Allows(const std::string& who, int64_t now)
{
    const auto left = [&](const Spent& spent)
    { return std::max(0.0, spent.Count - _aSecond * static_cast<double>(now - spent.When)); };
    if (_spent.size() > 20'000)
        std::erase_if(_spent, [&](const auto& each) { return left(each.second) == 0; });
    Spent& spent = _spent[who];
    spent = {left(spent), now};
    if (spent.Count >= _atOnce)
        return false;
    ++spent.Count;
    return true;
}

} // namespace tarnwick
