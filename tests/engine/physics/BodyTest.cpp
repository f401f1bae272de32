#include "engine/app/TestApp.h"
#include "engine/base/Files.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
class Ears : public Component
{
public:
    int Begun = 0, Stayed = 0, Ended = 0;
    std::string Who;
    Vector3 Normal;
    size_t Points = 0;
    void OnContactBegin(const Contact& contact) override
    {
        ++Begun;
        Who = contact.Own.Name() + ">" + contact.Other.Name() + (contact.OtherBody ? "*" : "");
        Points = contact.Points.size();
        if (Points)
            Normal = contact.Points[0].Normal;
    }
    void OnContactStay(const Contact&) override { ++Stayed; }
    void OnContactEnd(const Contact&) override { ++Ended; }
};

class BodyTest : public testing::Test
{
protected:
    Object& floor(float size = 100)
    {
        Object& floor = App.World.Create("Floor");
        floor.SetPosition({0, -0.5f, 0});
        floor.Add<BoxCollider>().SetSize({size, 1, size});
        return floor;
    }
    template <class C = BoxCollider>
    RigidBody& body(const char* name, const Vector3& at)
    {
        Object& object = App.World.Create(name);
        object.SetPosition(at);
        object.Add<C>();
        return object.Add<RigidBody>();
    }
    TestApp App;
};
} // namespace

TEST_F(BodyTest, FallsAndComesToRestOnAllShapes)
{
    floor();
    Object& ramp = App.World.Create("Ground"); // a floor of triangles beside the one made of a box
    Vector3 corners[] = {{-50, 0, 100}, {50, 0, 100}, {50, 0, 200}, {-50, 0, 200}};
    uint32_t triangles[] = {0, 2, 1, 0, 3, 2};
    ramp.Add<MeshCollider>().SetTriangles(corners, triangles);
    std::vector<RigidBody*> all;
    for (float z : {0.0f, 150.0f})
    {
        all.push_back(&body("Box", {0, 3, z}));
        all.push_back(&body<SphereCollider>("Ball", {3, 3, z}));
        all.push_back(&body<CapsuleCollider>("Capsule", {6, 3, z}));
        RigidBody& hull = body<MeshCollider>("Hull", {9, 3, z});
        std::vector<Vector3> points;
        for (int i = 0; i < 8; ++i)
            points.push_back(Vector3(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1) * 0.5f);
        hull.Find<MeshCollider>()->SetHull(points);
        all.push_back(&hull);
    }
    App.Frames(30);
    EXPECT_NEAR(all[0]->Velocity().Y, -4.9f, 0.2f);
    App.RunFor(8);
    for (RigidBody* one : all)
    {
        Bounds box = one->Find<Collider>()->Box();
        EXPECT_NEAR(box.Min.Y, 0, 0.03f) << one->Name() << " at z " << one->Position().Z;
        EXPECT_TRUE(one->IsAsleep()) << one->Name() << " at z " << one->Position().Z << " " << one->Velocity().Length();
    }
    // Bodies at rest fall when the floor is removed. Gravity can be turned off for a single body.
    App.World.FindNamed("Floor")->DestroyNow();
    App.Frames(30);
    EXPECT_LT(all[0]->Position().Y, -0.5f);
    EXPECT_GT(all[4]->Position().Y, 0.4f);
    App.Get<Physics>().Gravity = {};
    float speed = all[0]->Velocity().Y;
    App.Frames(10);
    EXPECT_NEAR(all[0]->Velocity().Y, speed, 0.01f);
}

TEST_F(BodyTest, NoPieceFallsThroughAThinFloor)
{
    App.Get<Physics>().Gravity = {0, -18, 0};
    Object& plank = App.World.Create("Plank");
    plank.SetPosition({-20, -0.1f, 0});
    plank.Add<BoxCollider>().SetSize({40, 0.2f, 40});
    Vector3 corners[] = {{0, 0, -20}, {40, 0, -20}, {40, 0, 20}, {0, 0, 20}};
    uint32_t triangles[] = {0, 2, 1, 0, 3, 2};
    App.World.Create("Ground").Add<MeshCollider>().SetTriangles(corners, triangles);
    std::vector<RigidBody*> pieces;
    for (float side : {-1.0f, 1.0f})
        for (float size : {0.06f, 0.2f, 0.6f})
            for (int i = -5; i < 5; ++i)
            {
                const Vector3 at(side * (15 + size * 15), App.Chance.Float(2, 12), static_cast<float>(i) * 2);
                RigidBody& piece = body<MeshCollider>("Piece", at);
                const Vector3 far = App.Chance.Vector({0.3f, 0.3f, 0.3f}, {1, 1, 2}) * size;
                std::vector<Vector3> points;
                for (int k = 0; k < 8; ++k)
                    points.push_back({k & 1 ? far.X : 0, k & 2 ? far.Y : 0, k & 4 ? far.Z : 0});
                piece.Find<MeshCollider>()->SetHull(points);
                piece.SetVelocity(App.Chance.Vector({-2, 7, -2}, {2, 7, 2}));
                piece.SetAngularVelocity(App.Chance.Vector({-8, -8, -8}, {8, 8, 8}));
                pieces.push_back(&piece);
            }
    App.RunFor(8);
    for (RigidBody* piece : pieces)
    {
        EXPECT_NEAR(piece->Find<Collider>()->Box().Min.Y, 0, 0.03f) << piece->Position().X;
        EXPECT_LT(piece->Velocity().Length(), 0.1f) << piece->Position().X;
    }
}

TEST_F(BodyTest, OneBodyAboveManyCollidersIsOnePiece)
{
    floor();
    Object& limb = App.World.Create("Limb");
    limb.SetPosition({0, 2, 0});
    for (int i = 0; i < 6; ++i)
    {
        Object& part = App.World.Create("Part", &limb);
        part.SetLocalPosition({i * 1.0f, 0, 0});
        part.Add<BoxCollider>().SetTrigger(true);
    }
    App.Frames(10);
    EXPECT_EQ(limb.Position().Y, 2);
    Ears& ears = limb.Add<Ears>();
    RigidBody& body = limb.Add<RigidBody>(); // the limb comes off
    Collider::SetTriggersBelow(limb, false);
    EXPECT_LT(Distance(body.CentreOfMass(), {2.5f, 2, 0}), 0.001f);
    EXPECT_EQ(limb.Child(3).Find<Collider>()->Body(), &body);
    App.RunFor(4);
    EXPECT_NEAR(limb.Position().Y, 0.5f, 0.03f);
    EXPECT_NEAR(limb.Child(5).Position().Y, 0.5f, 0.03f);
    EXPECT_GE(ears.Begun, 6);
    EXPECT_EQ(ears.Who.substr(0, 5), "Part>");
    EXPECT_GT(ears.Stayed, 100); // also counts while it is asleep
    // One part comes off.
    Object& torn = limb.Child(5);
    torn.SetParent(nullptr);
    torn.Add<RigidBody>().SetVelocity({0, 6, 0});
    App.Frames(20);
    EXPECT_GT(torn.Position().Y, 1.5f);
    EXPECT_NEAR(limb.Position().Y, 0.5f, 0.03f);
    EXPECT_LT(Distance(body.CentreOfMass(), limb.Position() + limb.Right() * 2), 0.01f);
    limb.Find<RigidBody>()->DestroyNow();
    limb.SetPosition({0, 9, 0});
    App.Frames(10);
    EXPECT_EQ(limb.Position().Y, 9); // without a body, it is level geometry again
}

TEST_F(BodyTest, ContactsReachTheColliderAndTheHolderOfItsBody)
{
    Ears& ground = floor().Add<Ears>();
    RigidBody& grenade = body<SphereCollider>("Grenade", {0, 1, 0});
    Ears& own = grenade.Self().Add<Ears>();
    App.RunFor(1);
    EXPECT_EQ(own.Begun, 1);
    EXPECT_EQ(own.Who, "Grenade>Floor");
    EXPECT_GT(own.Points, 0u);
    EXPECT_GT(own.Normal.Y, 0.99f);
    EXPECT_EQ(ground.Who, "Floor>Grenade*");
    EXPECT_LT(ground.Normal.Y, -0.99f);
    EXPECT_GT(own.Stayed, 20);
    grenade.SetVelocity({0, 5, 0});
    App.Frames(10);
    EXPECT_EQ(own.Ended, 1);
    // A part that is carried by a robot. Neither of them can be pushed, but they are still told about contacts.
    Object& robot = App.World.Create("Robot");
    robot.SetPosition({0, 20, 0});
    robot.Add<RigidBody>().SetKinematic(true);
    robot.Add<BoxCollider>();
    grenade.SetKinematic(true);
    grenade.Self().SetParent(&robot);
    grenade.Self().SetLocalPosition({0.9f, 0, 0});
    App.Frames(2);
    EXPECT_EQ(own.Begun, 2);
    EXPECT_EQ(own.Who, "Grenade>Robot*");
    robot.SetPosition({0, 30, 0});
    EXPECT_NEAR(grenade.Position().Y, 30, 0.001f);
}

TEST_F(BodyTest, WhatIsMovedByHandPushesAndWakes)
{
    floor();
    RigidBody& crate = body("Crate", {0, 0.5f, 0});
    App.RunFor(2);
    EXPECT_TRUE(crate.IsAsleep());
    Object& pusher = App.World.Create("Pusher");
    pusher.SetPosition({-2, 0.5f, 0});
    pusher.Add<BoxCollider>();
    pusher.Add<RigidBody>().SetKinematic(true);
    for (int i = 0; i < 60; ++i)
    {
        pusher.SetPosition(pusher.Position() + Vector3(0.05f, 0, 0));
        App.Frames();
    }
    EXPECT_GT(crate.Position().X, 1.9f);
    EXPECT_LT(std::abs(crate.Position().Z), 0.1f);
    // Setting the position moves it there, and it continues to fall.
    crate.Self().SetPosition({10, 3, 0});
    App.Frames();
    EXPECT_NEAR(crate.Position().X, 10, 0.2f);
    crate.SetFrozen(RigidBody::FreezesAll);
    float height = crate.Position().Y;
    crate.AddForce({0, 1000, 0});
    App.Frames(10);
    EXPECT_NEAR(crate.Position().Y, height, 0.001f);
}

TEST_F(BodyTest, SleepersFallWhenTheyLoseWhatCarriesThem)
{
    floor();
    App.Layers.SetMeet(8, 0, false);
    enum class Prop
    {
        Fixed,
        Loose,
        OwnFoot
    };
    const std::tuple<const char*, Prop, std::function<void(Object&)>> cases[] = {
        {"a lift that drops", Prop::Fixed, [](Object& prop) { prop.SetPosition(prop.Position() - Vector3::Up()); }},
        {"a block in another layer", Prop::Fixed, [](Object& prop) { prop.SetLayer(8); }},
        {"a crate put elsewhere", Prop::Loose,
         [](Object& prop) {
             prop.SetPosition({0, 0.5f, -20});
         }},
        {"a foot that is destroyed", Prop::OwnFoot, [](Object& prop) { prop.Destroy(); }},
        {"a foot that burns down", Prop::OwnFoot, [](Object& prop) { prop.Find<BoxCollider>()->SetSize({}); }},
        {"a foot that is solid no more", Prop::OwnFoot, [](Object& prop) { prop.Find<Collider>()->SetTrigger(true); }},
    };
    float x = 0;
    for (const auto& [what, kind, change] : cases)
    {
        x += 5;
        RigidBody& sleeper = body("Sleeper", {x, 1.5f, 0});
        Object& prop = App.World.Create("Prop", kind == Prop::OwnFoot ? &sleeper.Self() : nullptr);
        prop.SetPosition({x, 0.5f, 0});
        prop.Add<BoxCollider>();
        if (kind == Prop::Loose)
            prop.Add<RigidBody>();
        ASSERT_TRUE(App.RunUntil([&] { return sleeper.IsAsleep(); })) << what;
        change(prop);
        App.RunFor(1);
        EXPECT_LT(sleeper.Position().Y, 1.1f) << what;
    }
}

TEST_F(BodyTest, WhatIsLetGoFliesAsItIsTold)
{
    App.Get<Physics>().Gravity = {};
    RigidBody& frozen = body("Frozen", {});
    frozen.SetFrozen(RigidBody::FreezesAll);
    App.Frames();
    frozen.SetFrozen(0);
    frozen.SetVelocity({0, 0, 6});
    frozen.SetAngularVelocity({0, 1, 0});
    App.Frames(10);
    EXPECT_NEAR(frozen.Position().Z, 1, 0.01f);
    EXPECT_NEAR(frozen.AngularVelocity().Y, 1, 0.05f);

    // When a held body is released, it keeps neither the last movement of the hand nor any force from before it was
    // picked up.
    RigidBody& held = body("Held", {10, 0, 0});
    held.AddForce({500, 0, 0});
    held.SetKinematic(true);
    App.Frames();
    held.Self().SetPosition({10, 5, 0});
    App.Frames();
    held.SetKinematic(false);
    held.AddVelocity({0, 0, 6});
    App.Frames(10);
    EXPECT_LT(Distance(held.Position(), {10, 5, 1}), 0.01f);

    App.Get<Physics>().Gravity = Physics::UsualGravity;
    App.Frames();
    RigidBody& placed = body("Placed", {20, 5, 0});
    placed.Sleep();
    App.Frames(10);
    EXPECT_EQ(placed.Position().Y, 5);
    placed.WakeUp();
    App.Frames(10);
    EXPECT_LT(placed.Position().Y, 5);
}

TEST_F(BodyTest, TheSameInputsEndTheSame)
{
    auto run = []
    {
        TestApp app;
        Object& floor = app.World.Create("Floor");
        floor.SetPosition({0, -0.5f, 0});
        floor.Add<BoxCollider>().SetSize({100, 1, 100});
        std::vector<Object*> all;
        for (int i = 0; i < 60; ++i)
        {
            Object& box = app.World.Create("Box");
            box.SetPosition({(i % 3) * 0.7f, 1 + i * 0.6f, (i % 4) * 0.4f});
            if (i % 2)
                box.Add<BoxCollider>();
            else
                box.Add<SphereCollider>();
            box.Add<RigidBody>();
            all.push_back(&box);
            if (i % 5 == 0)
                app.Frames(3);
        }
        all[7]->DestroyNow();
        app.RunFor(5);
        std::vector<Vector3> ends;
        for (Object* one : all)
            if (one != all[7])
                ends.push_back(one->Position());
        return ends;
    };
    std::vector<Vector3> first = run();
    std::vector<std::unique_ptr<int[]>> elsewhere; // changes the memory addresses of the second run
    for (int i = 1; i < 2000; ++i)
        elsewhere.push_back(std::make_unique<int[]>(static_cast<size_t>(i % 97 + 1)));
    EXPECT_EQ(first, run());
}

TEST_F(BodyTest, PiecesThatBecomeSolidInsideOneAnotherPartGently)
{
    floor();
    std::vector<RigidBody*> robots;
    for (int i = 0; i < 6; ++i)
    {
        Object& robot = App.World.Create("Robot");
        robot.SetPosition({static_cast<float>(i) * 0.3f, 0.4f, 0});
        for (int part = 0; part < 12; ++part)
        {
            Object& limb = App.World.Create("Part", &robot);
            limb.SetLocalPosition(Vector3(static_cast<float>(part % 3), static_cast<float>(part / 3), 0) * 0.4f);
            limb.Add<BoxCollider>().SetSize({0.5f, 0.5f, 0.5f});
        }
        robots.push_back(&robot.Add<RigidBody>());
    }
    float fastest = 0;
    for (int i = 0; i < 300; ++i)
    {
        App.Frames();
        for (RigidBody* robot : robots)
            fastest = std::max(fastest, robot->Velocity().Length());
    }
    EXPECT_LT(fastest, 5);
    for (RigidBody* robot : robots)
        EXPECT_TRUE(robot->IsAsleep());
}

TEST_F(BodyTest, FilesDescribeColliders)
{
    std::string folder = App.Settings.Saves + "/data";
    Files::WriteText(folder + "/Pad.template",
                     R"({ "components": [ { "BoxCollider": { "Size": [2, 0.2, 2], "IsTrigger": true } },
        { "RigidBody": { "IsKinematic": true, "Frozen": 63 } }, { "MeshCollider": { "IsConvex": true } } ] })");
    App.Resources.Folders.push_back(folder);
    Object* pad = App.Resources.Template("Pad");
    ASSERT_TRUE(pad);
    EXPECT_EQ(App.Errors, std::vector<std::string>());
    // Shapes built for a template are shared by all its copies.
    pad->Find<MeshCollider>()->SetHull(std::vector<Vector3>{{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}});
    Object& copy = App.World.Instantiate(*pad);
    EXPECT_TRUE(copy.Find<BoxCollider>()->IsTrigger());
    EXPECT_LT(Distance(copy.Find<BoxCollider>()->Box().Size(), {2, 0.2f, 2}), 0.0001f);
    EXPECT_LT(Distance(copy.Find<MeshCollider>()->Box().Size(), {1, 1, 1}), 0.0001f);
    EXPECT_TRUE(copy.Find<RigidBody>()->IsKinematic());
}

} // namespace tarnwick
