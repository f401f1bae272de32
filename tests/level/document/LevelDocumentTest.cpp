#include "editor/LevelEditorFilesManager.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/ui/Label.h"
#include "level/document/LevelReader.h"
#include "level/objects/LevelObjectsLibraryManager.h"
#include "tests/level/PlacedObjectsTest.h"
#include "tests/support/game/Gameplay.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/MessageMenu.h"
#include <climits>

namespace tarnwick
{

namespace
{
using LevelDocumentTest = PlacedObjectsTest;

std::string levelFile(const std::string& path)
{
    return LevelEditorFilesManager::Instance()->FullPathForLevel(path, true);
}

/// Counts the objects that start in each frame.
class StartWatcher : public Component
{
public:
    Ref<Object> Root;
    std::vector<int> ActiveByFrame;
    std::string First;

    void OnFrame() override
    {
        const auto active = Root->AllBelow<ObjectPlacedInLevel>();
        if (!active.empty() && (ActiveByFrame.empty() || ActiveByFrame.back() != std::ssize(active)))
            ActiveByFrame.push_back(static_cast<int>(active.size()));
        if (First.empty())
            for (const ObjectPlacedInLevel* placed : active)
                First += placed->Name() + " ";
    }
};
} // namespace

TEST_F(LevelDocumentTest, LoadedAndSavedAgainItIsTheSameTree)
{
    const auto level =
        Bake("title \"Über \\ 竞技场\"\ndifficulties Silver Gold\narena hidden\n"
             "Section as back EnabledOnLevelStart=no\n"
             " Probe at 1.1 2.2 3.3 turn 10 20 30 scale 1 2 3 Speed=0.1 Count=3 IsOn=yes Text=a Tint=#12345678\n"
             "Block size 3 4 5 at 0 0 9 ring 3 Skin=2\nLevelLightSettings\nSpotLight");
    level->WorkshopUploadID = 0xFFFFFFFFFFFFFFFEu;
    const std::string text = level->ToJson();
    Root = Game.World.Create("LevelRoot");
    LevelEditorDataManager::DeserializeInto(Root, level).Advance();
    DispatchEvent(GlobalEvents::LevelSpawned);
    Game.Frames(3);
    EXPECT_FALSE(Root->ChildNamed("Probe")->IsActive()) << "what is hidden is saved too";
    const auto again = LevelEditorLevelData::FromJson(text);
    again->RootLevelObject.emplace().SerializeFrom(*Root);
    EXPECT_TRUE(ParseJson(again->ToJson()).Same(ParseJson(text)));
}

TEST_F(LevelDocumentTest, WhiteSpaceDoesNotMatterAndAMissingEndDoes)
{
    const std::string text = Bake("Marker repeat 2\nBlock")->ToJson(), indented = WriteJson(ParseJson(text), true);
    const auto again = [](const std::string& formatted)
    {
        const auto level = LevelEditorLevelData::FromJson(formatted);
        return level ? level->ToJson() : "";
    };
    const std::string next = R"(},{"$type":"LevelEditorLevelObject)";
    ASSERT_NE(text.find(next), std::string::npos);
    for (const std::string& formatted :
         {indented, Replace(indented, "\n", "\r\n"), "\xEF\xBB\xBF" + indented, "\n" + text + "\n",
          Replace(text, next, "} ," + next.substr(2)), Replace(text, next, "},\n" + next.substr(2)),
          Replace(text, next, "}, /* }]\" */ // ,{\n" + next.substr(2)), Replace(text, "[{", "[\n{"),
          Replace(text, "}]", "} ]"), Replace(text, R"("Children":)", R"("Children" : )"),
          Replace(text, R"("RootLevelObject":)", R"("RootLevelObject": )")})
        EXPECT_EQ(again(formatted), text) << formatted;
    const std::string small = WriteJson(ParseJson(Bake("Marker")->ToJson()), true);
    for (size_t length = 0; length < small.size(); ++length)
        ASSERT_EQ(again(small.substr(0, length)), "") << length;
    for (const char* wrong : {"},,", "}", "},]"})
        EXPECT_EQ(again(Replace(text, next, wrong + next.substr(2))), "") << wrong;

    const size_t at = indented.rfind("\"UniqueIndex\"");
    try
    {
        LevelReader reader(std::string_view(indented).substr(0, at), "Torn.json");
        while (!reader.IsDone())
            reader.Advance();
        ADD_FAILURE() << "it has no end";
    }
    catch (const DataError& error)
    {
        EXPECT_EQ(error.Line, 1 + std::ranges::count(indented.substr(0, at), '\n')) << error.what();
    }
}

TEST_F(LevelDocumentTest, IsWrittenInTheStoredForm)
{
    const auto level = Bake("Marker");
    level->RootLevelObject->Children[0].CustomInspectorStringValues->at(0)->Value.reset();
    const std::string text = LevelEditorLevelData::FromJson(level->ToJson())->ToJson();
    for (
        const char* piece :
        {R"({"$type":"LevelEditorLevelData, Tarnwick","RootLevelObject":{"$type":"LevelEditorLevelObject, Tarnwick","Name":"LevelRoot","UniqueIndex":0,"LevelObjectEntry":null,)",
         R"("CustomInspectorColorValues":null,"Children":{"$type":)",
         R"("DisplayName":"A Mark","PathUnderResources":"LevelObjects/Tests/Marker","PreviewPathUnderResources":"LevelObjects/Tests/Marker.png"})",
         R"({"$type":"CustomInspectorStringValue, Tarnwick","Value":null,"ClassName":"LevelProbe","FieldName":"Text","IsHiddenField":false,"IsHiddenFromNonDevEditor":false,"ChangesFieldVisibility":false})",
         R"("Value":{"a":1.0,"r":1.0,"g":1.0,"b":1.0})", R"("SavedVersionNumber":0,"BeatenVersionNumber":-1})",
         R"([[LevelSection, Tarnwick]], Selvane","$values":[]},"WorkshopUploadID":0,)", R"("LevelType":0})"})
        EXPECT_NE(text.find(piece), std::string::npos) << piece;
}

TEST_F(LevelDocumentTest, WhatNoLevelHoldsIsRefused)
{
    const std::string text = Bake("Probe at 7 0 0 Speed=77")->ToJson();
    std::string crowd = "{}";
    for (size_t i = 0; i < LevelEditorLevelData::MostObjects; ++i)
        crowd += ",{}";
    std::string army = "{}";
    for (size_t i = 0; i <= LevelEditorLevelData::MostEnemies; ++i)
        army += R"(,{"LevelObjectEntry":{"PathUnderResources":"LevelObjects/EnemySpawns/Hammers/Hammer1"}})";
    std::string lamps = "{}";
    for (size_t i = 0; i <= LevelEditorLevelData::MostBesideScenery; ++i)
        lamps += R"(,{"LevelObjectEntry":{"PathUnderResources":"LevelObjects/Lights/Lamp"}})";
    EXPECT_TRUE(LevelEditorLevelData::FromJson(R"({"RootLevelObject":{"Children":[)" +
                                               Replace(lamps, "Lights/Lamp", "Blocks/Block") + "]}}"));
    std::string deep = "{}";
    for (int i = 0; i < 100; ++i)
        deep = R"({"Children":[)" + deep + "]}";
    for (const std::string& bad :
         {Replace(text, "LevelObjectEntry, T", "GameData, T"),
          Replace(text, "LevelEditorLevelData, T", "SettingsManager, T"), Replace(text, "77.0", R"("NaN")"),
          Replace(text, "[7.0", R"(["Infinity")"), Replace(text, "[7.0", "[1e30"),
          Replace(text, R"("UniqueIndex":1)", R"("UniqueIndex":2147483647)"), text.substr(0, text.size() / 2),
          R"({"RootLevelObject":{"Children":[)" + crowd + "]}}", R"({"RootLevelObject":)" + deep + "}",
          R"({"RootLevelObject":{"Children":[)" + army + "]}}", R"({"RootLevelObject":{"Children":[)" + lamps + "]}}",
          std::string("null")})
        EXPECT_FALSE(LevelEditorLevelData::FromJson(bad)) << bad.substr(0, 200);
}

TEST_F(LevelDocumentTest, OnlyTemplatesOfTheLibraryArePlaced)
{
    LevelObjectsLibraryManager::Instance()->RenamedLibraryPaths = {{"Old/", "Tests/"}};
    const auto level = Bake("Probe repeat 6");
    auto& nodes = level->RootLevelObject->Children;
    nodes[0].LevelObjectEntry->PathUnderResources = "flow/Managers";
    nodes[1].LevelObjectEntry->PathUnderResources = "LevelObjects/../flow/Managers";
    nodes[2].LevelObjectEntry->PathUnderResources = "modded/Lasers/Beam";
    nodes[3].LevelObjectEntry = nullptr;
    nodes[4].LevelObjectEntry->PathUnderResources = "LevelObjects/Old/Marker";
    Root = Game.World.Create("LevelRoot");
    LevelEditorDataManager::DeserializeInto(Root, level).Advance();
    EXPECT_EQ(Root->ChildCount(), 2);
    EXPECT_EQ(
        std::exchange(Game.Errors, {}),
        (Texts{
            "PlaceObjectInLevelRoot, Can't find asset: flow/Managers",
            "PlaceObjectInLevelRoot, Can't find asset: LevelObjects/../flow/Managers",
            "Looks like this level requires a mod called Lasersask in the community of the game how you fix this :)"}));
}

TEST_F(LevelDocumentTest, ObjectsAreFoundByRootAndIndexAndTheFirstWins)
{
    const auto level = Bake("Probe as a\nProbe as b\nProbe as c");
    auto& nodes = level->RootLevelObject->Children;
    nodes[0].UniqueIndex = nodes[1].UniqueIndex = 5, nodes[2].UniqueIndex = 0;
    Object& other = Game.World.Create("Other");
    Root = Game.World.Create("LevelRoot");
    for (Object* root : {&other, Root.Get()})
        LevelEditorDataManager::DeserializeInto(root, level).Advance();
    EXPECT_EQ(Placement().GetObjectWithID(5, Root), &The("a"));
    EXPECT_EQ(Placement().GetObjectWithID(7, Root), &The("c"));
    EXPECT_EQ(Placement().GetObjectWithID(7, &other), nullptr);
    The("a").Self().DestroyNow();
    EXPECT_EQ(Placement().GetObjectWithID(5, Root), &The("b"));
    The("b").ForceNewUniqueIndex();
    EXPECT_EQ(Placement().GetObjectWithID(8, Root), &The("b"));
}

TEST_F(LevelDocumentTest, OverSeveralFramesObjectsStartByTensWithSectionsAndZonesFirst)
{
    const auto level = Bake("Probe repeat 23 Speed=4\nAITriggerArea\nSection as s");
    Root = Game.World.Create("LevelRoot");
    StartWatcher& watcher = Game.AddManager<StartWatcher>();
    watcher.Root = Root;
    const Running loading = watcher.Start(LevelEditorDataManager::DeserializeInto(Root, level, true));
    ASSERT_TRUE(Game.RunUntil([&] { return !loading.IsRunning(); }));
    Game.Frames();
    EXPECT_TRUE(watcher.First.ends_with("AITriggerArea s ")) << watcher.First;
    EXPECT_EQ(watcher.ActiveByFrame, (std::vector{10, 20, 25}));
    EXPECT_EQ(Root->Child(22).Find<LevelProbe>()->SpeedAtStart, 4);

    const Running cutShort = watcher.Start(LevelEditorDataManager::DeserializeInto(Root, level, true));
    Root->DestroyChildren();
    EXPECT_TRUE(Game.RunUntil([&] { return !cutShort.IsRunning(); }));
}

TEST_F(LevelDocumentTest, ANewLevelIsWrittenSoonAndAnUnchangedOneNever)
{
    Edit("Probe as it");
    Hear({GlobalEvents::LevelEditorLevelSaved, GlobalEvents::LevelEditorFileTreeChanged});
    const std::string spaced = WriteJson(ParseJson(Files::ReadText(levelFile("Edited"))), true);
    Files::WriteText(levelFile("Edited"), spaced);
    Levels().SaveLevel();
    EXPECT_EQ(Files::ReadText(levelFile("Edited")), spaced);
    The("it").SetCustomInspectorIntValue("LevelProbe", "Count", 9);
    Levels().CreateAndLoadNewLevel();
    EXPECT_EQ(Files::ReadText(levelFile("Edited") + ".bak"), spaced);
    EXPECT_EQ(Levels().LoadLevelData("Edited")->RootLevelObject->Children[0].CustomInspectorIntValues->at(0)->Value, 9);

    Heard.clear();
    Game.Frames(2);
    EXPECT_EQ(Heard, (Texts{"LevelEditorFileSaved", "LevelEditorFileTreeChanged"}));
    const auto fresh = Levels().LoadLevelData("New Level");
    EXPECT_TRUE(fresh->RootLevelObject->Children.empty());
    ASSERT_EQ(fresh->DifficultyConfigurations.size(), 1u);
    EXPECT_FALSE(fresh->DifficultyConfigurations[0].IsBeaten());
    for (const char* path : {"Missing", "../LevelEditorData/LevelEditorData"})
        EXPECT_THROW(Levels().LoadLevelData(path), std::runtime_error);
}

TEST_F(LevelDocumentTest, AnOpenLevelHasNoSecondCopyOfItsValues)
{
    Edit("Probe as it");
    The("it").SetCustomInspectorIntValue("LevelProbe", "Count", 9);
    EXPECT_EQ(Levels().GetCurrentLevelData()->RootLevelObject->Children.at(0).CustomInspectorIntValues->at(0)->Value,
              9);
}

TEST_F(LevelDocumentTest, AnUnreadableFileIsKeptAndNeverBecomesTheBackup)
{
    Edit("Probe");
    Levels().SaveCurrentLevelWithoutBumpingVersion();
    const std::string file = levelFile("Edited"), good = Files::ReadText(file + ".bak");
    Files::WriteText(file, "{ torn");
    Levels().SaveLevel();
    EXPECT_EQ(Files::ReadText(file + ".bak"), good);
    EXPECT_EQ(Files::ReadText(file + ".unreadable"), "{ torn");

    Files::WriteText(file, "{ torn again");
    Files::Delete(file + ".bak");
    Levels().LoadOrCreateAndLoadLevel("Edited");
    Game.Frames(2);
    EXPECT_EQ(Files::ReadText(file + ".unreadable2"), "{ torn again");
    EXPECT_TRUE(Levels().LoadLevelData("Edited")->RootLevelObject->Children.empty());

    const auto level = Bake("Probe");
    Levels().SaveLevelData("Odd", *level);
    level->RootLevelObject->Children[0].UniqueIndex = INT_MAX;
    Levels().SaveLevelData("Odd", *level);
    Levels().LoadOrCreateAndLoadLevel("Odd");
    Levels().SaveLevel();
    EXPECT_TRUE(Files::FileExists(levelFile("Odd") + ".unreadable")) << "although this game has written it";
}

TEST_F(LevelDocumentTest, WhatTheEditorSavesCanBeOpenedAgain)
{
    Edit("Probe as far");
    The("far").Self().SetPosition({3, 0, 4e6f});
    const auto addDoor = [] { return Placement().CreateObjectFromTemplatePath("LevelObjects/Moving/SlidingDoor"); };
    for (size_t i = 1; i < LevelEditorLevelData::MostMoving; ++i)
        addDoor();
    Placement().Select(*Placement().GetAllObjectsInLevel().back());
    Placement().DuplicateCurrentSelection();
    Placement().DuplicateCurrentSelection();
    EXPECT_FALSE(addDoor());
    Placement().GetAllObjectsInLevel().back()->Self().DestroyNow();
    EXPECT_TRUE(addDoor());
    Levels().SaveLevel();
    const auto saved = LevelEditorLevelData::FromJson(Files::ReadText(levelFile("Edited")));
    ASSERT_TRUE(saved);
    EXPECT_EQ(saved->RootLevelObject->Children.size(), 1 + LevelEditorLevelData::MostMoving);
    EXPECT_EQ(saved->RootLevelObject->Children[0].Transform.Position,
              (std::array{3.0f, 0.0f, LevelEditorTransform::Farthest}));
}

TEST_F(LevelDocumentTest, AForgedIndexSpoilsNoLevel)
{
    const auto forged = Bake("Probe as highest\nProbe as high");
    forged->RootLevelObject->Children[0].UniqueIndex = 1'000'000'000;
    forged->RootLevelObject->Children[1].UniqueIndex = 500'000'000;
    Edit("Probe");
    Levels().SaveLevelData("Forged", *forged);
    Levels().LoadOrCreateAndLoadLevel("Forged");
    Placement().Select(The("high"));
    Placement().CopyCurrentSelection();
    for (const char* level : {"Forged", "Edited"})
    {
        Levels().LoadOrCreateAndLoadLevel(level);
        Placement().PasteCurrentSelection();
        Placement().PasteCurrentSelection();
        Levels().SaveLevel();
        EXPECT_TRUE(LevelEditorLevelData::FromJson(Files::ReadText(levelFile(level)))) << level;
    }
    EXPECT_EQ(Placement().GetAllObjectsInLevel().back()->UniqueIndex, 3);
}

TEST_F(LevelDocumentTest, AStoredRotationOnlyTurns)
{
    Edit("Probe as here");
    Levels().SaveLevel();
    auto saved = LevelEditorLevelData::FromJson(Files::ReadText(levelFile("Edited")));
    ASSERT_TRUE(saved);
    const struct
    {
        std::array<float, 4> Stored, Read;
    } cases[] = {{{0, 6, 0, 8}, {0, 0.6f, 0, 0.8f}}, {{0, 0, 0, 0}, {0, 0, 0, 1}}, {{0, 1, 0, 0}, {0, 1, 0, 0}}};
    for (const auto& one : cases)
    {
        saved->RootLevelObject->Children[0].Transform.Rotation = one.Stored;
        const auto read = LevelEditorLevelData::FromJson(saved->ToJson());
        ASSERT_TRUE(read);
        for (size_t i = 0; i < 4; ++i)
            EXPECT_NEAR(read->RootLevelObject->Children[0].Transform.Rotation[i], one.Read[i], 1e-6f);
    }
}

TEST_F(LevelDocumentTest, AnExportedLevelHasAFolderOfItsOwnInTheCache)
{
    const char* usual = std::getenv("XDG_CACHE_HOME");
    const std::string before = usual ? usual : "";
    setenv("XDG_CACHE_HOME", Game.Settings.Saves.c_str(), 1);
    const auto level = Bake("Probe");
    const std::string folder = Levels().CreateExportedLevelFolder(*level),
                      next = Levels().CreateExportedLevelFolder(*level);
    usual ? setenv("XDG_CACHE_HOME", before.c_str(), 1) : unsetenv("XDG_CACHE_HOME");
    EXPECT_TRUE(folder.starts_with(Game.Settings.Saves + "/tarnwick/ExportedLevel-")) << folder;
    EXPECT_NE(folder, next);
    EXPECT_EQ(LevelManager::Instance()->LoadLevelEditorLevelData(folder + "LevelData.json")->ToJson(), level->ToJson());
}

TEST_F(LevelDocumentTest, TheEditorsRecordMovesIntoItsFolder)
{
    DataRepository& store = *DataRepository::Instance();
    store.Save(LevelEditorConfigData{.ToggledOpenFolderPaths = {"Mine"}}, "LevelEditorData");
    Levels().Initialize();
    EXPECT_TRUE(Levels().IsFolderPathToggledOpen("Mine"));
    EXPECT_FALSE(store.FileExists("LevelEditorData"));
}

TEST(LevelDocumentInTheGame, ThePlayerIsToldWhereAnUnreadableLevelIsKept)
{
    Gameplay game;
    LevelEditorObjectPlacementManager::Instance()->Initialize();
    Files::WriteText(levelFile("Torn"), "{ torn");
    Files::WriteText(levelFile("Torn") + ".bak", "{ older");
    LevelEditorDataManager::Instance()->LoadOrCreateAndLoadLevel("Torn");
    game.Frames(2);
    const MessageMenu& message = *GameUIRoot::Instance()->MessageMenu;
    EXPECT_TRUE(message.Self().IsActive());
    EXPECT_NE(message.DescriptionField().Text.find("Torn.json.unreadable"), std::string::npos);
    EXPECT_EQ(Files::ReadText(levelFile("Torn") + ".bak.unreadable"), "{ older");
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST(LevelDocumentInTheGame, ThePlayerIsToldThatAnOlderVersionOpens)
{
    Gameplay game;
    LevelEditorObjectPlacementManager::Instance()->Initialize();
    LevelEditorDataManager& levels = *LevelEditorDataManager::Instance();
    levels.SaveLevelData("Torn", LevelEditorLevelData{.Title = "Before"});
    levels.SaveLevelData("Torn", LevelEditorLevelData{.Title = "After"});
    game.Frames(2);
    const std::string text = Files::ReadText(levelFile("Torn")), torn = text.substr(0, text.size() / 2);
    Files::WriteText(levelFile("Torn"), torn);
    levels.LoadOrCreateAndLoadLevel("Torn");
    game.Frames(2);
    const MessageMenu& message = *GameUIRoot::Instance()->MessageMenu;
    EXPECT_TRUE(message.IsOpen());
    EXPECT_EQ(message.DescriptionField().Text,
              "The file of \"Torn\" is damaged, so its previous version is used. The damaged file is kept.");
    EXPECT_EQ(levels.GetCurrentLevelData()->Title, "Before");
    EXPECT_EQ(Files::ReadText(levelFile("Torn")), torn);
    levels.SaveLevel();
    game.Frames(2);
    EXPECT_EQ(Files::ReadText(levelFile("Torn") + ".unreadable"), torn);
    EXPECT_EQ(levels.LoadLevelData("Torn")->Title, "Before");
}

TEST_F(LevelDocumentTest, TheEditedLevelFollowsItsFile)
{
    Edit("Probe");
    Levels().SaveLevelData("a/x/a/One", *Bake("Marker"));
    Levels().LoadOrCreateAndLoadLevel("a/x/a/One");
    const std::string folder = LevelEditorFilesManager::Instance()->FullPathForLevel("", false);
    Levels().OnFolderMoved("a/x/a/O", "b");
    EXPECT_EQ(Levels().GetCurrentlyEditedLevelPath(), "a/x/a/One");
    Files::Move(folder + "a", folder + "b");
    Levels().OnFolderMoved("a", "b/");
    EXPECT_EQ(Levels().GetCurrentlyEditedLevelPath(), "b/x/a/One");
    EXPECT_TRUE(Root->ChildNamed("Marker"));

    Files::Delete(folder + "b");
    DispatchEvent(GlobalEvents::LevelEditorFileTreeChanged);
    EXPECT_TRUE(Root->ChildCount() == 1 && Root->ChildNamed("Probe"));
    LevelEditorConfigData remembered;
    ASSERT_TRUE(LevelEditorDataManager::TryLoadAndMigrateLevelEditorData("LevelEditorData", remembered));
    EXPECT_EQ(remembered.LastEditedLevelPathUnderLevelsFolder, "Edited");
}

} // namespace tarnwick
