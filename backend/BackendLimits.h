#pragma once
#include <cstdint>
#include <map>
#include <string>

namespace tarnwick
{

/// How much somebody may ask in a while: so many at once, and so many more each second.
class BackendLimits
{
public:
    BackendLimits(double atOnce, double aSecond) : _atOnce(atOnce), _aSecond(aSecond) {}
    /// Counts this time too.
    bool Allows(const std::string& who, int64_t now);
    /// Counts nothing.
    bool WouldAllow(const std::string& who, int64_t now) const;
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
