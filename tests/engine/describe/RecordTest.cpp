#include "engine/describe/Record.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
enum class Tool
{
    Sword,
    Bow = 17,
};

struct Point
{
    int X = 0, Y = 0;
    static void Describe(TypeOf<Point>& type)
    {
        type.StoredAs("Grid.Point");
        type.Field("X", &Point::X);
        type.Field("Y", &Point::Y);
    }
};

struct Shape
{
    float Size = 1;
    virtual ~Shape() = default;
    virtual const TypeInfo& TypeIn(Types& types) const { return types.Of<Shape>(); }
    static void Describe(TypeOf<Shape>& type) { type.Field("Size", &Shape::Size).Range(0, 10); }
};
struct Extra
{
    int Padding = 7;
    virtual ~Extra() = default;
};
struct Star : Extra, Shape
{
    int Points = 5;
    const TypeInfo& TypeIn(Types& types) const override { return types.Of<Star>(); }
    static void Describe(TypeOf<Star>& type)
    {
        type.Base<Shape>();
        type.Field("Points", &Star::Points);
    }
};

struct Save
{
    std::string Name = "new";
    uint64_t Big = 0;
    double Exact = 0.1;
    Tool Held = Tool::Sword;
    std::vector<Point> Way;
    std::map<Tool, int> Levels{{Tool::Sword, 1}};
    std::optional<std::string> Nickname;
    Colour Paint;
    std::shared_ptr<Shape> Form;
    int Secret = 3;
    static void Describe(TypeOf<Save>& type)
    {
        type.Field("Name", &Save::Name);
        type.Field("Big", &Save::Big);
        type.Field("Exact", &Save::Exact);
        type.Field("Held", &Save::Held);
        type.Field("Way", &Save::Way);
        type.Field("Levels", &Save::Levels);
        type.Field("Nickname", &Save::Nickname);
        type.Field("Paint", &Save::Paint);
        type.Field("Form", &Save::Form);
        type.Field("Secret", &Save::Secret).RunTimeOnly();
    }
};
} // namespace

TEST(Record, WritesTheStoredFormAndReadsItBack)
{
    Types types;
    types.Add<Save, Shape, Star, Point>();
    Save save;
    save.Name = "a\"\n\xC3\xA9";
    save.Big = 18446744073709551615u;
    save.Held = Tool::Bow;
    save.Way = {{1, 2}};
    save.Paint = {0.5f, 0.25f, 0, 1};
    auto star = std::make_shared<Star>();
    star->Size = 0.1f;
    save.Form = star;
    std::string text = WriteRecord(types, save);
    EXPECT_EQ(text,
              "{\"$type\":\"Save, "
              "Tarnwick\",\"Name\":\"a\\\"\\n\xC3\xA9\",\"Big\":18446744073709551615,\"Exact\":0.1,\"Held\":17,"
              "\"Way\":{\"$type\":\"System.Collections.Generic.List`1[[Grid.Point, Tarnwick]], Selvane\",\"$values\":["
              "{\"$type\":\"Grid.Point, Tarnwick\",\"X\":1,\"Y\":2}]},"
              "\"Levels\":{\"$type\":\"System.Collections.Generic.Dictionary`2[[Tool, Tarnwick],[System.Int32, "
              "Selvane]], Selvane\","
              "\"Sword\":1},\"Nickname\":null,\"Paint\":{\"a\":1.0,\"r\":0.5,\"g\":0.25,\"b\":0.0},"
              "\"Form\":{\"$type\":\"Star, Tarnwick\",\"Size\":0.1,\"Points\":5}}");
    Save back;
    ReadRecord(types, text, back);
    EXPECT_EQ(WriteRecord(types, back), text);
    EXPECT_EQ(dynamic_cast<Star&>(*back.Form).Padding, 7);
    std::string plain = WriteRecord(types, back, RecordStyle::Plain);
    EXPECT_EQ(plain.find("$"), std::string::npos);
    ReadRecord(types, plain, back);
    EXPECT_EQ(back.Way.size(), 1u);
}

TEST(Record, NumbersAndBrokenTextsComeBack)
{
    std::pair<float, const char*> numbers[] = {{100000, "100000.0"}, {-2, "-2.0"}, {0.0001f, "0.0001"},
                                               {1e20f, "1e+20"},     {0, "0.0"},   {0.1f, "0.1"}};
    for (auto [number, text] : numbers)
        EXPECT_EQ(FloatText(number), text);
    EXPECT_EQ(FloatText(123456.75), "123456.75");

    Types types;
    float greatest = 0;
    ReadRecord(types, FloatText(std::numeric_limits<float>::max()), greatest);
    EXPECT_EQ(greatest, std::numeric_limits<float>::max());
    Save save, back;
    save.Name = "caf\xC3"; // truncated in the middle of a character
    ReadRecord(types, WriteRecord(types, save), back);
    EXPECT_EQ(back.Name, "caf\xEF\xBF\xBD");
}

TEST(Record, MisfitsFailTheWholeReadAndLeaveTheTargetAlone)
{
    Types types;
    types.Add<Save, Shape, Star, Point>();
    const char* wrong[] = {
        "{\"Name\":5}",
        "{\"Big\":-1}",
        "{\"Held\":\"Spoon\"}",
        "{\"Way\":{\"$type\":\"Other, Selvane\",\"$values\":[]}}",
        "{\"Form\":{\"$type\":\"Point, Tarnwick\"}}",
        "{\"Form\":{\"$type\":\"Nobody, Tarnwick\"}}",
        "{\"Form\":{\"Size\":11}}",
        "{\"Paint\":{\"r\":1,\"g\":1,\"a\":1}}",
        "{\"Paint\":{\"r\":1e39,\"g\":1,\"b\":1,\"a\":1}}",
        "{\"Name\":\"x\"",
        "",
        "{\"$type\":\"Shape, Tarnwick\"}",
    };
    for (const char* text : wrong)
    {
        Save save;
        save.Name = "kept";
        EXPECT_THROW(ReadRecord(types, text, save), DataError) << text;
        EXPECT_EQ(save.Name, "kept");
    }
    Save save;
    ReadRecord(types,
               "{\"Name\":\"x\",\"Gone\":[1],\"Way\":[{\"X\":3}],\"Levels\":{\"17\":2,\"Axe\":3},\"$type\":\"late tags "
               "do not count\"}",
               save);
    EXPECT_EQ(save.Way[0].X, 3);
    EXPECT_EQ(save.Levels.size(), 2u); // keeps the constructor's value
    EXPECT_THROW(ParseJson(std::string(100, '['), "", {.Depth = 50}), DataError);
    EXPECT_THROW(ParseJson("[1,2,3]", "", {.Characters = 5}), DataError);
    EXPECT_THROW(ParseJson("[1,[2],3]", "", {.Values = 4}), DataError);
}

TEST(Record, ErrorsNameTheLine)
{
    try
    {
        Types types;
        Save save;
        ReadRecord(types, "{ // a comment\n  \"Name\": \"x\",\n  \"Exact\":\n    \"y\"\n}", save, {}, "some.json");
        FAIL();
    }
    catch (const DataError& error)
    {
        EXPECT_EQ(std::string(error.what()).rfind("some.json:4: ", 0), 0u) << error.what();
    }
}

/// A stranger's level ends up in the log of a server if it cannot be read.
TEST(Record, ErrorsQuoteOnlyALittleOfALongText)
{
    try
    {
        ParseJson("\"" + std::string(100'000, 'x'), "");
        FAIL();
    }
    catch (const DataError& error)
    {
        EXPECT_LT(std::string(error.what()).size(), 1000u);
    }
}

} // namespace tarnwick
