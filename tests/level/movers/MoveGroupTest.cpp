#include "level/movers/MoveGroup.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/SphereCollider.h"
#include "flow/GameFlowManager.h"
#include "level/hazards/MovingPlatform.h"
#include "level/hazards/PlatformCarriers.h"
#include "level/movers/MoveGroupMember.h"
#include "level/movers/MoveGroupMemberPreview.h"
#include "level/movers/MovingPlatformManager.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/level/PlacedObjectsTest.h"
#include "tests/support/game/SparringFloor.h"

namespace tarnwick
{

namespace
{
const RecipeLibrary& everything()
{
    static thread_local std::unique_ptr<RecipeLibrary> library;
    library = std::make_unique<RecipeLibrary>();
    return *library;
}

/// As in the game, the objects have started when the level counts as spawned.
Object& standLevel(std::string_view recipe, SparringFloor& game)
{
    Object& root = game.World.Create("LevelRoot");
    LevelEditorDataManager::DeserializeInto(
        root, LevelEditorLevelData::FromJson(BakeLevel(recipe, "Test", everything()).ToJson()))
        .Advance();
    game.Frames(3);
    DispatchEvent(GlobalEvents::LevelSpawned);
    return root;
}
} // namespace

TEST(MoveGroupTest, WhatJoinsItTravelsAndCarriesRobotsOnAllItsSides)
{
    SparringFloor game;
    GameFlowManager::Instance()->SetGameMode(GameMode::Story);
    const Ref<Object> root = standLevel(
        "AnimatedTrigger as go\n"
        "MoveGroup as raft at 0 1 20 on go TravelY=0 TravelX=12 TimeToTravel=2 StopAtEnd=yes StartInactive=yes\n"
        "MoveGroup=@raft\n"
        " Block as deck at 0 0 20 size 8 1 8\n"
        " Crate as crate at 2 1 22\n"
        "Block as shore at 20 0 20 size 4 1 4\n"
        "animate\n 0.5 go ActivateTheTrigger",
        game);
    game.Player->Self().SetPosition({-2, 1.1f, 19});
    game.Frames(60 * 3);
    const auto at = [&](const char* name) { return root->FindNamed(name)->Position(); };
    EXPECT_NEAR(at("raft").X, 12, 0.1f);
    EXPECT_NEAR(at("crate").X, 14, 0.1f);
    EXPECT_NEAR(at("shore").X, 18, 0.1f);
    EXPECT_LT(Distance(game.Player->Position(), {10, 1, 19}), 0.5f);
    EXPECT_TRUE(game.Errors.empty()) << game.Errors[0];
}

TEST(MoveGroupTest, AHiddenBlockCarriesNobody)
{
    for (const bool isShown : {true, false})
    {
        SparringFloor game;
        GameFlowManager::Instance()->SetGameMode(GameMode::Story);
        standLevel(std::string("AnimatedTrigger as go\n"
                               "MoveGroup as raft at 0 1 20 on go TravelY=0 TravelX=12 TimeToTravel=2 StopAtEnd=yes "
                               "StartInactive=yes\n"
                               "Section EnabledOnLevelStart=") +
                       (isShown ? "yes" : "no") +
                       "\n Block at 0 0 20 size 8 1 8 MoveGroup=@raft\n"
                       "animate\n 0.5 go ActivateTheTrigger",
                   game);
        game.Player->Self().SetPosition({-2, isShown ? 1.1f : 0.1f, 19});
        game.Frames(60 * 3);
        EXPECT_NEAR(game.Player->Position().X, isShown ? 10 : -2, 0.5f);
        EXPECT_TRUE(game.Errors.empty()) << game.Errors[0];
    }
}

TEST(MoveGroupTest, ABlockThatGrowsGetsItsOwnSizeAndCarries)
{
    SparringFloor game;
    GameFlowManager::Instance()->SetGameMode(GameMode::Story);
    const Ref<Object> root = standLevel("AnimatedTrigger as go\n"
                                        "Section HasEnableAnimation=yes\n"
                                        " MoveGroup as raft at 0 1 20 scale 2 on go TravelY=0 TravelX=6 TimeToTravel=2 "
                                        "StopAtEnd=yes StartInactive=yes\n"
                                        " Block as deck at 0 0 20 size 8 1 8 MoveGroup=@raft\n"
                                        " Block as sail at 0 9 20 size 8 1 8 MoveGroup=@raft\n"
                                        " Block as shore at 20 0 20 size 8 1 8\n"
                                        "animate\n 0 sail scale 0.1\n 0.3 sail scale 1\n"
                                        "animate\n 1.5 go ActivateTheTrigger",
                                        game);
    game.Frames(60);
    for (const char* block : {"deck", "sail"})
        EXPECT_LT(Distance(root->FindNamed(block)->WorldScale(), root->FindNamed("shore")->WorldScale()), 0.001f)
            << block;
    game.Player->Self().SetPosition({-2, 1.1f, 19});
    game.Frames(60 * 3);
    EXPECT_NEAR(game.Player->Position().X, 10, 0.5f);
}

class MoveGroupEditingTest : public PlacedObjectsTest
{
};

TEST_F(MoveGroupEditingTest, MembersGetVolumesLikeWhatIsSolidOfThem)
{
    Object& platform = Game.World.Create("Platform");
    auto& group = platform.Add<MoveGroup>();
    group.MovingPlatform = platform.Add<MovingPlatform>();
    group.GroupID = "one";
    Object& thing = Game.World.Create("Thing");
    for (float x : {-2.0f, 0.0f, 3.0f})
    {
        auto& box = thing.Add<BoxCollider>();
        box.SetCentre({x, 0, 0});
        box.SetSize(Vector3::One());
    }
    Object& ball = Game.World.Create("Ball", &thing);
    ball.Add<SphereCollider>();
    auto &member = thing.Add<MoveGroupMember>(), &stranger = Game.World.Create("Stranger").Add<MoveGroupMember>();
    member.MoveGroup = "one", stranger.MoveGroup = "two";
    DispatchEvent(GlobalEvents::LevelSpawned);
    DispatchEvent(GlobalEvents::LevelSpawned);
    EXPECT_EQ(thing.Parent(), &platform);
    EXPECT_EQ(stranger.Self().Parent(), nullptr);
    const auto areas = platform.AllBelow<PlatformMoveArea>();
    ASSERT_EQ(areas.size(), 2u);
    const auto boxes = areas[0]->Self().All<BoxCollider>().empty() ? areas[1]->Self().All<BoxCollider>()
                                                                   : areas[0]->Self().All<BoxCollider>();
    ASSERT_EQ(boxes.size(), 1u);
    EXPECT_EQ(std::tuple(boxes[0]->Centre().X, boxes[0]->Size().X, boxes[0]->IsTrigger()),
              std::tuple(0.5f, 6.0f, true));
}

TEST_F(MoveGroupEditingTest, TheEditorNamesGroupsAndShowsWhereMembersGo)
{
    Game.SetMode(GameMode::LevelEditor);
    const auto add = [&](const char* loadedName)
    {
        Object& object = Game.World.Create("Group");
        auto& group = object.Add<MoveGroup>();
        group.MovingPlatform = object.Add<MovingPlatform>();
        group.MovingPlatform->EndLocationPreview = Game.World.Create("End", &object);
        group.DisplayName = loadedName, group.GroupID = loadedName;
        object.Add<ObjectPlacedInLevel>().SetLoadedFromSaveFile(*loadedName != 0);
        return Ref<MoveGroup>(group);
    };
    const Ref<MoveGroup> first = add("M1"), third = add("M3");
    Game.Frames();
    const Ref<MoveGroup> second = add("");
    Game.Frames();
    EXPECT_EQ(first->DisplayName + second->DisplayName + third->DisplayName, "M1M2M3");
    EXPECT_EQ(second->GroupID.size(), 36u);

    auto& member = Game.World.Create("Member").Add<MoveGroupMember>();
    EXPECT_EQ(member.GetDropdownOptions("MoveGroup").size(), 4u);
    member.Self().SetPosition({1, 2, 3});
    member.MoveGroup = second->GroupID;
    second->MovingPlatform->TravelY = 7;
    Game.Frames(2);
    const MoveGroupMemberPreview* ghost = Game.World.First<MoveGroupMemberPreview>();
    ASSERT_TRUE(ghost);
    EXPECT_TRUE(IsAbout(ghost->Position(), {1, 9, 3}));
    second->MovingPlatform->EndLocationPreview->Destroy();
    Game.Frames(2);
    EXPECT_FALSE(Game.World.First<MoveGroupMemberPreview>());
}

} // namespace tarnwick
