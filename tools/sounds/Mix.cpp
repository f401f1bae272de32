#include "tools/sounds/Mix.h"
#include "engine/base/Files.h"
#include <algorithm>
#include <cmath>
#include <cstring>

namespace tarnwick
{

Mix ReadMix(const std::string& file)
{
    Bytes bytes = Files::ReadBytes(file);
    Mix mix(bytes.size() / sizeof(float));
    std::memcpy(mix.data(), bytes.data(), mix.size() * sizeof(float));
    return mix;
}

void WriteMix(const std::string& file, const Mix& mix)
{
    Files::WriteBytes(file, {reinterpret_cast<const uint8_t*>(mix.data()), mix.size() * sizeof(float)});
}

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
        float way = static_cast<float>(i) / static_cast<float>(count); // equal power: two noises do not add up
        mix[i] = mix[i] * std::sqrt(way) + mix[length + i] * std::sqrt(1 - way);
    }
    mix.resize(length);
}

void SetPeak(Mix& mix, float decibels)
{
    float peak = 0;
    for (float sample : mix)
        peak = std::max(peak, std::abs(sample));
    if (peak <= 0)
        return;
    float gain = std::pow(10.0f, std::min(decibels, 0.0f) / 20) / peak;
    for (float& sample : mix)
        sample *= gain;
}

} // namespace tarnwick
