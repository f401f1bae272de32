#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// The strip at the side of the screen that tells viewers which commands they can type.
class TwitchModeSidebar : public GamePanel
{
public:
    void Show() { Self().SetActive(true); }
};

} // namespace tarnwick
