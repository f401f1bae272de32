#include "level/triggers/LogicZones.h"
#include "core/settings/SettingsManager.h"
#include "engine/base/Text.h"
#include "engine/session/Session.h"
#include "level/triggers/ConditionZones.h"
#include "level/triggers/CrossSceneTriggers.h"
#include "level/triggers/SimpleTriggerReceiver.h"
#include "tests/level/PlacedObjectsTest.h"

namespace tarnwick
{

namespace
{
/// Counts its activations.
class Bell : public SimpleTriggerReceiver
{
public:
    int Rung = 0;
    void activateFromTrigger() override { ++Rung; }
};
} // namespace

class LogicZonesTest : public PlacedObjectsTest
{
protected:
    LogicZonesTest()
    {
        TheSession().StartSinglePlayer();
        Game.Frames(3);
    }
    /// Creates the levers a and b, and a bell that is triggered by the recipe's "zone".
    Bell& Wire(const std::string& recipe)
    {
        Play("AnimatedTrigger as a\nAnimatedTrigger as b\n" + recipe);
        Bell& bell = Game.World.Create("Bell", Root.Get()).Add<Bell>();
        bell.ActivationTriggers = The<LevelEditorBaseTrigger>("zone").ZoneID;
        Game.Frames();
        return bell;
    }
    void Pull(const std::string& levers)
    {
        for (const char lever : levers)
            The<AnimatedTrigger>(std::string(1, lever)).ActivateTheTrigger();
    }
};

TEST_F(LogicZonesTest, AndOrAndTheirResets)
{
    const struct
    {
        const char *Zone, *Pulls;
        int Rung;
    } cases[] = {{"And as zone on a,b", "aa", 0},
                 {"And as zone on a,b", "aabb", 2},
                 {"And as zone on a,b ResetAfterActivation=yes", "aabba", 2},
                 {"And as zone on a,b,a", "abab", 0},
                 {"Or as zone on a,b", "aab", 3},
                 {"Or as zone on a,b OnlyTriggerOnce=yes", "aab", 1},
                 {"Or as zone on a,zone", "a", 1}};
    for (const auto& [zone, pulls, rung] : cases)
    {
        Bell& bell = Wire(zone);
        Pull(pulls);
        Game.Frames(3);
        EXPECT_EQ(bell.Rung, rung) << zone << ": " << pulls;
        Root->DestroyNow();
    }
}

TEST_F(LogicZonesTest, AndWaitsForNoZoneThatIsGone)
{
    const auto level =
        Bake("AnimatedTrigger as a\nAnimatedTrigger as b\nAnimatedTrigger as gone\nAnd as zone on a,gone,b");
    std::erase_if(level->RootLevelObject->Children, [](const auto& object) { return object.Name == "gone"; });
    Root = Game.World.Create("LevelRoot");
    LevelEditorDataManager::DeserializeInto(Root, level).Advance();
    Bell& bell = Game.World.Create("Bell", Root.Get()).Add<Bell>();
    bell.ActivationTriggers = The<LevelEditorBaseTrigger>("zone").ZoneID;
    Game.Frames(3);
    Pull("a");
    EXPECT_EQ(bell.Rung, 0);
    Pull("b");
    EXPECT_EQ(bell.Rung, 1);
}

TEST_F(LogicZonesTest, DelaysRunBesideOneAnotherInGameTime)
{
    Bell& bell = Wire("Delay as zone on a TimeToWait=0.5");
    Pull("a");
    Game.Frames(15);
    Pull("a");
    Game.Frames(12);
    EXPECT_EQ(bell.Rung, 0);
    Game.Frames(10);
    EXPECT_EQ(bell.Rung, 1);
    Game.Frames(10);
    EXPECT_EQ(bell.Rung, 2);
}

TEST_F(LogicZonesTest, ChanceGoesOnUntilItIsStopped)
{
    Bell& bell = Wire("RandomDelay as zone on a off b MinTimeToWait=0.1 MaxTimeToWait=0.2 Looping=yes");
    Game.Frames(60);
    EXPECT_EQ(bell.Rung, 0);
    Pull("a");
    Game.Frames(120);
    EXPECT_NEAR(bell.Rung, 14, 4);
    Pull("b");
    const int rung = bell.Rung;
    Game.Frames(30);
    EXPECT_EQ(bell.Rung, rung);
}

TEST_F(LogicZonesTest, ZonesThatMultiplyCostTheGameNothing)
{
    // Each layer calls everything in the next one, which makes 2 to the power of 40 activations.
    std::string recipe = "AnimatedTrigger as l0\nAnimatedTrigger as l0\n";
    for (int layer = 1; layer < 40; ++layer)
        recipe += Format("Or as l{0} repeat 2 InputTriggers=@l{1}\n", layer, layer - 1);
    Play(recipe);
    The<AnimatedTrigger>("l0").ActivateTheTrigger();
    Game.Frames(2);
}

TEST_F(LogicZonesTest, TheStorysDifficultyDecides)
{
    for (int difficulty = 0; difficulty < 3; ++difficulty)
    {
        Bell& bell = Wire("StoryDifficultyTrigger as zone on a Hard=yes");
        SettingsManager::Instance()->SetStoryDifficultyIndex(difficulty);
        Pull("a");
        EXPECT_EQ(bell.Rung, difficulty == 1) << difficulty;
        Root->DestroyNow();
    }
}

TEST_F(LogicZonesTest, LevelsThatComeAndGoAndSpaceLessonsAreHeard)
{
    Bell& bell =
        Wire("LevelLoaded as zone Delay=0.2 OnThisTriggerCreated=yes OnLevelLoadFinished=no OnLevelUnloaded=yes");
    Game.Frames(6);
    EXPECT_EQ(bell.Rung, 0);
    Game.Frames(20);
    EXPECT_EQ(bell.Rung, 1);
    DispatchEvent(GlobalEvents::LevelUnloaded);
    Game.Frames(20);
    EXPECT_EQ(bell.Rung, 2);
    Root->DestroyNow();
    Bell& other = Wire("StoryTutorial as zone");
    DispatchEvent(GlobalEvents::SpaceCombatTutorialFinished);
    EXPECT_EQ(other.Rung, 1);
}

TEST_F(LogicZonesTest, NamesReachOtherLevels)
{
    Bell& bell = Wire("CrossSceneReceiver as zone CrossSceneTriggerID=gate");
    const Ref<Object> first = Root;
    Play("AnimatedTrigger as c\nCrossSceneDispatcher on c CrossSceneTriggerID=gate\n"
         "AnimatedTrigger as d\nCrossSceneDispatcher on d CrossSceneTriggerID=door");
    Pull("dc");
    EXPECT_EQ(bell.Rung, 1);

    Object& unique = Game.World.CreateTemplate("Unique");
    const auto instantiate = [&]
    {
        Object& maker = Game.World.Create("Maker");
        maker.SetActive(false);
        auto& instantiator = maker.Add<CrossSceneIntantiator>();
        instantiator.UniqueName = "one", instantiator.TemplateToInstantiate = unique;
        maker.SetActive(true);
    };
    instantiate(), instantiate();
    Game.Frames();
    int there = 0;
    for (Object* root : Game.World.Roots())
        there += root->Name == "Unique";
    EXPECT_EQ(there, 1);
}

} // namespace tarnwick
