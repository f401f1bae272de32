#include "engine/base/Text.h"
#include "level/blocks/BlockConstructor.h"
#include "level/sections/LevelSection.h"
#include "level/sections/SectionMember.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "level/triggers/LogicZones.h"
#include "level/triggers/SmallReceivers.h"
#include "tests/level/PlacedObjectsTest.h"
#include "tools/levels/Facets.h"

namespace tarnwick
{

using LevelRecipeTest = PlacedObjectsTest;

TEST_F(LevelRecipeTest, PutsThingsWhereItSays)
{
    // The results are x, y, z and heading of each thing.
    const std::pair<const char*, const char*> cases[] = {
        {"Probe at 1 2", "1 0 2 0"},
        {"let h = 3\nProbe at -h (h * 2 + 1) max(1,2)%3 turn 90 // and no more", "-3 7 2 90"},
        {"Probe at 0 10 ring 4", "0 0 10 0, 10 0 0 90, 0 0 -10 180, -10 0 0 270"},
        {"Probe at 0 10 ring 2 over 90 at 5 0", "5 0 10 0, 15 0 0 90"},
        {"Probe at 0 i 0 \\\n  repeat 3 step 2 0 if i!=1", "0 0 0 0, 4 2 0 0"},
        {"Probe at 0 a 0 grid 2 1 step 4 4 with a b", "-2 0 0 0, 2 1 0 0"},
        {"Probe at 3 4 turn 30 mirror x z", "3 0 4 30, -3 0 4 330, 3 0 -4 150, -3 0 -4 210"},
        {"mirror x\n Probe at 0 4\n at 5 0 turn 90\n  Probe at 1 2", "0 0 4 0, 7 0 -1 90, -7 0 -1 270"},
        {"WedgeCorner at 10 9 size 4 2 8 mirror x z", "8 0 5 0, -8 0 5 270, 8 0 -5 90, -8 0 -5 180"},
        {"Probe at 5 5 face 5 0\n Probe at 0 4 1", "5 0 5 180, 5 4 4 180"},
        {"define Pair gap=1\n Probe at gap 0 mirror x\nPair at 0 9 scale 2 gap=3", "6 0 9 0, -6 0 9 0"}};
    for (const auto& [recipe, wanted] : cases)
    {
        Texts places;
        const auto level = Bake(recipe);
        for (const LevelEditorLevelObject& node : level->RootLevelObject->Children)
        {
            const auto& at = node.Transform.Position;
            const auto& turn = node.Transform.Rotation;
            const float heading = Quaternion(turn[0], turn[1], turn[2], turn[3]).Euler().Y;
            places.push_back(
                Format("{0} {1} {2} {3}", at[0], at[1], at[2], static_cast<int>(std::lround(heading)) % 360));
        }
        EXPECT_EQ(Join(places, ", "), wanted) << recipe;
    }
}

TEST_F(LevelRecipeTest, BlocksHaveTheirMeasuresAroundTheirPlace)
{
    Play("Block as block at 10 1 0 size 4 2 8 turn 90\nBlock as wall from 0 0 to 20 0 size 1 3 0");
    EXPECT_TRUE(IsAbout(The("block").CalculateGlobalBounds().Min, {6, 1, -2}));
    EXPECT_TRUE(IsAbout(The("block").CalculateGlobalBounds().Max, {14, 3, 2}));
    EXPECT_TRUE(IsAbout(The("wall").CalculateGlobalBounds().Max, {20, 3, 0.5f}));
}

TEST_F(LevelRecipeTest, ValuesAndNamesReachTheirObjects)
{
    Play("define Post tint=#000000\n AITriggerArea as near\n Probe Text=@near Tint=tint\n"
         "Speed=5 Count=2 Tint=none\n Post repeat 2 tint=pick(i,#FF0000,#00FF00)\n Probe as all Text=@near Count=@all "
         "Tint=#FFFFFF");
    const auto probes = Root->AllBelow<LevelProbe>();
    const auto zones = Root->AllBelow<LevelEditorBaseTrigger>();
    ASSERT_EQ(std::pair(probes.size(), zones.size()), std::pair(size_t(3), size_t(2)));
    EXPECT_NE(zones[0]->ZoneID, zones[1]->ZoneID);
    EXPECT_EQ(probes[1]->Text, zones[1]->ZoneID);
    EXPECT_EQ(probes[2]->Text, zones[0]->ZoneID + "," + zones[1]->ZoneID);
    EXPECT_EQ(probes[1]->Tint, Colour(0, 1, 0));
    EXPECT_EQ(std::tuple(probes[1]->Speed, probes[1]->Count, probes[2]->Count), std::tuple(5.0f, 2, 5));
}

TEST_F(LevelRecipeTest, GroupsHaveDefaultsForTheFieldsOfTheirObjects)
{
    Play("define Pair Speed=3\n Probe\n Probe Speed=4\nSpeed=5\n Pair\n Pair Speed=7");
    std::vector<float> speeds;
    for (const LevelProbe* probe : Root->AllBelow<LevelProbe>())
        speeds.push_back(probe->Speed);
    EXPECT_EQ(speeds, (std::vector<float>{3, 4, 7, 4}));
}

TEST_F(LevelRecipeTest, OnAndOffSayWhichZonesAThingWaitsFor)
{
    Play("AITriggerArea as gate\nAITriggerArea as lever\n"
         "on gate\n ScreenShaker as shaker\n ScreenShaker as music on lever,gate\n"
         "Section as part on gate+lever off lever\nRandomDelay as chance on gate after 2.5 off gate\n"
         "Section as light on gate after 1 off lever\nSection as dark on lever off gate after 1");
    const std::string gate = The<LevelEditorBaseTrigger>("gate").ZoneID,
                      lever = The<LevelEditorBaseTrigger>("lever").ZoneID;
    EXPECT_EQ(The<SimpleTriggerReceiver>("shaker").ActivationTriggers, gate);
    EXPECT_EQ(The<SimpleTriggerReceiver>("music").ActivationTriggers, lever + "," + gate);
    const AndTrigger& both = *Root->FindBelow<AndTrigger>();
    const TriggerDelay& later = *Root->FindBelow<TriggerDelay>();
    EXPECT_EQ(both.InputTriggers, gate + "," + lever);
    EXPECT_EQ(std::pair(later.StartTriggers, later.TimeToWait), std::pair(gate, 2.5f));
    EXPECT_EQ(The<LevelSection>("part").EnableOnTriggers, both.ZoneID);
    EXPECT_EQ(The<LevelSection>("part").DisableOnTriggers, lever);
    EXPECT_EQ(The<RandomDelayTrigger>("chance").StartTriggers, later.ZoneID);
    EXPECT_EQ(The<LevelSection>("light").DisableOnTriggers, lever) << "only what stands before 'after' is delayed";
    EXPECT_EQ(The<LevelSection>("dark").EnableOnTriggers, lever);
}

TEST_F(LevelRecipeTest, AnimationsFollowTheirLines)
{
    Play("at 10 0 0 mirror x\n Block as block at 0 0 5 size 2\n Probe as probe at 0 0 3 turn 90\n"
         " animate\n"
         "  1    block move 0 4 0 in 2 ease Linear\n"
         "       probe turn 0 400 0 in 2 ease Linear\n"
         "  +1   probe at 0 0 9\n"
         "  then block move 0 0 0\n"
         "  then+0.5 end");
    const auto animations = Root->AllBelow<LevelEditorAnimation>();
    ASSERT_EQ(animations.size(), 2u);
    const auto blocks = Root->AllBelow<BlockConstructor>();
    const auto probes = Root->AllBelow<LevelProbe>();
    for (size_t side = 0; side < 2; ++side)
    {
        const float x = side == 0 ? 10 : -10;
        const auto show = [&](int frame) { animations[side]->SetCurrentFrame(frame); };
        const auto block = [&] { return blocks[side]->Find<ObjectPlacedInLevel>()->CalculateGlobalBounds().Centre(); };
        EXPECT_EQ(animations[side]->GetMaxFrame(), 105);
        show(0);
        EXPECT_TRUE(IsAbout(block(), {x, 1, 5}));
        show(60);
        EXPECT_TRUE(IsAbout(block(), {x, 3, 5}));
        EXPECT_NEAR(std::remainder(probes[side]->Rotation().Euler().Y - (side == 0 ? 90 + 200 : -90 - 200), 360), 0, 1);
        show(59);
        EXPECT_TRUE(IsAbout(probes[side]->Position(), {x, 0, 3}));
        show(60);
        EXPECT_TRUE(IsAbout(probes[side]->Position(), {x, 0, 9})) << "without time it jumps";
        show(90);
        EXPECT_TRUE(IsAbout(block(), {x, 1, 5}));
    }
}

TEST_F(LevelRecipeTest, WhatStandsOnItsCornerTurnsAboutItsMiddle)
{
    Play("Block as block at 3 0 5 size 2\nanimate\n 0 block turn 0 180 0 in 2");
    for (int frame = 0; frame <= 60; frame += 7)
    {
        Root->FindBelow<LevelEditorAnimation>()->SetCurrentFrame(frame);
        EXPECT_TRUE(IsAbout(The("block").CalculateGlobalBounds().Centre(), {3, 1, 5})) << frame;
    }
}

TEST_F(LevelRecipeTest, EnemiesAreCountedForTheirDifficulties)
{
    const auto level = BakeLevel("difficulties Bronze Silver Gold\nSwordsman1\nfor Silver..\n"
                                 " Swordsman1 at 5 0 mirror x ApplyArmor=yes\n Swordsman2 for ..Silver",
                                 "Test", RecipeLibrary(Texts{"EnemySpawns"}));
    const auto& sets = level.DifficultyConfigurations;
    using Counts = std::vector<EnemyCount>;
    EXPECT_EQ(sets.at(0).EnemiesInLevel, (Counts{{EnemyType::Swordsman1, 1, 0}}));
    EXPECT_EQ(sets.at(1).EnemiesInLevel, (Counts{{EnemyType::Swordsman1, 3, 2}, {EnemyType::Swordsman2, 1, 0}}));
    EXPECT_EQ(sets.at(2).GetTotalCount(), 3);
    EXPECT_EQ(level.RootLevelObject->Children.size(), 6u);
}

TEST_F(LevelRecipeTest, MistakesAreToldWithTheirLine)
{
    const std::pair<const char*, const char*> cases[] = {
        {"Prube", "did you mean 'Probe'?"},
        {"Probe Sped=1", "did you mean 'Speed'?"},
        {"Probe at 1 2 rnig 3", "did you mean 'ring'?"},
        {"Probe at 1", "'at' takes 2 or 3 numbers"},
        {"Probe at 1/0 0", "is not a number"},
        {"Probe Skin=Gold", "one of Plain, Paint, Glow, Glass"},
        {"Probe Speed=-1", "at least 0"},
        {"Probe Text=@gate", "nothing has the name 'gate'"},
        {"Probe as me in me", "is not a section"},
        {"Probe for Bronze", "in a section"},
        {"Probe for Gold", "no difficulty for 'Gold'"},
        {"Probe step 1 1", "must come after 'repeat' or 'grid'"},
        {"Block size 9 1 9 Skin=pick(i,Steel,Forge) repeat 2 step 3 0 0", "it flickers at 1.5 1 0"},
        {"Container repeat 2 step 0 0.5 0", "it flickers at"},
        {"Probe Text=\"open", "quote"},
        {"LevelLightSettings repeat 2", "only one"},
        {"Probe grid 101 101", "more than a level can hold"},
        {"use levels/Nothing", "there is no levels/Nothing.parts"},
        {"Probe on gate", "nothing here reacts to zones"}};
    const auto mistakeIn = [&](const std::string& recipe)
    {
        try
        {
            Bake(recipe);
        }
        catch (const DataError& error)
        {
            return std::pair(error.Line, std::string(error.what()));
        }
        return std::pair(0, std::string());
    };
    for (const auto& [recipe, told] : cases)
    {
        const auto [line, text] = mistakeIn(std::string("// A level.\n") + recipe);
        EXPECT_TRUE(line == 2 && text.find(told) != text.npos) << recipe << ": " << text;
    }
    const std::pair<const char*, const char*> keys[] = {
        {"0 prob Play", "did you mean 'probe'?"},
        {"0 probe Pley", "did you mean 'Play'?"},
        {"0 probe Count=3", "they can change Speed, IsOn"},
        {"0 probe Sped=3", "did you mean 'Speed'?"},
        {"0 probe Speed=fast", "must be a number, not 'fast'"},
        {"0 probe mov 1 2 3", "did you mean 'move'?"},
        {"0 probe move 1", "'move' takes 2 or 3"},
        {"0 probe move 1 2 3 ease Sine", "there is no ease 'Sine'"},
        {"0 probe sound JumpUp", "cannot play sounds"},
        {"0 probe say Hello", "cannot speak"},
        {"0 probe", "the action of 'probe' is missing"},
        {"-1 probe Play", "cannot have a key at second -1"},
        {"0 move 1 2 3", "the object to animate is missing"},
        {"0.5 probe move 0 1 0", "its previous movement lasts until second 1"}};
    for (const auto& [key, told] : keys)
    {
        const auto [line, text] =
            mistakeIn(std::string("Probe as probe\nanimate\n ") +
                      (std::string(told).starts_with("its previous") ? "0 probe move 0 2 0 in 1\n " : "\n ") + key);
        EXPECT_TRUE(line == 4 && text.find(told) != text.npos) << key << ": " << line << " " << text;
    }
    EXPECT_EQ(mistakeIn("define Loop\n Loop\nLoop").first, 2);
    EXPECT_EQ(mistakeIn("Probe\n    Probe\n  Probe").first, 3);
    EXPECT_EQ(mistakeIn("Probe as gate\nProbe as gate\nanimate\n 0 gate at 1 2").first, 4);
    const RecipeLibrary enemies(Texts{"Cutscenes", "EnemySpawns"}); // each is one object for each difficulty
    EXPECT_NO_THROW(BakeLevel("difficulties Bronze Silver\nSwordsman1 as guard for ..Silver\nanimate\n 0 guard at 1 2",
                              "Test", enemies));
}

TEST(FacetsTest, ShapesOfAMeshFlickerWhereTwoColoursShareAPlaneThatIsSeen)
{
    constexpr Colour32 red{255, 0, 0, 255}, blue{0, 0, 255, 255};
    const struct
    {
        const char* What;
        Colour32 Colour;
        float X, CoverSize;
        bool Flickers;
    } cases[] = {{"flush with the front", blue, 0, 0, true},
                 {"of the same colour", red, 0, 0, false},
                 {"a little before it", blue, 0.02f, 0, false},
                 {"hidden", blue, 0, 3, false},
                 {"hidden in the middle, but seen near its corners", blue, 0, 0.5f, true},
                 {"as good as flush", blue, 0.002f, 0, true}};
    for (const auto& one : cases)
    {
        Mesh mesh;
        mesh.Add(*Mesh::MakeBox({2, 2, 2}, red));
        mesh.Add(*Mesh::MakeBox({1, 1, 1}, one.Colour), Matrix::Of({0.5f + one.X, 0, 0}, {}, Vector3::One()));
        mesh.Add(*Mesh::MakeBox({1, one.CoverSize, one.CoverSize}, red), Matrix::Of({1.5f, 0, 0}, {}, Vector3::One()));
        EXPECT_EQ(SharedPlaneIn(mesh).has_value(), one.Flickers) << one.What;
    }
}

} // namespace tarnwick
