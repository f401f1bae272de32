#pragma once
#include "engine/world/App.h"

namespace tarnwick::Asserter
{

/// Logs an error if the condition is false, which opens the error window. Never throws.
inline void Assert(bool condition, std::string_view errorMessage)
{
    if (!condition)
        TheLog().Error("Assert Failed: " + std::string(errorMessage));
}

} // namespace tarnwick::Asserter
