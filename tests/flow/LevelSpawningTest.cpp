#include "ai/CharacterTracker.h"
#include "ai/LevelEnemySpawner.h"
#include "combat/AutomatedLaserBlastSource.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/CacheManager.h"
#include "core/util/PooledTemplate.h"
#include "engine/base/Files.h"
#include "engine/session/Session.h"
#include "flow/LevelManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "flow/SpawnPoint.h"
#include "flow/levels/ExcludedEnemies.h"
#include "flow/levels/LevelLoader.h"
#include "flow/records/GameDataManager.h"
#include "level/document/LevelEditorLevelData.h"
#include "level/hazards/JumpPad.h"
#include "level/objects/LevelObjectsLibraryManager.h"
#include "robot/character/Character.h"
#include "tests/support/game/GameApp.h"
#include "tests/support/game/LevelListOfTest.h"
#include "tests/support/game/PlayChallenge.h"
#include "upgrades/UpgradeCollection.h"
#include <gtest/gtest.h>

namespace tarnwick
{

struct LevelSpawningTest : testing::Test
{
    GameApp App;
    LevelManager& Levels = *LevelManager::Instance();
    GameDataManager& Run = *GameDataManager::Instance();
    Object& Root = App.World.Create("Level").Add<LevelSpecificWorldRoot>().Self();
    int Spawned = 0;

    void SetUp() override
    {
        App.SetMode(GameMode::Endless);
        App.AddManager<CacheManager>();
        for (const char* managers : {"robots/Animations", "effects/Combat"})
            App.World.Instantiate(*App.Resources.Template(managers));
        TheSession().StartSinglePlayer();
        App.Frames(3);
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelSpawned, Callback<>([this] { ++Spawned; }));
    }
    void TearDown() override { EXPECT_EQ(App.Errors, std::vector<std::string>()); }
    void spawn(const std::string& levelID)
    {
        Levels.CleanUpLevelThisFrame();
        App.Frames();
        Run.SetCurrentLevelID(levelID);
        Levels.SpawnCurrentLevelNow();
    }
    /// Stores a level and adds it to the list, as if a player had made it.
    void store(const std::string& levelID, const LevelEditorLevelData& document)
    {
        const std::string file = App.Settings.Saves + "/" + levelID + ".json";
        Files::WriteText(file, document.ToJson());
        const_cast<LevelDescription*>(Levels.GetLevelWithID(levelID))->LevelJSONPath = file;
    }
};

TEST_F(LevelSpawningTest, EnemiesOfATemplateTakeItsSpawnPointsOnceEach)
{
    UseLevelList({"A|Bronze|Posts|Hammer1|3", "|||Swordsman2|5"});
    bool called = false;
    Levels.Start(Levels.SpawnCurrentLevel(true, {}, [&] { called = true; }));
    EXPECT_TRUE(Levels.IsSpawningCurrentLevel());
    ASSERT_TRUE(App.RunUntil([&] { return called; }, 1));
    EXPECT_FALSE(Levels.IsSpawningCurrentLevel());
    EXPECT_EQ(Spawned, 1);
    const CharacterTracker& robots = *CharacterTracker::Instance();
    ASSERT_EQ(robots.GetAllLivingCharactersOfType(EnemyType::Hammer1).size(), 1u);
    EXPECT_NEAR(robots.GetAllLivingCharactersOfType(EnemyType::Hammer1)[0]->Position().X, 20, 0.5f);
    EXPECT_EQ(robots.GetAllLivingCharactersOfType(EnemyType::Swordsman2).size(), 2u);
    EXPECT_FALSE(App.World.First<SpawnPoint>());

    PooledTemplate pool;
    pool.Template = App.World.CreateTemplate("Effect");
    pool.AddPoolReference = true;
    const Ref<Object> effect = pool.InstantiateNewObject();
    effect->SetParent(&Root);
    Levels.CleanUpLevelThisFrame();
    App.Frames();
    EXPECT_FALSE(robots.HasLivingEnemies() || Levels.HasAnyLevelLoaded());
    EXPECT_TRUE(effect && !effect->IsActive());
}

TEST_F(LevelSpawningTest, ALevelThatCannotBeReadMakesRoomForOneOther)
{
    UseLevelList({"Lost|Bronze|endless/Lost||||LevelEditor", "Good|Bronze|Empty"});
    spawn("Lost");
    EXPECT_EQ(Levels.GetLastSpawnedLevelID(), "Good");
    EXPECT_FALSE(Levels.HasSpawnFailed());

    UseLevelList({"Lost|Bronze|endless/Lost||||LevelEditor", "Gone|Bronze|Gone", "Away|Bronze|Away"});
    spawn("Lost");
    EXPECT_TRUE(Levels.HasSpawnFailed());
    EXPECT_FALSE(Levels.IsSpawningCurrentLevel());
    EXPECT_EQ(Levels.GetCurrentLevelID(), "Lost");
    EXPECT_EQ(Spawned, 1);
}

TEST_F(LevelSpawningTest, UnfitLevelsAreReplacedWhileThereAreOthers)
{
    LevelEditorLevelData empty{.DifficultyConfigurations = {{}}}, tooNew = empty;
    tooNew.ExportedByVersion = "99.0";
    for (const bool hasOther : {true, false})
    {
        SCOPED_TRACE(hasOther);
        const auto spawnUnfit = [&](const std::string& line, const LevelEditorLevelData* document)
        {
            UseLevelList({line, hasOther ? "Other|Bronze|Empty" : ""});
            const std::string levelID = line.substr(0, line.find('|'));
            if (document)
                store(levelID, *document);
            spawn(levelID);
            return Levels.HasSpawnFailed() ? "nothing" : Levels.GetLastSpawnedLevelID();
        };
        EXPECT_EQ(spawnUnfit("Deserted|Bronze", &empty), hasOther ? "Other" : "Deserted");
        EXPECT_EQ(spawnUnfit("TooNew|Bronze", &tooNew), hasOther ? "Other" : "nothing");
        PlayChallenge({.GameplayModifiers = {GameplayModifierType::ExcludeLevelsWithDeflectors}});
        EXPECT_EQ(spawnUnfit("Deflects|Bronze|Empty|Swordsman3|1", nullptr), hasOther ? "Other" : "Deflects");
        EXPECT_TRUE(Run.IsLevelExcluded("Deflects"));
    }
}

TEST_F(LevelSpawningTest, WhoeverDeflectsArrowsIsFoundInADocument)
{
    int found = 0;
    for (const auto& entry : LevelObjectsLibraryManager::Instance()->GetAllEnemyLevelObjects())
    {
        const auto* spawner = App.Resources.Template<LevelEnemySpawner>(entry->PathUnderResources);
        const Object* robot = spawner ? spawner->EnemyTemplate.Get() : nullptr;
        const PreconfiguredUpgradeCollection* upgrades =
            robot ? robot->Find<PreconfiguredUpgradeCollection>() : nullptr;
        if (!upgrades || !upgrades->CheckHasUpgradeBeforeInitialized(UpgradeType::BlockArrows))
            continue;
        const auto group = std::make_shared<CustomInspectorIntValue>();
        group->FieldName = "DifficultyGroupIndex";
        group->Value = 2;
        LevelEditorLevelData level;
        level.RootLevelObject = {.Children = {{.LevelObjectEntry = entry, .CustomInspectorIntValues = {{group}}}}};
        EXPECT_TRUE(ExcludedEnemies::HasDeflectors(level, 2)) << entry->DisplayName;
        EXPECT_FALSE(ExcludedEnemies::HasDeflectors(level, 1)) << entry->DisplayName;
        ++found;
    }
    EXPECT_GT(found, 0);
}

TEST_F(LevelSpawningTest, ADocumentIsPlayedAtTheTierOfTheRunOrTheNearestBelow)
{
    using enum DifficultyTier;
    UseLevelList({"A|Silver"});
    Run.SetCurrentLevelID("A");
    for (int i = 0; i < 4; ++i)
        Levels.MarkCurrentLevelAsWon();
    const std::pair<std::vector<LevelEditorDifficultyData>, int> cases[] = {
        {{{Bronze}, {Gold}, {Silver}}, 2}, {{{Gold}, {Bronze}}, 1}, {{{Gold}, {Diamond}}, 0}};
    for (const auto& [difficulties, index] : cases)
    {
        store("A", {.DifficultyConfigurations = difficulties});
        spawn("A");
        EXPECT_EQ(Levels.GetWorkshopDifficultyIndex(), index);
    }
}

TEST_F(LevelSpawningTest, LoadersBringLevelsAndUnloadersClearThoseLeftBehind)
{
    App.SetMode(GameMode::Story);
    UseLevelList({"Hall||Empty", "Tower||Empty", "View||Empty"});
    spawn("Hall");
    const Ref<Object> hall = Levels.GetCurrentLevelTransform();
    for (const char* levelID : {"Tower", "View"})
    {
        LevelLoader& loader = hall->Add<LevelLoader>();
        loader.LevelID = levelID;
        loader.SetAsCurrent = loader.LevelID == "Tower";
        for (int twice = 0; twice < 2; ++twice)
        {
            loader.LoadLevel();
            App.Frames(10);
        }
    }
    EXPECT_EQ(Root.ChildCount(), 3);
    EXPECT_EQ(Levels.GetCurrentLevelID(), "Tower");
    EXPECT_EQ(Levels.GetLastSpawnedLevelID(), "View");
    hall->Add<LevelUnloader>().UnloadLevel();
    App.Frames();
    EXPECT_FALSE(hall);
    ASSERT_EQ(Root.ChildCount(), 1);
    EXPECT_EQ(&Root.Child(0), Levels.GetCurrentLevelTransform());
}

TEST_F(LevelSpawningTest, EnemiesAreToldOfTheNearestThatCounts)
{
    const auto at = [&](const Vector3& position) -> Object&
    {
        Object& object = App.World.Create("Thing", &Root);
        object.SetPosition(position);
        return object;
    };
    JumpPad &near = at({10, 0, 0}).Add<JumpPad>(), &far = at({40, -5, 0}).Add<JumpPad>();
    near.AIMaxSeekDistance = 10;
    Levels.TrackJumpPad(near), Levels.TrackJumpPad(far);
    EXPECT_EQ(Levels.GetClosestJumppadTransformsBelowY({}, 1), &near.Self());
    EXPECT_EQ(Levels.GetClosestJumppadTransformsBelowY({-0.1f, 0, 0}, 1), &far.Self());
    EXPECT_EQ(Levels.GetClosestJumppadTransformsBelowY({}, -5), nullptr);

    auto &ofStadium = App.World.Create("Gun").Add<AutomatedLaserBlastSource>(),
         &ofLevel = at({500, 0, 0}).Add<AutomatedLaserBlastSource>();
    ofStadium.DepriotizeIfOthersPresent = ofStadium.PreserveTrackingAfterLevelCleanup = true;
    Levels.TrackAutomatedLaserBlastSource(ofStadium), Levels.TrackAutomatedLaserBlastSource(ofLevel);
    EXPECT_EQ(Levels.GetClosestAutomatedLaserSource({}), &ofLevel);
    Levels.CleanUpLevelThisFrame();
    EXPECT_EQ(Levels.GetClosestAutomatedLaserSource({}), &ofStadium);
}

} // namespace tarnwick
