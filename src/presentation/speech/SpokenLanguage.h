#pragma once
#include "presentation/speech/SpeakerNames.h"
#include <string>
#include <vector>

namespace tarnwick
{

template <class T>
class TypeOf;

/// Replaces a word in speech only, such as a name that voices would mispronounce.
struct WordSubstitution
{
    std::string Old, New;

    static void Describe(TypeOf<WordSubstitution>& type);
};

/// Gives a speaker another voice in another language.
struct VoiceOverride
{
    /// If set, the override applies to this speaker only. Otherwise it applies to everyone with EnglishVoice.
    SpeakerNames SpecificSpeaker = SpeakerNames::None;
    std::string EnglishVoice;
    std::string TargetVoice;
    float RateMultiplier = 1;

    static void Describe(TypeOf<VoiceOverride>& type);
};

/// A language with recordings of its own. All other languages use those of the default language, with subtitles.
struct SpokenLanguageOverrideDefinition
{
    std::string LanguageCode;
    std::vector<VoiceOverride> VoiceOverrides;
    std::vector<WordSubstitution> WordSubstitutions;

    static void Describe(TypeOf<SpokenLanguageOverrideDefinition>& type);
};

/// Determines the voices and the pronunciation. Used when the lines are recorded.
class SpokenLanguages
{
public:
    std::vector<SpokenLanguageOverrideDefinition> SpokenLanguageOverrides;
    /// Applied in every language, after the language's own substitutions.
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
