#pragma once
#include "engine/session/LocalNetwork.h"
#include "tests/support/game/DuelGround.h"

namespace tarnwick
{

/// One of those who take part in a fight, each in a game of its own.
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
    /// As this peer sees it; none until it has come, and when it is gone.
    FirstPersonMover* Robot(NetworkId id);
};

/// A server and two or three players over a bad line, with robots that come apart.
class FightPeers
{
public:
    explicit FightPeers(uint64_t seed, int players = 2);

    std::shared_ptr<LocalNetwork> Network;
    FightPeer Server, Red, Blue;
    std::unique_ptr<FightPeer> Green; // the third
    std::vector<FightPeer*> All{&Server, &Red, &Blue};

    void Ticks(int count);
    /// False when it has not come about after so many.
    bool Until(const std::function<bool()>& condition, int ticks = 600);
    void SetMode(GameMode mode);
    /// Built on all peers, and moved by that one; by the server, it is an enemy. The mode is Endless from then on: in
    /// others, robots need a station and a record of their player.
    NetworkId Spawn(const std::vector<UpgradeTypeAndLevel>& upgrades, const Vector3& position, float yaw,
                    FightPeer& driver);
    void Remove(std::initializer_list<NetworkId> robots);
    /// How many voxels it has lost in all, once that peer sees the same parts of it as the server, with the same voxels
    /// and the same armour.
    int Compare(FightPeer& peer, NetworkId id);
    std::vector<std::string> Errors() const;
};

} // namespace tarnwick
