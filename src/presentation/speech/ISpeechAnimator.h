#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Moves something while a speaker talks: a jaw, glowing eyes, a pulsing panel. SpeechAudioManager drives a speaker's
/// animators by the volume of the voice.
class ISpeechAnimator : public Component
{
public:
    virtual void PlaySpeechAnimation(float /*speechLength*/) {}
    /// From 0 for silent to 1 for loud.
    virtual void SetIntensity(float /*intensity*/) {}

    /// Animates a speech of that length. `speechAnimator`, which is usually this one, gets one volume sample after
    /// another, each for `waitBetweenPulses` seconds of game time.
    void PlayMouthAnimation(float speechLength, std::vector<float> audioAverages, ISpeechAnimator* speechAnimator,
                            float waitBetweenPulses);

protected:
    virtual void onStartedSpeaking() {}
    virtual void onStoppedSpeaking() {}

private:
    Routine pulse(std::vector<float> audioAverages, Ref<ISpeechAnimator> speechAnimator, float waitBetweenPulses);
};

} // namespace tarnwick
