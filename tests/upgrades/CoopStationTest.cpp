#include "match/MultiplayerUpgradeBotController.h"
#include "net/schema/EntityTemplateTable.h"
#include "tests/robot/character/Stage.h"
#include "upgrades/UpgradeManager.h"
#include "upgrades/UpgradeStation.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(CoopStation, AClientCanOnlyHaveHisOwnRobotPutDown)
{
    const std::shared_ptr<LocalNetwork> network = LocalNetwork::Make();
    Stage server, held, other;
    auto until = [&](const std::function<bool()>& condition)
    {
        for (int i = 0; i < 300 && !condition(); ++i)
        {
            network->Pass(step);
            for (Stage* stage : {&server, &held, &other})
                stage->Own.Frames();
        }
        return condition();
    };
    server.In([&] { TheSession().StartServer(network->Server(), "here"); });
    for (Stage* client : {&held, &other})
    {
        Session& session = client->Own.Get<Session>();
        client->In([&] { session.StartClient(network->Client()); });
        ASSERT_TRUE(until([&] { return !session.Offers().empty(); }));
        client->In([&] { session.Join(session.Offers()[0].Id); });
        ASSERT_TRUE(until([&] { return session.IsConnected(); }));
    }

    App::Entered here(server.Own);
    Connection *his = TheSession().Connections()[0], *another = TheSession().Connections()[1];
    FirstPersonMover& robot = server.Spawn({0, 0, 7});
    robot.Net().AssignControl(*his);
    UpgradeStation& station =
        *server.Own.World.Instantiate(*server.Own.Resources.Template("upgrades/room/Station")).Find<UpgradeStation>();
    station.MultiplayerID = 7;
    UpgradeManager::Instance()->CoopUpgradeStations = {station};
    auto& controller = *TheSession()
                            .Instantiate(EntityTemplateTable::MultiplayerUpgradeBotController)
                            .Find<MultiplayerUpgradeBotController>();
    controller.State()->UpgradeStationID = 7;
    server.Own.Frames(2);
    station.ActivateUpgradeStation(robot);
    EXPECT_TRUE(controller.HasGrabbedPlayer(robot));

    station.ServerReleasePlayerOf(another, false);
    station.ServerReleasePlayerOf(nullptr, false);
    EXPECT_TRUE(controller.HasAnyGrabbedPlayer());
    station.ServerReleasePlayerOf(his, true);
    station.ServerReleasePlayerOf(his, false);
    EXPECT_EQ(controller.GetGrabState(), MultiplayerUpgradeBotGrabState::HasReleasedPlayerWithWelding);
    EXPECT_EQ(server.Own.Errors, std::vector<std::string>());
}

} // namespace tarnwick
