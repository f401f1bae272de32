#pragma once

#include "ui/editor/VictoryScreen.h"

namespace tarnwick
{

class SteamWorkshopItem;

/// Shown when a challenge by another player is won. It names the author, and hides during photo mode.
class WorkshopChallengeCompleteScreen : public VictoryScreen
{
public:
    void Show(std::shared_ptr<SteamWorkshopItem> workshopItem, bool hasBeatenChallengeBefore);
    void Hide() override;

    void OnCreated() override;

private:
    void refreshPhotoModeVisibility();

    /// Stays true while photo mode hides the screen.
    bool _isOpen = false;
};

} // namespace tarnwick
