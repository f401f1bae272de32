#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// The players whom this one has blocked.
class BlockListSettingsUI : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
