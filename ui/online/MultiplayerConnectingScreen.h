#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Shown on the way into a match.
class MultiplayerConnectingScreen : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
