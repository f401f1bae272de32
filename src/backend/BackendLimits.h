#pragma once
#include <cstdint>
#include <map>
#include <string>

namespace tarnwick
{

/// Limits how often each client can do something: a number of times at once, plus a number of times per second.
class BackendLimits
{
public:
    BackendLimits(double atOnce, double aSecond) : _atOnce(atOnce), _aSecond(aSecond) {}
    /// Counts this request if it is allowed.
    bool Allows(const std::string& who, int64_t now);
    /// The same, without counting it.
    bool WouldAllow(const std::string& who, int64_t now) const { return CountOf(who, now) < _atOnce; }
    /// How much of what was counted still counts against this client.
    double CountOf(const std::string& who, int64_t now) const;
    /// Undoes one Allows.
    void TakeBack(const std::string& who);
    void Set(double atOnce, double aSecond) { _atOnce = atOnce, _aSecond = aSecond; }

private:
    struct Spent
    {
        double Count = 0;
        int64_t When = 0;
    };
    double left(const Spent& spent, int64_t now) const;

    double _atOnce, _aSecond;
    std::map<std::string, Spent> _spent;
};

} // namespace tarnwick
