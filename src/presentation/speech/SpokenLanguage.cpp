#include "presentation/speech/SpokenLanguage.h"
#include "engine/base/Text.h"
#include "engine/describe/TypeOf.h"
#include <algorithm>

namespace tarnwick
{

void WordSubstitution::Describe(TypeOf<WordSubstitution>& type)
{
    type.Field("Old", &WordSubstitution::Old);
    type.Field("New", &WordSubstitution::New);
}

void VoiceOverride::Describe(TypeOf<VoiceOverride>& type)
{
    type.Field("SpecificSpeaker", &VoiceOverride::SpecificSpeaker);
    type.Field("EnglishVoice", &VoiceOverride::EnglishVoice);
    type.Field("TargetVoice", &VoiceOverride::TargetVoice);
    type.Field("RateMultiplier", &VoiceOverride::RateMultiplier);
}

void SpokenLanguageOverrideDefinition::Describe(TypeOf<SpokenLanguageOverrideDefinition>& type)
{
    type.Field("LanguageCode", &SpokenLanguageOverrideDefinition::LanguageCode);
    type.Field("VoiceOverrides", &SpokenLanguageOverrideDefinition::VoiceOverrides);
    type.Field("WordSubstitutions", &SpokenLanguageOverrideDefinition::WordSubstitutions);
}

bool SpokenLanguages::HasSpokenLanguageOverride(const std::string& languageCode) const
{
    return std::any_of(SpokenLanguageOverrides.begin(), SpokenLanguageOverrides.end(),
                       [&](const SpokenLanguageOverrideDefinition& each) { return each.LanguageCode == languageCode; });
}

const VoiceOverride* SpokenLanguages::getVoiceOverride(const std::string& speakerVoice, SpeakerNames speakerName,
                                                       const std::string& languageCode) const
{
    for (const SpokenLanguageOverrideDefinition& language : SpokenLanguageOverrides)
    {
        if (language.LanguageCode != languageCode)
            continue;
        for (const VoiceOverride& voice : language.VoiceOverrides)
            if (voice.SpecificSpeaker != SpeakerNames::None && voice.SpecificSpeaker == speakerName)
                return &voice;
        for (const VoiceOverride& voice : language.VoiceOverrides)
            if (!voice.EnglishVoice.empty() && voice.EnglishVoice == speakerVoice)
                return &voice;
    }
    return nullptr;
}

const std::string& SpokenLanguages::GetVoiceOverride(const std::string& speakerVoice, SpeakerNames speakerName,
                                                     const std::string& languageCode) const
{
    const VoiceOverride* found = getVoiceOverride(speakerVoice, speakerName, languageCode);
    return found ? found->TargetVoice : speakerVoice;
}

float SpokenLanguages::GetRateMultiplier(const std::string& speakerVoice, SpeakerNames speakerName,
                                         const std::string& languageCode) const
{
    const VoiceOverride* found = getVoiceOverride(speakerVoice, speakerName, languageCode);
    return found ? found->RateMultiplier : 1;
}

std::string SpokenLanguages::ReplaceSpokenWords(const std::string& speechText, const std::string& languageCode) const
{
    std::string spoken = speechText;
    auto replace = [&](const std::vector<WordSubstitution>& words)
    {
        for (const WordSubstitution& word : words)
            spoken = Replace(spoken, word.Old, word.New);
    };
    for (const SpokenLanguageOverrideDefinition& language : SpokenLanguageOverrides)
        if (language.LanguageCode == languageCode)
        {
            replace(language.WordSubstitutions);
            break;
        }
    replace(SpokenWordSubstitutions);
    return spoken;
}

} // namespace tarnwick
