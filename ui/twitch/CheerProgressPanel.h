#pragma once
#include "core/foundation/Unfinished.h"
#include "ui/twitch/TwitchSlidingSidePanel.h"

namespace tarnwick
{

/// How near the cheers are to the next award.
class CheerProgressPanel : public TwitchSlidingSidePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
