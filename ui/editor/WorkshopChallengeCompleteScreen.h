#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// A challenge that a player has made is won.
class WorkshopChallengeCompleteScreen : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
