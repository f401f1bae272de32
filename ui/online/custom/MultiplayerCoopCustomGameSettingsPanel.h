#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Where the host of a private co-op run chooses its rules.
class MultiplayerCoopCustomGameSettingsPanel : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
