#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Who plays, and how well.
class MultiplayerPlayerList : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
