#include "twitch/TwitchBet.h"
#include "core/util/NumberUtils.h"
#include "engine/base/Text.h"

namespace tarnwick
{

namespace
{
int sumOf(const std::vector<TwitchBet>& bets)
{
    int sum = 0;
    for (const TwitchBet& bet : bets)
        sum = NumberUtils::AddWithoutOverflowing(sum, bet.BetAmount);
    return sum;
}
} // namespace

void TwitchBet::Describe(TypeOf<TwitchBet>& type)
{
    type.Field("UserName", &TwitchBet::UserName);
    type.Field("BetAmount", &TwitchBet::BetAmount);
}

int TwitchBetAlternative::CompareBetAmountDesc(const TwitchBetAlternative& bet1, const TwitchBetAlternative& bet2)
{
    return bet1.BetAmount > bet2.BetAmount ? -1 : bet1.BetAmount < bet2.BetAmount;
}

std::string TwitchBetPool::keyOf(const std::string& betID, const std::string& userName)
{
    return betID + '\n' + LowerCase(userName);
}

void TwitchBetPool::Set(Bets bets)
{
    _bets.clear();
    _places.clear();
    for (const auto& [betID, list] : bets)
        for (const TwitchBet& bet : list)
            Add(betID, bet.UserName, bet.BetAmount);
}

void TwitchBetPool::Add(const std::string& betID, const std::string& userName, int betAmount)
{
    if (betAmount <= 0)
        return;
    std::vector<TwitchBet>& bets = _bets[betID];
    const auto [place, isNew] = _places.try_emplace(keyOf(betID, userName), bets.size());
    if (isNew)
        bets.push_back({userName, betAmount});
    else
        bets[place->second].BetAmount = NumberUtils::AddWithoutOverflowing(bets[place->second].BetAmount, betAmount);
}

bool TwitchBetPool::Has(const std::string& betID, const std::string& userName) const
{
    return _places.contains(keyOf(betID, userName));
}

int TwitchBetPool::CountOf(const std::string& userName) const
{
    return static_cast<int>(std::ranges::count_if(_bets, [&](const auto& bets) { return Has(bets.first, userName); }));
}

std::vector<TwitchBetAlternative> TwitchBetPool::Totals() const
{
    std::vector<TwitchBetAlternative> totals;
    for (const auto& [betID, bets] : _bets)
        totals.push_back({betID, sumOf(bets)});
    std::ranges::stable_sort(totals, [](const TwitchBetAlternative& a, const TwitchBetAlternative& b)
                             { return TwitchBetAlternative::CompareBetAmountDesc(a, b) < 0; });
    return totals;
}

void TwitchBetPool::multiply(std::vector<TwitchBet>& bets, float factor)
{
    for (TwitchBet& bet : bets)
        bet.BetAmount = NumberUtils::FloatCeilToPositiveInt(factor * static_cast<float>(bet.BetAmount));
}

std::vector<TwitchBet> TwitchBetPool::Settle(const std::string& winningBetID)
{
    const auto right = _bets.find(winningBetID);
    if (right == _bets.end())
        return {};
    int everything = 0;
    for (const auto& [betID, bets] : _bets)
        everything = NumberUtils::AddWithoutOverflowing(everything, sumOf(bets));
    const auto staked = static_cast<float>(sumOf(right->second));
    std::vector<TwitchBet> winners = std::move(right->second);
    for (TwitchBet& bet : winners)
        bet.BetAmount = NumberUtils::FloatCeilToPositiveInt(static_cast<float>(bet.BetAmount) / staked *
                                                            static_cast<float>(everything));
    _bets.clear();
    _places.clear();
    return winners;
}

} // namespace tarnwick
