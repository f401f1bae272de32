#pragma once
#include <span>
#include <string>
#include <vector>

namespace tarnwick
{

/// Samples of one channel, or interleaved samples of several.
using Mix = std::vector<float>;
/// Samples per second, unless stated otherwise.
inline constexpr int MixRate = 44100;

/// Adds `layer`, starting at sample `at`.
void Add(Mix& mix, std::span<const float> layer, size_t at, float volume);
/// Mixes everything after sample `length` into the beginning. The rest then loops without a seam.
void Fold(Mix& mix, size_t length);
/// Does the same for a sound that does not fade at its end: the last samples fade out over the first, which fade in.
void CrossFold(Mix& mix, size_t count);
/// Cuts off the inaudible end, which would only occupy a voice, and ends the rest without a click. For one channel.
void EndWhereSilent(Mix& mix);
/// Scales the mix so that its peak is at this level, in decibels below zero.
void SetPeak(Mix& mix, float decibels);
/// Returns the perceived loudness of its loudest part, in decibels below the loudest possible.
float LoudnessOf(const Mix& mix, int channels, int rate = MixRate);
/// Scales the mix to a loudness. Peaks that would not fit are compressed, not clipped.
void SetLoudness(Mix& mix, int channels, float decibels, int rate = MixRate);

} // namespace tarnwick
