#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// When the game's makers are live.
class DevStreamTimeline : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
