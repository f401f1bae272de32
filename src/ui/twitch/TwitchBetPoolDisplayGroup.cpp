/*
 * Stacks the side panels in a column: at start each panel learns which group it belongs to, and
 * each layout pass works out the positions from the panels' own offsets and heights.
 */
#include "ui/twitch/TwitchBetPoolDisplayGroup.h"
#include "core/input/TweenMover.h"
#include "ui/twitch/TwitchSlidingSidePanel.h"

namespace tarnwick
{

void TwitchBetPoolDisplayGroup::Describe(TypeOf<TwitchBetPoolDisplayGroup>& type)
{
    type.Field("SpacingBetweenGroups", &TwitchBetPoolDisplayGroup::SpacingBetweenGroups);
    type.Field("Children", &TwitchBetPoolDisplayGroup::Children);
    type.Field("MoveHash", &TwitchBetPoolDisplayGroup::MoveHash);
}

void TwitchBetPoolDisplayGroup::OnStarted()
{
    for (TwitchSlidingSidePanel* panel : Children)
        panel->SetGroupOwner(this);
    RefreshLayout();
}

void TwitchBetPoolDisplayGroup::RefreshLayout()
{
    // Falls with each panel: with a spacing of 40 and heights of 100 and 60, the first three
    // panels go to 0, -140 and -240.
    float y = 0;
    for (TwitchSlidingSidePanel* panel : Children)
    {
        const Vector2 place(panel->GetXOffset(), y);
        if (panel->HasHadInitialPositionSet())
            panel->Find<TweenMover>()->AnchoredPositionTo(place, MoveHash);
        else
            panel->SetInitialPosition(place);
        // Based on where the panels will be, not on where they are: several may still be moving.
        y -= SpacingBetweenGroups + panel->GetHeightOfChildren();
    }
}

} // namespace tarnwick
