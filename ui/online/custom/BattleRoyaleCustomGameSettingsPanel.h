#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Where the host of a private game of last bot standing chooses its levels.
class BattleRoyaleCustomGameSettingsPanel : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
