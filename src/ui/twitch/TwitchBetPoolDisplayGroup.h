#pragma once
#include "core/input/TweenHash.h"

namespace tarnwick
{

class TwitchSlidingSidePanel;

/// The column of panels at the side of the screen. Each panel is placed below the previous one, depending on that one's
/// height.
class TwitchBetPoolDisplayGroup : public Component
{
public:
    /// Includes the room for a panel's heading.
    float SpacingBetweenGroups = 0;
    /// From top to bottom. Each needs a TweenMover.
    std::vector<Ref<TwitchSlidingSidePanel>> Children;
    TweenHash MoveHash;

    static void Describe(TypeOf<TwitchBetPoolDisplayGroup>& type);

    void RefreshLayout();

    void OnStarted() override;
};

} // namespace tarnwick
