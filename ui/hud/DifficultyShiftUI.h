#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Announces the next tier.
class DifficultyShiftUI : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
