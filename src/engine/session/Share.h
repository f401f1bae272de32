#pragma once
#include <algorithm>
#include <cstddef>

namespace tarnwick
{

/// A client's share of the server, so that nobody can spoil the match for the others by what they send. Whatever the
/// server does for a client costs its share. Once that is used up for seconds in advance, the client's messages remain
/// unread until enough time has passed.
class Share
{
public:
    /// What a client may use all the time: a part of the processor's time, bytes on the lines of the other players, and
    /// lines in the log.
    static constexpr double Processor = 0.02, BytesASecond = 32 << 10, LinesASecond = 4;
    /// In seconds. In one tick, a client may only use up so much more, because everybody waits for a long tick.
    static constexpr double MostInAdvance = 5, MostATick = 0.5;

    /// What it has cost to handle one message.
    struct Cost
    {
        double ProcessorTime = 0; ///< in seconds
        size_t BytesForOthers = 0, LinesLogged = 0;
    };
    void Use(const Cost& cost)
    {
        // A request that takes long, such as a new match, must not silence the player who has made it.
        constexpr double longest = 1;
        _used += std::min(longest, cost.ProcessorTime / Processor) +
                 static_cast<double>(cost.BytesForOthers) / BytesASecond +
                 static_cast<double>(cost.LinesLogged) / LinesASecond;
    }
    bool IsUsedUp() const { return _used > _most; }
    void PassTick(double seconds)
    {
        _used = std::max(0.0, _used - seconds);
        _most = std::min(MostInAdvance, _used + MostATick);
    }

private:
    double _used = 0, _most = MostATick; // in seconds
};

} // namespace tarnwick
