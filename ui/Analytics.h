#pragma once
#include <string>

namespace tarnwick
{

/// Where lower folders report what went wrong without stopping the game. Ask through Neighbour<Analytics>(); while
/// there is nobody, nothing is sent.
class Analytics
{
public:
    virtual ~Analytics() = default;
    virtual void LogNonCrashingError(const std::string& /*type*/, const std::string& /*error*/) {}
};

} // namespace tarnwick
