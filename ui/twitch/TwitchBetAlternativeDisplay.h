#pragma once
#include "core/input/TweenHash.h"

namespace tarnwick
{

class Label;

/// One outcome on which viewers have bet, and all that is staked on it.
class TwitchBetAlternativeDisplay : public Component
{
public:
    Ref<Label> BetNameLabel, BetAmountLabel;
    TweenHash MoveHash, NewBetScaleHash;

    static void Describe(TypeOf<TwitchBetAlternativeDisplay>& type);

    void Initialize(const std::string& betName);
    void SetBetAmount(int amount);
    /// Glides there, unless it has just come.
    void MoveTo(Vector2 targetPosition);

private:
    bool _hasSetStartPosition = false;
    /// -1 before the first one.
    int _previousBetAmount = -1;
};

} // namespace tarnwick
