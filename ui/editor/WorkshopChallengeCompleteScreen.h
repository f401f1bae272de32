#pragma once

#include "ui/editor/VictoryScreen.h"

namespace tarnwick
{

class SteamWorkshopItem;

/// A challenge that a player has made is won. It names that player, and makes room for photo mode.
class WorkshopChallengeCompleteScreen : public VictoryScreen
{
public:
    void Show(std::shared_ptr<SteamWorkshopItem> workshopItem, bool hasBeatenChallengeBefore);
    void Hide() override;

    void OnCreated() override;

private:
    void refreshPhotoModeVisibility();

    /// Though photo mode may have hidden it.
    bool _isOpen = false;
};

} // namespace tarnwick
