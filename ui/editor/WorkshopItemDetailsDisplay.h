#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Says who made what is being played.
class WorkshopItemDetailsDisplay : public GamePanel
{
public:
    void ShowCurrentItemOrHide() { NotYet(); }
};

} // namespace tarnwick
