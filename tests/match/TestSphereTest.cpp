#include "engine/input/Input.h"
#include "match/TestSphereEntityBehaviour.h"
#include "tests/net/schema/Peers.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(TestSphere, GoesWhereItsPlayerWantsAndIsCorrectedByTheServer)
{
    constexpr int templateId = 90;
    const auto withSphere = [](Peer& peer)
    {
        peer.Own.Types.Add<TestSphereEntityBehaviour>();
        Object& root = peer.Own.World.CreateTemplate("Sphere");
        auto& entity = root.Add<Entity>();
        entity.TemplateId = templateId;
        entity.StateType = "TestBallState";
        auto& sphere = root.Add<TestSphereEntityBehaviour>();
        sphere.Camera = peer.Own.World.Create("Camera", &root);
        sphere.MoveSpeed = 6;
        sphere.MouseRotationSpeedX = sphere.MouseRotationSpeedY = 2;
        peer.Net.AddTemplate(templateId, root);
    };
    Game game(withSphere, 1, 0.1);
    Object& real = *game[0].In(
        []
        {
            Entity& entity = TheSession().Instantiate(templateId);
            entity.AssignControl(*TheSession().Connections()[0]);
            return &entity.Self();
        });
    ASSERT_TRUE(game.Until([&] { return !game[1].Own.World.All<TestSphereEntityBehaviour>().empty(); }));
    TestSphereEntityBehaviour& seen = *game[1].Own.World.First<TestSphereEntityBehaviour>();
    ASSERT_TRUE(game.Until([&] { return seen.HasControl(); }));
    EXPECT_TRUE(seen.Camera->IsActiveSelf());
    EXPECT_FALSE(real.Find<TestSphereEntityBehaviour>()->Camera->IsActiveSelf());

    TestApp& player = game[1].Own;
    const std::pair<std::vector<Key>, Vector3> ways[] = {{{Key::W}, {0, 0, 1}},
                                                         {{Key::W, Key::S}, {0, 0, -1}},
                                                         {{Key::A, Key::D}, {-1, 0, 0}},
                                                         {{Key::W, Key::D}, Vector3(1, 0, 1).Unit()}};
    for (const auto& [keys, way] : ways)
    {
        const Vector3 start = seen.Position();
        for (Key key : keys)
            player.Hold(key);
        game.Ticks(60);
        for (Key key : keys)
            player.Release(key);
        game.Ticks(30);
        EXPECT_LT(Distance(seen.Position() - start, way * 6), 0.25f) << way.X << " " << way.Z;
        EXPECT_LT(Distance(seen.Position(), real.Position()), 0.01f);
    }
    const Vector3 place = seen.Position();
    player.Get<Input>().MoveMouseBy({100, 0}); // moves it by ten units
    game.Ticks(30);
    EXPECT_EQ(seen.Position(), place);
    EXPECT_NEAR(real.LocalEuler().Y, 20, 0.1f);

    // The server has the final say on its position.
    game[0].In([&] { real.SetPosition({50, 0, 0}); });
    game.Ticks(30);
    EXPECT_NEAR(seen.Position().X, 50, 0.01f);
}

} // namespace tarnwick
