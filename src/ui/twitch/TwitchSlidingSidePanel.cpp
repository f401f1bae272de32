#include "ui/twitch/TwitchSlidingSidePanel.h"
#include "engine/ui/Rectangle.h"
#include "ui/twitch/TwitchBetPoolDisplayGroup.h"

namespace tarnwick
{

void TwitchSlidingSidePanel::SetGroupOwner(TwitchBetPoolDisplayGroup* group) { _groupOwner = group; }

void TwitchSlidingSidePanel::SetInitialPosition(Vector2 anchoredPosition)
{
    Find<Rectangle>()->SetAnchoredPosition(anchoredPosition);
    _hasHadInitialPositionSet = true;
}

void TwitchSlidingSidePanel::refreshGroupLayout() const
{
    if (_groupOwner)
        _groupOwner->RefreshLayout();
}

} // namespace tarnwick
