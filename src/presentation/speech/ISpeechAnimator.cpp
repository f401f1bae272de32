#include "presentation/speech/ISpeechAnimator.h"
#include "engine/world/App.h"
#include <algorithm>

namespace tarnwick
{

void ISpeechAnimator::PlayMouthAnimation(float speechLength, std::vector<float> audioAverages,
                                         ISpeechAnimator* speechAnimator, float waitBetweenPulses)
{
    onStartedSpeaking();
    PlaySpeechAnimation(speechLength);
    Start(pulse(std::move(audioAverages), speechAnimator, waitBetweenPulses));
}

Routine ISpeechAnimator::pulse(std::vector<float> audioAverages, Ref<ISpeechAnimator> speechAnimator,
                               float waitBetweenPulses)
{
    auto show = [](const Ref<ISpeechAnimator>& animator, float intensity)
    {
        if (animator && animator->IsEnabled())
            animator->SetIntensity(intensity);
    };
    double until = Time().Now; // from the start, because waits end in whole frames and the errors would add up
    for (float average : audioAverages)
    {
        show(speechAnimator, std::min(1.0f, average * 2));
        until += waitBetweenPulses;
        co_await Seconds(until - Time().Now);
    }
    show(speechAnimator, 0);
    onStoppedSpeaking();
}

} // namespace tarnwick
