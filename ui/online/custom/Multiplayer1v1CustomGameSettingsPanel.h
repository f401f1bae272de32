#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Where the host of a private duel chooses its rules.
class Multiplayer1v1CustomGameSettingsPanel : public GamePanel
{
public:
    void Initialize() { NotYet(); }
};

} // namespace tarnwick
