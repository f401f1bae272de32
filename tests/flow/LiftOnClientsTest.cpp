#include "core/foundation/GlobalEventManager.h"
#include "engine/session/LocalNetwork.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "flow/lift/ArenaLift.h"
#include "tests/support/game/Gameplay.h"
#include "ui/GameUIRoot.h"
#include "ui/hud/DifficultyShiftUI.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(LiftOnClients, FollowsTheServerAndDecidesNothing)
{
    const auto network = LocalNetwork::Make();
    network->Delay = 0.05;
    Gameplay server;
    GameFlowManager::Instance()->StartConnectingToMultiplayerGame(GameMode::EndlessCoop);
    TheSession().StartServer(network->Server(), "here");
    server.Frames(2);
    ArenaLift& leading = *ArenaLiftManager::Instance()->Lift;
    const auto onServer = [&](void (ArenaLift::*order)())
    {
        App::Entered there(server);
        (leading.*order)();
    };

    Gameplay client;
    client.EachFrame = [&]
    {
        network->Pass(1.0 / 60);
        App::Entered there(server);
        server.Frames();
    };
    GameFlowManager& flow = *GameFlowManager::Instance();
    flow.StartConnectingToMultiplayerGame(GameMode::EndlessCoop);
    TheSession().StartClient(network->Client());
    client.WaitFor("an offer", [] { return !TheSession().Offers().empty(); });
    TheSession().Join(TheSession().Offers()[0].Id);
    std::vector<Event<>> heard;
    using namespace GlobalEvents;
    for (Event<> event : {ArenaLiftPositionSet, ArenaLiftStartedUp, ArenaLiftPassedHalfwayPoint, ArenaLiftArrived})
        GlobalEventManager::Instance()->AddEventListener(event,
                                                         Callback<>([&heard, event] { heard.push_back(event); }));

    ArenaLift& following = *ArenaLiftManager::Instance()->Lift;
    onServer(&ArenaLift::SetToUpgradeRoom);
    client.WaitFor("the lift below", [&] { return following.Position().Y == -30; });
    following.GoToArena(), following.SetToArena();
    EXPECT_NE(following.GetTargetPosition(), ArenaLiftPosition::Arena);

    onServer(&ArenaLift::GoToArena), onServer(&ArenaLift::GoToArena);
    client.WaitFor("its walls", [&] { return following.WallColliders->IsActive(); });
    client.WaitFor("the banner", [] { return GameUIRoot::Instance()->DifficultyShiftUI->IsOpen(); });
    EXPECT_NEAR(following.Position().Y, 0, 0.1f);
    EXPECT_FALSE(following.WallColliders->IsActive() || flow.IsInCombat());
    EXPECT_EQ(heard, (std::vector{ArenaLiftStartedUp, ArenaLiftPassedHalfwayPoint}));
    EXPECT_EQ(server.Errors, std::vector<std::string>());
    EXPECT_EQ(client.Errors, std::vector<std::string>());
}

} // namespace tarnwick
