#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Finds, makes or joins a match of one mode.
class DuelInviteMenu : public GamePanel
{
public:
    void Show() { NotYet(); }
    void HandleEscPauseOrCancel(bool /*uiCancelDown*/) { NotYet(); }
};

} // namespace tarnwick
