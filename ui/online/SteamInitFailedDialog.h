#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Tells a player, over the title screen, that the shop behind his copy did not start with the game.
class SteamInitFailedDialog : public GamePanel
{
public:
    void Show() { Self().SetActive(true); }
    void Hide() override;
};

} // namespace tarnwick
