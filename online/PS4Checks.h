#pragma once
#include "engine/world/Routine.h"
#include <string>

namespace tarnwick
{

/// What that console wants to be asked before anybody plays online. Elsewhere nothing speaks against it.
class PS4Checks
{
public:
    struct Result
    {
        bool PsCheckSucceed = false, PsCheckFinished = false;
        std::string Error;
    };

    /// Calls back once, at the end of the frame.
    static Routine CheckAvailable(std::function<void(const Result&)> onCheckFinished)
    {
        co_await EndOfFrame();
        onCheckFinished({.PsCheckSucceed = true, .PsCheckFinished = true});
    }
};

} // namespace tarnwick
