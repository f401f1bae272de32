#pragma once
#include <array>
#include <span>
#include <vector>

namespace tarnwick
{

/// How loud sound is to an ear, as broadcasters measure it: in LUFS, of samples for left and right in turn, 48,000 a
/// second.
class Loudness
{
public:
    /// Takes what comes next.
    void Hear(std::span<const float> samples);
    /// Of all of it, pauses apart.
    float Whole() const;
    /// From one second to another, pauses included.
    float Between(double from, double to) const;

private:
    struct Filter
    {
        std::array<double, 2> First{}, Second{};
    };
    std::array<Filter, 2> _ears;
    std::vector<double> _powers; // of tenths of a second
    double _power = 0;
    int _heard = 0; // of the tenth that runs
};

} // namespace tarnwick
