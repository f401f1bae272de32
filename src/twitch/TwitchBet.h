#pragma once
#include "engine/describe/TypeOf.h"
#include <map>
#include <unordered_map>

namespace tarnwick
{

/// A viewer's bet on one outcome, or what they have won with it.
struct TwitchBet
{
    /// As written when the viewer first bet on this outcome.
    std::string UserName;
    int BetAmount = 0;

    static void Describe(TypeOf<TwitchBet>& type);
};

/// The total amount on one outcome.
struct TwitchBetAlternative
{
    std::string BetName;
    int BetAmount = 0;

    /// Negative if the first has the higher amount.
    static int CompareBetAmountDesc(const TwitchBetAlternative& bet1, const TwitchBetAlternative& bet2);
};

/// The bets on several outcomes, one of which will happen. Letter case in names does not matter.
class TwitchBetPool
{
public:
    /// Keyed by outcome.
    using Bets = std::map<std::string, std::vector<TwitchBet>>;

    /// Ignores amounts that are not positive.
    void Set(Bets bets);
    const Bets& All() const { return _bets; }
    size_t Count() const { return _places.size(); }

    void Add(const std::string& betID, const std::string& userName, int betAmount);
    bool Has(const std::string& betID, const std::string& userName) const;
    /// The number of outcomes on which the viewer has bet.
    int CountOf(const std::string& userName) const;
    /// Highest amount first.
    std::vector<TwitchBetAlternative> Totals() const;
    /// Multiplies the bets by `factor`, for the outcomes for which `grows` returns true. Rounds up.
    template <class Grows>
    void Multiply(float factor, Grows grows)
    {
        for (auto& [betID, bets] : _bets)
            if (grows(betID))
                multiply(bets, factor);
    }
    /// Divides the whole pool among the winners, in proportion to their bets, and empties the pool. Does nothing if
    /// nobody has won.
    std::vector<TwitchBet> Settle(const std::string& winningBetID);

private:
    static void multiply(std::vector<TwitchBet>& bets, float factor);
    static std::string keyOf(const std::string& betID, const std::string& userName);

    Bets _bets;
    /// A viewer's index in the list of an outcome. It avoids searching lists that may have thousands of entries.
    std::unordered_map<std::string, size_t> _places;
};

} // namespace tarnwick
