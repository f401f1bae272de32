#include "core/util/DictionaryUtils.h"
#include "core/util/HSBColor.h"
#include "core/util/MinMaxRange.h"
#include "core/util/NumberUtils.h"
#include "core/util/PathUtils.h"
#include "core/util/ShuffleUtils.h"
#include "core/util/StringUtils.h"
#include "core/util/SubstringReplacementsSet.h"
#include "core/util/TransformUtils.h"
#include "core/util/WeightedRandomPicker.h"
#include "core/util/WorldQueries.h"
#include "engine/app/TestApp.h"
#include <climits>
#include <gtest/gtest.h>
#include <sstream>

namespace tarnwick
{

TEST(StringUtils, NumberWords)
{
    std::pair<int, const char*> cases[] = {
        {0, "zero"},
        {21, "twenty-one"},
        {40, "forty"},
        {100, "one hundred "},
        {105, "one hundred and five"},
        {1000, "one thousand "},
        {1005, "one thousand and five"},
        {-5, "minus five"},
        {-1100, "minus one thousand one hundred "},
        {1234567, "one million two hundred and thirty-four thousand five hundred and sixty-seven"},
        {INT_MIN, "minus two thousand one hundred and forty-seven million four hundred and eighty-three thousand six "
                  "hundred and forty-eight"},
    };
    for (auto [number, words] : cases)
        EXPECT_EQ(StringUtils::IntegerToStringVerbalExpression(number), words);
}

TEST(StringUtils, Texts)
{
    using Pieces = std::vector<std::string>;
    EXPECT_EQ(StringUtils::GetNonEmptySplitOfCommaSeparatedString(""), Pieces());
    EXPECT_EQ(StringUtils::GetNonEmptySplitOfCommaSeparatedString("a,, b,"), (Pieces{"a", "", " b", ""}));
    EXPECT_EQ(StringUtils::AddSpacesToCamelCasedString("AIType"), "A I Type");
    EXPECT_EQ(StringUtils::ReplaceAll("a!b!!", "!", "", 1000), "ab");
    EXPECT_EQ(StringUtils::ReplaceAll("aabb", "ab", "", 1000), "");
    EXPECT_EQ(StringUtils::ReplaceAll("aabb", "ab", "", 0), "ab");
    EXPECT_EQ(StringUtils::AddColor("hot", Colour(1, 0.5f, 0, 0)), "<color=#FF7F00>hot</color>");
    std::string text = "Größe 漢字";
    EXPECT_EQ(StringUtils::Unzip(StringUtils::Zip(text)), text);
    EXPECT_THROW(StringUtils::Unzip(StringUtils::Zip(std::string(70 << 20, ' '))),
                 std::runtime_error); // a few bytes that would decompress to far too many
    std::istringstream from(std::string(10000, 'x'));
    std::ostringstream into;
    StringUtils::CopyTo(from, into);
    EXPECT_EQ(into.str(), from.str());
    EXPECT_EQ(PathUtils::GetFolderName("a/b/c.txt"), "b");
    EXPECT_EQ(PathUtils::GetFolderName("c.txt"), "");

    SubstringReplacementsSet set;
    set.Entries = {{"Old", "New"}, {"Bot", "Robot"}};
    EXPECT_EQ(set.ReplaceFirstCached("OldBot"), "NewBot");
    EXPECT_EQ(set.ReplaceFirstCached("ABot"), "ARobot");
    EXPECT_EQ(set.ReplaceFirstCached("Else"), "Else");
}

TEST(NumberUtils, EdgesOfTheRange)
{
    std::pair<int, const char*> thousands[] = {{-3, "-3"},       {999, "999"},       {1099, "1.0k"},
                                               {12345, "12.3k"}, {999999, "999.9k"}, {1000000, "1000.0k"}};
    for (auto [number, text] : thousands)
        EXPECT_EQ(NumberUtils::GetRoundedToNearestThousandString(number), text);
    EXPECT_EQ(NumberUtils::AddWithoutOverflowing(INT_MAX, 1), INT_MAX);
    EXPECT_EQ(NumberUtils::AddWithoutOverflowing(5, -9), 0);
    EXPECT_EQ(NumberUtils::FloatCeilToIntWithoutOverflowing(2.1f), 3);
    EXPECT_EQ(NumberUtils::FloatCeilToIntWithoutOverflowing(1e20f), INT_MAX);
    EXPECT_EQ(NumberUtils::FloatCeilToPositiveInt(-3.5f), 0);
    std::pair<float, float> angles[] = {{540, 180}, {-190, 170}, {180, 180}, {-180, -180}, {725, 5}, {-540, -180}};
    for (auto [angle, same] : angles)
        EXPECT_FLOAT_EQ(NumberUtils::ClampMinus180To180(angle), same) << angle;
    EXPECT_EQ(NumberUtils::StringToIntegerOrZero(" 12 "), 12);
    EXPECT_EQ(NumberUtils::StringToIntegerOrZero("99999999999"), 0);
    EXPECT_EQ(NumberUtils::AddLeadingZero(7) + NumberUtils::AddLeadingZero(12) + NumberUtils::AddLeadingZero(-3),
              "0712-3");
    EXPECT_FLOAT_EQ(NumberUtils::EaseInOutQuad(10, 20, 0.25f), 11.25f);
    EXPECT_FLOAT_EQ(NumberUtils::EaseOutCubic(10, 20, 0.5f), 18.75f);
}

TEST(HSBColor, ThereAndBack)
{
    for (Colour colour : {Colour(1, 0, 0), Colour(0.5f, 0.5f, 0.5f), Colour(0, 0, 0, 0.5f), Colour(0.2f, 0.9f, 0.4f),
                          Colour(0.9f, 0.1f, 0.6f)})
    {
        Colour back = HSBColor::FromColor(colour).ToColor();
        EXPECT_NEAR(back.R, colour.R, 1e-5);
        EXPECT_NEAR(back.G, colour.G, 1e-5);
        EXPECT_NEAR(back.B, colour.B, 1e-5);
        EXPECT_EQ(back.A, colour.A);
    }
    HSBColor red(Colour(1, 0, 0)), black(Colour(0, 0, 0)), mixed = HSBColor::Lerp(black, red, 0.25f);
    EXPECT_EQ(mixed.ToString(), "H:0 S:1 B:0.25");
    // mixes through red, not through green
    EXPECT_NEAR(HSBColor::Lerp({0.9f, 1, 1}, {0.1f, 1, 1}, 0.25f).h, 0.95f, 1e-5);
}

TEST(WorldQueries, AnglesAndCorridors)
{
    TestApp app;
    EXPECT_FLOAT_EQ(WorldQueries::GetRotationYFromDirection({0, 0, -1}), 180);
    EXPECT_FLOAT_EQ(WorldQueries::GetRotationYFromDirection(-1, 0), 270);
    EXPECT_NEAR(WorldQueries::GetRotationXFromDirection({0, 0.5f, 0.8660254f}), 330, 1e-3);
    EXPECT_NEAR(WorldQueries::GetDirectionFromYRotation(90).X, 1, 1e-6);
    Object& target = app.World.Create("Target");
    std::tuple<Vector3, bool> cases[] = {
        {{0.9f, 50, 5}, true}, {{1.1f, 0, 5}, false}, {{0, 0, 10}, false}, {{0, 0, -1}, false}};
    for (auto [position, inside] : cases)
    {
        target.SetPosition(position);
        EXPECT_EQ(WorldQueries::IsTargetInDistanceFromLine(target, 1, 10, {}, 0), inside)
            << position.X << " " << position.Z;
    }
}

TEST(TransformUtils, Trees)
{
    TestApp app;
    Object& root = app.World.Create("Root");
    Object& left = app.World.Create("Left", &root);
    Object& right = app.World.Create("Right", &root);
    Object& deep = app.World.Create("X", &left);
    Object& second = app.World.Create("X", &right);
    EXPECT_EQ(TransformUtils::GetAllChildrenRecursive(root),
              (std::vector<Object*>{&root, &left, &deep, &right, &second}));
    EXPECT_EQ(TransformUtils::FindChildRecursive(root, "X"), &deep);
    EXPECT_TRUE(TransformUtils::IsParentOf(deep, &root));
    EXPECT_FALSE(TransformUtils::IsParentOf(root, &root));
    EXPECT_TRUE(TransformUtils::IsParentOf(deep, nullptr));
    TransformUtils::HideAllChildren(root);
    EXPECT_FALSE(deep.IsActive());
    TransformUtils::ShowAllChildren(root);
    EXPECT_TRUE(deep.IsActive());
}

namespace
{
struct Prize : Weighted
{
    explicit Prize(int weight) : Weight(weight) {}
    int GetWeight() const override { return Weight; }
    int Weight;
};
} // namespace

TEST(Chance, WeightsAndRanges)
{
    TestApp app;
    std::vector<Prize> prizes{Prize(1), Prize(0), Prize(3)}, none;
    int drawn[3] = {};
    for (int i = 0; i < 4000; ++i)
        ++drawn[WeightedRandomPicker::PickFromList(prizes) - prizes.data()];
    EXPECT_EQ(drawn[1], 0);
    EXPECT_NEAR(drawn[2], 3000, 150);
    EXPECT_EQ(WeightedRandomPicker::PickFromList(none), nullptr);
    float value = MinMaxRange{2, 3}.GetRandomValue();
    EXPECT_TRUE(value >= 2 && value <= 3);
    std::map<std::string, int> target{{"a", 1}, {"b", 2}}, more{{"b", 3}, {"c", 4}};
    DictionaryUtils::Merge(target, &more);
    EXPECT_EQ(target, (std::map<std::string, int>{{"a", 1}, {"b", 3}, {"c", 4}}));
}

} // namespace tarnwick
