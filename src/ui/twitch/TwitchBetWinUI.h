#pragma once
#include "core/input/TweenHash.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;
class Rectangle;
class TweenMover;
class TwitchBetWinUsername;
struct TwitchBet;

/// Shows who has won a bet, and how much. The names pop up one after the other; the more a viewer has won, the larger
/// the name. The panel disappears on its own.
class TwitchBetWinUI : public GamePanel
{
public:
    Ref<Label> PrizePoolNumberLabel, WinningBetIDLabel;
    /// The area in which names appear.
    Ref<Rectangle> UsernameContainer;
    Ref<TweenMover> NoWinnerDisplay;
    TweenHash NoWinnersScaleHash;
    Ref<TwitchBetWinUsername> UsernameTemplate;
    float WaitTimeBeforeDistributingPrizePool = 0, WaitTimeAfterDistributingPrizePool = 0;
    /// The total for all names.
    float MaxTimeToShowBetWins = 0;
    int MaxBetWinsToShow = 0;
    float MaxWaitTimeBetweenWinDisplays = 0;
    /// Names are scaled by their share of the highest win, from `MinScaleMultiplier * MaxScale` to `MaxScale`.
    float MinScaleMultiplier = 0.25f, MaxScale = 1;

    static void Describe(TypeOf<TwitchBetWinUI>& type);

    void Show(const std::vector<TwitchBet>& winAmounts, const std::string& winningBetID, int totalPrizePool);
    /// How many seconds the game waits while the winners are shown.
    float GetTotalTimeEstimate(int numBets) const;

private:
    Routine showWinners(std::vector<TwitchBet> winAmounts);
    void showWinner(const TwitchBet& winner, int highestWin);
    /// Returns the position with the most free space out of several random ones.
    Vector2 pickPlace() const;
    float waitBetween(int numBets) const;

    Running _winners;
};

/// The name of one winner.
class TwitchBetWinUsername : public Component
{
public:
    Ref<Label> UsernameText, BetWinText;
    TweenHash ScaleUpHash;

    static void Describe(TypeOf<TwitchBetWinUsername>& type);

    void Show(const std::string& userName, float targetScale, int winAmount);
};

} // namespace tarnwick
