/*
 * Presents the result of a bet as a timed routine. Show fills in the totals, stops an earlier run
 * and starts a new one, which waits, pops up the names one at a time, waits again and hides the
 * panel. Each name gets the roomiest of several random places. The names are children of
 * UsernameContainer, which thus serves as both the area for them and the list of places already
 * taken.
 */
#include "ui/twitch/TwitchBetWinUI.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/TweenMover.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "twitch/TwitchBet.h"

namespace tarnwick
{

void TwitchBetWinUI::Describe(TypeOf<TwitchBetWinUI>& type)
{
    using T = TwitchBetWinUI;
    type.Field("PrizePoolNumberLabel", &T::PrizePoolNumberLabel);
    type.Field("WinningBetIDLabel", &T::WinningBetIDLabel);
    type.Field("UsernameContainer", &T::UsernameContainer);
    type.Field("NoWinnerDisplay", &T::NoWinnerDisplay);
    type.Field("NoWinnersScaleHash", &T::NoWinnersScaleHash);
    type.Field("UsernameTemplate", &T::UsernameTemplate);
    type.Field("WaitTimeBeforeDistributingPrizePool", &T::WaitTimeBeforeDistributingPrizePool);
    type.Field("WaitTimeAfterDistributingPrizePool", &T::WaitTimeAfterDistributingPrizePool);
    type.Field("MaxTimeToShowBetWins", &T::MaxTimeToShowBetWins);
    type.Field("MaxBetWinsToShow", &T::MaxBetWinsToShow);
    type.Field("MaxWaitTimeBetweenWinDisplays", &T::MaxWaitTimeBetweenWinDisplays);
    type.Field("MinScaleMultiplier", &T::MinScaleMultiplier);
    type.Field("MaxScale", &T::MaxScale);
}

void TwitchBetWinUI::Show(const std::vector<TwitchBet>& winAmounts, const std::string& winningBetID, int totalPrizePool)
{
    Self().SetActive(true);
    WinningBetIDLabel->Text = winningBetID;
    PrizePoolNumberLabel->Text = std::to_string(totalPrizePool);
    // A run without winners turns this on and leaves it on, so each new run has to turn it off.
    NoWinnerDisplay->Self().SetActive(false);
    // A player who restarts at once has seen enough.
    GlobalEventManager::Instance()->AddEventListenerOnce(GlobalEvents::GameRestarted, this, &TwitchBetWinUI::Hide);
    _winners.Stop(); // the player may fall again while the last winners are still shown
    // A stopped run does not reach its own cleanup, so its names are removed here.
    UsernameContainer->Self().DestroyChildren();
    _winners = Start(showWinners(winAmounts));
}

float TwitchBetWinUI::waitBetween(int numBets) const
{
    // With 10 seconds for all names and a limit of 0.5, 40 names get 0.25 seconds each, but 5
    // names get 0.5 and not 2.
    return std::min(MaxWaitTimeBetweenWinDisplays, MaxTimeToShowBetWins / static_cast<float>(numBets));
}

float TwitchBetWinUI::GetTotalTimeEstimate(int numBets) const
{
    return waitBetween(numBets) + WaitTimeBeforeDistributingPrizePool + WaitTimeAfterDistributingPrizePool;
}

// Takes the list by value, because the routine still reads it after Show has returned.
Routine TwitchBetWinUI::showWinners(std::vector<TwitchBet> winAmounts)
{
    co_await Seconds(WaitTimeBeforeDistributingPrizePool);
    const int shown = std::min(static_cast<int>(winAmounts.size()), MaxBetWinsToShow);
    if (shown == 0)
    {
        NoWinnerDisplay->Self().SetActive(true);
        NoWinnerDisplay->Self().SetLocalScale(Vector3::One() * 4);
        NoWinnerDisplay->ScaleTo(Vector3::One(), NoWinnersScaleHash);
    }
    // Starts at 1 so that showWinner does not divide by zero. The loop covers the whole list
    // although only its first entries are shown, so a large win further back makes the visible
    // names smaller.
    int highestWin = 1;
    for (const TwitchBet& winner : winAmounts)
        highestWin = std::max(highestWin, winner.BetAmount);
    for (int i = 0; i < shown; ++i)
    {
        showWinner(winAmounts[i], highestWin);
        co_await Seconds(waitBetween(shown));
    }
    co_await Seconds(WaitTimeAfterDistributingPrizePool);
    UsernameContainer->Self().DestroyChildren();
    Hide();
}

void TwitchBetWinUI::showWinner(const TwitchBet& winner, int highestWin)
{
    // Picked before the entry exists, or else the new name would count as its own neighbour.
    const Vector2 place = pickPlace();
    TwitchBetWinUsername& entry =
        App::Current().World.Instantiate(*UsernameTemplate, Placement(UsernameContainer->Self()));
    entry.Find<Rectangle>()->SetAnchoredPosition(place);
    // With the default scales and a highest win of 100, a win of 50 gives 0.5, and one of 10 gives
    // 0.25 instead of 0.1.
    const float share = static_cast<float>(winner.BetAmount) / static_cast<float>(highestWin);
    entry.Show(winner.UserName, MaxScale * std::max(share, MinScaleMultiplier), winner.BetAmount);
}

Vector2 TwitchBetWinUI::pickPlace() const
{
    constexpr int tries = 60;
    const Vector2 reach = UsernameContainer->Size() / 2, size = UsernameTemplate->Find<Rectangle>()->Size();
    Random& chance = App::Current().Chance;
    Vector2 best;
    float mostRoom = -1;
    for (int i = 0; i < tries; ++i)
    {
        // Drawn in a statement of its own, because C++ does not fix the order in which arguments
        // are evaluated.
        const float x = chance.Float(-reach.X, reach.X);
        const Vector2 place(x, chance.Float(-reach.Y, reach.Y));
        // The distance to the nearest name, in name sizes along the roomier axis. For names of 200
        // by 50, an offset of 100 and 75 gives max(0.5, 1.5) = 1.5; from 1 on, names at normal
        // scale do not overlap. In an empty container it stays 100 and the first try wins.
        float room = 100;
        for (const Object* other : UsernameContainer->Self().Children())
        {
            const Vector2 way = other->Find<Rectangle>()->AnchoredPosition() - place;
            room = std::min(room, std::max(std::abs(way.X) / size.X, std::abs(way.Y) / size.Y));
        }
        if (room > mostRoom)
            mostRoom = room, best = place;
    }
    return best;
}

void TwitchBetWinUsername::Describe(TypeOf<TwitchBetWinUsername>& type)
{
    type.Field("UsernameText", &TwitchBetWinUsername::UsernameText);
    type.Field("BetWinText", &TwitchBetWinUsername::BetWinText);
    type.Field("ScaleUpHash", &TwitchBetWinUsername::ScaleUpHash);
}

void TwitchBetWinUsername::Show(const std::string& userName, float targetScale, int winAmount)
{
    UsernameText->Text = userName;
    BetWinText->Text = std::to_string(winAmount);
    Self().SetLocalScale(Vector3::One() * (3 * targetScale));
    Find<TweenMover>()->ScaleTo(Vector3::One() * targetScale, ScaleUpHash);
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->TwitchBetSettledUsernameSound,
                                             0.75f * ScaleUpHash.GetTotalTime());
}

} // namespace tarnwick
