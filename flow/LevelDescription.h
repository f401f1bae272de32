#pragma once
#include "core/settings/DifficultyTier.h"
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
    tarnwick::DifficultyTier DifficultyTier = DifficultyTier::None;
};

} // namespace tarnwick
