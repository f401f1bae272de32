#include "engine/session/LocalNetwork.h"
#include "engine/session/Session.h"
#include "tests/robot/body/BodyTest.h"

namespace tarnwick
{

TEST(Structure, WhoComputesDamage)
{
    enum Peer
    {
        Alone,
        Server,
        Client
    };
    struct
    {
        const char* What;
        GameMode Mode;
        Peer Here;
        bool Alive, Immune, AttackedByPlayer, IsPlayer, DecidedByNetwork, ClientMay, Allowed;
    } const cases[] = {
        {"title screen", GameMode::None, Alone, true, true, false, false, false, false, true},
        {"no session", GameMode::Story, Alone, true, false, false, false, false, true, false},
        {"server", GameMode::Endless, Server, true, false, false, false, false, false, true},
        {"immune", GameMode::Endless, Server, true, true, false, false, false, false, false},
        {"player hits player", GameMode::MultiplayerDuel, Server, true, false, true, true, false, false, true},
        {"and his friend", GameMode::EndlessCoop, Server, true, false, true, true, false, false, false},
        {"client, living", GameMode::EndlessCoop, Client, true, false, false, false, false, false, false},
        {"client, dead", GameMode::EndlessCoop, Client, false, false, false, false, false, false, true},
        {"client, dead, by the network", GameMode::EndlessCoop, Client, false, true, false, false, true, true, false}};
    for (const auto& c : cases)
    {
        BodyWorld app;
        app.SetMode(c.Mode);
        auto network = LocalNetwork::Make();
        if (c.Here == Server)
            TheSession().StartServer(network->Server());
        if (c.Here == Client)
            TheSession().StartClient(network->Client());
        app.Frames(2);
        MechBodyPart& part = app.Block("Trunk", {2, 2, 2}, {0, 0, 0});
        part.CalculateDamageOnServerIfDetached = c.DecidedByNetwork;
        TestRobot& robot = part.Self().Parent()->Add<TestRobot>();
        TestRobot& attacker = app.World.Create("Attacker").Add<TestRobot>();
        robot.IsLoose = attacker.IsLoose = false;
        robot.IsPlayerTeam = c.IsPlayer, attacker.IsPlayerTeam = c.AttackedByPlayer;
        if (!c.Alive)
            robot.Kill(nullptr, DamageSourceType::None, -1);
        if (c.Immune)
            robot.MakeImmuneToDamage();
        EXPECT_EQ(part.IsAllowedToCalculateDamage(&attacker, c.ClientMay), c.Allowed) << c.What;
    }
}

TEST(Structure, TheConnectorPairsVoxelsThatTouch)
{
    struct
    {
        bool Top, Bottom;
        size_t Pairs;
    } const cases[] = {{false, false, 12}, {true, false, 3}, {false, true, 3}, {true, true, 3}};
    for (const auto& c : cases)
    {
        BodyWorld app;
        MechBodyPart& trunk = app.Block("Trunk", {4, 8, 4}, {0, 0, 0});
        MechBodyPart& arm = app.Block("Arm", {3, 4, 3}, {4, 2, 0}, trunk.Self().Parent());
        arm.OnlyConnectTopYToParent = c.Top, arm.OnlyConnectBottomYToParent = c.Bottom;
        app.Connect(arm);
        const BodyPartConnection& connection = arm.ParentConnection;
        EXPECT_EQ(connection.PositionsInChild.size(), c.Pairs);
        for (size_t i = 0; i < connection.PositionsInChild.size(); ++i)
        {
            const CubelithPoint here = arm.GetCurrentFrame()->GetVoxelArrayPosition(connection.PositionsInChild[i]);
            const CubelithPoint there = trunk.GetCurrentFrame()->GetVoxelArrayPosition(connection.PositionsInParent[i]);
            EXPECT_EQ(here + CubelithPoint(4, 2, 0) - there, CubelithPoint(1, 0, 0));
            EXPECT_TRUE(!(c.Top || c.Bottom) || here.Y == (c.Top ? 3 : 0));
        }
        app.Frames(); // the trunk knows about it
        EXPECT_TRUE(trunk.HasConnectionToChildBodyPart(arm));
        EXPECT_EQ(arm.GetRootParent(), &trunk);
    }
}

TEST(Structure, OfTwoRecolouringsThatAreDueTheOlderWins)
{
    BodyWorld app;
    MechBodyPart& part = app.Block("Trunk", {2, 2, 2}, {0, 0, 0});
    part.ApplyDamage({{1, 0, 0}, {9, 9, 9}});
    for (const Colour& colour : {Colour(1, 0, 0), Colour(0, 1, 0)})
    {
        VoxelsToRecolorBatch batch;
        batch.AddColorEntry(0, 0, 0, colour);
        batch.AddColorEntry(1, 0, 0, colour);
        part.AddRecolorBatch(batch);
    }
    app.Frames(8);
    EXPECT_EQ(part.GetCurrentFrame()->Voxels[0].Color, (Colour32{255, 0, 0, 255}));
    EXPECT_EQ(BodyWorld::Live(part), 7); // removed voxels stay removed
}

TEST(Structure, ThePlayersRobotHangsTogether)
{
    BodyWorld app;
    Object& robot = app.World.Instantiate(*app.Resources.Template("bodies/Player"));
    robot.Add<TestRobot>();
    app.Frames(2);
    const std::vector<MechBodyPart*> parts = robot.AllBelow<MechBodyPart>();
    EXPECT_EQ(parts.size(), 20u);
    const BaseBodyPart* root = parts[0]->GetRootParent();
    for (const MechBodyPart* part : parts)
    {
        EXPECT_TRUE(part->IsConnectedToRootParent(root)) << part->GetBodyPartID().Name;
        EXPECT_TRUE(part == root || part->ParentConnection.PositionsInChild.size() >= 4) << part->GetBodyPartID().Name;
    }
    EXPECT_EQ(root->GetBodyPartID(), (MechBodyPartID{"Spine", MechBodyPartType::Spine}));
}

} // namespace tarnwick
