#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// What the screens share that end a challenge. Behind them the camera circles the winner, until he plays on or leaves.
class VictoryScreen : public GamePanel
{
public:
    static void Describe(TypeOf<VictoryScreen>& type);

    void OnMainMenuClicked();
    void OnContinuePlayingClicked();
    /// The pause menu opens above it.
    bool StepBack(const BackPress&) override { return false; }

protected:
    void appear();
};

} // namespace tarnwick
