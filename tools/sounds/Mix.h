#pragma once
#include <span>
#include <string>
#include <vector>

namespace tarnwick
{

/// Samples of one channel, or of several by turns.
using Mix = std::vector<float>;
/// So many a second, unless it is said otherwise.
inline constexpr int MixRate = 44100;

/// Adds `layer` from that sample on.
void Add(Mix& mix, std::span<const float> layer, size_t at, float volume);
/// Lays the end, from sample `length` on, over the beginning: what remains repeats without a seam.
void Fold(Mix& mix, size_t length);
/// The same for a sound that goes on at the end: the last samples fade out over the first, which fade in.
void CrossFold(Mix& mix, size_t count);
/// Cuts off the end that nobody would hear, for which a sound would keep its voice, and lets the rest end without a
/// click. Of one channel.
void EndWhereSilent(Mix& mix);
/// Brings the peak to so many decibels, below zero.
void SetPeak(Mix& mix, float decibels);
/// How loud it is to an ear where it is loudest, in decibels below the loudest possible.
float LoudnessOf(const Mix& mix, int channels, int rate = MixRate);
/// Brings it to a loudness. Peaks that would not fit are bent, not cut.
void SetLoudness(Mix& mix, int channels, float decibels, int rate = MixRate);

} // namespace tarnwick
