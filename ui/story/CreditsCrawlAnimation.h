#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Animator;
class Label;
class Rectangle;

/// The credits, rolling over the game, which stands still behind them: from the title screen, and at the end of the
/// story. Attack or jump makes them run. Who goes home is read out meanwhile, name by name.
class CreditsCrawlAnimation : public GamePanel
{
public:
    /// Heights of the roll: at which it begins, from which on one may leave, and at which it rests.
    float StartY = -595, ShowExitAtY = 3310, StopScrollingAtY = 4000;
    /// A second; credits know nothing of the game's time.
    Vector2 ScrollSpeed;
    Ref<Rectangle> ScrollView;
    /// "Idle" and "Show".
    Ref<Animator> ExitButtonAnimator;
    Ref<Object> FastForwardButton, ExitButton;
    /// It stands still for so many seconds.
    float FadeInTime = 0;
    /// Columns of names.
    std::vector<Ref<Label>> HomecomerColumns;
    int HomecomersInColumn = 0;

    static void Describe(TypeOf<CreditsCrawlAnimation>& type);

    void Show();
    void Hide() override;
    void OnExitButtonClicked();
    void OnEscOrCancelButtonClicked();
    bool StepBack(const BackPress&) override { return OnEscOrCancelButtonClicked(), true; }

    void OnFrame() override;

private:
    void listHomecomers();
    void readOutNames();
    void showExitButton();
    Routine exitSoon();
    void exit();

    bool _isShowing = false, _isShowingExitButton = false, _isExiting = false;
    float _creditsShownStartTime = 0;
    /// First and last names, in turn.
    std::vector<std::string> _names;
    size_t _nextName = 0;
    float _nextNameTime = 0;
};

} // namespace tarnwick
