#pragma once
#include "engine/session/LocalNetwork.h"
#include "tests/support/game/DuelGround.h"

namespace tarnwick
{

/// A participant of a fight, with a game of its own.
class FightPeer : public DuelGround
{
public:
    FightPeer() : DuelGround(false) {}
    template <class F>
    auto In(F&& call)
    {
        App::Entered here(*this);
        return call();
    }
    /// Returns the robot as this peer sees it. Null before it has arrived and after it is gone.
    Found<FirstPersonMover> Robot(NetworkId id);
};

/// A server and two or three players on a bad network, with robots that can be taken apart.
class FightPeers
{
public:
    explicit FightPeers(uint64_t seed, int players = 2);

    std::shared_ptr<LocalNetwork> Network;
    FightPeer Server, Red, Blue;
    std::unique_ptr<FightPeer> Green; // the third player
    std::vector<FightPeer*> All{&Server, &Red, &Blue};

    void Ticks(int count);
    /// Returns false if the condition is still false after this many ticks.
    bool Until(const std::function<bool()>& condition, int ticks = 600);
    void SetMode(GameMode mode);
    /// Builds a robot on all peers, controlled by `driver`. If that is the server, the robot is an enemy. Sets the mode
    /// to Endless, since robots need a station and a record of their player in other modes.
    NetworkId Spawn(const std::vector<UpgradeTypeAndLevel>& upgrades, const Vector3& position, float yaw,
                    FightPeer& driver);
    void Remove(std::initializer_list<NetworkId> robots);
    /// Checks that the peer and the server see the same parts of the robot, with the same voxels and armour. Returns
    /// how many voxels it has lost in total.
    int Compare(FightPeer& peer, NetworkId id);
    std::vector<std::string> Errors() const;
};

} // namespace tarnwick
