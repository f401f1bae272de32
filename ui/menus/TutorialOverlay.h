#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Explains something, and holds the game until the player has read it. "Cancel" and "pause" close it as its button
/// does, and do nothing else then (GameUIRoot sees to that). Hide does not let the game go on.
class TutorialOverlay : public GamePanel
{
public:
    static void Describe(TypeOf<TutorialOverlay>& type);

    void Show();
    void OnOKClicked();
};

} // namespace tarnwick
