#pragma once

#include "ui/results/ResultScreen.h"

namespace tarnwick
{

class Label;

/// The end of an endless co-op run. It counts the players who want to play again, and stays open until the server
/// starts the next game.
class EndlessCoopResultScreen : public ResultScreen
{
public:
    Ref<Label> NextHumanLabel;

    static void Describe(TypeOf<EndlessCoopResultScreen>& type);

    void Show(float waitTimeBeforeShowing);
    void OnNextHumanClicked();
    bool IsWaitingOn(const Object& button) const override;

private:
    void onClientWantsToPlayAgain();
    void updateNextGameButton();

    int _numPlayersWantingRematch = 0;
    bool _hasAddedEventListeners = false;
};

} // namespace tarnwick
