#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// The clock of a run against time.
class TimeAttackUI : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
