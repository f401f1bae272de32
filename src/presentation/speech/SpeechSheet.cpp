/*
 * Parses tab-separated text into named sequences and builds the paths of their recordings. A name
 * in the first cell opens a sequence, and each line with a speaker adds a sentence to the one
 * opened last. The table and the open sequence outlive a call, so several sheets can fill one
 * table.
 */
#include "presentation/speech/SpeechSheet.h"
#include "engine/base/Text.h"
#include "engine/describe/EnumNames.h"
#include <stdexcept>

namespace tarnwick
{

void SpeechSheetReader::Read(std::string_view text, const std::string& path)
{
    int number = 0;
    for (const std::string& line : Split(text, '\n'))
    {
        ++number;
        if (Trim(line).empty())
            continue;
        const std::vector<std::string> cells = Split(line, '\t');
        auto fail = [&](const std::string& what)
        { throw std::runtime_error("speech sheet " + path + ", line " + std::to_string(number) + ": " + what); };
        if (cells.size() < 2)
            fail("a line needs at least two cells");
        if (std::string name = Trim(cells[0]); !name.empty())
        {
            // Later lines fill this object through the shared pointer, after it has entered the
            // table. Under a repeated name it stays outside, so its sentences are dropped and not
            // added to the first sequence.
            _current = std::make_shared<SpeechSequence>();
            _current->SequenceName = name;
            _sequences.try_emplace(name, _current); // if a name occurs twice, the first one counts
        }
        const std::string speaker = Trim(cells[1]);
        if (speaker.empty())
            continue;
        if (cells.size() < 4)
            fail("a sentence needs four cells");
        SpeechSentence sentence{.SpeechText = Trim(cells[2])};
        bool isKnown = false;
        for (const EnumEntry& entry : EnumEntries<SpeakerNames>())
            if (entry.Name == speaker)
                sentence.SpeakerName = static_cast<SpeakerNames>(entry.Value), isKnown = true;
        if (!isKnown)
            fail("there is no speaker '" + speaker + "'");
        if (!_current)
            fail("currentSequence is null! " + path);
        // A delay that can't be read as a number counts as 0.
        sentence.DelayBeforeNext = ToFloat(cells[3]).value_or(0);
        _current->Sentences.push_back(std::move(sentence));
    }
}

std::string VoiceClipPath(const std::string& languageCode, std::string_view sequenceName, int sentenceIndex)
{
    std::string path = "speech/" + languageCode + "/";
    for (char letter : sequenceName)
    {
        // Tests single bytes, so a UTF-8 letter outside ASCII becomes several underscores. "Hello
        // you-2" with index 0 in "en" gives "speech/en/Hello_you-2.0".
        const bool isPlain = (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
                             (letter >= '0' && letter <= '9') || letter == '-' || letter == '_';
        path += isPlain ? letter : '_';
    }
    return path + "." + std::to_string(sentenceIndex);
}

} // namespace tarnwick
