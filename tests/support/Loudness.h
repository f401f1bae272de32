#pragma once
#include <array>
#include <span>
#include <vector>

namespace tarnwick
{

/// Measures perceived loudness as broadcasters do, in LUFS. Takes interleaved stereo samples at 48,000 per second.
class Loudness
{
public:
    /// Adds the next samples.
    void Hear(std::span<const float> samples);
    /// Returns the loudness of everything so far, without pauses.
    float Whole() const;
    /// Returns the loudness between two times in seconds, including pauses.
    float Between(double from, double to) const;

private:
    struct Filter
    {
        std::array<double, 2> First{}, Second{};
    };
    std::array<Filter, 2> _ears;
    std::vector<double> _powers; // of each tenth of a second
    double _power = 0;
    int _heard = 0; // samples in the current tenth
};

} // namespace tarnwick
