#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class SteamWorkshopItem;

/// Would say who made what is being played, and take votes. No service brings such items, so it only stays hidden.
class WorkshopItemDetailsDisplay : public GamePanel
{
public:
    void Show(const SteamWorkshopItem&) {}
    void ShowCurrentItemOrHide() { Hide(); }
};

} // namespace tarnwick
