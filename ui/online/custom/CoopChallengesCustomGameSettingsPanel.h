#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Where the host of a private co-op challenge chooses its rules.
class CoopChallengesCustomGameSettingsPanel : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
