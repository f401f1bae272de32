#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// The form for reporting a player.
class ReportUserMenu : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
