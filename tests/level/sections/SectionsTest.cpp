#include "core/input/InputManager.h"
#include "level/sections/LevelSection.h"
#include "level/sections/LevelSectionManager.h"
#include "level/sections/SectionMember.h"
#include "level/triggers/LevelEditorBaseTrigger.h"
#include "match/SingleplayerServerStarter.h"
#include "net/schema/LevelObjectEvents.h"
#include "tests/level/PlacedObjectsTest.h"

namespace tarnwick
{

namespace
{
struct SectionsTest : PlacedObjectsTest
{
    static LevelSectionManager& Sections() { return *LevelSectionManager::Instance(); }
    std::string ShownProbes()
    {
        std::string names;
        for (const LevelProbe* probe : Root->AllBelow<LevelProbe>())
            names += probe->Name() + " ";
        return names;
    }
};

constexpr const char* twoRooms = "Section as front\n Probe as a\nSection as back EnabledOnLevelStart=no\n Probe as b\n"
                                 "Probe as both in front,back\nMarker as always\n";
} // namespace

TEST_F(SectionsTest, ObjectsAreThereWhileOneOfTheirSectionsIs)
{
    Spawn(GameMode::Story, {std::string(twoRooms) +
                            "Section DisableOnStartIfOtherEnabled=@front HasDisableAnimation=yes\n Probe as rival"});
    EXPECT_EQ(ShownProbes(), "a both always ");
    Hear({GlobalEvents::SectionVisibilityChanged, GlobalEvents::SectionMadeVisible});
    The<LevelSection>("front").EnableFromAnimation();
    EXPECT_EQ(Heard.size(), 0u);
    The<LevelSection>("back").EnableFromAnimation();
    The<LevelSection>("front").DisableFromAnimation();
    EXPECT_EQ(ShownProbes(), "b both always ");
    EXPECT_EQ(Heard, (Texts{"SectionVisibilityChanged", "SectionMadeVisible", "SectionVisibilityChanged"}));
    EXPECT_EQ(Sections().GetLastSectionNameShown(), "back");
    EXPECT_EQ(Sections().GetVisibleObjects(), (std::vector{&The("b"), &The("both")}));
}

TEST_F(SectionsTest, SomeAreForOtherDifficultiesAndNeverShown)
{
    Spawn(GameMode::Story, {"difficulties Bronze Silver Gold\nSection for ..Silver\n Probe as easy\n"
                            "Section as more for Silver..\n Probe as hard\n"});
    EXPECT_EQ(ShownProbes(), "easy ");
    The<LevelSection>("more").EnableFromAnimation();
    EXPECT_EQ(ShownProbes(), "easy ");
}

TEST_F(SectionsTest, AStoryLevelWithoutTheArenaRestartsInTheSameRooms)
{
    const Texts level{std::string("arena hidden\n") + twoRooms +
                      "Section as trap HasDisableAnimation=yes\n Probe as c"};
    Spawn(GameMode::Story, level);
    The<LevelSection>("back").EnableFromAnimation();
    The<LevelSection>("front").DisableFromAnimation();
    Spawn(GameMode::Story, level);
    EXPECT_EQ(ShownProbes(), "b both always c ");
}

TEST_F(SectionsTest, WhereASaveLeavesNoPlaceForThePlayerTheLevelBeginsAnew)
{
    const Texts level{"arena hidden\nSection as front\n StoryCheckpoint\n Probe as a\n"
                      "Section as back EnabledOnLevelStart=no\n Probe as b"};
    Spawn(GameMode::Story, level);
    The<LevelSection>("back").EnableFromAnimation();
    Spawn(GameMode::Story, level);
    EXPECT_EQ(ShownProbes(), "a b ");
    The<LevelSection>("front").DisableFromAnimation();
    Spawn(GameMode::Story, level);
    EXPECT_EQ(ShownProbes(), "a ");
}

TEST_F(SectionsTest, ZonesShowAndHideThemAndHidingWins)
{
    bool isRunning = false;
    SingleplayerServerStarter::Instance()->StartServerThenCall([&] { isRunning = true; });
    ASSERT_TRUE(Game.RunUntil([&] { return isRunning; }));
    Play("AITriggerArea as door\nAITriggerArea as trap at 50 0\n"
         "Section EnabledOnLevelStart=no EnableOnTriggers=@door,@trap DisableOnTriggers=@trap\n Probe as it");
    for (const auto& [zone, shown] : {std::pair("door", "it "), {"trap", ""}})
    {
        auto activation = TriggerActivatedEvent::Create();
        activation->TriggerZoneID = The<LevelEditorBaseTrigger>(zone).ZoneID;
        The<LevelEditorBaseTrigger>(zone).OnEvent(*activation);
        Game.Frames(4);
        EXPECT_EQ(ShownProbes(), shown) << zone;
    }
}

TEST_F(SectionsTest, MembersShrinkAwayAndGrowBackFromWhereTheyAre)
{
    Play("Section as s HasDisableAnimation=yes\n Probe as it scale 3");
    const Object& member = The("it").Self();
    LevelSection& section = The<LevelSection>("s");
    section.DisableFromAnimation();
    Game.RunFor(0.3);
    const float shrunk = member.LocalScale().X;
    EXPECT_TRUE(member.IsActive() && shrunk < 2.9f);
    section.EnableFromAnimation();
    Game.Frames(3);
    EXPECT_GT(member.LocalScale().X, shrunk);
    Game.RunFor(1);
    EXPECT_TRUE(member.IsActive() && member.LocalScale() == Vector3(3, 3, 3));

    section.DisableFromAnimation();
    Game.RunFor(1);
    EXPECT_FALSE(member.IsActive());
    section.EnableFromAnimation();
    EXPECT_TRUE(member.IsActive() && member.LocalScale() == Vector3(3, 3, 3)) << "it has no animation for that";
}

TEST_F(SectionsTest, InTheEditorNewOnesAreNamedJoinedAndForgotten)
{
    Edit(std::string(twoRooms) + "Section as Section1");
    EXPECT_EQ(ShownProbes(), "a b both always ");
    Placement().Select(The("Section1"));
    Placement().DuplicateCurrentSelection();
    Game.Frames(2);
    const LevelSection& copy = *Sections().GetSections().back();
    EXPECT_EQ(copy.SectionName, "Section2");
    EXPECT_NE(copy.SectionGuid, The<LevelSection>("Section1").SectionGuid);

    Sections().SetAllShowing(false);
    Sections().SetShowing(The<LevelSection>("back"), true);
    const ObjectPlacedInLevel& lamp = *Placement().CreateObjectFromTemplatePath("LevelObjects/Lights/Lamp");
    Game.Frames(2);
    EXPECT_EQ(lamp.Find<SectionMember>()->Sections, The<LevelSection>("back").SectionGuid);

    DeleteConfirmationDialog& dialog = AddDeleteDialog();
    Sections().DeleteSection(The<LevelSection>("front"));
    dialog.OnYesDeleteClicked();
    EXPECT_EQ(ShownProbes(), "a b both always ");
    EXPECT_EQ(The<SectionMember>("both").Sections, The<LevelSection>("back").SectionGuid);
}

TEST_F(SectionsTest, TheEditorHidesWhatIsInTheWay)
{
    Game.AddManager<InputManager>();
    Edit(twoRooms);
    Placement().Select(The("a"));
    Game.Press(Key::H);
    Game.Frames(2);
    Placement().SetIsHidingSpecialObjects(true);
    EXPECT_EQ(ShownProbes(), "b both ");
    Game.Press(Key::H);
    Game.Frames(2);
    EXPECT_EQ(ShownProbes(), "a b both ");
}

} // namespace tarnwick
