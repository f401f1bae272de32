#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Who has won a bet, and how much.
class TwitchBetWinUI : public GamePanel
{
public:
    /// Seconds that paying out so many bets takes.
    float GetTotalTimeEstimate(int /*numBets*/) const
    {
        NotYet();
        return 0;
    }
};

} // namespace tarnwick
