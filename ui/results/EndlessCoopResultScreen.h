#pragma once

#include "ui/results/ResultScreen.h"

namespace tarnwick
{

class Label;

/// The end of an endless run with others. It counts those who want to play again, and stays until the server starts the
/// next game.
class EndlessCoopResultScreen : public ResultScreen
{
public:
    Ref<Label> NextHumanLabel;

    static void Describe(TypeOf<EndlessCoopResultScreen>& type);

    void Show(float waitTimeBeforeShowing);
    void OnNextHumanClicked();
    /// The element is the button for a rematch, it has been pressed, and nothing lies above it.
    bool IsWaitingOn(const Object* element) const;

private:
    void onClientWantsToPlayAgain();
    void updateNextGameButton();

    int _numPlayersWantingRematch = 0;
    bool _hasAddedEventListeners = false;
};

} // namespace tarnwick
