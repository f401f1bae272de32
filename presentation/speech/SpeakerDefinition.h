#pragma once
#include "engine/audio/SoundSource.h"
#include "engine/base/Colour.h"
#include "presentation/speech/ISpeechAnimator.h"
#include "presentation/speech/SpeakerNames.h"

namespace tarnwick
{

/// Where a voice is heard in one language.
struct AudioMixerGroupOverride
{
    std::string LanguageCode, MixerGroup;

    static void Describe(TypeOf<AudioMixerGroupOverride>& type);
};

/// Who one of the speakers is: how he sounds, where he is heard, and what moves as he speaks.
struct SpeakerDefinition
{
    SpeakerNames SpeakerName = SpeakerNames::Zerozevidizo;
    /// A recipe of data/speech/voices, and how fast it speaks; both are read when the lines are recorded.
    std::string Voice;
    int WordsPerMinute = 0;
    Ref<SoundSource> AudioSource;
    std::string MixerGroup;
    std::vector<AudioMixerGroupOverride> MixerGroupOverrides;
    /// Speaks for him unless others have taken over; may be none.
    Ref<ISpeechAnimator> SpeechAnimator;
    Colour SubtitleColor = Colour::White();

    static void Describe(TypeOf<SpeakerDefinition>& type);
    const std::string& GetMixerGroup(const std::string& currentLanguageCode) const;
};

} // namespace tarnwick
