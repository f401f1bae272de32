#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Base of the screens that end a challenge. The camera circles the winner behind them, until the player continues or
/// leaves.
class VictoryScreen : public GamePanel
{
public:
    static void Describe(TypeOf<VictoryScreen>& type);

    void OnMainMenuClicked();
    void OnContinuePlayingClicked();
    /// The press is left to the pause menu, which opens on top.
    bool StepBack(const BackPress&) override { return false; }

protected:
    void appear();
};

} // namespace tarnwick
