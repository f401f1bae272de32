#pragma once
#include "core/foundation/GlobalEventManager.h"
#include "core/util/CacheManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/screen/DeleteConfirmationDialog.h"
#include "engine/base/Files.h"
#include "flow/LevelManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "tests/support/game/GameApp.h"
#include "tools/levels/Bake.h"
#include <gtest/gtest.h>

namespace tarnwick
{

/// The base class of LevelProbe.
class LevelProbeBase : public Component
{
public:
    float Speed = 1;

    static void Describe(TypeOf<LevelProbeBase>& type)
    {
        type.Field("Speed", &LevelProbeBase::Speed).IncludeInLevelEditor({.MinValue = 0, .CanBeAnimated = true});
    }
};

/// Has a value of every kind; see tests/data/LevelObjects/Tests.
class LevelProbe : public LevelProbeBase
{
public:
    int Count = 1;
    bool IsOn = false;
    std::string Text;
    Colour Tint = Colour::White();
    int Calls = 0;
    /// The value of Speed when it started.
    float SpeedAtStart = -1;

    static void Describe(TypeOf<LevelProbe>& type)
    {
        type.Base<LevelProbeBase>();
        type.Field("Count", &LevelProbe::Count).IncludeInLevelEditor({.MinValue = 0.5f, .MaxValue = 99.5f});
        type.Field("IsOn", &LevelProbe::IsOn).IncludeInLevelEditor({.IsHiddenField = true, .CanBeAnimated = true});
        type.Field("Text", &LevelProbe::Text).IncludeInLevelEditor();
        type.Field("Tint", &LevelProbe::Tint).IncludeInLevelEditor();
        type.Field("Calls", &LevelProbe::Calls);
        type.Method("Play", &LevelProbe::Call).CallFromAnimation();
        type.Method("Preview", &LevelProbe::Call).CallFromAnimation({.AllowCallingInLevelEditor = true});
        type.Method("Press", &LevelProbe::Call).IncludeInLevelEditor();
    }
    void Call() { ++Calls; }
    void OnStarted() override { SpeedAtStart = Speed; }
};

/// The game's managers, and levels whose recipes are written in the tests.
class PlacedObjectsTest : public testing::Test
{
protected:
    using Texts = std::vector<std::string>;

    PlacedObjectsTest() { Game.Types.Add<LevelProbe>(); }
    ~PlacedObjectsTest() override { EXPECT_EQ(Game.Errors, Texts()); }

    std::shared_ptr<LevelEditorLevelData> Bake(std::string_view recipe)
    {
        const RecipeLibrary library(
            Texts{"Tests", "Special", "Lights", "Blocks", "Triggers", "Cutscenes", "StoryMode", "Props/Cargo"});
        return LevelEditorLevelData::FromJson(BakeLevel(recipe, "Test", library).ToJson());
    }
    /// Spawns the level as the game does, and runs until everything has started.
    Object& Play(std::string_view recipe)
    {
        Root = Game.World.Create("LevelRoot");
        LevelEditorDataManager::DeserializeInto(Root, Bake(recipe)).Advance();
        DispatchEvent(GlobalEvents::LevelSpawned);
        Game.Frames(3);
        return *Root;
    }
    /// Makes the recipes the built-in levels "0", "1" and so on of the story and of last bot standing, and spawns the
    /// first.
    void Spawn(GameMode mode, const Texts& recipes)
    {
        std::string list = "A header\n";
        for (size_t i = 0; i < recipes.size(); ++i)
        {
            const std::string name = std::to_string(i);
            Files::WriteText(Game.Settings.Saves + "/Data/LevelEditorLevels/" + name + ".json",
                             Bake(recipes[i])->ToJson());
            list += name + "\tBronze\t" + name + "\t\t\t\tLevelEditor\t\t0\n";
        }
        Files::WriteText(Game.Settings.Saves + "/List.txt", list);
        Game.Resources.Folders.push_back(Game.Settings.Saves);
        if (!LevelSpecificWorldRoot::Root())
        {
            Game.World.Create("World").Add<LevelSpecificWorldRoot>();
            Game.AddManager<CacheManager>();
        }
        LevelManager& levels = *LevelManager::Instance();
        levels.PathUnderAssets = levels.BattleRoyalePathUnderAssets = "List";
        levels.Initialize();
        Game.SetMode(mode);
        levels.CleanUpLevelThisFrame();
        Game.Frames();
        Game.Routines.Start(levels.SpawnCurrentLevel(false, "0"));
        Game.Frames(3);
        Root = levels.GetCurrentLevelTransform();
    }
    /// Opens the level as the editor does, from the file "Edited".
    void Edit(std::string_view recipe)
    {
        Game.SetMode(GameMode::LevelEditor);
        Placement().Initialize();
        Levels().Initialize();
        Levels().SaveLevelData("Edited", *Bake(recipe));
        Levels().LoadOrCreateAndLoadLevel("Edited");
        Root = Placement().GetLevelRoot();
        Game.Frames(3);
    }
    /// Finds an object by its name in the recipe.
    template <class T = ObjectPlacedInLevel>
    T& The(std::string_view name)
    {
        return *Root->ChildNamed(name)->Find<T>();
    }
    /// Adds this part of the editor's screen, which is missing otherwise.
    DeleteConfirmationDialog& AddDeleteDialog()
    {
        Object& dialog = Game.World.Instantiate(*Game.Resources.Template("panels/editor/Delete"));
        Game.AddManager<LevelEditorUI>().DeleteConfirmationDialog = dialog.Find<DeleteConfirmationDialog>();
        return *dialog.Find<DeleteConfirmationDialog>();
    }
    /// Returns the list of these events, which grows as they occur from now on.
    const Texts& Hear(std::initializer_list<Event<>> events)
    {
        for (Event<> event : events)
            GlobalEventManager::Instance()->AddEventListener(
                event, Callback<>([this, event] { Heard.emplace_back(event.Name); }));
        return Heard;
    }
    static LevelEditorObjectPlacementManager& Placement() { return *LevelEditorObjectPlacementManager::Instance(); }
    static LevelEditorDataManager& Levels() { return *LevelEditorDataManager::Instance(); }

    Texts Heard;
    GameApp Game;
    Ref<Object> Root;
};

inline testing::AssertionResult IsAbout(const Vector3& is, const Vector3& wanted)
{
    if (Distance(is, wanted) < 0.02f)
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << "it is " << is.X << " " << is.Y << " " << is.Z;
}

} // namespace tarnwick
