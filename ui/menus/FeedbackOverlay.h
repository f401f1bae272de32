#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Asks those who have won a level what they think of the game: with a panel, and once they have said it with a small
/// button.
class FeedbackOverlay : public GamePanel
{
public:
    Ref<Object> SmallFeedbackButton, FeedbackPanel;

    static void Describe(TypeOf<FeedbackOverlay>& type);

    /// There is no address to which it could lead.
    static void LaunchFeedbackForm() {}

    void ShowIfFirstLevelbeaten();
    void OnFeedbackButtonClicked();
};

} // namespace tarnwick
