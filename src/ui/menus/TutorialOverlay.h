#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Explains something, and pauses the game until the player has read it. "Cancel" and "pause" close it like its button
/// does. Hide does not resume the game.
class TutorialOverlay : public GamePanel
{
public:
    static void Describe(TypeOf<TutorialOverlay>& type);

    void Show();
    void OnOKClicked();
    bool StepBack(const BackPress&) override { return OnOKClicked(), true; }
};

} // namespace tarnwick
