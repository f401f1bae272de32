#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// How many enemies viewers may send, and from when on.
class TwitchEnemySettingsMenu : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
