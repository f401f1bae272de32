#include "engine/animation/AnimationClip.h"
#include <algorithm>

namespace tarnwick
{

namespace
{
/// The keys that affect a moment, and the weight of each.
struct Taps
{
    size_t First;
    int Count;
    float Weights[4];
};

Taps tapsAt(const std::vector<float>& times, const std::vector<ClipEase>& eases, float time)
{
    size_t count = times.size(), next = 0;
    while (next < count && times[next] <= time)
        ++next;
    if (next == 0)
        return {0, 1, {1}};
    if (next == count || eases[next].How == ClipEase::Way::Hold)
        return {next - 1, 1, {1}};
    float span = times[next] - times[next - 1], t = (time - times[next - 1]) / span;
    if (eases[next].How == ClipEase::Way::Eased)
    {
        float there = EaseAt(eases[next].Ease, t);
        return {next - 1, 2, {1 - there, there}};
    }
    // A cubic curve. At the beginning and end of a flow, the speed is zero. In between, the slope at each key follows
    // the line between its two neighbours.
    float square = t * t, cube = square * t;
    float there = 3 * square - 2 * cube;
    float weights[4] = {0, 1 - there, there, 0};
    if (next >= 2 && eases[next - 1].How == ClipEase::Way::Flow)
    {
        float slope = (cube - 2 * square + t) * span / (times[next] - times[next - 2]);
        weights[2] += slope, weights[0] -= slope;
    }
    if (next + 1 < count && eases[next + 1].How == ClipEase::Way::Flow)
    {
        float slope = (cube - square) * span / (times[next + 1] - times[next - 1]);
        weights[3] += slope, weights[1] -= slope;
    }
    size_t skipped = next >= 2 ? 0 : 1;
    Taps taps{next - 2 + skipped, 0, {}};
    for (size_t i = skipped; i < (next + 1 < count ? 4u : 3u); ++i)
        taps.Weights[taps.Count++] = weights[i];
    return taps;
}

/// Extends the keys of a loop with some from the previous and next rounds, so that every moment is between keys that
/// have neighbours.
std::vector<ClipKey> unrolled(std::vector<ClipKey> keys, float length)
{
    // Keys at both ends are the same key. If their values differ, the difference is added with every round, as for a
    // turning wheel.
    ClipValue gained;
    if (keys.size() > 1 && keys.front().Time <= 0 && keys.back().Time >= length)
    {
        gained = keys.back().Value - keys.front().Value;
        keys.front().Ease = keys.back().Ease;
        keys.pop_back();
    }
    int count = static_cast<int>(keys.size());
    std::vector<ClipKey> all;
    for (int i = -2; i < count + 2; ++i)
    {
        int round = i >= 0 ? i / count : -((count - 1 - i) / count);
        ClipKey key = keys[static_cast<size_t>(i - round * count)];
        key.Time += static_cast<float>(round) * length;
        key.Value = key.Value + gained * static_cast<float>(round);
        all.push_back(key);
    }
    return all;
}

template <class T>
uint16_t placeOf(std::vector<T>& list, const T& item)
{
    auto found = std::find(list.begin(), list.end(), item);
    if (found == list.end())
        found = list.insert(list.end(), item);
    return static_cast<uint16_t>(found - list.begin());
}
} // namespace

void AnimationClip::SetCurves(std::vector<ClipCurve> curves)
{
    _curves = std::move(curves);
    _targets.clear(), _rhythms.clear(), _tracks.clear(), _values.clear();
    for (const ClipCurve& curve : _curves)
    {
        if (curve.Keys.empty())
            continue;
        std::vector<ClipKey> keys = Loops ? unrolled(curve.Keys, Length) : curve.Keys;
        Rhythm rhythm;
        uint32_t first = static_cast<uint32_t>(_values.size());
        for (const ClipKey& key : keys)
        {
            rhythm.Times.push_back(key.Time);
            rhythm.Eases.push_back(key.Ease);
            _values.push_back(key.Value);
        }
        _tracks.push_back({placeOf(_targets, curve.Target), placeOf(_rhythms, rhythm), curve.Adds, first});
    }
    // Additive tracks come last, because they need a value to add to. Tracks with the same rhythm are adjacent, so that
    // it is evaluated only once for all of them.
    std::stable_sort(_tracks.begin(), _tracks.end(),
                     [](const Track& a, const Track& b)
                     { return std::pair(a.Adds, a.Rhythm) < std::pair(b.Adds, b.Rhythm); });
}

void AnimationClip::Sample(float time, std::span<const uint16_t> places, ClipValue* values) const
{
    Taps taps{};
    int current = -1;
    for (const Track& track : _tracks)
    {
        if (track.Rhythm != current)
        {
            current = track.Rhythm;
            taps = tapsAt(_rhythms[track.Rhythm].Times, _rhythms[track.Rhythm].Eases, time);
        }
        const ClipValue* key = &_values[track.First + taps.First];
        ClipValue value = *key * taps.Weights[0];
        for (int i = 1; i < taps.Count; ++i)
            value = value + key[i] * taps.Weights[i];
        ClipValue& into = values[places[track.Target]];
        into = track.Adds ? into + value : value;
    }
}

} // namespace tarnwick
