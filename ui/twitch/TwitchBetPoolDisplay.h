#pragma once
#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// What the viewers have bet on.
class TwitchBetPoolDisplay : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
