#pragma once
#include "engine/world/Routine.h"
#include <string>

namespace tarnwick
{

/// The checks that this console requires before anyone plays online. On other platforms they always succeed.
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
