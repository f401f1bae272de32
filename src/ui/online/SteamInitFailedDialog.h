#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Shown over the title screen if the store client did not start with the game.
class SteamInitFailedDialog : public GamePanel
{
public:
    void Show() { Self().SetActive(true); }
    void Hide() override;
};

} // namespace tarnwick
