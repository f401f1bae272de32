#pragma once
#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// How many robots the viewers may still send into this round.
class TwitchRoundSpawnInfo : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
