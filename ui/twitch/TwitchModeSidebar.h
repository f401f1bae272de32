#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// The strip at the side of the screen that belongs to the viewers: it tells what they may type.
class TwitchModeSidebar : public GamePanel
{
public:
    void Show() { Self().SetActive(true); }
};

} // namespace tarnwick
