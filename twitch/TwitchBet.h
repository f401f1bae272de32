#pragma once
#include "engine/describe/TypeOf.h"
#include <map>
#include <unordered_map>

namespace tarnwick
{

/// What one viewer has staked on one outcome, or has won with it.
struct TwitchBet
{
    /// As he wrote himself when he bet on it first.
    std::string UserName;
    int BetAmount = 0;

    static void Describe(TypeOf<TwitchBet>& type);
};

/// All that is staked on one outcome.
struct TwitchBetAlternative
{
    std::string BetName;
    int BetAmount = 0;

    /// Below 0 when the first has more.
    static int CompareBetAmountDesc(const TwitchBetAlternative& bet1, const TwitchBetAlternative& bet2);
};

/// The stakes on each of several outcomes, of which one will come true. Names in any case.
class TwitchBetPool
{
public:
    /// By outcome.
    using Bets = std::map<std::string, std::vector<TwitchBet>>;

    /// Leaves out what no viewer can have staked.
    void Set(Bets bets);
    const Bets& All() const { return _bets; }
    size_t Count() const { return _places.size(); }

    void Add(const std::string& betID, const std::string& userName, int betAmount);
    bool Has(const std::string& betID, const std::string& userName) const;
    /// On how many outcomes he has bet.
    int CountOf(const std::string& userName) const;
    /// The largest first.
    std::vector<TwitchBetAlternative> Totals() const;
    /// What grows becomes `factor` times as much, rounded up.
    template <class Grows>
    void Multiply(float factor, Grows grows)
    {
        for (auto& [betID, bets] : _bets)
            if (grows(betID))
                multiply(bets, factor);
    }
    /// Shares everything among those who were right, by their stakes, and is empty afterwards. Nothing happens when
    /// nobody was right.
    std::vector<TwitchBet> Settle(const std::string& winningBetID);

private:
    static void multiply(std::vector<TwitchBet>& bets, float factor);
    static std::string keyOf(const std::string& betID, const std::string& userName);

    Bets _bets;
    /// Where a viewer stands in the list of an outcome: there may be thousands.
    std::unordered_map<std::string, size_t> _places;
};

} // namespace tarnwick
