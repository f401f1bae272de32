#pragma once

#include "ui/editor/VictoryScreen.h"

namespace tarnwick
{

class Label;

/// Shown when a challenge is won. After winning an endless challenge, the player can continue.
class ChallengeCompleteScreen : public VictoryScreen
{
public:
    /// Only one of them is shown: either both buttons, or just the way out.
    Ref<Object> ButtonDisplayBoth, ButtonDisplayOnlyMainMenu;
    Ref<Label> RewardLabel;

    static void Describe(TypeOf<ChallengeCompleteScreen>& type);

    void Show(bool hasBeatenChallengeBefore);

    void OnFrame() override { refreshButtons(); }

private:
    /// Called again while the screen is open, because the run can still be lost.
    void refreshButtons();
};

} // namespace tarnwick
