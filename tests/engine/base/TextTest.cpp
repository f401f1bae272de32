/*
 * Checks text conversion, number and date parsing, GUIDs and the splitting of Japanese into
 * phrases. Most tests are tables of input and expected output, with the inputs that must be
 * refused beside those that must be read. Refusal shows as an empty optional, or as an empty
 * string for GUIDs.
 */
#include "engine/base/Text.h"
#include "engine/base/Calendar.h"
#include "engine/base/Guid.h"
#include "engine/base/Phrases.h"
#include <algorithm>
#include <gtest/gtest.h>
#include <limits>

using namespace tarnwick;
using Strings = std::vector<std::string>;

TEST(Text, ConvertsBetweenEncodings)
{
    const std::string text = "aé日😀";
    EXPECT_EQ(ToCodePoints(text), U"aé日😀");
    EXPECT_EQ(ToUtf16(text), u"aé日😀");
    // The emoji lies beyond 16 bits and takes two units, the other three characters one each.
    EXPECT_EQ(ToUtf16(text).size(), 5u);
    EXPECT_EQ(FromCodePoints(U"aé日😀"), text);
}

TEST(Text, WhatIsNoTextReadsAsReplacementCharacters)
{
    // These are bytes that cannot start a character, cut-off sequences, an overlong zero, a
    // surrogate and a number above the Unicode range. The x must survive, so a broken sequence may
    // not swallow the byte after it.
    for (std::string_view bad : {"\xFF", "\x80", "\xC3", "\xC0\x80", "\xED\xA0\x80", "\xF4\x90\x80\x80", "\xE6\x97"})
    {
        std::u32string read = ToCodePoints(std::string(bad) + "x");
        EXPECT_EQ(read.front(), 0xFFFDu);
        EXPECT_EQ(read.back(), U'x');
    }
}

TEST(Text, SplitsTrimsAndReplaces)
{
    // Split keeps empty pieces, even the one after the last separator, whereas SplitAtWhiteSpace
    // drops them and also knows the wide space U+3000.
    EXPECT_EQ(Split("a  b "), (Strings{"a", "", "b", ""}));
    EXPECT_EQ(Split("", ','), Strings{""});
    EXPECT_EQ(SplitAtWhiteSpace(" a \t\r\n b\u3000日本 "), (Strings{"a", "b", "日本"}));
    EXPECT_EQ(SplitAtWhiteSpace("  "), Strings{});
    EXPECT_EQ(Join(Split("a,,b", ','), ";"), "a;;b");
    EXPECT_EQ(Trim("\u00A0 a b\n"), "a b");
    EXPECT_EQ(Trim(" \t "), "");
    // Matches do not overlap: the first two letters become b and the third remains.
    EXPECT_EQ(Replace("aaa", "aa", "b"), "ba");
    EXPECT_EQ(Replace("aaa", "", "b"), "aaa");
}

TEST(Text, LowersLettersOfEveryScriptThatHasTwoCases)
{
    // The signs next to the letter ranges, such as @, [ and ×, must stay as they are.
    EXPECT_EQ(LowerCase("ABZ[@ÀÞ×ŸŁŐŻİƯ ΑΣΏ ЖЁЯҐ Ա Ａ 日本"), "abz[@àþ×ÿłőżiư ασώ жёяґ ա ａ 日本");
    const std::string lower = "az{ßÿ÷ıłőżžſ ασςώ жёяґӂ ա ａ";
    EXPECT_EQ(LowerCase(lower), lower);
}

TEST(Text, Compares)
{
    EXPECT_TRUE(EqualIgnoringCase("Straße ÉCOLE", "straße école"));
    EXPECT_LT(CompareIgnoringCase("a", "B"), 0);
    EXPECT_LT(CompareIgnoringCase("ab", "ABC"), 0);
    Strings names{"Zoe", "émile", "Emil", "Ünal", "anna", "Anna", "Emily", "Åsa", "bo"};
    std::sort(names.begin(), names.end(), [](const auto& a, const auto& b) { return CompareNames(a, b) < 0; });
    // Accents do not move a name away from its base letter: émile stands between Emil and Emily,
    // as emile would.
    EXPECT_EQ(names, (Strings{"anna", "Anna", "Åsa", "bo", "Emil", "émile", "Emily", "Ünal", "Zoe"}));
}

TEST(Text, WritesNumbersShortAndReadsThemBack)
{
    struct
    {
        float Value;
        const char* Text;
    } cases[] = {{3, "3"},
                 {0.1f, "0.1"},
                 {-1.5f, "-1.5"},
                 {100000, "100000"},
                 {0, "0"},
                 {1e20f, "1E+20"},
                 {1e-7f, "1E-07"},
                 {1.0f / 3, "0.33333334"},
                 {1e10f, "10000000000"},
                 {std::numeric_limits<float>::infinity(), "Infinity"}};
    for (const auto& c : cases)
    {
        EXPECT_EQ(ToText(c.Value), c.Text);
        EXPECT_EQ(ToFloat(c.Text), c.Value);
    }
    EXPECT_EQ(ToText(0.1), "0.1");
    EXPECT_EQ(ToText(std::numeric_limits<float>::quiet_NaN()), "NaN");

    EXPECT_EQ(ToInt(" +12\n"), 12);
    EXPECT_EQ(ToInt("-2147483648"), std::numeric_limits<int>::min());
    // The first number is one above the largest int; it must be refused, not wrapped round.
    for (const char* text : {"", " ", "2147483648", "1.5", "12x", "+-1", "+", "1 2", "0x10"})
        EXPECT_EQ(ToInt(text), std::nullopt) << text;
    for (const char* text : {"", "1,5", "1e99", "--1", "."})
        EXPECT_EQ(ToFloat(text), std::nullopt) << text;
}

TEST(Text, FillsFormats)
{
    EXPECT_EQ(Format("{1} beats {0} {1}", "Bo", 2.5f), "2.5 beats Bo 2.5");
    EXPECT_EQ(Format("{{0}} {0}", 7), "{0} 7");
    // Placeholders without an argument stay in the text, as {2} does with only two arguments.
    EXPECT_EQ(Format("{0} {2} {x} {} {", 1, "{0}"), "1 {2} {x} {} {");
    EXPECT_EQ(Format("{0}"), "{0}");
}

TEST(Guid, IsNewEachTimeAndReadsEveryNotation)
{
    std::string guid = NewGuid();
    EXPECT_EQ(guid.size(), 36u);
    EXPECT_EQ(ReadGuid(guid), guid);
    EXPECT_NE(NewGuid(), guid);

    const std::string expected = "0f8fad5b-d9cb-469f-a165-70867728950e";
    for (const char* text : {"0F8FAD5B-D9CB-469F-A165-70867728950E", "{0f8fad5b-d9cb-469f-a165-70867728950e}",
                             "(0f8fad5b-d9cb-469f-a165-70867728950e)", " 0f8fad5bd9cb469fa16570867728950e"})
        EXPECT_EQ(ReadGuid(text), expected);
    for (const char* text :
         {"", "{}", "0f8fad5b", "0f8fad5b-d9cb-469f-a165-70867728950g", "0f8fad5bd9cb-469fa165-70867728950e"})
        EXPECT_EQ(ReadGuid(text), "");
}

TEST(Calendar, CountsTicksSinceYearOne)
{
    EXPECT_EQ(FromUtcTime({1, 1, 1, 0, 0, 0}), 0);
    EXPECT_EQ(FromUtcTime({1970, 1, 1, 0, 0, 0}), 621355968000000000);
    CalendarTime leap{2024, 2, 29, 23, 59, 58};
    // A tick is 100 nanoseconds, so 9,999,999 of them are just short of a second and must not
    // change the time shown.
    EXPECT_EQ(ToUtcTime(FromUtcTime(leap) + 9'999'999), leap);
    EXPECT_GT(UtcNow(), FromUtcTime({2024, 1, 1}));
    EXPECT_LT(UtcNow(), FromUtcTime({3000, 1, 1}));
}

TEST(Calendar, ShowsLocalTime)
{
    // In this notation the sign is reversed: -3:30 means ahead of UTC. So 21:00:05 becomes
    // 00:30:05 on the next day, here in the next year.
    setenv("TZ", "XYZ-3:30", 1);
    tzset();
    EXPECT_EQ(ToLocalTime(FromUtcTime({2021, 12, 31, 21, 0, 5})), (CalendarTime{2022, 1, 1, 0, 30, 5}));
    unsetenv("TZ");
    tzset();
}

TEST(Calendar, ReadsAndWritesDates)
{
    int64_t time = FromUtcTime({2021, 5, 9, 18, 30, 0});
    // All four name the same moment: 20:30 less 2 hours and 13:00 plus 5:30 are both 18:30, and a
    // time without a zone counts as UTC.
    for (const char* text :
         {"2021-05-09T18:30:00Z", "2021-05-09 18:30", "2021-05-09T20:30:00+02:00", "2021-05-09T13:00:00-0530"})
        EXPECT_EQ(ReadTime(text), time) << text;
    // Seven decimals make whole ticks; further digits are cut off.
    EXPECT_EQ(ReadTime("2021-05-09T18:30:00.1234567891Z"), time + 1234567);
    EXPECT_EQ(ReadTime("2021-05-09"), FromUtcTime({2021, 5, 9}));
    for (const char* text :
         {"", "yesterday", "2021-02-29", "2021-13-01", "2021-05-09T25:00:00Z", "2021-05-09T18:30:00Zx"})
        EXPECT_EQ(ReadTime(text), std::nullopt) << text;
    EXPECT_EQ(LongDate({2021, 5, 9}, "en"), "9 May 2021");
    EXPECT_EQ(LongDate({2021, 3, 9}, "de"), "9. März 2021");
    EXPECT_EQ(LongDate({2021, 5, 9}, "zh-CN"), "2021年5月9日");
}

TEST(Phrases, KeepWordsWithTheirParticlesAndPunctuation)
{
    EXPECT_EQ(SplitIntoPhrases("ロボットを破壊して、次のレベルへ進もう！"),
              (Strings{"ロボットを", "破壊して、", "次の", "レベルへ", "進もう！"}));
    EXPECT_EQ(SplitIntoPhrases("お金を3枚あげる"), (Strings{"お金を", "3枚あげる"}));
    // An opening bracket joins the word after it, closing brackets and full stops the word before.
    EXPECT_EQ(SplitIntoPhrases("彼は「はい」と言った。"), (Strings{"彼は", "「はい」", "と", "言った。"}));
    EXPECT_EQ(SplitIntoPhrases(""), Strings{});
}
