#pragma once
#include "presentation/speech/SpeechSequence.h"
#include <map>
#include <memory>
#include <string_view>

namespace tarnwick
{

/// All that is said in one language, by the full name of the sequence.
using SpeechSequences = std::map<std::string, std::shared_ptr<const SpeechSequence>, std::less<>>;

/// Reads speech sheets, one after the other, into one table. docs/speech.md describes the format.
class SpeechSheetReader
{
public:
    /// Throws std::runtime_error for anything that is not in the format; `path` is told with it.
    void Read(std::string_view text, const std::string& path);
    const SpeechSequences& Sequences() const { return _sequences; }

private:
    SpeechSequences _sequences;
    /// Goes on from one sheet to the next.
    std::shared_ptr<SpeechSequence> _current;
};

/// The name of the recorded voice of a sentence among the game's data.
std::string VoiceClipPath(const std::string& languageCode, std::string_view sequenceName, int sentenceIndex);

} // namespace tarnwick
