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

protected:
    void appear();
};

} // namespace tarnwick
