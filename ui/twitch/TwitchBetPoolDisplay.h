#pragma once
#include "core/foundation/Unfinished.h"
#include "ui/twitch/TwitchSlidingSidePanel.h"

namespace tarnwick
{

/// What the viewers have bet on.
class TwitchBetPoolDisplay : public TwitchSlidingSidePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
