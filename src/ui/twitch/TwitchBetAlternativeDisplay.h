#pragma once
#include "core/input/TweenHash.h"

namespace tarnwick
{

class Label;

/// One outcome that viewers have bet on, and the total amount.
class TwitchBetAlternativeDisplay : public Component
{
public:
    Ref<Label> BetNameLabel, BetAmountLabel;
    TweenHash MoveHash, NewBetScaleHash;

    static void Describe(TypeOf<TwitchBetAlternativeDisplay>& type);

    void Initialize(const std::string& betName);
    void SetBetAmount(int amount);
    /// Slides to the position, unless the display is new.
    void MoveTo(Vector2 targetPosition);

private:
    bool _hasSetStartPosition = false;
    /// -1 until there is a bet.
    int _previousBetAmount = -1;
};

} // namespace tarnwick
