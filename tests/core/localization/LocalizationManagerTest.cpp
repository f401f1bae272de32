#include "core/localization/LocalizationManager.h"
#include "core/CoreTypes.h"
#include "core/foundation/ErrorManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/ChangeLanguageButton.h"
#include "core/localization/GenericKeyboardHint.h"
#include "core/localization/LocalizedUIPositionOffset.h"
#include "core/localization/StringTable.h"
#include "core/persistence/DataRepository.h"
#include "core/settings/SettingsManager.h"
#include "engine/app/TestApp.h"
#include "engine/base/Files.h"
#include "engine/base/Phrases.h"
#include "engine/base/Text.h"
#include "engine/input/ControlMapper.h"
#include "engine/ui/Dropdown.h"
#include "match/EmoteManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
class SpeechlessInGerman : public SpeechAudioManager
{
    void RefreshCommentDictionaryToMatchCurrentLanguage() override
    {
        if (SettingsManager::Instance()->GetCurrentLanguageID() == "de")
            throw std::runtime_error("no sheet");
    }
};

struct LocalizationTest : testing::Test
{
    TestApp App;
    SettingsManager* Settings = nullptr;
    LocalizationManager* Languages = nullptr;
    int Switches = 0;

    void SetUp() override
    {
        AddCoreTypes(App.Types);
        std::string folder = App.Settings.Saves + "/data";
        App.Resources.Folders.insert(App.Resources.Folders.begin(), folder);
        Files::CreateFolder(folder);
        Files::WriteText(folder + "/Test-en.txt",
                         "Fight\tFight!\nStart Match!\tStart Match!\nMar {0}\tMar {0}\nHard\tHard\n\tno id\n");
        Files::WriteText(folder + "/Test-de.txt", "fight\tKämpf!\nMar {0}\t{0}. März\nHard\tSchwer\n");
        Files::WriteText(folder + "/Test-ja.txt",
                         "fight\t戦え！\nlong\t今日は天気がとても良いので散歩に行きましょう。\n");
        App.World.Create("Events").Add<GlobalEventManager>().AddEventListener(GlobalEvents::UILanguageChanged,
                                                                              Callback<>([this] { ++Switches; }));
        App.World.Create("Errors").Add<ErrorManager>();
        App.World.Create("Speech").Add<SpeechlessInGerman>();
        App.World.Create("Emotes").Add<EmoteManager>();
        App.World.Create("Store").Add<DataRepository>();
        Languages = &App.World.Create("Languages").Add<LocalizationManager>();
        Languages->PathUnderResourcesToUISpreadsheet = "Test";
        Languages->SupportedLanguages = {{.LanguageCode = "en"}, {.LanguageCode = "de"}, {.LanguageCode = "ja"}};
        (Settings = &App.World.Create("Settings").Add<SettingsManager>())->Initialize();
    }
    Label& label(const std::string& text, const std::string& id = {})
    {
        Object& object = App.World.Create("Label");
        Label& label = object.Add<Label>();
        label.Text = text;
        label.Outline = 1.5f, label.LargestSize = 30;
        object.Add<LocalizedTextField>();
        if (!id.empty())
            object.Find<LocalizedTextField>()->ChangeIDAndTryLocalize(id);
        return label;
    }
};
} // namespace

TEST(StringTable, ReadsIdsAndTexts)
{
    auto table = ReadStringTable("Id\tText\n"
                                 "  Start NOW  \t  Go<br>now  \r\n"
                                 "two\ttabs\there\nno tab\n   \n\t\n"
                                 "first\tkept\nfirst\t\nlate\t \nlate\tcame\nblank\t  \n");
    EXPECT_EQ(table,
              (std::map<std::string, std::string>{
                  {"id", "Text"}, {"start now", "Go\nnow"}, {"first", "kept"}, {"late", "came"}, {"blank", ""}}));
}

TEST(StringTable, BreaksJapaneseBetweenPhrases)
{
    const std::string text = "今日は天気がとても良いので散歩に行きましょう。";
    for (int limit : {5, 8, 10, 12})
    {
        std::vector<std::string> lines = Split(BreakJapaneseLines(text, limit), '\n');
        EXPECT_EQ(Join(lines, ""), text);
        // No line exceeds the limit by more than half of its last phrase.
        for (const std::string& line : lines)
        {
            int over = static_cast<int>(ToUtf16(line).size()) - limit;
            int last = static_cast<int>(ToUtf16(SplitIntoPhrases(line).back()).size());
            EXPECT_LE(over * 2, last) << limit << " " << line;
        }
    }
}

TEST_F(LocalizationTest, TextsFollowTheLanguage)
{
    EXPECT_EQ(Languages->GetTranslatedString("Fight"), "");
    EXPECT_FALSE(Languages->HasTranslatedString("Fight"));
    Languages->Initialize();
    EXPECT_EQ(Languages->GetTranslatedString(" FIGHT "), "Fight!");
    EXPECT_EQ(Languages->GetTranslatedString(" No Such "), "[nl: no such]");
    EXPECT_FALSE(Languages->HasTranslatedString("No Such"));
    EXPECT_FALSE(Languages->HasTranslatedString(" "));
    EXPECT_EQ(Languages->GetMonthPlusDay({2021, 3, 9}), "Mar 9");

    ChangeLanguageButton& german = App.World.Create("Button").Add<ChangeLanguageButton>();
    german.LanguageCode = "de";
    german.OnChangeLanguageBottonClicked(); // there is no commentators' speech in this language
    EXPECT_EQ(Settings->GetCurrentLanguageID(), "de");
    EXPECT_EQ(Languages->GetTranslatedString("Fight"), "Kämpf!");
    EXPECT_EQ(Languages->GetMonthPlusDay({2021, 3, 9}), "9. März");
    EXPECT_EQ(Switches, 1);

    // A language that the game does not support. The choice is saved and reported, but the texts do not change.
    EXPECT_THROW(Languages->SetCurrentLanguage("xx"), std::runtime_error);
    EXPECT_EQ(Settings->GetCurrentLanguageID(), "xx");
    EXPECT_EQ(Languages->GetTranslatedString("Fight"), "Kämpf!");
    EXPECT_EQ(Languages->GetTranslatedString("Fight", 3), "Kämpf!");
    EXPECT_EQ(label("", "Hard").Text, "Schwer");
    EXPECT_EQ(Switches, 1);
    EXPECT_EQ(ErrorManager::Instance()->SuppressedExceptions().size(), 1u);
}

TEST_F(LocalizationTest, BeginsWithTheLanguageOfTheMachine)
{
    struct Case
    {
        const char *System, *Last, *Chosen, *Result;
    };
    for (const Case& c : std::vector<Case>{{"", "", "", "en"},
                                           {"de", "", "", "de"},
                                           {"de", "", "ja", "ja"},
                                           // the player never chose a language other than the system's
                                           {"de", "ja", "ja", "de"},
                                           {"de", "ja", "en", "en"},
                                           {"", "ja", "ja", "ja"},
                                           {"de", "ja", "xx", "de"},
                                           {"", "ja", "xx", "ja"}})
    {
        Settings->SetLastLanguageID(c.Last);
        EXPECT_EQ(Languages->GetLanguageBasedOn(c.System, c.Chosen), c.Result)
            << c.System << "/" << c.Last << "/" << c.Chosen;
    }
}

TEST_F(LocalizationTest, LabelsFollowTheLanguage)
{
    Languages->SupportedLanguages[1].OutlineMultiplier = 2;
    Languages->SupportedLanguages[1].UIFontScale = 0.75f;
    Languages->SupportedLanguages[1].UIFont = App.Resources.Load<Font>("ui/fonts/Heading");
    Languages->Initialize();
    Label& own = label("Fight");
    Label& plain = label("R2-D2");
    Label& given = label("", "Start Match!");
    App.Frames();
    EXPECT_EQ(own.Text, "Fight!");
    EXPECT_EQ(given.Text, "Start Match!");

    Languages->SetCurrentLanguage("de");
    EXPECT_EQ(own.Text, "Kämpf!");
    EXPECT_EQ(own.Outline, 3);
    EXPECT_EQ(own.LargestSize, 22); // rounds half to even
    EXPECT_EQ(own.Font, Languages->SupportedLanguages[1].UIFont);
    EXPECT_EQ(plain.Text, "R2-D2");
    EXPECT_EQ(plain.Font, own.Font);
    EXPECT_EQ(given.Text, "Start Match!"); // there is no text to replace it

    LocalizedTextField& field = *own.Self().Find<LocalizedTextField>();
    field.ChangeTextAndTryLocalize("07:30");
    EXPECT_EQ(own.Text, "07:30");
    Languages->SetCurrentLanguage("en");
    EXPECT_EQ(own.Text, "Fight!");
    EXPECT_EQ(own.Outline, 1.5f);
    EXPECT_EQ(own.LargestSize, 30);
    EXPECT_EQ(own.Font, nullptr);
}

TEST_F(LocalizationTest, DropdownsKeepWhatTheyHadBeforeTranslation)
{
    Languages->Initialize();
    Dropdown& levels = App.World.Create("Levels").Add<Dropdown>();
    levels.Options = {{.Text = "Hard"}};
    levels.Options = Languages->GetTranslatedOptionData(levels);
    Languages->SetCurrentLanguage("de");
    levels.Options = Languages->GetTranslatedOptionData(levels);
    EXPECT_EQ(levels.Options.at(0).Text, "Schwer");
}

TEST_F(LocalizationTest, ElementsMoveALittleInSomeLanguages)
{
    Languages->Initialize();
    Object& element = App.World.Create("Element");
    Rectangle& place = element.Add<Rectangle>();
    place.SetAnchoredPosition({10, 20});
    element.Add<LocalizedUIPositionOffset>().LanguageOffsets = {{"de", {0, -5}}};
    App.Frames();
    Languages->SetCurrentLanguage("de");
    EXPECT_EQ(place.AnchoredPosition(), Vector2(10, 15));
    Languages->SetCurrentLanguage("ja");
    EXPECT_EQ(place.AnchoredPosition(), Vector2(10, 20));
}

TEST_F(LocalizationTest, ElementsWaitForTheSettings)
{
    App.World.Create("Unread").Add<SettingsManager>();
    Object& element = App.World.Create("Element");
    element.Add<Rectangle>();
    element.Add<LocalizedUIPositionOffset>();
    App.Frames();
    EXPECT_EQ(App.Errors, std::vector<std::string>());
}

TEST_F(LocalizationTest, TheScreenOfControlsFollowsThereAndBack)
{
    Languages->SupportedLanguages[1].InputMapperLanguageFile = "localization/Controls-de";
    const ControlMapper& mapper = App.World.Create("Mapper").Add<ControlMapper>();
    Languages->SetCurrentLanguage("de");
    EXPECT_EQ(mapper.Label("Jump"), "Springen");
    Languages->SetCurrentLanguage("en");
    EXPECT_EQ(mapper.Label("Jump"), "Jump");
}

TEST_F(LocalizationTest, HintsOfKeysMayBeAnyText)
{
    Languages->Initialize();
    Label& shown = label("");
    GenericKeyboardHint& hint = App.World.Create("Hint").Add<GenericKeyboardHint>();
    hint.DescriptionLabel = shown;
    hint.LocalizedTextField = shown.Self().Find<LocalizedTextField>();
    for (auto [text, expected] :
         {std::pair("Fight", "Fight!"), {"Open the gate", "Open the gate"}, {"Fight", "Fight!"}})
    {
        hint.Show(text);
        EXPECT_EQ(shown.Text, expected);
    }
}

} // namespace tarnwick
