#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Asks players who have won a level what they think of the game. It shows a panel, or just a small button once they
/// have answered.
class FeedbackOverlay : public GamePanel
{
public:
    Ref<Object> SmallFeedbackButton, FeedbackPanel;

    static void Describe(TypeOf<FeedbackOverlay>& type);

    /// Does nothing, because there is no address to open.
    static void LaunchFeedbackForm() {}

    void ShowIfFirstLevelbeaten();
    void OnFeedbackButtonClicked();
};

} // namespace tarnwick
