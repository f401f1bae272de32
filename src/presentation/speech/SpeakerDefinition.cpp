#include "presentation/speech/SpeakerDefinition.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

void AudioMixerGroupOverride::Describe(TypeOf<AudioMixerGroupOverride>& type)
{
    type.Field("LanguageCode", &AudioMixerGroupOverride::LanguageCode);
    type.Field("MixerGroup", &AudioMixerGroupOverride::MixerGroup);
}

void SpeakerDefinition::Describe(TypeOf<SpeakerDefinition>& type)
{
    type.Field("SpeakerName", &SpeakerDefinition::SpeakerName);
    type.Field("Voice", &SpeakerDefinition::Voice);
    type.Field("WordsPerMinute", &SpeakerDefinition::WordsPerMinute);
    type.Field("AudioSource", &SpeakerDefinition::AudioSource);
    type.Field("MixerGroup", &SpeakerDefinition::MixerGroup);
    type.Field("MixerGroupOverrides", &SpeakerDefinition::MixerGroupOverrides);
    type.Field("SpeechAnimator", &SpeakerDefinition::SpeechAnimator);
    type.Field("SubtitleColor", &SpeakerDefinition::SubtitleColor);
}

const std::string& SpeakerDefinition::GetMixerGroup(const std::string& currentLanguageCode) const
{
    for (const AudioMixerGroupOverride& each : MixerGroupOverrides)
        if (each.LanguageCode == currentLanguageCode)
            return each.MixerGroup;
    return MixerGroup;
}

} // namespace tarnwick
