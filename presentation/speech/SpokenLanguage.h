#pragma once
#include "presentation/speech/SpeakerNames.h"
#include <string>
#include <vector>

namespace tarnwick
{

template <class T>
class TypeOf;

/// What is said in place of what is written: names that voices would stumble over.
struct WordSubstitution
{
    std::string Old, New;

    static void Describe(TypeOf<WordSubstitution>& type);
};

/// Who speaks with another voice in another language.
struct VoiceOverride
{
    /// One speaker, or else all who have that voice in English.
    SpeakerNames SpecificSpeaker = SpeakerNames::None;
    std::string EnglishVoice;
    std::string TargetVoice;
    float RateMultiplier = 1;

    static void Describe(TypeOf<VoiceOverride>& type);
};

/// A language with spoken lines of its own. All others hear the default one's, and have subtitles.
struct SpokenLanguageOverrideDefinition
{
    std::string LanguageCode;
    std::vector<VoiceOverride> VoiceOverrides;
    std::vector<WordSubstitution> WordSubstitutions;

    static void Describe(TypeOf<SpokenLanguageOverrideDefinition>& type);
};

/// Which voice speaks, and how the words are meant to sound. Asked when the lines are recorded.
class SpokenLanguages
{
public:
    std::vector<SpokenLanguageOverrideDefinition> SpokenLanguageOverrides;
    /// In every language, after its own.
    std::vector<WordSubstitution> SpokenWordSubstitutions;

    bool HasSpokenLanguageOverride(const std::string& languageCode) const;
    const std::string& GetVoiceOverride(const std::string& speakerVoice, SpeakerNames speakerName,
                                        const std::string& languageCode) const;
    float GetRateMultiplier(const std::string& speakerVoice, SpeakerNames speakerName,
                            const std::string& languageCode) const;
    std::string ReplaceSpokenWords(const std::string& speechText, const std::string& languageCode) const;

private:
    const VoiceOverride* getVoiceOverride(const std::string& speakerVoice, SpeakerNames speakerName,
                                          const std::string& languageCode) const;
};

} // namespace tarnwick
