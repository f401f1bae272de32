#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Asks how the player liked a level that another has made.
class RateLastLevelUI : public GamePanel
{
public:
    void Initialize() { NotYet(); }
};

} // namespace tarnwick
