#include "tools/sounds/Mix.h"
#include <algorithm>
#include <cmath>
#include <utility>

namespace tarnwick
{

namespace
{
float peakOf(const Mix& mix)
{
    float peak = 0;
    for (float sample : mix)
        peak = std::max(peak, std::abs(sample));
    return peak;
}
} // namespace

void Add(Mix& mix, std::span<const float> layer, size_t at, float volume)
{
    mix.resize(std::max(mix.size(), at + layer.size()));
    for (size_t i = 0; i < layer.size(); ++i)
        mix[at + i] += layer[i] * volume;
}

void Fold(Mix& mix, size_t length)
{
    if (length == 0 || length >= mix.size())
        return;
    Mix tail(mix.begin() + static_cast<ptrdiff_t>(length), mix.end());
    mix.resize(length);
    tail.resize(std::min(tail.size(), length));
    Add(mix, tail, 0, 1);
}

void CrossFold(Mix& mix, size_t count)
{
    count = std::min(count, mix.size() / 2);
    size_t length = mix.size() - count;
    for (size_t i = 0; i < count; ++i)
    {
        // equal power, since two noises do not add up linearly
        float way = static_cast<float>(i) / static_cast<float>(count);
        mix[i] = mix[i] * std::sqrt(way) + mix[length + i] * std::sqrt(1 - way);
    }
    mix.resize(length);
}

void EndWhereSilent(Mix& mix)
{
    const float silence = peakOf(mix) / 1000;
    while (!mix.empty() && std::abs(mix.back()) <= silence)
        mix.pop_back();
    const size_t fade = std::min<size_t>(MixRate / 200, mix.size());
    for (size_t left = 0; left < fade; ++left)
        mix[mix.size() - 1 - left] *= static_cast<float>(left) / static_cast<float>(fade);
}

void SetPeak(Mix& mix, float decibels)
{
    const float peak = peakOf(mix);
    if (peak <= 0)
        return;
    float gain = std::pow(10.0f, std::min(decibels, 0.0f) / 20) / peak;
    for (float& sample : mix)
        sample *= gain;
}

float LoudnessOf(const Mix& mix, int channels, int rate)
{
    // Ears hear little below 100 Hz, and more above 1500 Hz. Moments more than 10 dB quieter than the loudest one do
    // not count.
    constexpr float pi = 3.14159265f;
    const float turn = 2 * pi / static_cast<float>(rate);
    const float low = 1 - std::exp(-100 * turn), high = 1 - std::exp(-1500 * turn);
    const size_t moment = static_cast<size_t>(rate / 20 * channels), count = static_cast<size_t>(channels);
    std::vector<float> rumble(count), body(count), powers;
    double power = 0;
    for (size_t i = 0; i < mix.size(); ++i)
    {
        float& deep = rumble[i % count];
        deep += low * (mix[i] - deep);
        float heard = mix[i] - deep;
        float& middle = body[i % count];
        middle += high * (heard - middle);
        heard += 0.6f * (heard - middle);
        power += heard * heard;
        if ((i + 1) % moment == 0 || i + 1 == mix.size()) // two ears hear more than one
            powers.push_back(static_cast<float>(std::exchange(power, 0) * channels / static_cast<double>(moment)));
    }
    const float loudest = powers.empty() ? 0 : *std::max_element(powers.begin(), powers.end());
    std::erase_if(powers, [&](float each) { return each < loudest / 10; });
    double sum = 1e-12;
    for (float each : powers)
        sum += each;
    return 10 * std::log10(static_cast<float>(sum / static_cast<double>(std::max<size_t>(powers.size(), 1))));
}

void SetLoudness(Mix& mix, int channels, float decibels, int rate)
{
    constexpr float straight = 0.7f;         // samples up to this level stay unchanged
    constexpr float room = 0.82f - straight; // compression adds up to 1 dB to a peak
    const float gain = std::pow(10.0f, (decibels - LoudnessOf(mix, channels, rate)) / 20);
    for (float& sample : mix)
    {
        const float size = std::abs(sample * gain);
        const float bent = size <= straight ? size : straight + room * std::tanh((size - straight) / room);
        sample = std::copysign(bent, sample);
    }
}

} // namespace tarnwick
