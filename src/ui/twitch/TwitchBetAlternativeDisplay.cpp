/*
 * Shows the name and amount of one bet, and animates its arrival, its growth and its moves.
 * Initialize must come first, because it resets the state that lets the first amount and the first
 * position appear without animation.
 */
#include "ui/twitch/TwitchBetAlternativeDisplay.h"
#include "core/input/TweenMover.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"

namespace tarnwick
{

void TwitchBetAlternativeDisplay::Describe(TypeOf<TwitchBetAlternativeDisplay>& type)
{
    type.Field("BetNameLabel", &TwitchBetAlternativeDisplay::BetNameLabel);
    type.Field("BetAmountLabel", &TwitchBetAlternativeDisplay::BetAmountLabel);
    type.Field("MoveHash", &TwitchBetAlternativeDisplay::MoveHash);
    type.Field("NewBetScaleHash", &TwitchBetAlternativeDisplay::NewBetScaleHash);
}

void TwitchBetAlternativeDisplay::Initialize(const std::string& betName)
{
    BetNameLabel->Text = betName;
    _previousBetAmount = -1;
    _hasSetStartPosition = false;
    // Starts at four times the normal size and shrinks to normal, which draws attention to a new
    // bet.
    Self().SetLocalScale(Vector3::One() * 4);
    Find<TweenMover>()->ScaleTo(Vector3::One(), NewBetScaleHash);
}

void TwitchBetAlternativeDisplay::SetBetAmount(int amount)
{
    BetAmountLabel->Text = std::to_string(amount);
    const int before = std::exchange(_previousBetAmount, amount);
    // After Initialize, the amounts 50, 50, 80 play the animation once, at 80.
    if (before != -1 && before != amount)
        Find<Animator>()->Play("CoinsAdded");
}

void TwitchBetAlternativeDisplay::MoveTo(Vector2 targetPosition)
{
    // The first call jumps to the position, so that a new display does not slide in from where it
    // was created.
    if (std::exchange(_hasSetStartPosition, true))
        Find<TweenMover>()->AnchoredPositionTo(targetPosition, MoveHash);
    else
        Find<Rectangle>()->SetAnchoredPosition(targetPosition);
}

} // namespace tarnwick
