#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// How long the team may still stay in the upgrade room.
class CoopUpgradeTimerUI : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
