#pragma once
#include <string>

namespace tarnwick
{

/// Why a login to the chat has failed. Both are text ids.
struct TwitchLoginFailureReason
{
    /// What is wrong.
    std::string ShortExplanation;
    /// What to do about it.
    std::string LongerTip;
};

} // namespace tarnwick
