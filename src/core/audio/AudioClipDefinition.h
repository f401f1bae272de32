#pragma once
#include "engine/audio/Sound.h"
#include "engine/describe/TypeOf.h"
#include <cmath>

namespace tarnwick
{

/// A sound of the library and how to play it.
struct AudioClipDefinition
{
    std::shared_ptr<Sound> Clip;
    /// Empty for the default output.
    std::string MixerGroup;
    /// Each playback is randomly pitched up or down by at most this fraction: 0.1 is a tenth.
    float PitchVariation = 0;

    bool HasPitchVariation() const { return std::abs(PitchVariation) > 0.0001f; }

    static void Describe(TypeOf<AudioClipDefinition>& type)
    {
        type.Field("Clip", &AudioClipDefinition::Clip);
        type.Field("MixerGroup", &AudioClipDefinition::MixerGroup);
        type.Field("PitchVariation", &AudioClipDefinition::PitchVariation).Range(0, 1);
    }
};

} // namespace tarnwick
