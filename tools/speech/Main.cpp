/*
 * Records the sentences of one speech sheet as sound files, and skips those whose source has not
 * changed. Cast supplies the speakers and language rules from a template of the game, and bake
 * compares a fingerprint of each sentence with the list left by the previous run. What differs is
 * spoken and written anew, clips that are no longer in the sheet are deleted, and the new list is
 * saved at the end.
 */
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/describe/TypeOf.h"
#include "presentation/speech/SpeechSheet.h"
#include "presentation/speech/SpokenLanguage.h"
#include "tools/speech/Voice.h"
#include <filesystem>
#include <iostream>

using namespace tarnwick;

namespace
{
/// Each speaker's way of speaking, from the game's SpeechAudioManager.
struct Cast : SpokenLanguages
{
    struct Speaker
    {
        std::string Voice;
        int WordsPerMinute;
    };
    std::map<std::string, Speaker> Speakers;

    // Expects the manager in the first component of the template. If two speakers have the same
    // name, the later one counts.
    explicit Cast(const std::string& file)
    {
        const Node tree = ParseJson(Files::ReadText(file), file);
        const Node& manager = *tree.Find("components")->Items().at(0).Find("SpeechAudioManager");
        for (const Node& speaker : manager.Find("SpeakerDefinitions")->Items())
            Speakers[speaker.Find("SpeakerName")->Text()] = {speaker.Find("Voice")->Text(),
                                                             static_cast<int>(speaker.Find("WordsPerMinute")->Whole())};
        Types types;
        Reader reader(types, file);
        // A field that the template does not contain keeps its default value.
        auto read = [&]<class T>(const char* name, T& into)
        {
            if (const Node* node = manager.Find(name))
                ValueOps<T>::Read(reader, *node, into);
        };
        read("SpokenLanguageOverrides", SpokenLanguageOverrides);
        read("SpokenWordSubstitutions", SpokenWordSubstitutions);
    }
};

/// Change this number to record everything again.
constexpr const char* WayOfRecording = "2\n";

/// Returns a hash that changes with every letter.
std::string fingerprint(const std::string& text)
{
    uint64_t sum = 14695981039346656037u;
    for (unsigned char letter : text)
        sum = (sum ^ letter) * 1099511628211u;
    return std::to_string(sum);
}

/// Reads what has already been recorded of this sheet. Each line has a clip's name, a tab, and the fingerprint of its
/// source.
std::map<std::string, std::string> readList(const std::string& file)
{
    std::map<std::string, std::string> clips;
    if (Files::FileExists(file))
        for (const std::string& line : Split(Files::ReadText(file), '\n'))
            if (const size_t tab = line.find('\t'); tab != std::string::npos)
                clips[line.substr(0, tab)] = line.substr(tab + 1);
    return clips;
}

// An exception leaves the old list in place. Clips that were already recorded with a new
// fingerprint are then made again by the next run.
void bake(const std::string& sheet, const std::string& list, const Cast& cast, const std::filesystem::path& voices)
{
    // The clip names in the list are relative to the folder above the list's own:
    // BAKED/speech/Intro-en.list gives BAKED.
    const std::filesystem::path baked = std::filesystem::path(list).parent_path().parent_path();
    const std::string name = std::filesystem::path(sheet).stem().string();
    // Takes what follows the first hyphen: "Intro-pt-br" gives "pt-br". Without a hyphen, npos + 1
    // is 0 and the whole name is used.
    const std::string language = name.substr(name.find('-') + 1);
    auto recipe = [&](const std::string& of) { return Files::ReadText(voices / (of + ".voice")); };

    SpeechSheetReader reader;
    reader.Read(Files::ReadText(sheet), sheet);
    std::map<std::string, std::string> before = readList(list), now;
    Sox sox;
    for (const auto& [key, sequence] : reader.Sequences())
        for (size_t i = 0; i < sequence->Sentences.size(); ++i)
        {
            const SpeechSentence& sentence = sequence->Sentences[i];
            const std::string speakerName = EnumName(sentence.SpeakerName);
            auto speaker = cast.Speakers.find(speakerName);
            if (speaker == cast.Speakers.end())
                throw std::runtime_error(speakerName + " has no voice");
            const auto& [voice, wordsPerMinute] = speaker->second;
            const std::string own = cast.GetVoiceOverride(voice, sentence.SpeakerName, language);
            // The fraction is cut off: 150 words with a multiplier of 1.25 give 187. The
            // multiplier is looked up with the speaker's usual voice, not with the override.
            const int pace = static_cast<int>(static_cast<float>(wordsPerMinute) *
                                              cast.GetRateMultiplier(voice, sentence.SpeakerName, language));
            const std::string text = cast.ReplaceSpokenWords(sentence.SpeechText, language);
            const std::string clip = VoiceClipPath(language, key, static_cast<int>(i)) + ".ogg";
            // Holds the text of the voice file, the final pace and the text after substitutions,
            // so a change to one of them records the clip again. The line breaks keep neighbouring
            // values apart: without them, pace 15 before "0 men" would look like pace 150 before "
            // men".
            const std::string made =
                fingerprint(WayOfRecording + recipe(own) + "\n" + std::to_string(pace) + "\n" + text);
            // Two sequences with the same path would overwrite each other's clip, so the second
            // one stops the run.
            if (!now.try_emplace(clip, made).second)
                throw std::runtime_error("'" + key + "' has the same file name as another sequence");
            const std::string file = baked / clip;
            auto known = before.find(clip);
            // The file is checked too, so that a clip that was deleted by hand comes back although
            // the list still names it.
            if (known != before.end() && known->second == made && Files::FileExists(file))
                continue;
            Files::CreateFolder(std::filesystem::path(file).parent_path());
            sox.Write(file, Record(sox, ReadVoice(recipe(own), recipe), language, text, pace), 1, RateOfVoices);
        }
    // Goes by the old list, so files in the folder that no list entry names are left alone.
    for (const auto& [clip, made] : before)
        if (!now.contains(clip))
            Files::Delete(baked / clip);
    std::string text;
    for (const auto& [clip, made] : now)
        text += clip + "\t" + made + "\n";
    Files::WriteText(list, text);
}
} // namespace

/// For the leak sanitiser: sox does not free the state of its Vorbis encoder when it closes a file.
extern "C" const char* __lsan_default_suppressions() { return "leak:lsx_realloc"; }

// Returns 2 for a wrong number of arguments and 1 for a failure. The Cast is built inside the try
// block, so errors in its template are reported as well.
int main(int count, char** values)
{
    if (count != 5)
    {
        std::cerr << "bake_speech SHEET-LANGUAGE.txt BAKED/speech/SHEET-LANGUAGE.list SETUP.template VOICES\n";
        return 2;
    }
    try
    {
        bake(values[1], values[2], Cast(values[3]), values[4]);
    }
    catch (const std::exception& error)
    {
        std::cerr << values[1] << ": " << error.what() << "\n";
        return 1;
    }
    return 0;
}
