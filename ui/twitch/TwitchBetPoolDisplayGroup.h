#pragma once
#include "core/input/TweenHash.h"

namespace tarnwick
{

class TwitchSlidingSidePanel;

/// The column of panels at the side of the screen, each as far below the one before as that is high.
class TwitchBetPoolDisplayGroup : public Component
{
public:
    /// Room for the heading of each.
    float SpacingBetweenGroups = 0;
    /// The topmost first. Each has a TweenMover.
    std::vector<Ref<TwitchSlidingSidePanel>> Children;
    TweenHash MoveHash;

    static void Describe(TypeOf<TwitchBetPoolDisplayGroup>& type);

    void RefreshLayout();

    void OnStarted() override;
};

} // namespace tarnwick
