#pragma once

#include "engine/describe/TypeOf.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Button;
class Label;
class Rectangle;
class UIColorSwapper;

/// Shown when last bot standing ends for this player, or for everyone.
class BattleRoyaleResultScreen : public GamePanel
{
public:
    Ref<Rectangle> Window;
    Ref<Object> GameOverLabel, WinnerNameHeading, ResultsStats;
    Ref<Label> WinnerNameLabel, AutoExitLabel, ResultLabel, KillsLabel, NextGameLabel;
    Ref<Button> NextGameButton, SpectateButton, MainMenuButton;
    /// Colour 0 is the winner's.
    std::vector<Ref<UIColorSwapper>> ColorSwappers;

    static void Describe(TypeOf<BattleRoyaleResultScreen>& type);

    /// If the player has not asked for it, the buttons come later, because the player may still be pressing others for
    /// the fight.
    void Show(bool isAskedFor = false);
    void Hide() override;
    bool IsVisible() const { return Self().IsActive(); }
    bool IsWaitingOn(const Object& button) const override;

    void OnSpectateClicked();
    void OnMainMenuButtonClicked();
    void OnNextGameClicked();

    void OnFrame() override;

private:
    template <class Change>
    void eachListener(Change&& change);
    Routine listenInNextFrame();
    void refreshUI();
    void showWinner();
    void refreshKills();
    void refreshGamePlacement();
    void updateNextGameButton();
    void onClientWantsToPlayAgain();

    bool _hasAddedEventListeners = false;
    bool _hasVoted = false;
    int _numPlayersWantingRematch = 0;
};

} // namespace tarnwick
