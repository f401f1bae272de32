#include "ai/LevelEnemySpawner.h"
#include "editor/LevelEditorFilesManager.h"
#include "engine/base/Text.h"
#include "engine/session/Session.h"
#include "level/movers/MoveGroup.h"
#include "level/movers/MoveGroupMember.h"
#include "level/sections/LevelSection.h"
#include "level/sections/LevelSectionManager.h"
#include "level/sections/SectionMember.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "level/triggers/ConditionZones.h"
#include "level/triggers/LogicZones.h"
#include "tests/level/PlacedObjectsTest.h"

namespace tarnwick
{

namespace
{
/// The editor, with another level in which the same ids belong to other objects.
struct CopiesTest : PlacedObjectsTest
{
    /// A lever opens the gate and the hatch.
    const std::string Gate =
        "AnimatedTrigger as lever\nProbe as gate\nProbe as hatch at 9 0\nanimate as opening on lever\n"
        " 0 gate move 0 5 0 in 0.1\n 0 hatch move 0 7 0 in 0.1\n";

    void Begin(const std::string& recipe)
    {
        Edit(recipe);
        Levels().SaveLevelData("Other", *Bake("Probe as a\nProbe as b\nProbe as c\nProbe as d\nProbe as e"));
    }
    void Open(const std::string& level)
    {
        Levels().SaveLevel();
        Levels().LoadOrCreateAndLoadLevel(level);
        Game.Frames(3);
    }
    void Copy(std::initializer_list<const char*> names)
    {
        Placement().DeselectEverything();
        for (const char* name : names)
            Placement().Select(The(name), false);
        Placement().CopyCurrentSelection();
    }
    void Paste()
    {
        Placement().PasteCurrentSelection();
        Game.Frames(3);
    }
    /// In the order in which they were placed.
    template <class T>
    std::vector<T*> All()
    {
        return Root->AllBelow<T>(Look::Everywhere);
    }
    /// Saves the level, plays it, pulls one of its levers, and returns how far each probe has risen.
    std::vector<int> Pull(size_t lever)
    {
        Levels().SaveLevel();
        const auto level = Levels().LoadLevelData(Levels().GetCurrentlyEditedLevelPath());
        Game.SetMode(GameMode::Endless);
        if (!TheSession().IsServer())
            TheSession().StartSinglePlayer();
        Object& root = Game.World.Create("Played");
        LevelEditorDataManager::DeserializeInto(root, level).Advance();
        Game.Frames(3);
        root.AllBelow<AnimatedTrigger>().at(lever)->ActivateTheTrigger();
        Game.RunFor(0.5);
        std::vector<int> heights;
        for (const LevelProbe* probe : root.AllBelow<LevelProbe>())
            heights.push_back(RoundToInt(probe->Position().Y));
        root.DestroyNow();
        Game.SetMode(GameMode::LevelEditor);
        return heights;
    }
};
} // namespace

TEST_F(CopiesTest, AGateItsAnimationAndItsZoneWorkTogetherWhereverTheyAreCopied)
{
    Begin(Gate);
    Copy({"lever", "gate", "opening"});
    Paste();
    Paste();
    EXPECT_EQ(Pull(0), (std::vector{5, 7, 0, 0}));
    EXPECT_EQ(Pull(1), (std::vector{0, 7, 5, 0})) << "what was not copied is shared";
    EXPECT_EQ(Pull(2), (std::vector{0, 7, 0, 5}));
    Open("Other");
    Paste();
    EXPECT_EQ(Pull(0), (std::vector{0, 0, 0, 0, 0, 5}));
}

TEST_F(CopiesTest, ACopiedAnimationMovesTheOldObjectsInTheirOwnLevelOnly)
{
    Begin(Gate);
    Copy({"opening"});
    const auto moved = [&]
    {
        Paste();
        Texts names;
        for (const ObjectPlacedInLevel* placed : All<LevelEditorAnimation>().back()->GetAllObjectsReferencedByTracks())
            names.push_back(placed->Name());
        return names;
    };
    Open("Other");
    EXPECT_EQ(moved(), Texts());
    Open("Edited");
    EXPECT_EQ(moved(), (Texts{"gate", "hatch"}));
    LevelEditorFilesManager& files = *LevelEditorFilesManager::Instance();
    files.CreateNewFolder();
    files.MoveIntoDirectory({{"Edited"}}, {files.DefaultFolderBasePath, true});
    EXPECT_EQ(moved(), (Texts{"gate", "hatch"})) << "it is the same level in another folder";

    Open("Other");
    files.DeleteAll({{files.DefaultFolderBasePath, true}});
    Levels().SaveLevelData(files.DefaultFolderBasePath + "/Edited", *Levels().LoadLevelData("Other"));
    Open(files.DefaultFolderBasePath + "/Edited");
    EXPECT_EQ(moved(), Texts()) << "only the name is the same";
}

TEST_F(CopiesTest, ACopiedAnimationMovesNoNewObjectInPlaceOfADeletedOne)
{
    Begin("AnimatedTrigger as lever\nanimate as opening on lever\n 0 gate move 0 5 0 in 0.1\nProbe as gate");
    Copy({"opening"});
    The("gate").Self().DestroyNow();
    Open("Other");
    Open("Edited");
    Placement().CreateObjectFromTemplatePath("LevelObjects/Lights/Lamp");
    Paste();
    EXPECT_EQ(All<LevelEditorAnimation>().back()->GetTracks().size(), 0u);
}

TEST_F(CopiesTest, InAnotherLevelCopiedKeyframesOnlyGoToASelectedObject)
{
    Begin(Gate);
    Levels().SaveLevelData("Other", *Bake("Probe as a\nProbe as b\nProbe as c\nanimate"));
    LevelEditorAnimationManager& timeline = *LevelEditorAnimationManager::Instance();
    timeline.SelectFirstAnimation();
    timeline.GetSelectedAnimation()->GetTracks()[0]->SetSelectedOnKeyframesBetween(0, 9, true);
    timeline.CopySelectedKeyframes();
    const auto tracksAfterPasting = [&]
    {
        timeline.SelectFirstAnimation();
        timeline.PasteKeyframes();
        return timeline.GetSelectedAnimation()->GetTracks().size();
    };
    Open("Other");
    EXPECT_EQ(tracksAfterPasting(), 0u);
    Placement().Select(The("b")); // has the same index as the gate
    Game.Hold(Key::LeftAlt), Game.Frames();
    EXPECT_EQ(tracksAfterPasting(), 1u);
    Game.Release(Key::LeftAlt), Game.Frames();
    Open("Edited");
    timeline.SelectFirstAnimation();
    timeline.SetCurrentFrameForSelectedAnimation(20);
    tracksAfterPasting();
    EXPECT_GT(timeline.GetSelectedAnimation()->GetMaxFrame(), 20);
}

TEST_F(CopiesTest, AGateThatTheTimelineShowsOpenIsClosedWhenItIsCopiedWithItsAnimation)
{
    Begin(Gate + " 0 gate Speed=4\n");
    LevelEditorAnimationManager& timeline = *LevelEditorAnimationManager::Instance();
    timeline.Initialize();
    timeline.SelectFirstAnimation();
    timeline.SetCurrentFrameForSelectedAnimation(3);
    Levels().SaveLevel();
    const auto gates = [&]
    {
        Texts all;
        for (const ObjectPlacedInLevel* placed : All<ObjectPlacedInLevel>())
            if (placed->Name() == "gate")
                all.push_back(ToText(placed->Position().Y) + " " + ToText(placed->Find<LevelProbe>()->Speed));
        return all;
    };
    Copy({"gate", "opening"});
    EXPECT_FALSE(Levels().CurrentLevelNeedsSaving());
    EXPECT_EQ(gates(), (Texts{"5 4"})) << "the timeline still shows it";
    Placement().DuplicateCurrentSelection();
    Paste();
    Copy({"gate"});
    Paste();
    EXPECT_EQ(gates(), (Texts{"5 4", "0 1", "0 1", "5 4"})) << "by itself, it is copied as it is shown";
}

TEST_F(CopiesTest, TheClipboardKeepsTheValuesOfItsMoment)
{
    Begin("Probe as it Count=7");
    Copy({"it"});
    The("it").SetCustomInspectorIntValue("LevelProbe", "Count", 9);
    Placement().DuplicateCurrentSelection();
    Paste();
    const auto countOf = [&](size_t copy) { return All<ObjectPlacedInLevel>().at(copy)->Find<LevelProbe>()->Count; };
    EXPECT_EQ(std::tuple(countOf(0), countOf(1), countOf(2)), std::tuple(9, 9, 7));
}

TEST_F(CopiesTest, EachKindOfConnectionLeadsToTheCopiesOrStays)
{
    Begin("AnimatedTrigger as a\nAnimatedTrigger as b\nAnd as both on a,b\nSection as act on both\n Block as plank\n"
          "Section as rest");
    ObjectPlacedInLevel& raft = *Placement().CreateObjectFromTemplatePath("LevelObjects/Moving/MoveGroup");
    raft.Self().Name = "raft";
    Game.Frames(2);
    The("plank").SetCustomInspectorStringValue("MoveGroupMember", "MoveGroup", raft.Find<MoveGroup>()->GroupID);
    Copy({"a", "both", "act", "plank", "raft"});
    Paste();
    Paste();
    const std::string b = All<AnimatedTrigger>().at(1)->ZoneID;
    std::set<std::string> ids;
    for (const size_t copy : {0, 1, 2})
    {
        const std::string a = All<AnimatedTrigger>().at(copy == 0 ? 0 : copy + 1)->ZoneID;
        const AndTrigger& both = *All<AndTrigger>().at(copy);
        const LevelSection& act = *All<LevelSection>().at(copy == 0 ? 0 : copy + 1);
        const MoveGroup& group = *All<MoveGroup>().at(copy);
        const MoveGroupMember& plank = *All<MoveGroupMember>().at(copy);
        EXPECT_EQ(both.InputTriggers, a + "," + b) << copy;
        EXPECT_EQ(act.EnableOnTriggers, both.ZoneID) << copy;
        EXPECT_EQ(plank.Find<SectionMember>()->Sections, act.SectionGuid) << copy;
        EXPECT_EQ(plank.MoveGroup, group.GroupID) << copy;
        ids.insert({a, both.ZoneID, act.SectionGuid, group.GroupID});
    }
    EXPECT_EQ(ids.size(), 12u);

    // By itself, a copy stays in the section of its original, unless it would not be seen there.
    LevelSectionManager& sections = *LevelSectionManager::Instance();
    const auto sectionsOfCopy = [&]
    {
        Copy({"plank"});
        Paste();
        return All<SectionMember>().back()->Sections;
    };
    EXPECT_EQ(sectionsOfCopy(), The<LevelSection>("act").SectionGuid);
    sections.SetAllShowing(false);
    sections.SetShowing(The<LevelSection>("rest"), true);
    EXPECT_EQ(sectionsOfCopy(), The<LevelSection>("rest").SectionGuid);
    Open("Other");
    Paste();
    EXPECT_EQ(All<SectionMember>().back()->Sections, "");
}

} // namespace tarnwick
