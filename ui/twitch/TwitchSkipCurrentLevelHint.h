#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Tells the player that he may skip the level.
class TwitchSkipCurrentLevelHint : public GamePanel
{
public:
    void Initialize() { NotYet(); }
};

} // namespace tarnwick
