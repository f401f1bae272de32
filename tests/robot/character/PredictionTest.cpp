#include "robot/model/CharacterModel.h"
#include "tests/robot/character/Stage.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
constexpr float step = 1.0f / 60;

/// A server far away, the player whose robot it is, and somebody who looks on.
class PredictionTest : public testing::Test
{
protected:
    std::shared_ptr<LocalNetwork> network = LocalNetwork::Make();
    Stage server, player, observer;
    Ref<FirstPersonMover> atServer, atPlayer, atObserver;

    void SetUp() override
    {
        network->Delay = 0.15;
        server.In([&] { server.Own.Get<Session>().StartServer(network->Server(), "here"); });
        tick();
        Connection* connection = nullptr;
        for (Stage* client : {&player, &observer})
        {
            auto& session = client->Own.Get<Session>();
            client->In([&] { session.StartClient(network->Client()); });
            ASSERT_TRUE(until([&] { return !session.Offers().empty(); }));
            client->In([&] { session.Join(session.Offers()[0].Id); });
            ASSERT_TRUE(until([&] { return session.IsConnected(); }));
            if (!connection)
                connection = server.Own.Get<Session>().Connections()[0];
        }
        server.In(
            [&]
            {
                atServer = server.Spawn({2, 0, 3});
                atServer->Net().AssignControl(*connection);
            });
        const NetworkId id = server.In([&] { return atServer->GetNetworkID(); });
        ASSERT_TRUE(until(
            [&]
            {
                atPlayer = player.In([&] { return player.Seen(id); });
                atObserver = observer.In([&] { return observer.Seen(id); });
                return atObserver && atObserver->HasCharacterModel() && atPlayer && atPlayer->HasLocalControl();
            }));
        ticks(30);
    }
    void TearDown() override
    {
        for (Stage* stage : {&server, &player, &observer})
            EXPECT_TRUE(stage->Own.Errors.empty()) << stage->Own.Errors[0];
    }

    void tick()
    {
        network->Pass(step);
        for (Stage* stage : {&server, &player, &observer})
            stage->Own.Frames();
    }
    void ticks(int count)
    {
        for (; count > 0; --count)
            tick();
    }
    bool until(const std::function<bool()>& condition)
    {
        for (int left = 600; left > 0 && !condition(); --left)
            tick();
        return condition();
    }
};

TEST_F(PredictionTest, ThePlayersRobotAnswersAtOnceAndIsNeverCorrected)
{
    Vector3 before = atPlayer->Position();
    EXPECT_NEAR(Distance(before, {2, 0, 3}), 0, 0.05f);
    atPlayer->SetUpKeyDown(true);
    for (int i = 0; i < 120; ++i)
    {
        if (i == 40)
            atPlayer->SetJumpKeyDown(true);
        if (i > 60 && i < 90)
            atPlayer->SetHorizontalCursorMovement(3);
        tick();
        EXPECT_NEAR(Distance(atPlayer->Position().Flat(), before.Flat()), Stage::Speed * step, 0.002f) << i;
        before = atPlayer->Position();
    }
    atPlayer->SetUpKeyDown(false);
    ticks(60);
    for (const FirstPersonMover* other : {atServer.Get(), atObserver.Get()})
    {
        EXPECT_NEAR(Distance(other->Position(), atPlayer->Position()), 0, 0.01f);
        EXPECT_NEAR(other->Self().LocalEuler().Y, atPlayer->Self().LocalEuler().Y, 0.02f);
    }
}

TEST_F(PredictionTest, WhatOnlyTheServerKnowsCorrectsThePlayer)
{
    atPlayer->SetUpKeyDown(true);
    ticks(20);
    server.In([&] { atServer->AddVelocity({0, 0, -20}); }); // something hit it there
    ticks(60);
    atPlayer->SetUpKeyDown(false);
    ticks(60);
    EXPECT_NEAR(Distance(atPlayer->Position(), atServer->Position()), 0, 0.01f);
    EXPECT_LT(atPlayer->Position().Z, 3 + 80 * step * Stage::Speed - 1);
}

TEST_F(PredictionTest, ADyingRobotDoesNotCallItsPlayerToTheMiddleOfTheWorld)
{
    atPlayer->SetUpKeyDown(true);
    ticks(30);
    server.In([&] { atServer->Kill(nullptr, DamageSourceType::None, -1); });
    for (int i = 0; i < 60; ++i)
    {
        tick();
        EXPECT_GT(atPlayer->Position().Z, 3);
    }
}

TEST_F(PredictionTest, ObserversHoldTheModelWhereItsSwingWasStopped)
{
    const Object& model = atObserver->GetCharacterModel()->Self();
    server.In(
        [&]
        {
            atServer->Self().SetLocalEuler({0, 50, 0});
            atServer->SetMovementSimulationDisabled(true); // so that no command ends the lock
        });
    ticks(30);
    server.In([&] { atServer->GetState()->HasRestrictedYRotationForMeleeAttack = true; });
    ticks(30);
    server.In([&] { atServer->Self().SetLocalEuler({0, 120, 0}); });
    ticks(30);
    EXPECT_NEAR(atObserver->Self().Euler().Y, 120, 0.1f);
    EXPECT_NEAR(model.Euler().Y, 50, 0.1f);
}
} // namespace

} // namespace tarnwick
