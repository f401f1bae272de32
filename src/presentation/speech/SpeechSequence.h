#pragma once
#include "presentation/speech/SpeakerNames.h"
#include <string>
#include <vector>

namespace tarnwick
{

/// What a speaker says without a break.
struct SpeechSentence
{
    tarnwick::SpeakerNames SpeakerName = SpeakerNames::None;
    /// Also used as the subtitle.
    std::string SpeechText;
    /// Seconds between this sentence and the next.
    float DelayBeforeNext = 0;
};

/// What one or more speakers say on one occasion.
struct SpeechSequence
{
    /// The full name. "LevelVictory-2" is one of several variants of "LevelVictory".
    std::string SequenceName;
    std::vector<SpeechSentence> Sentences;

    /// Null if there is no sentence with that index.
    const SpeechSentence* GetSentence(int sentenceIndex) const
    {
        const auto index = static_cast<size_t>(sentenceIndex);
        return sentenceIndex >= 0 && index < Sentences.size() ? &Sentences[index] : nullptr;
    }
    /// Null if there are no sentences.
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
