#pragma once
#include "engine/base/Random.h"
#include "engine/session/Transport.h"
#include <deque>
#include <map>
#include <memory>

namespace tarnwick
{

/// Connects a server and clients that live in one process, each in its own App. The line can be as bad as you like. The
/// code that steps the Apps must also call Pass, to let the network's time advance.
class LocalNetwork : public std::enable_shared_from_this<LocalNetwork>
{
public:
    static std::shared_ptr<LocalNetwork> Make(uint64_t seed = 1);

    /// One way, in seconds.
    double Delay = 0;
    /// 0..1. If a reliable packet is lost, it arrives later and delays those behind it.
    float Loss = 0;
    /// All bytes sent so far.
    uint64_t BytesSent = 0;

    void Pass(double seconds) { _now += seconds; }
    std::unique_ptr<Transport> Server();
    std::unique_ptr<Transport> Client();

private:
    class End;
    struct Post
    {
        double Due;
        Transport::Notice Notice;
    };
    explicit LocalNetwork(uint64_t seed) : _chance(seed) {}
    void post(int from, int to, Transport::Notice::Kind what, std::span<const uint8_t> bytes);

    Random _chance;
    double _now = 0;
    int _lastEnd = 0;
    int _server = 0;                                     // 0 if there is none yet
    std::map<int, std::deque<Post>> _boxes;              // by receiver
    std::map<std::pair<int, int>, double> _lastReliable; // when the latest one arrives, by sender and receiver
};

} // namespace tarnwick
