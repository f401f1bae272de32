#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// The code with which friends join.
class MultiplayerInviteCodeUI : public GamePanel
{
public:
    bool ShouldEnableMouseCursor() const
    {
        NotYet();
        return false;
    }
};

} // namespace tarnwick
