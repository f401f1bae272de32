#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// All achievements, and how far the player is with each.
class AchievementProgressUI : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
