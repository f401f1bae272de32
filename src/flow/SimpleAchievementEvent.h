#pragma once

namespace tarnwick
{

/// The argument of "SimpleAchivementEvent".
enum class SimpleAchievementEvent
{
    None = 0,
    ClickedQuillfenButton = 1,
    ClickedBrassmothLogo = 2,
    ForcefieldRepulsedClone = 3,
    EmperorRepulsedPlayer = 4
};

} // namespace tarnwick
