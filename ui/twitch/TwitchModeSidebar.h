#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// The strip at the side of the screen that belongs to the viewers.
class TwitchModeSidebar : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
