#pragma once

#include "ui/editor/VictoryScreen.h"

namespace tarnwick
{

class Label;

/// A challenge is won. Whoever has won an endless one may play on.
class ChallengeCompleteScreen : public VictoryScreen
{
public:
    /// One of them shows: both ways on, or the way out alone.
    Ref<Object> ButtonDisplayBoth, ButtonDisplayOnlyMainMenu;
    Ref<Label> RewardLabel;

    static void Describe(TypeOf<ChallengeCompleteScreen>& type);

    void Show(bool hasBeatenChallengeBefore);

    void OnFrame() override { refreshButtons(); }

private:
    /// The run may be lost while the screen is open.
    void refreshButtons();
};

} // namespace tarnwick
