#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// The storefront could not be reached.
class SteamInitFailedDialog : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
