#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Would ask how the player liked a level that another has made. There is no service to vote at, so it never shows.
class RateLastLevelUI : public GamePanel
{
public:
    void Initialize() { Hide(); }
};

} // namespace tarnwick
