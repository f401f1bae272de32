#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Moves something while a speaker talks: a jaw, eyes that glow, a panel that pulses. SpeechAudioManager drives those
/// of a speaker by the loudness of his voice.
class ISpeechAnimator : public Component
{
public:
    virtual void PlaySpeechAnimation(float /*speechLength*/) {}
    /// 0 is silent, 1 is loud.
    virtual void SetIntensity(float /*intensity*/) {}

    /// Speaks for so long: one sample of the loudness is shown after the other, each for `waitBetweenPulses` of game
    /// time, by `speechAnimator`, which is usually this one.
    void PlayMouthAnimation(float speechLength, std::vector<float> audioAverages, ISpeechAnimator* speechAnimator,
                            float waitBetweenPulses);

protected:
    virtual void onStartedSpeaking() {}
    virtual void onStoppedSpeaking() {}

private:
    Routine pulse(std::vector<float> audioAverages, Ref<ISpeechAnimator> speechAnimator, float waitBetweenPulses);
};

} // namespace tarnwick
