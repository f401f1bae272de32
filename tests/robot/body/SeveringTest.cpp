#include "engine/physics/MeshCollider.h"
#include "engine/physics/RigidBody.h"
#include "engine/session/LocalNetwork.h"
#include "engine/session/Session.h"
#include "net/schema/DamageEvents.h"
#include "robot/body/VoxelIslandDetector.h"
#include "tests/robot/body/BodyTest.h"
#include <deque>

namespace tarnwick
{

namespace
{
const FireSpreadDefinition lavaFire = []
{
    FireSpreadDefinition all;
    all.FireType = FireType::Weapon1;
    all.StartSpreadProbability = all.MinSpreadProbability = 1;
    all.WaitBetweenSpreads = 0.2f;
    all.WaitBeforeDestroy = 5;
    return all;
}();

/// A block with others attached to it, cut at some height.
struct Tower : BodyWorld
{
    TestRobot& Owner;
    MechBodyPart& Trunk;

    explicit Tower(CubelithPoint size = {6, 10, 6})
        : Owner(World.Create("Robot").Add<TestRobot>()), Trunk(Block("Trunk", size, {0, 0, 0}, &Owner.Self()))
    {
    }
    MechBodyPart& Hang(const char* name, CubelithPoint size, CubelithPoint at)
    {
        MechBodyPart& part = Block(name, size, at, Trunk.Self().Parent());
        Connect(part);
        return part;
    }
    std::string Lost() const
    {
        std::string names;
        for (const std::string& name : Owner.Hits.back().Lost)
            names += name + " ";
        return names;
    }
};
} // namespace

TEST(Severing, AnArmFallsWithAllThatHangsOnIt)
{
    Tower app;
    MechBodyPart& arm = app.Hang("Arm", {4, 3, 3}, {6, 6, 0});
    MechBodyPart& hand = app.Block("Hand", {3, 3, 3}, {4, 0, 0}, arm.Self().Parent());
    app.Connect(hand);
    app.Frames(8);
    const Vector3 before = hand.Position();
    int told = 0;
    hand.BodyPartDisconnected.Add(Callback<>([&] { ++told; }));

    // Cuts downwards beside the trunk, which removes the arm's connection.
    const Vector3 front(0.65f, 0.2f, -0.1f), back(0.65f, 0.2f, 0.5f), up(0, 0.9f, 0);
    EXPECT_TRUE(arm.TryCutVolume({front + up, back + up, front, back}, {7}, true, nullptr, true));
    EXPECT_FALSE(arm.IsConnectedToRootParent(&app.Trunk) && BodyWorld::Live(arm) > 0);
    EXPECT_TRUE(hand.Self().Parent()->Find<RigidBody>());
    EXPECT_EQ(hand.Position(), before);
    EXPECT_FALSE(hand.Self().FindBelow<MeshCollider>()->IsTrigger());
    EXPECT_EQ(hand.GetOwner(), &app.Owner); // even now
    EXPECT_EQ(hand.GetLastDamageByAttackID(), 7);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(app.Owner.Hits.size(), 1u);
    EXPECT_EQ(app.Owner.Hits[0].Part, "Arm");
    app.RunFor(1);
    EXPECT_LT(hand.Position().Y, before.Y - 1);
    EXPECT_EQ(app.Errors, std::vector<std::string>());
}

TEST(Severing, WhoStaysAndWhoFalls)
{
    { // Nothing supports the trunk. The island reached first stays, which is the one above the cut.
        Tower app;
        BodyWorld::Cut(app.Trunk, 6.5f);
        EXPECT_EQ(BodyWorld::Live(app.Trunk), 36 * 3);
    }
    { // The half that carries something stays, though it is smaller and reached later.
        Tower app;
        app.Hang("Foot", {6, 1, 6}, {0, -1, 0});
        BodyWorld::Cut(app.Trunk, 2.5f);
        EXPECT_EQ(BodyWorld::Live(app.Trunk), 36 * 2);
        EXPECT_EQ(app.Lost(), "SeveredVoxels ");
    }
    { // Both carry something. The larger one stays, and the other takes everything attached to it along.
        Tower app;
        app.Hang("Foot", {6, 1, 6}, {0, -1, 0});
        app.Hang("Hat", {6, 1, 6}, {0, 10, 0});
        BodyWorld::Cut(app.Trunk, 2.5f);
        EXPECT_EQ(BodyWorld::Live(app.Trunk), 36 * 7);
        EXPECT_NE(app.Lost().find("Foot"), std::string::npos);
        EXPECT_EQ(app.Lost().find("Hat"), std::string::npos);
    }
    { // Both are the same size, so both stay.
        Tower app({6, 11, 6});
        app.Hang("Foot", {6, 1, 6}, {0, -1, 0});
        app.Hang("Hat", {6, 1, 6}, {0, 11, 0});
        BodyWorld::Cut(app.Trunk, 5.5f);
        EXPECT_EQ(BodyWorld::Live(app.Trunk), 36 * 10);
        EXPECT_EQ(app.Lost(), "");
    }
    { // If there is no other root, a part that can support the robot decides.
        Tower app;
        app.Hang("Foot", {6, 1, 6}, {0, -1, 0}).IsArtificialRoot = true;
        app.Hang("Hat", {6, 1, 6}, {0, 10, 0});
        BodyWorld::Cut(app.Trunk, 2.5f);
        EXPECT_EQ(BodyWorld::Live(app.Trunk), 36 * 2);
        EXPECT_EQ(app.Errors, std::vector<std::string>());
    }
    { // It is cut in two, but both halves are still attached to the parent.
        Tower app;
        MechBodyPart& plate = app.Hang("Plate", {2, 10, 6}, {6, 0, 0});
        BodyWorld::Cut(plate, 5.5f);
        EXPECT_EQ(BodyWorld::Live(plate), 2 * 9 * 6);
        EXPECT_TRUE(app.Pieces().empty());
    }
}

TEST(Severing, CrumbsFlyAsParticlesAndLargerPiecesAsBodies)
{
    for (const int width : {3, 4})
    {
        BodyWorld app;
        MechBodyPart& base = app.Block("Base", {width, 1, 1}, {0, 0, 0});
        MechBodyPart& part = app.Block("Trunk", {width, 3, 1}, {0, 1, 0}, base.Self().Parent());
        app.Connect(part);
        BodyWorld::Cut(part, 1.5f);
        EXPECT_EQ(app.Pieces().size(), width > 3 ? 1u : 0u);
        EXPECT_EQ(BodyWorld::Live(part), width);
        EXPECT_EQ(part.GetNumDestroyedVoxels(), 2 * width);
    }
}

TEST(Severing, IslandsAreFoundAsByAFillThatCallsItself)
{
    using Island = VoxelIslandDetector::Island;
    constexpr CubelithPoint ways[] = {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}};
    BodyWorld app;
    Frame& frame = *app.Block("Sponge", {7, 6, 5}, {0, 0, 0}).GetCurrentFrame();
    for (const int budget : {-1, -1, -1, 1, 2, 4, 9, 20})
    {
        std::vector<CubelithPoint> damage;
        for (int i = 0; i < 7 * 6 * 5; ++i)
        {
            const int kind = app.Chance.Int(0, 10);
            frame.Voxels.Own()[static_cast<size_t>(i)] = {
                kind < 4 ? VoxelState::Hidden : VoxelState::Active, kind == 4, {}};
            if (kind == 4)
                damage.push_back(frame.GetVoxelArrayPosition(i));
        }
        std::deque<Island> islands;
        std::map<int, Island*> of;
        std::function<void(CubelithPoint, int, Island*)> fill = [&](CubelithPoint at, int left, Island* island)
        {
            const std::optional<Voxel> voxel = frame.GetVoxelAtArrayPosition(at);
            if (!voxel || !IsLive(*voxel) || left == 0)
                return;
            if (Island* other = of[frame.GetArrayIndex(at)])
            {
                if (island && other != island)
                    for (const CubelithPoint& point : std::exchange(*other, {}))
                        island->push_back(point), of[frame.GetArrayIndex(point)] = island;
                return;
            }
            island = of[frame.GetArrayIndex(at)] = island ? island : &islands.emplace_back();
            island->push_back(at);
            for (const CubelithPoint& way : ways)
                fill(at + way, left - 1, island);
        };
        for (const CubelithPoint& point : damage)
            for (const CubelithPoint& way : ways)
                fill(point + way, budget - 1, nullptr);
        std::erase(islands, Island());

        VoxelIslandDetector detector;
        detector.Setup(frame);
        detector.PopulateConnectedGroupsAround(damage, budget);
        EXPECT_TRUE(std::ranges::equal(detector.GetConnectedGroups(), islands)) << budget;
    }
}

TEST(Severing, ABodyOfAnySizeIsSearched)
{
    BodyWorld app;
    MechBodyPart& part = app.Block("Hull", {100, 60, 100}, {0, 0, 0});
    part.TryStabVolume({5, 3, 5}, {5, 3, 5}, {1}, 1, FireType::None, false);
    EXPECT_EQ(BodyWorld::Live(part), 600000 - 27);
}

TEST(Severing, APieceUsedAgainForgetsItsLastLife)
{
    BodyWorld app;
    app.Generator->SeveredBodyPartTemplate.AddPoolReference = true;
    auto sever = [&]
    {
        MechBodyPart& base = app.Block("Base", {6, 1, 6}, {0, 0, 0});
        MechBodyPart& part = app.Block("Trunk", {6, 6, 6}, {0, 1, 0}, base.Self().Parent());
        app.Connect(part);
        BodyWorld::Cut(part, 2.5f);
        return Ref<SeveredBodyPart>(app.Pieces().at(0));
    };
    const Ref<SeveredBodyPart> piece = sever();
    MechBodyPart& first = *piece->RootBodyPart;
    first.ConsumeByFire(&lavaFire, DamageSourceType::Lava);
    app.Frames(8);
    ASSERT_EQ(BodyWorld::Dying(first), 108);
    first.TrySetOnFire(0, &lavaFire, DamageSourceType::Lava);
    piece->Remove();

    ASSERT_EQ(sever(), piece);
    EXPECT_FALSE(first.IsAnyVoxelWaitingtoBeDestroyed());
    EXPECT_EQ(first.GetNumDestroyedVoxels(), 0);
    EXPECT_EQ(piece->Name().find("Voxels", piece->Name().find("Voxels") + 1), piece->Name().rfind("Voxels"));
    app.RunFor(6); // anything that burnt before would be gone by now
    EXPECT_EQ(BodyWorld::Live(first), 108);
}

TEST(Replay, DropsWhatLiesOutside)
{
    BodyWorld app;
    MechBodyPart& part = app.Block("Trunk", {10, 10, 10}, {0, 0, 0});
    TheSession().StartServer(LocalNetwork::Make()->Server());
    app.Frames(2);
    auto cut = BodyPartDamageEvent::Create(GlobalTargets::AllClients);
    part.ProcessDamageEvent(*cut); // it contains no voxels
    EXPECT_EQ(part.GetLastDamageByAttackID(), -1);
    part.GetCurrentFrame()->SetVoxelStateAtArrayPosition(0, 0, 0, VoxelState::Hidden);
    cut->AttackID = 4;
    cut->VoxelPositionsToken =
        std::make_shared<VoxelPositionsToken>(std::vector<int32_t>{0, 1, 5, -1, 1000, 2000000000, -2000000000});
    part.ProcessDamageEvent(*cut);
    EXPECT_EQ(BodyWorld::Dying(part), 2); // the hidden one is already gone
    EXPECT_EQ(part.GetLastDamageByAttackID(), 4);

    auto crack = HammerImpactEvent::Create(GlobalTargets::AllClients);
    crack->AttackID = 5;
    crack->NumPieces = 3;
    crack->ImpactPointX = 10;
    part.ProcessHammerImpactEvent(*crack);
    EXPECT_EQ(part.GetLastDamageByAttackID(), 4);
    crack->ImpactPointX = 9;
    part.ProcessHammerImpactEvent(*crack);
    EXPECT_EQ(part.GetLastDamageByAttackID(), 5);

    MechBodyPart& other = app.Block("Other", {10, 10, 10}, {0, 0, 0});
    std::vector<VoxelBeingDestroyed> burning(2);
    burning[0].VoxelPoint = {5, 5, 50};
    burning[1].VoxelPoint = {5, 5, 5};
    other.ProcessFireSpreadNetworkEvent(burning);
    EXPECT_EQ(BodyWorld::Dying(other), 1);
    EXPECT_EQ(app.Errors, std::vector<std::string>());
}

} // namespace tarnwick
