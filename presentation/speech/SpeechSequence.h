#pragma once
#include "presentation/speech/SpeakerNames.h"
#include <string>
#include <vector>

namespace tarnwick
{

/// What one speaker says in one go.
struct SpeechSentence
{
    tarnwick::SpeakerNames SpeakerName = SpeakerNames::None;
    /// Also the subtitle.
    std::string SpeechText;
    /// Seconds after this sentence before the next one begins.
    float DelayBeforeNext = 0;
};

/// What is said at one occasion, by one speaker or several.
struct SpeechSequence
{
    /// In full: "LevelVictory-2" is one of several ways to say "LevelVictory".
    std::string SequenceName;
    std::vector<SpeechSentence> Sentences;

    /// Null for an index that there is not.
    const SpeechSentence* GetSentence(int sentenceIndex) const
    {
        const auto index = static_cast<size_t>(sentenceIndex);
        return sentenceIndex >= 0 && index < Sentences.size() ? &Sentences[index] : nullptr;
    }
    /// Null when nothing is said.
    const std::string* GetFirstSentenceText() const { return Sentences.empty() ? nullptr : &Sentences[0].SpeechText; }
    bool ContainsSpeaker(SpeakerNames speakerName) const
    {
        for (const SpeechSentence& sentence : Sentences)
            if (sentence.SpeakerName == speakerName)
                return true;
        return false;
    }
};

} // namespace tarnwick
