#pragma once
#include "flow/records/MetagameProgress.h"
#include <string>

namespace tarnwick
{

/// One level of a list.
struct LevelDescription
{
    std::string TemplateName;
    /// Where the story stands once it is reached.
    MetagameProgress ProgressTrigger = MetagameProgress::P0_None;
};

} // namespace tarnwick
