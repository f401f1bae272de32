#pragma once
#include <string>

namespace tarnwick
{

/// Why a login to the chat has failed, as ids of texts.
struct TwitchLoginFailureReason
{
    /// What is wrong.
    std::string ShortExplanation;
    /// What to do about it.
    std::string LongerTip;
};

} // namespace tarnwick
