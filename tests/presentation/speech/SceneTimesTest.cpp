#include "engine/animation/AnimationClip.h"
#include "engine/base/Text.h"
#include "level/document/LevelEditorLevelData.h"
#include "level/timeline/AnimatedPropertyTrack.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "tests/support/game/GameApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
struct Line
{
    double Begin;
    std::string Text;
    bool IsTyped;
};

/// Returns the lines of each scene in a level, in order.
std::vector<std::vector<Line>> scenesOf(const LevelEditorLevelData& level)
{
    std::vector<std::vector<Line>> scenes;
    for (const LevelEditorLevelObject& object : level.RootLevelObject->Children)
        for (const auto& value :
             object.CustomInspectorStringValues.value_or(std::vector<std::shared_ptr<CustomInspectorStringValue>>()))
        {
            if (value->ClassName != "LevelEditorAnimation" || value->FieldName != "TrackData")
                continue;
            std::vector<Line>& lines = scenes.emplace_back();
            for (const auto& track : ReadTrackData(value->Value.value_or("")))
                if (track->PropertyType == AnimatedPropertyType::PlaySpeechSentence ||
                    track->PropertyType == AnimatedPropertyType::Speak)
                    for (const auto& key : track->Keyframes)
                        lines.push_back({key->Frame / double(LevelEditorAnimationManager::SamplesPerSecond),
                                         static_cast<const AnimatedStringKeyframe&>(*key).Value,
                                         track->PropertyType == AnimatedPropertyType::Speak});
            std::ranges::sort(lines, {}, &Line::Begin);
        }
    return scenes;
}

/// Returns the length of the longest variant, in the language that takes longest.
double longest(App& app, const std::map<std::string, SpeechSequences>& languages, const Line& line)
{
    std::string name = "Realtime_" + line.Text;
    int sentence = 0;
    if (line.IsTyped)
        std::erase_if(name, [](char letter) { return std::string_view("!?.,").find(letter) != std::string::npos; });
    else
    {
        const std::vector<std::string> parts = Split(line.Text, '|');
        name = parts[0], sentence = ToInt(parts[1]).value();
    }
    double length = 0;
    for (const auto& [language, sequences] : languages)
        for (const auto& [key, sequence] : sequences)
            if (key == name || (key.starts_with(name + "-") && ToInt(key.substr(name.size() + 1))))
                if (const auto clip = app.Resources.Load<Sound>(VoiceClipPath(language, key, sentence)))
                    length = std::max(length, clip->Length());
    return length;
}
} // namespace

TEST(SceneTimes, LeaveEverybodyTheTimeToSpeak)
{
    GameApp app;
    const SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    std::map<std::string, SpeechSequences> languages;
    for (const char* language : {"en", "de", "zh-CN"})
        languages[language] = speech.ReadSpreadsheetsFromDisk(language);
    int pairs = 0;
    for (const std::string& file : app.Resources.List("Data/LevelEditorLevels/story", ".json"))
    {
        const auto level = LevelEditorLevelData::LoadBuiltIn("story/" + file.substr(file.rfind('/') + 1));
        ASSERT_TRUE(level) << file;
        for (const std::vector<Line>& lines : scenesOf(*level))
            for (size_t i = 0; i + 1 < lines.size(); ++i, ++pairs)
                EXPECT_LE(longest(app, languages, lines[i]), lines[i + 1].Begin - lines[i].Begin)
                    << file << ", second " << lines[i].Begin << ": " << lines[i].Text;
    }
    EXPECT_GT(pairs, 20);
}

TEST(SceneTimes, FilmsInterruptNobody)
{
    struct Film
    {
        const char *Clip, *Sequence, *From, *To;
    };
    GameApp app;
    for (const char* language : {"en", "de", "zh-CN"})
    {
        const SpeechSequences sequences = SpeechAudioManager::Instance()->ReadSpreadsheetsFromDisk(language);
        for (const Film& film :
             {Film{"EndSequence", "StoryC3_End_BluescreenTransferStart", "", "OnEmerorLanded"},
              Film{"EndSequence", "StoryC3_End_EmperorInterrupts", "OnEmerorLanded", "ShowEndOfChapter3Panel"},
              Film{"EndSequence_Flashback", "StoryC3_End_BluescreenTransferStart", "",
                   "OnFlashbackAnimationReachedEnd"}})
        {
            const auto clip = app.Resources.Load<AnimationClip>(std::string("story/mainframe/") + film.Clip);
            const auto timeOf = [&](const std::string& call)
            { return call.empty() ? 0 : std::ranges::find(clip->Events, call, &ClipEvent::Method)->Time; };
            const SpeechSequence& sequence = *sequences.at(film.Sequence);
            double length = 0;
            for (size_t i = 0; i < sequence.Sentences.size(); ++i)
                length +=
                    app.Resources.Load<Sound>(VoiceClipPath(language, film.Sequence, static_cast<int>(i)))->Length() +
                    (i + 1 < sequence.Sentences.size() ? sequence.Sentences[i].DelayBeforeNext : 0);
            EXPECT_LT(length, timeOf(film.To) - timeOf(film.From)) << language << ": " << film.Sequence;
        }
    }
}

} // namespace tarnwick
