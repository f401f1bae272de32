#include "presentation/speech/SpeechSheet.h"
#include "core/settings/DifficultyTier.h"
#include "editor/LevelEditorDialogueManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/base/Text.h"
#include "engine/describe/EnumNames.h"
#include "flow/levels/LevelLists.h"
#include "level/document/LevelEditorLevelData.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "tests/support/game/GameApp.h"
#include <algorithm>
#include <cstring>
#include <gtest/gtest.h>
#include <set>

namespace tarnwick
{

namespace
{
/// Voices spell a word without a vowel letter by letter.
bool canBeSaid(const std::string& word)
{
    return std::ranges::any_of(word, [](unsigned char letter)
                               { return letter > 127 || std::strchr("aeiouyAEIOUY", letter); });
}
} // namespace

TEST(SpeechSheet, ReadsSequencesOverSeveralSheets)
{
    SpeechSheetReader reader;
    reader.Read(" Hello \t Zerozevidizo \t Good evening. \t 0.5 \tignored\r\n"
                "   \t\t  \r\n"
                "\tAnalysisBot\tIs it?\tsoon\n"
                "Alone\t\n"
                "Hello\tGhost\tToo late.\t1\n"
                "\tGhost\tToo late as well.\t1\n"
                "Last\tGhost\tBoo.\t1",
                "First");
    reader.Read("\tGhost\tAgain.\t2\n", "Second");

    const SpeechSequence& hello = *reader.Sequences().at("Hello");
    ASSERT_EQ(hello.Sentences.size(), 2u);
    EXPECT_EQ(hello.Sentences[0].SpeakerName, SpeakerNames::Zerozevidizo);
    EXPECT_EQ(hello.Sentences[0].SpeechText, "Good evening.");
    EXPECT_EQ(hello.Sentences[0].DelayBeforeNext, 0.5f);
    EXPECT_EQ(hello.Sentences[1].DelayBeforeNext, 0);
    EXPECT_EQ(hello.GetSentence(-1), nullptr);
    EXPECT_EQ(hello.GetSentence(2), nullptr);
    EXPECT_TRUE(reader.Sequences().at("Alone")->Sentences.empty());
    EXPECT_EQ(reader.Sequences().at("Last")->Sentences.size(), 2u);
}

TEST(SpeechSheet, RefusesWhatIsNotInTheFormat)
{
    for (const char* text : {"one cell", "Name\tGhost\tthree cells", "Name\tNobody\tWho?\t1", "Name\t31\tA number.\t1",
                             "\tGhost\tBefore any name.\t1"})
        EXPECT_THROW(SpeechSheetReader().Read(text, "Test"), std::runtime_error) << text;
}

TEST(SpokenLanguages, PreferTheVoiceOfOneSpeaker)
{
    SpokenLanguages all;
    all.SpokenLanguageOverrides = {
        {.LanguageCode = "de",
         .VoiceOverrides = {{.EnglishVoice = "Heavy", .TargetVoice = "Schwer", .RateMultiplier = 0.5f},
                            {.SpecificSpeaker = SpeakerNames::Ghost, .TargetVoice = "Geist"}},
         .WordSubstitutions = {{"Zero", "Null"}}}};
    all.SpokenWordSubstitutions = {{"Null", "None"}};
    EXPECT_EQ(all.GetVoiceOverride("Heavy", SpeakerNames::Ghost, "de"), "Geist");
    EXPECT_EQ(all.GetVoiceOverride("Heavy", SpeakerNames::Emperor, "de"), "Schwer");
    EXPECT_EQ(all.GetVoiceOverride("Heavy", SpeakerNames::Ghost, "fr"), "Heavy");
    EXPECT_EQ(all.GetRateMultiplier("Heavy", SpeakerNames::Emperor, "de"), 0.5f);
    EXPECT_EQ(all.GetRateMultiplier("Light", SpeakerNames::Emperor, "de"), 1);
    EXPECT_EQ(all.ReplaceSpokenWords("Zero points", "de"), "None points");
    EXPECT_EQ(all.ReplaceSpokenWords("Zero points", "en"), "Zero points");
}

/// Checks every line of the game in every language.
TEST(SpokenLines, AreWholeInEveryLanguage)
{
    GameApp app;
    const SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    for (const char* text : {"It causes them.", "He refused to fight."}) // contain "uses the" and "used to"
        EXPECT_EQ(speech.ReplaceSpokenWords(text, "en"), text);
    const SpeechSequences english = speech.ReadSpreadsheetsFromDisk("en");
    for (const char* language : {"en", "de", "zh-CN"})
    {
        const SpeechSequences lines = speech.ReadSpreadsheetsFromDisk(language);
        EXPECT_EQ(lines.size(), english.size()) << language;
        std::set<std::string> names;
        for (const std::string& path : speech.PathsUnderResources)
            for (const std::string& line : Split(app.Resources.Text(path + "-" + language).value(), '\n'))
            {
                const std::string name = Trim(line.substr(0, line.find('\t')));
                EXPECT_TRUE(name.empty() || names.insert(name).second) << "nobody hears the second one: " << line;
            }
        for (const auto& [name, sequence] : english)
        {
            ASSERT_TRUE(lines.contains(name)) << language << " lacks " << name;
            const SpeechSequence& same = *lines.at(name);
            ASSERT_EQ(same.Sentences.size(), sequence->Sentences.size()) << language << " " << name;
            for (int i = 0; const SpeechSentence* sentence = sequence->GetSentence(i); ++i)
            {
                EXPECT_EQ(same.GetSentence(i)->SpeakerName, sentence->SpeakerName) << language << " " << name;
                const std::string& text = same.GetSentence(i)->SpeechText;
                EXPECT_FALSE(text.empty()) << language << " " << name;
                for (const std::string& word :
                     SplitAtWhiteSpace(Replace(speech.ReplaceSpokenWords(text, language), "—", "")))
                    EXPECT_TRUE(canBeSaid(word)) << language << " " << name << ": " << word;
                const auto clip = app.Resources.Load<Sound>(VoiceClipPath(language, name, i));
                ASSERT_TRUE(clip) << "nobody has recorded " << language << " " << name;
                EXPECT_GT(clip->Length(), 0.2) << language << " " << name;
                EXPECT_LT(clip->Length(), 12) << language << " " << name;
            }
        }
    }
}

TEST(SpokenLines, CoverWhateverTheGameMaySay)
{
    GameApp app;
    const SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    std::vector<std::string> names{"AnnounceVictory",          "AnnounceDefeat",
                                   "AnnounceCloneCreated",     "AnnounceCloneActivated",
                                   "AnnounceAccessDenied",     "HelpReturnToElevator",
                                   "ReturnToElevator",         "PlayerCreatedClone",
                                   "PlayerKilledClone",        "UpgradeBotSelectedUpgrade",
                                   "VolumeRobotHello",         "VozadizaraIsImmuneToSawblades",
                                   "GenericVictory",           "GenericDefeat",
                                   "DefeatDemoVersion",        "DefeatStoryChapter3",
                                   "DefeatStoryChapter4",      "FirstEndlessLevelIntro",
                                   "GarbageRobotCollect",      "GarbageRobotDamage",
                                   "ForcefieldRepulsedPlayer", "ForcefieldRepulsedArrow"};
    for (const EnumEntry& tier : EnumEntries<DifficultyTier>())
        if (tier.Name != "None" && tier.Name != "DebugTest")
            for (const char* occasion : {"Difficulty", "EndlessVictory", "EndlessDefeat"})
                names.push_back(occasion + std::string(tier.Name));
    for (const LevelDialogueTagCollection& tags : LevelEditorDialogueManager::ParseSpreadSheet())
        for (const std::string& tag : tags.Tags)
            names.push_back("LevelIntro-tag_" + tag);
    const std::string folder(LevelEditorLevelData::BuiltInFolder);
    for (const char* mode : {"endless", "challenges", "duel"})
    {
        const std::vector<std::string> levels = app.Resources.List(folder + mode, ".json");
        EXPECT_FALSE(levels.empty()) << mode;
        for (const std::string& level : levels)
        {
            const auto document = LevelEditorLevelData::LoadBuiltIn(level.substr(folder.size()));
            ASSERT_TRUE(document) << level;
            EXPECT_NE(document->DialogueTag, "") << level << " is introduced by nobody";
            names.push_back("LevelIntro-tag_" + document->DialogueTag);
        }
    }
    for (const bool isCoop : {false, true})
        for (const ChallengeDefinition& challenge : ChallengeManager::Instance()->GetChallenges(isCoop))
        {
            names.push_back("ChallengeVictory" + challenge.ChallengeID);
            if (challenge.UseEndlessLevels) // other challenges have levels with their own introductions
                names.push_back("FirstChallengeIntro_" + challenge.ChallengeID);
        }
    for (const std::string& name : names)
        EXPECT_TRUE(speech.HasSpeechWithNameVariant(name + "-2") || speech.HasSpeechWithNameVariant(name + "-1"))
            << name << " is said in one way at the most";
    const std::string story = "flow/lists/Story";
    for (const auto& level : LevelLists::Parse(app.Resources.Text(story).value(), story))
        EXPECT_TRUE(speech.HasSpeechWithNameVariant("LevelIntro-" + level->LevelID)) << level->LevelID;
}

} // namespace tarnwick
