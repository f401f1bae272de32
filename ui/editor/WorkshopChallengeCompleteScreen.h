#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class SteamWorkshopItem;

/// A challenge that a player has made is won.
class WorkshopChallengeCompleteScreen : public GamePanel
{
public:
    void Show(std::shared_ptr<SteamWorkshopItem> /*workshopItem*/, bool /*hasBeatenChallengeBefore*/) { NotYet(); }
};

} // namespace tarnwick
