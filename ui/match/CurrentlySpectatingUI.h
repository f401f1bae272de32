#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Whom the player is watching.
class CurrentlySpectatingUI : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
