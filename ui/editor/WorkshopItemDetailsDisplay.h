#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class SteamWorkshopItem;

/// Says who made what is being played.
class WorkshopItemDetailsDisplay : public GamePanel
{
public:
    void Show(const SteamWorkshopItem&) { NotYet(); }
    void ShowCurrentItemOrHide() { NotYet(); }
};

} // namespace tarnwick
