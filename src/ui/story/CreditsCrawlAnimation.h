#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Animator;
class Label;
class Rectangle;

/// The credits, which scroll over the paused game. They are opened from the title screen and at the end of the story.
/// Holding attack or jump makes them scroll faster. Meanwhile, the names of the humans who go home are read out one by
/// one.
class CreditsCrawlAnimation : public GamePanel
{
public:
    /// Scroll positions at which the credits start, at which the exit button appears, and at which they stop.
    float StartY = -595, ShowExitAtY = 3310, StopScrollingAtY = 4000;
    /// Per real second, since the game is paused.
    Vector2 ScrollSpeed;
    Ref<Rectangle> ScrollView;
    /// Needs the states "Idle" and "Show".
    Ref<Animator> ExitButtonAnimator;
    Ref<Object> FastForwardButton, ExitButton;
    /// Seconds before the credits start to scroll.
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
    /// First and last names alternate.
    std::vector<std::string> _names;
    size_t _nextName = 0;
    float _nextNameTime = 0;
};

} // namespace tarnwick
