#pragma once
#include "engine/audio/SoundSource.h"
#include "engine/base/Colour.h"
#include "presentation/speech/ISpeechAnimator.h"
#include "presentation/speech/SpeakerNames.h"

namespace tarnwick
{

/// The mixer group of a voice in one language.
struct AudioMixerGroupOverride
{
    std::string LanguageCode, MixerGroup;

    static void Describe(TypeOf<AudioMixerGroupOverride>& type);
};

/// A speaker: the voice, the sound source, and what moves during speech.
struct SpeakerDefinition
{
    SpeakerNames SpeakerName = SpeakerNames::Zerozevidizo;
    /// The name of a recipe in data/speech/voices, and the speed. Both are used when the lines are recorded.
    std::string Voice;
    int WordsPerMinute = 0;
    Ref<SoundSource> AudioSource;
    std::string MixerGroup;
    std::vector<AudioMixerGroupOverride> MixerGroupOverrides;
    /// Moves when the speaker talks, unless an override is set. Optional.
    Ref<ISpeechAnimator> SpeechAnimator;
    Colour SubtitleColor = Colour::White();

    static void Describe(TypeOf<SpeakerDefinition>& type);
    const std::string& GetMixerGroup(const std::string& currentLanguageCode) const;
};

} // namespace tarnwick
