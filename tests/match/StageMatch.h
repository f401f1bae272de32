#pragma once
#include "tests/robot/character/Stage.h"

namespace tarnwick
{

/// A server and clients that have joined it. Peer 0 is the server.
class StageMatch
{
public:
    StageMatch(int clients, GameMode mode);
    ~StageMatch(); // last made, first gone: each App gives way to the one before

    Stage& operator[](int peer) { return *_peers[static_cast<size_t>(peer)]; }
    template <class F>
    auto In(int peer, F&& call)
    {
        return (*this)[peer].In(call);
    }
    /// Runs all peers until it is true; false when that takes longer.
    bool Until(const std::function<bool()>& condition, double seconds = 6);
    void RunFor(double seconds)
    {
        Until([] { return false; }, seconds);
    }
    /// A built robot, driven by that client, or for 0 by nobody. The result is the server's.
    FirstPersonMover& Spawn(int client, const std::string& playFabID, const Vector3& position);
    /// As that peer sees it; none until it has arrived.
    FirstPersonMover* Seen(int peer, const FirstPersonMover& robot) { return (*this)[peer].Seen(robot.GetNetworkID()); }

private:
    std::shared_ptr<LocalNetwork> _network = LocalNetwork::Make();
    std::vector<std::unique_ptr<Stage>> _peers;
};

} // namespace tarnwick
