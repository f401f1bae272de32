#include "combat/effects/AttackManager.h"
#include "combat/effects/FireManager.h"
#include "engine/session/LocalNetwork.h"
#include "engine/session/Session.h"
#include "net/schema/GlobalEventListener.h"
#include "net/schema/SchemaTypes.h"
#include "robot/body/MechBodyPart.h"
#include "tests/support/game/DuelGround.h"
#include "upgrades/UpgradeCollection.h"
#include <gtest/gtest.h>
#include <ranges>

namespace tarnwick
{

namespace
{
using U = UpgradeType;
using Upgrades = std::vector<UpgradeTypeAndLevel>;

struct Style
{
    const char* Name;
    Upgrades Has;
};
const Style styles[] = {
    {"sword", {{U::SwordUnlock}}},
    {"burning sword", {{U::SwordUnlock}, {U::FireSword}}},
    {"hammer", {{U::Hammer}}},
    {"burning hammer", {{U::Hammer}, {U::FireHammer}}},
    {"spear", {{U::SpearUnlock}}},
    {"burning spear", {{U::SpearUnlock}, {U::FireSpear}}},
    {"sword and hammer", {{U::DualWieldingSwordHammer}}},
};

struct Tokens : GlobalEventListener
{
    void OnSessionBegins() override { RegisterTokens(TheSession().Tokens); }
};

/// One of three who take part, each in a game of its own.
class Ground : public DuelGround
{
public:
    Ground() : DuelGround(false) { AddManager<Tokens>(); }
    template <class F>
    auto In(F&& call)
    {
        App::Entered here(*this);
        return call();
    }
    /// As this peer sees it.
    FirstPersonMover* Robot(NetworkId id)
    {
        Entity* entity = Get<Session>().Find(id);
        return entity ? static_cast<FirstPersonMover*>(entity->Find<FirstPersonMover>()) : nullptr;
    }
};

/// A server, and two players who fight over a bad line.
class FightTest : public testing::TestWithParam<int>
{
protected:
    std::shared_ptr<LocalNetwork> network = LocalNetwork::Make(static_cast<uint64_t>(GetParam()));
    Ground server, red, blue;
    Random chance{static_cast<uint64_t>(GetParam())};

    void SetUp() override
    {
        network->Delay = 0.15, network->Loss = 0.05f;
        server.In([&] { TheSession().StartServer(network->Server(), "here"); });
        ticks(1);
        for (Ground* client : {&red, &blue})
        {
            Session& session = client->Get<Session>();
            client->In([&] { session.StartClient(network->Client()); });
            ASSERT_TRUE(until([&] { return !session.Offers().empty(); }));
            client->In([&] { session.Join(session.Offers()[0].Id); });
            ASSERT_TRUE(until([&] { return session.IsConnected(); }));
        }
    }
    void TearDown() override
    {
        for (Ground* peer : {&server, &red, &blue})
            EXPECT_EQ(peer->Errors, std::vector<std::string>());
    }

    void ticks(int count)
    {
        for (; count > 0; --count)
        {
            network->Pass(1.0 / 60);
            for (Ground* peer : {&server, &red, &blue})
                peer->Frames();
        }
    }
    bool until(const std::function<bool()>& condition, int most = 600)
    {
        for (; most > 0 && !condition(); --most)
            ticks(1);
        return condition();
    }
    void setMode(GameMode mode)
    {
        for (Ground* peer : {&server, &red, &blue})
            peer->In([&] { peer->SetMode(mode); });
    }
    /// Built on all peers, and moved by one of them.
    NetworkId spawn(const Style& style, const Vector3& position, float yaw, size_t connection)
    {
        for (Ground* peer : {&server, &red, &blue})
            peer->Resources.Template("robots/Duelist")->Find<PreconfiguredUpgradeCollection>()->Upgrades = style.Has;
        const NetworkId id = server.In(
            [&]
            {
                FirstPersonMover& robot = server.Place(position, yaw, style.Has);
                robot.Net().AssignControl(*TheSession().Connections()[connection]);
                return robot.GetNetworkID();
            });
        EXPECT_TRUE(until(
            [&]
            {
                return std::ranges::all_of(std::array{&server, &red, &blue},
                                           [&](Ground* peer)
                                           {
                                               const FirstPersonMover* robot = peer->Robot(id);
                                               return robot && robot->HasCharacterModel() && robot->IsInitialized();
                                           });
            }));
        return id;
    }
    /// It faces the other, closes in, and strikes when it may; now from above, now from a side.
    void fight(Ground& peer, NetworkId own, NetworkId other)
    {
        peer.In(
            [&]
            {
                FirstPersonMover *robot = peer.Robot(own), *enemy = peer.Robot(other);
                if (!robot || !enemy)
                    return;
                const Vector3 way = enemy->Position() - robot->Position();
                const bool strikes = way.Length() < 4.6f && !robot->IsSwingingMeleeWeapon() && chance.Int(0, 8) == 0;
                robot->SetHorizontalCursorMovement(DeltaAngle(YawOf(robot->Forward()), YawOf(way)) * 0.3f);
                robot->SetVerticalMovement(way.Length() > 3.6f || robot->HasFallenDown());
                robot->SetHorizontalMovement(strikes ? static_cast<float>(chance.Int(-1, 2)) : 0);
                robot->SetAttackKeyDown(strikes);
            });
    }
    /// Something that this peer may compute, somewhere on its limbs.
    void hurt(const Ground& peer, const FirstPersonMover& robot, FirstPersonMover* attacker)
    {
        std::vector<MechBodyPart*> limbs;
        for (MechBodyPart* part : robot.GetAllBodyParts())
            if (part->PartType >= MechBodyPartType::RightArm && part->PartType <= MechBodyPartType::LeftLeg)
                limbs.push_back(part);
        if (limbs.empty())
            return;
        MechBodyPart& part = *chance.Pick(limbs);
        const Vector3 at = part.GetVolumeWorldCenterPosition() + chance.InUnitSphere() * 0.3f,
                      way = chance.InUnitSphere() * 0.4f, along = chance.InUnitSphere() * 0.4f;
        const Blow blow{AttackManager::Instance()->GetNextAttackID(), attacker, DamageSourceType::Sword};
        const FireType kind = chance.Int(0, 4) == 0 ? FireType::Weapon1 : FireType::None;
        const FireSpreadDefinition* fire = FireManager::Instance()->GetFireSpreadDefinition(kind);
        const int what = &peer == &server ? chance.Int(0, 4) : 0;
        if (what == 3)
            part.CrackVolumeAround(at, way.Unit(), blow, 4, fire);
        else if (what == 2)
            part.TryStabVolume(at - way, at + way, blow, 1, kind, false);
        else
            part.TryCutVolume({at - way - along, at - way + along, at + way - along, at + way + along}, blow, false,
                              fire, true);
    }
    static std::map<std::string, const MechBodyPart*> partsOf(const FirstPersonMover& robot)
    {
        std::map<std::string, const MechBodyPart*> parts;
        for (const MechBodyPart* part : robot.GetAllBodyParts())
            parts[part->GetBodyPartID().Name] = part;
        return parts;
    }
    /// How many voxels it has lost, once all see the same of it.
    int compare(Ground& peer, NetworkId id)
    {
        const auto real = server.In([&] { return partsOf(*server.Robot(id)); }),
                   seen = peer.In([&] { return partsOf(*peer.Robot(id)); });
        EXPECT_TRUE(std::ranges::equal(std::views::keys(real), std::views::keys(seen)));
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
            lost += gone;
        }
        return lost;
    }
};

TEST_P(FightTest, WhoeverLivesHasTheSameVoxelsForAll)
{
    const size_t count = std::size(styles);
    int fallen = 0;
    for (size_t i = 0; i < count; ++i)
    {
        const Style &one = styles[i], &other = styles[(i + static_cast<size_t>(GetParam())) % count];
        SCOPED_TRACE(std::string(one.Name) + " against " + other.Name);
        setMode(GameMode::Endless); // in which robots need no level and no station
        const Vector3 place(static_cast<float>(i) * 60 - 180, 0, 0);
        const NetworkId reds = spawn(one, place, 0, 0), blues = spawn(other, place + Vector3(1, 0, 8), 180, 1);
        setMode(GameMode::MultiplayerDuel);
        const auto isOver = [&]
        {
            fight(red, reds, blues), fight(blue, blues, reds);
            return !server.Robot(reds)->IsAlive() || !server.Robot(blues)->IsAlive();
        };
        fallen += until(isOver, 60 * 20);
        ticks(60 * 4);
        for (NetworkId id : {reds, blues})
            if (const FirstPersonMover* robot = server.Robot(id); robot && robot->IsAlive())
                for (Ground* peer : {&red, &blue})
                {
                    SCOPED_TRACE(std::string(id == reds ? "red" : "blue") + " as seen by " +
                                 (peer == &red ? "red" : "blue"));
                    ASSERT_TRUE(peer->Robot(id) && peer->Robot(id)->IsAlive());
                    compare(*peer, id);
                }
        server.In(
            [&]
            {
                for (NetworkId id : {reds, blues})
                    if (FirstPersonMover* robot = server.Robot(id))
                        robot->Self().Destroy();
            });
        ticks(30);
    }
    EXPECT_GT(fallen, 0);
}

TEST_P(FightTest, WhatTwoPeersComputeAtOnceEndsTheSame)
{
    int lost = 0;
    for (int round = 0; round < 4; ++round)
    {
        SCOPED_TRACE(round);
        setMode(GameMode::Endless);
        const Vector3 place(static_cast<float>(round) * 60 - 120, 0, 0);
        const NetworkId victim = spawn(styles[0], place, 0, 0),
                        attacker = spawn(styles[0], place + Vector3(0, 0, 12), 180, 1);
        setMode(GameMode::MultiplayerDuel);
        for (int i = 0; i < 14 && server.Robot(victim)->IsAlive(); ++i)
        {
            // The server, and the player whose robot it is, each as it sees the limbs at that moment.
            Ground& peer = chance.Int(0, 2) == 0 ? server : red;
            peer.In([&] { hurt(peer, *peer.Robot(victim), peer.Robot(attacker)); });
            ticks(chance.Int(0, 12));
        }
        ticks(60 * 8); // until the fire has gone out
        if (server.Robot(victim) && server.Robot(victim)->IsAlive())
            for (Ground* peer : {&red, &blue})
            {
                SCOPED_TRACE(peer == &red ? "as its player sees it" : "as the other sees it");
                ASSERT_TRUE(peer->Robot(victim) && peer->Robot(victim)->IsAlive());
                lost += compare(*peer, victim);
            }
        server.In(
            [&]
            {
                for (NetworkId id : {victim, attacker})
                    if (FirstPersonMover* robot = server.Robot(id))
                        robot->Self().Destroy();
            });
        ticks(30);
    }
    EXPECT_GT(lost, 0);
}

INSTANTIATE_TEST_SUITE_P(Seeds, FightTest, testing::Range(1, 4));
} // namespace

} // namespace tarnwick
