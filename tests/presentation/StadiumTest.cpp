#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "level/objects/LevelObjectsLibraryManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "presentation/arena/ArenaCameraManager.h"
#include "presentation/arena/ArenaCameraTarget.h"
#include "presentation/arena/ArenaCustomizationManager.h"
#include "presentation/arena/ArenaTVManager.h"
#include "presentation/arena/ArrowBlinker.h"
#include "presentation/arena/LevelCameras.h"
#include "presentation/arena/LevelEditorArenaSettings.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/ClearSight.h"
#include "tests/support/game/GameApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// Changes the camera once, later in the frame than the stadium has its turn.
class Director : public Component
{
public:
    std::function<void()> Cut;
    void OnFrame() override
    {
        if (Cut)
            std::exchange(Cut, nullptr)();
    }
};

class StadiumTest : public testing::Test
{
protected:
    StadiumTest() { app.Frames(2); }

    /// Places an object as a level does: its values are set before it starts.
    template <class T>
    T& place(const std::string& name)
    {
        auto entry = std::make_shared<LevelObjectEntry>();
        entry->PathUnderResources = "LevelObjects/Arena/" + name;
        return *LevelEditorObjectPlacementManager::Instance()->PlaceObjectInLevelRoot(entry, level)->Find<T>();
    }
    void levelStands()
    {
        DispatchEvent(GlobalEvents::LevelSpawned);
        app.Frames(10);
    }
    MeshRenderer& piece(const std::string& name) { return *stadium.FindNamed(name)->Find<MeshRenderer>(); }

    GameApp app;
    Object& stadium = app.World.Instantiate(*app.Resources.Template("stadium/Stadium"));
    Object& level = app.World.Create("Level");
};
} // namespace

TEST_F(StadiumTest, WearsTheLevelsLookAndThenItsOwnAgain)
{
    const ArenaCustomizationManager& looks = *ArenaCustomizationManager::Instance();
    const Colour usualFloor = piece("Floor").Material->Colour("_Color");
    auto& look = place<LevelEditorArenaSettings>("ArenaSettings");
    look.ArenaStyle = 1, look.BannerStyle = 1, look.SimpleUpperArena = true;
    look.FloorColor = {0, 1, 0}, look.HighlightColor = {1, 0, 0}, look.HighlightEmission = 0.5f;
    levelStands();
    app.Frames(100);
    EXPECT_EQ(piece("Wall").Material, looks.SharedArenaMaterials[1]);
    EXPECT_FLOAT_EQ(piece("Wall").Material->Colour("_EmissionColor").R, 0.5f);
    EXPECT_FLOAT_EQ(piece("Upgrade room back").Material->Colour("_EmissionColor").R, looks.UpgradeRoomMinEmission);
    EXPECT_EQ(piece("Floor").Material->Colour("_Color"), look.FloorColor);
    EXPECT_EQ(piece("Banners").Mesh->Path, "stadium/arena/BannerSword");
    EXPECT_FALSE(piece("Roof").Self().IsActive());
    EXPECT_TRUE(piece("Wall detail").Self().IsActive());

    look.ArenaStyle = 5, look.BannerStyle = -1; // level files can contain any value
    levelStands();
    EXPECT_EQ(piece("Wall").Material, looks.SharedArenaMaterials[0]);
    EXPECT_EQ(piece("Banners").Mesh->Path, "stadium/arena/BannerSword");

    look.Self().Destroy();
    levelStands();
    EXPECT_EQ(piece("Floor").Material->Colour("_Color"), usualFloor);
    EXPECT_TRUE(piece("Roof").Self().IsActive());
}

TEST_F(StadiumTest, APlayerWithTheirBackToTheWallIsSeenThroughIt)
{
    app.Frames(2);
    const Vector3 up(0, 3, 0);
    DrawnThings drawn;
    drawn.Gather(Bounds::Around({}, Vector3::One() * 200), ~0u);
    for (int yaw = 0; yaw < 360; yaw += 5)
    {
        const Vector3 outwards = Quaternion::FromEuler({0, static_cast<float>(yaw), 0}) * Vector3::Forward();
        std::vector<MeshRenderer*> between;
        for (const float height : {4.0f, 8.5f, 12.0f})
            drawn.AddAll(outwards * 62 + up, outwards * 71 + Vector3(0, height, 0), between);
        EXPECT_FALSE(between.empty()) << yaw;
        for (const MeshRenderer* thing : between)
            EXPECT_TRUE(ClearSight::MayFade(*thing)) << yaw << ": " << thing->Self().Path();
    }
}

TEST_F(StadiumTest, FromBehindTheWallOnlyTheArenaIsSeen)
{
    DrawnThings drawn;
    drawn.Gather(Bounds::Around({}, Vector3::One() * 200), ~0u);
    for (int yaw = 0; yaw < 360; yaw += 5)
        if (std::abs(yaw - 270) > 20) // the scrap gate stands out of the wall
        {
            const Quaternion turn = Quaternion::FromEuler({0, static_cast<float>(yaw), 0});
            for (const float side : {-6.0f, 0.0f, 6.0f})
                for (const float height : {1.0f, 5.0f, 8.0f, 10.0f})
                {
                    const MeshRenderer* hit =
                        drawn.First(turn * Vector3(0, 8.25f, 70), turn * Vector3(side, height, 62)).Who;
                    EXPECT_FALSE(hit) << yaw << " " << side << " " << height << ": " << hit->Self().Path();
                }
        }
}

TEST_F(StadiumTest, AFadedWallDoesNotOpenOntoTheSky)
{
    DrawnThings drawn;
    drawn.Gather(Bounds::Around({}, Vector3::One() * 200), ~0u);
    for (int yaw = 0; yaw < 360; yaw += 5)
        if (std::abs(yaw - 270) > 40) // the scrap gate stays open
        {
            // From behind a robot that leans on the wall. What may fade does not count.
            const Quaternion turn = Quaternion::FromEuler({0, static_cast<float>(yaw), 0});
            const Vector3 eye = turn * Vector3(0, 7, 69);
            for (const Vector3& way : {Vector3(1, -0.1f, 0), Vector3(1, -0.5f, 0.5f), Vector3(-1, -0.3f, 0.2f)})
            {
                std::vector<MeshRenderer*> seen;
                drawn.AddAll(eye, eye + turn * way * 60, seen);
                EXPECT_TRUE(std::ranges::any_of(seen, [](auto* thing) { return !ClearSight::MayFade(*thing); })) << yaw;
            }
        }
}

TEST_F(StadiumTest, AFadedSideOfTheLiftsShaftDoesNotOpenOntoTheSky)
{
    DrawnThings drawn;
    drawn.Gather(Bounds::Around({}, Vector3::One() * 200), ~0u);
    for (const float height : {-1.0f, -4.0f, -12.0f, -40.0f})
        for (int yaw = 3; yaw < 360; yaw += 10)
        {
            const Vector3 eye(0, height, -52),
                way = Quaternion::FromEuler({0, static_cast<float>(yaw), 0}) * Vector3::Forward();
            std::vector<MeshRenderer*> seen;
            drawn.AddAll(eye, eye + way * 100, seen);
            EXPECT_TRUE(std::ranges::any_of(seen, [](auto* thing) { return !ClearSight::MayFade(*thing); }))
                << height << " " << yaw;
        }
}

TEST_F(StadiumTest, OppositeWallsOfTheRoomsBelowAreSeparatePieces)
{
    DrawnThings drawn;
    drawn.Gather(Bounds::Around({0, -40, -81}, Vector3::One() * 100), ~0u);
    for (const Vector3& middle : {Vector3(0, -27, -81), Vector3(29, -27, -84), Vector3(0, -53, -81)})
        for (int yaw = 3; yaw < 180; yaw += 10)
        {
            const Vector3 way = Quaternion::FromEuler({0, static_cast<float>(yaw), 0}) * Vector3(0, 0, 60);
            std::vector<MeshRenderer*> ahead, behind;
            drawn.AddAll(middle, middle + way, ahead);
            drawn.AddAll(middle, middle - way, behind);
            EXPECT_FALSE(behind.empty()) << yaw;
            for (MeshRenderer* wall : behind) // it fades out around a player who leans on it
                EXPECT_TRUE(std::ranges::find(ahead, wall) == ahead.end() || !ClearSight::MayFade(*wall))
                    << yaw << ": " << wall->Self().Path();
        }
}

TEST_F(StadiumTest, FloorsStayWhenTheWallsAroundAPlayerFade)
{
    const auto stays = [&](const Vector3& feet)
    {
        DrawnThings drawn;
        drawn.Gather(Bounds::Around(feet, Vector3::One() * 100), ~0u);
        const Vector3 chest = feet + Vector3(0, 2.6f, 0);
        const MeshRenderer* floor = drawn.First(chest, feet - Vector3(0, 0.5f, 0)).Who;
        std::vector<MeshRenderer*> walls;
        for (int yaw = 3; yaw < 360; yaw += 10)
            drawn.AddAll(chest, chest + Quaternion::FromEuler({0, static_cast<float>(yaw), 0}) * Vector3(0, 0, 40),
                         walls);
        EXPECT_FALSE(walls.empty());
        return floor && std::ranges::find(walls, floor) == walls.end();
    };
    EXPECT_TRUE(stays({-90, 0.1f, 14})) << "the hall behind the scrap gate";
    for (const char* cabin : {"Moving/Elevator", "Moving/Tram", "Story/OutsideArenaSpawnPoint"})
    {
        auto entry = std::make_shared<LevelObjectEntry>();
        entry->PathUnderResources = std::string("LevelObjects/") + cabin;
        Object& placed = LevelEditorObjectPlacementManager::Instance()->PlaceObjectInLevelRoot(entry, level)->Self();
        placed.SetPosition({0, 300, 0});
        app.Frames();
        EXPECT_TRUE(stays({1, 300, 1})) << cabin;
        placed.DestroyNow();
    }
}

TEST_F(StadiumTest, NoRayLeavesTheRoomsAndNoneTheArenaSideways)
{
    Physics& physics = app.Get<Physics>();
    auto stops = [&](const Vector3& from, const Vector3& way)
    { return static_cast<bool>(physics.First(Cast::Between(from, from + way * 150))); };
    Random chance(1);
    for (int i = 0; i < 400; ++i)
    {
        const Vector3 way = chance.InUnitSphere().Unit(), flat = Vector3(way.X, -std::abs(way.Y), way.Z);
        for (const Vector3& from : {Vector3(15, -26, -90), Vector3(30, -26, -80), Vector3(-8, -52, -80)})
            EXPECT_TRUE(stops(from, way)) << i;
        EXPECT_TRUE(stops({0, 40, 0}, flat)) << i;
    }
}

TEST_F(StadiumTest, PreviewsTheLevelFromAViewpointOfItsTier)
{
    ArenaCameraManager& cameras = *ArenaCameraManager::Instance();
    auto distanceTo = [&](const Component& view) { return Distance(cameras.ArenaCamera->Position(), view.Position()); };
    auto& forGold = place<LevelEditorPreviewCamera>("LevelPreviewCamera");
    forGold.AllDifficulties = false, forGold.Gold = true;
    cameras.SetArenaPreviewModeActive(true);
    app.Frames(200);
    EXPECT_LT(distanceTo(*cameras.WideArenaTarget), 0.01f);

    // A camera that spawns late is used if the game is waiting for it.
    cameras.WaitForPreviewCameraToSpawnThenPanToIt();
    auto& forAll = place<LevelEditorPreviewCamera>("LevelPreviewCamera");
    forAll.Self().SetPosition({5, 6, 7});
    forAll.OptionsTweaker->FieldOfView = 40;
    app.Frames(200);
    EXPECT_LT(distanceTo(forAll), 0.01f);
    EXPECT_FLOAT_EQ(cameras.ArenaCamera->FieldOfView, 40);
    EXPECT_FALSE(cameras.IsWaitingForPreviewCameraToSpawn());
    EXPECT_TRUE(cameras.ArenaCamera->Layers & app.Layers.Mask({"Environment"}));

    // Ending the preview also ends a camera movement in progress.
    cameras.PanToView(*cameras.WideArenaTarget);
    app.Frames(20);
    cameras.SetArenaPreviewModeActive(false);
    app.Frames(20);
    EXPECT_LT(distanceTo(*cameras.CommentatorTarget), 0.01f);
    EXPECT_EQ(cameras.ArenaCamera->Layers, app.Layers.Mask({"Booth"})) << "no level stands in its way";
}

TEST_F(StadiumTest, TheCameraJumpsToAViewpointBehindAHouse)
{
    level.Add<LevelSpecificWorldRoot>();
    auto& viewpoint = place<LevelEditorPreviewCamera>("LevelPreviewCamera");
    viewpoint.Self().SetPosition({0, 12, -45});
    auto hasArrivedAtOnce = [&]
    {
        ArenaCameraManager& cameras = *ArenaCameraManager::Instance();
        cameras.SetArenaPreviewModeActive(false);
        cameras.SetArenaPreviewModeActive(true);
        app.RunFor(0.4);
        return Distance(cameras.ArenaCamera->Position(), viewpoint.CameraTarget->Position()) < 0.01f;
    };
    EXPECT_FALSE(hasArrivedAtOnce());
    Object& house = app.World.Create("House");
    house.SetParent(&level);
    house.Add<BoxCollider>().SetSize({30, 60, 10});
    EXPECT_TRUE(hasArrivedAtOnce());
}

TEST_F(StadiumTest, TheTitleScreenDoesNotBeginBehindAClock)
{
    ArenaCameraManager& cameras = *ArenaCameraManager::Instance();
    cameras.SkipHiddenCommentators();
    EXPECT_EQ(cameras.ArenaCamera->Position(), cameras.CommentatorTarget->Position());
    app.World.Instantiate(*app.Resources.Template("LevelObjects/Props/Giants/ClockCase")).SetPosition({0, 0, 55});
    cameras.SkipHiddenCommentators();
    EXPECT_EQ(cameras.ArenaCamera->Position(), cameras.WideArenaTarget->Position());
}

TEST_F(StadiumTest, TheGreatScreensShowTheCommentatorsInTheirBooth)
{
    ArenaCameraManager& cameras = *ArenaCameraManager::Instance();
    cameras.SnapToView(*cameras.CommentatorTarget);
    std::vector<MeshRenderer*> parts = SpeechAudioManager::Instance()->Self().AllBelow<MeshRenderer>();
    EXPECT_GT(parts.size(), 10u);
    parts.push_back(&piece("Commentators"));
    for (const MeshRenderer* part : parts)
        EXPECT_TRUE(cameras.ArenaCamera->Layers >> part->Self().Layer() & 1) << part->Self().Path();
}

TEST_F(StadiumTest, AfterACutTheGreatScreensShowNoOldPicture)
{
    Camera& filming = *ArenaCameraManager::Instance()->ArenaCamera;
    const Vector3 screen = app.World.All<ArenaTV>().at(0)->ScreenRenderer->Box().Centre();
    const auto makeEye = [&]
    {
        Object& eye = app.World.Create("Eye");
        eye.Tag = "MainCamera";
        eye.SetPosition(screen - Vector3(0, 0, 20));
        eye.Add<Camera>();
        return Ref<Object>(eye);
    };
    const Ref<Object> first = makeEye();
    app.Frames();
    EXPECT_TRUE(filming.TakeRequest());
    app.Frames();
    EXPECT_FALSE(filming.TakeRequest()) << "fifteen pictures a second are enough";
    app.World.Create("Director").Add<Director>().Cut = [&] { first->DestroyNow(), makeEye(); };
    app.Frames();
    EXPECT_TRUE(filming.TakeRequest());
}

TEST_F(StadiumTest, TheLevelsLastCameraFilmsUntilItIsGone)
{
    const Camera& own = *ArenaCameraManager::Instance()->ArenaCamera;
    auto &first = place<LevelEditorArenaCamera>("ArenaCamera"), &last = place<LevelEditorArenaCamera>("ArenaCamera");
    last.UseHighDefTexture = true;
    app.Frames(2);
    EXPECT_EQ(last.Camera->Target, last.HighDefRenderTexture);
    first.Self().DestroyNow();
    EXPECT_FALSE(own.IsEnabled());
    last.Self().DestroyNow();
    EXPECT_TRUE(own.IsEnabled());
}

TEST_F(StadiumTest, LightRunsWhereTheArrowsPoint)
{
    Object& row = app.World.Instantiate(*app.Resources.Template("stadium/arrows/Row"));
    std::vector<std::string> seen;
    for (int frame = 0; frame < 40; ++frame)
    {
        app.Frames();
        std::string lit;
        for (const GroundArrow* arrow : row.AllBelow<GroundArrow>())
            lit += arrow->ArrowRenderer->Material == arrow->ActiveMaterial ? '>' : '.';
        if (seen.empty() || seen.back() != lit)
            seen.push_back(lit);
    }
    EXPECT_EQ(seen, (std::vector<std::string>{"..>..>", ">..>..", ".>..>.", "..>..>"}));
}

} // namespace tarnwick
