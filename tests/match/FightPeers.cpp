#include "tests/match/FightPeers.h"
#include "engine/session/Session.h"
#include "robot/body/MechBodyPart.h"
#include "upgrades/UpgradeCollection.h"
#include <gtest/gtest.h>
#include <ranges>
#include <span>

namespace tarnwick
{

namespace
{
/// Returns the parts that have any voxels left. An empty part is removed when its parent is hit again, so some peers
/// may keep it longer.
std::map<std::string, const MechBodyPart*> partsOf(const FirstPersonMover& robot)
{
    std::map<std::string, const MechBodyPart*> parts;
    for (const MechBodyPart* part : robot.GetAllBodyParts())
        if (std::ranges::any_of(part->GetCurrentFrame()->Voxels, &Voxel::Active))
            parts[part->GetBodyPartID().Name] = part;
    return parts;
}
} // namespace

Found<FirstPersonMover> FightPeer::Robot(NetworkId id)
{
    Entity* entity = Get<Session>().Find(id);
    return entity ? static_cast<FirstPersonMover*>(entity->Find<FirstPersonMover>()) : nullptr;
}

FightPeers::FightPeers(uint64_t seed, int players) : Network(LocalNetwork::Make(seed))
{
    if (players > 2)
        All.push_back((Green = std::make_unique<FightPeer>()).get());
    Network->Delay = 0.15, Network->Loss = 0.05f;
    Server.In([&] { TheSession().StartServer(Network->Server(), "here"); });
    Ticks(1);
    for (FightPeer* client : std::span(All).subspan(1))
    {
        Session& session = client->Get<Session>();
        client->In([&] { session.StartClient(Network->Client()); });
        if (!Until([&] { return !session.Offers().empty(); }))
            throw std::runtime_error("a client cannot find the server");
        client->In([&] { session.Join(session.Offers()[0].Id); });
        if (!Until([&] { return session.IsConnected(); }))
            throw std::runtime_error("a client cannot join");
    }
}

void FightPeers::Ticks(int count)
{
    for (; count > 0; --count)
    {
        Network->Pass(1.0 / 60);
        for (FightPeer* peer : All)
            peer->Frames();
    }
}

bool FightPeers::Until(const std::function<bool()>& condition, int ticks)
{
    for (; ticks > 0 && !condition(); --ticks)
        Ticks(1);
    return condition();
}

void FightPeers::SetMode(GameMode mode)
{
    for (FightPeer* peer : All)
        peer->In([&] { peer->DuelGround::SetMode(mode); });
}

NetworkId FightPeers::Spawn(const std::vector<UpgradeTypeAndLevel>& upgrades, const Vector3& position, float yaw,
                            FightPeer& driver)
{
    SetMode(GameMode::Endless);
    for (FightPeer* peer : All)
    {
        const Object& robot = *peer->Resources.Template("robots/Duelist");
        robot.Find<PreconfiguredUpgradeCollection>()->Upgrades = upgrades;
        robot.Find<FirstPersonMover>()->IsPlayerTeam = &driver != &Server;
    }
    const NetworkId id = Server.In(
        [&]
        {
            FirstPersonMover& robot = Server.Place(position, yaw, upgrades);
            if (&driver == &Server)
                robot.GetState()->IsAIControlled = true;
            else
                robot.Net().AssignControl(
                    *TheSession()
                         .Connections()[static_cast<size_t>(std::ranges::find(All, &driver) - All.begin() - 1)]);
            return robot.GetNetworkID();
        });
    const bool isThere = Until(
        [&]
        {
            return std::ranges::all_of(All,
                                       [&](FightPeer* peer)
                                       {
                                           const FirstPersonMover* robot = peer->Robot(id);
                                           return robot && robot->HasCharacterModel() && robot->IsInitialized();
                                       });
        });
    EXPECT_TRUE(isThere);
    return id;
}

void FightPeers::Remove(std::initializer_list<NetworkId> robots)
{
    Server.In(
        [&]
        {
            for (NetworkId id : robots)
                if (FirstPersonMover* robot = Server.Robot(id))
                    robot->Self().Destroy();
        });
    Ticks(30);
}

int FightPeers::Compare(FightPeer& peer, NetworkId id)
{
    const auto real = Server.In([&] { return partsOf(*Server.Robot(id)); }),
               seen = peer.In([&] { return partsOf(*peer.Robot(id)); });
    const auto namesOf = [](const auto& parts)
    {
        const auto names = std::views::keys(parts);
        return std::vector<std::string>(names.begin(), names.end());
    };
    EXPECT_EQ(namesOf(real), namesOf(seen)) << "the server's parts, and those seen there";
    int lost = 0;
    for (const auto& [name, part] : real)
    {
        const auto found = seen.find(name);
        if (found == seen.end())
            continue;
        int more = 0, less = 0, gone = 0;
        const std::vector<Voxel>&here = part->GetCurrentFrame()->Voxels,
              &there = found->second->GetCurrentFrame()->Voxels;
        for (size_t i = 0; i < here.size(); ++i)
        {
            more += there[i].Active() && !here[i].Active(), less += here[i].Active() && !there[i].Active();
            gone += here[i].State == VoxelState::Hidden;
        }
        EXPECT_TRUE(more == 0 && less == 0)
            << name << ": " << gone << " gone, " << more << " too many there, " << less << " too few";
        EXPECT_EQ(part->IsProtectedByArmor(), found->second->IsProtectedByArmor()) << name;
        lost += gone;
    }
    return lost;
}

std::vector<std::string> FightPeers::Errors() const
{
    std::vector<std::string> all;
    for (const FightPeer* peer : All)
        all.insert(all.end(), peer->Errors.begin(), peer->Errors.end());
    return all;
}

} // namespace tarnwick
