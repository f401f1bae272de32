#include "editor/LevelEditorDraggingManager.h"
#include "editor/LevelEditorSelectionManager.h"
#include "tests/level/PlacedObjectsTest.h"

namespace tarnwick
{

namespace
{
struct FileSelectionTest : PlacedObjectsTest
{
    FileSelectionTest()
    {
        Edit("Probe as a");
        Files().Initialize();
    }
    static LevelEditorSelectionManager& Files() { return *LevelEditorSelectionManager::Instance(); }
    static std::string Selected()
    {
        std::string names;
        for (const LevelFileEntry& file : Files().GetSelectedFileItems())
            names += file.PathUnderLevelsFolder;
        return names;
    }
    std::string Press(const std::string& name, Key held = Key::None)
    {
        if (held != Key::None)
            Game.Hold(held);
        Game.HoldMouse(), Game.Frames();
        Files().SetFileItemPointerDown({name, false});
        Game.Frames();
        return Selected();
    }
    std::string LetGo(const std::string& name, Key held = Key::None)
    {
        Files().SetFileItemPointerUp({name, false});
        Game.ReleaseMouse();
        if (held != Key::None)
            Game.Release(held);
        Game.Frames(2);
        return Selected();
    }
    std::string Click(const std::string& name, Key held = Key::None)
    {
        Press(name, held);
        return LetGo(name, held);
    }
};
} // namespace

TEST_F(FileSelectionTest, ClicksChooseOneAndKeysChooseSeveral)
{
    EXPECT_EQ(Click("1"), "1");
    EXPECT_EQ(Click("2", Key::LeftShift), "12");
    EXPECT_EQ(Click("1", Key::LeftControl), "2");
    Click("3", Key::LeftShift);
    Placement().Select(The("a"));
    EXPECT_EQ(Selected(), "") << "placed objects are selected alone";
    Click("1"), Click("2", Key::LeftShift);
    EXPECT_EQ(Press("1"), "12") << "a drag would carry both";
    EXPECT_EQ(LetGo("1"), "1");
    EXPECT_FALSE(Placement().HasObjectsSelected());
    DispatchEvent(GlobalEvents::LevelEditorFileTreeChanged);
    EXPECT_EQ(Selected(), "");
}

TEST_F(FileSelectionTest, DragsBeginOnceThePointerHasMovedFarEnough)
{
    const LevelEditorDraggingManager& drags = *LevelEditorDraggingManager::Instance();
    Game.MoveMouse({100, 100}), Game.Frames();
    Click("1"), Click("2", Key::LeftShift);
    Hear({GlobalEvents::LevelEditorSceneDraggingStopped, GlobalEvents::LevelEditorLevelSaved});
    Press("2");
    Game.MoveMouse({100 + drags.MinMouseDistanceToStartDrag, 100}), Game.Frames(2);
    EXPECT_FALSE(drags.IsDragging());
    Game.MoveMouse({101 + drags.MinMouseDistanceToStartDrag, 100}), Game.Frames(2);
    EXPECT_TRUE(drags.IsDragging());
    EXPECT_EQ(LetGo("2"), "12");
    EXPECT_FALSE(drags.IsDragging());
    EXPECT_EQ(Heard, Texts({"LevelEditorFileSaved", "LevelEditorSceneDraggingStopped"}));
}

} // namespace tarnwick
