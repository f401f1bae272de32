#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/RefValue.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Button;
class Label;
class UIColorSwapper;

/// Shown at the end of a duel: who has won, and a button for another duel. In a private duel, both players have to want
/// a rematch.
class Multiplayer1v1ResultScreen : public GamePanel
{
public:
    Ref<Label> WinnerName, AutoExitLabel, NextGameLabel;
    Ref<Button> NextGameButton, MainMenuButton;
    /// Colour 0 is the winner's, 1 the loser's.
    std::vector<Ref<UIColorSwapper>> ColorSwappers;

    static void Describe(TypeOf<Multiplayer1v1ResultScreen>& type);

    void SetVisible(bool visible);
    void OnNextGameClicked();
    void OnMainMenuButtonClicked();
    /// The press is left to the pause menu, which opens on top.
    bool StepBack(const BackPress&) override { return false; }
    bool IsWaitingOn(const Object& button) const override;

    void OnFrame() override;

private:
    void onClientWantsToPlayAgain();
    void showWinner();
    void updateNextGameLabel();

    std::string _shownWinner;
    int _numPlayersWantingRematch = 0;
    bool _hasAddedEventListeners = false;
};

} // namespace tarnwick
