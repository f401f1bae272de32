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

/// Who has won a bet, and how much: names pop up one after the other, the larger the more. It goes by itself.
class TwitchBetWinUI : public GamePanel
{
public:
    Ref<Label> PrizePoolNumberLabel, WinningBetIDLabel;
    /// Names appear anywhere in it.
    Ref<Rectangle> UsernameContainer;
    Ref<TweenMover> NoWinnerDisplay;
    TweenHash NoWinnersScaleHash;
    Ref<TwitchBetWinUsername> UsernameTemplate;
    float WaitTimeBeforeDistributingPrizePool = 0, WaitTimeAfterDistributingPrizePool = 0;
    /// For all names together.
    float MaxTimeToShowBetWins = 0;
    int MaxBetWinsToShow = 0;
    float MaxWaitTimeBetweenWinDisplays = 0;
    /// Names are as large as their share of the highest win, between these; the first is a part of the second.
    float MinScaleMultiplier = 0.25f, MaxScale = 1;

    static void Describe(TypeOf<TwitchBetWinUI>& type);

    void Show(const std::vector<TwitchBet>& winAmounts, const std::string& winningBetID, int totalPrizePool);
    /// Seconds for which the game waits for the winners.
    float GetTotalTimeEstimate(int numBets) const;

private:
    Routine showWinners(std::vector<TwitchBet> winAmounts);
    void showWinner(const TwitchBet& winner, int highestWin);
    /// Anywhere, but of several places the one with the most room.
    Vector2 pickPlace() const;
    float waitBetween(int numBets) const;

    Running _winners;
};

/// One of them.
class TwitchBetWinUsername : public Component
{
public:
    Ref<Label> UsernameText, BetWinText;
    TweenHash ScaleUpHash;

    static void Describe(TypeOf<TwitchBetWinUsername>& type);

    void Show(const std::string& userName, float targetScale, int winAmount);
};

} // namespace tarnwick
