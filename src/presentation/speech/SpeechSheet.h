#pragma once
#include "presentation/speech/SpeechSequence.h"
#include <map>
#include <memory>
#include <string_view>

namespace tarnwick
{

/// All sequences in one language, keyed by their full names.
using SpeechSequences = std::map<std::string, std::shared_ptr<const SpeechSequence>, std::less<>>;

/// Reads speech sheets into a single table. docs/speech.md describes the format.
class SpeechSheetReader
{
public:
    /// Throws std::runtime_error if the format is invalid. The message contains `path`.
    void Read(std::string_view text, const std::string& path);
    const SpeechSequences& Sequences() const { return _sequences; }

private:
    SpeechSequences _sequences;
    /// Kept from one sheet to the next.
    std::shared_ptr<SpeechSequence> _current;
};

/// The path of a sentence's recording in the game's data.
std::string VoiceClipPath(const std::string& languageCode, std::string_view sequenceName, int sentenceIndex);

} // namespace tarnwick
