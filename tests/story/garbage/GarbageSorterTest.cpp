#include "story/garbage/GarbageSorter.h"
#include "combat/weapons/WeaponKind.h"
#include "combat/weapons/WeaponModel.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/RigidBody.h"
#include "flow/GameFlowManager.h"
#include "story/garbage/GarbageManager.h"
#include "story/garbage/GarbageTarget.h"
#include "story/garbage/GarbageWorldRoot.h"
#include "tests/robot/character/Stage.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(GarbageSorter, TakesOneAfterTheOtherAndOnlyItsKind)
{
    SoloStage stage;
    GameApp& app = stage.Own;
    Object& room = app.World.Create("Room");
    room.Add<GarbageWorldRoot>();
    Object& stand = app.World.Instantiate(*app.Resources.Template("stadium/garbage/Sorter"));
    GarbageSorter& sorter = *stand.FindBelow<GarbageSorter>();
    sorter.SortWeaponTypes = {WeaponType::Sword};
    app.Frames();
    const auto offer = [&](WeaponType kind)
    {
        Object& object = app.World.Create("Piece");
        object.SetPosition({0, 1, 6});
        object.Add<RigidBody>();
        Collider& collider = object.Add<BoxCollider>();
        GarbageTarget& piece = object.Add<GarbageTarget>();
        piece.MarkReadyToCollect();
        piece.SortingWeaponType = kind;
        sorter.OnSomethingEnteredTrigger(collider);
        sorter.OnSomethingEnteredTrigger(collider);
        return Ref<GarbageTarget>(piece);
    };
    const auto bow = offer(WeaponType::Bow), first = offer(WeaponType::Sword), second = offer(WeaponType::Sword);
    EXPECT_EQ(bow->State, GarbageState::ReadyToCollect);
    EXPECT_EQ(first->State, GarbageState::BeingSorted);
    EXPECT_EQ(second->State, GarbageState::ReadyToCollect);

    GameFlowManager::Instance()->SetHasRoundStartedFromNetworkUpdate(true);
    const Vector3 there = first->Position();
    app.RunFor(1);
    EXPECT_EQ(first->Position(), there) << "it works during a fight";
    GameFlowManager::Instance()->SetHasRoundStartedFromNetworkUpdate(false);

    EXPECT_TRUE(app.RunUntil([&] { return first->State == GarbageState::Sorted; }));
    EXPECT_LT(first->Position().Z, -5);
    EXPECT_EQ(first->Self().Parent(), &room);
    EXPECT_TRUE(app.RunUntil([&] { return second->State == GarbageState::BeingSorted; }));
    const float yaw = sorter.Self().LocalEuler().Y;
    EXPECT_TRUE(app.RunUntil([&] { return std::abs(DeltaAngle(yaw, sorter.Self().LocalEuler().Y)) > 30; }));
    second->DestroyInstance(); // while the sorter is turning
    const auto third = offer(WeaponType::Sword);
    EXPECT_TRUE(app.RunUntil([&] { return third->State == GarbageState::Sorted; }));
    EXPECT_LT(third->Position().Z, -5);
    GarbageManager::Instance()->DestroyAllGarbage();
    app.RunFor(4);
    EXPECT_EQ(offer(WeaponType::Sword)->State, GarbageState::BeingSorted);
    EXPECT_EQ(app.Errors, std::vector<std::string>());
}

TEST(GarbageSorter, TakesEveryWeaponInTheStadium)
{
    GameApp app;
    Object& stand = *app.Resources.Template("stadium/Garbage")->FindNamed("Weapons");
    const std::vector<WeaponType>& taken = stand.FindBelow<GarbageSorter>(Look::Everywhere)->SortWeaponTypes;
    for (const WeaponKind& kind : WeaponKinds::All().Each())
    {
        const WeaponModel* weapon = app.Resources.Template<WeaponModel>("weapons/" + EnumName(kind.Type));
        EXPECT_TRUE(weapon->PartsToDrop.empty() || std::ranges::find(taken, kind.Type) != taken.end())
            << EnumName(kind.Type);
    }
}

} // namespace tarnwick
