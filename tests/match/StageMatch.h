#pragma once
#include "tests/robot/character/Stage.h"

namespace tarnwick
{

/// A server and the clients that have joined it. Peer 0 is the server.
class StageMatch
{
public:
    StageMatch(int clients, GameMode mode);
    ~StageMatch(); // in reverse order, since each App restores the one that was current before it

    Stage& operator[](int peer) { return *_peers[static_cast<size_t>(peer)]; }
    template <class F>
    auto In(int peer, F&& call)
    {
        return (*this)[peer].In(call);
    }
    /// Runs all peers until the condition is true. Returns false if that takes longer.
    bool Until(const std::function<bool()>& condition, double seconds = 6);
    void RunFor(double seconds)
    {
        Until([] { return false; }, seconds);
    }
    /// Spawns a complete robot, controlled by that client, or by nobody if `client` is 0. Returns the server's copy.
    FirstPersonMover& Spawn(int client, const std::string& playFabID, const Vector3& position);
    /// Returns the robot as that peer sees it, or null until it has arrived.
    Found<FirstPersonMover> Seen(int peer, const FirstPersonMover& robot)
    {
        return (*this)[peer].Seen(robot.GetNetworkID());
    }

private:
    std::shared_ptr<LocalNetwork> _network = LocalNetwork::Make();
    std::vector<std::unique_ptr<Stage>> _peers;
};

} // namespace tarnwick
