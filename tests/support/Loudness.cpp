#include "tests/support/Loudness.h"
#include <algorithm>
#include <cmath>

namespace tarnwick
{

namespace
{
constexpr int rate = 48000, tenth = rate / 10;

float inLufs(double power) { return static_cast<float>(-0.691 + 10 * std::log10(std::max(power, 1e-12))); }

struct Weights
{
    double B0, B1, B2, A1, A2;
    double operator()(std::array<double, 2>& kept, double in) const
    {
        const double out = B0 * in + kept[0];
        kept[0] = B1 * in - A1 * out + kept[1];
        kept[1] = B2 * in - A2 * out;
        return out;
    }
};
/// The filters of ITU-R BS.1770: the head's effect on high frequencies, and the ear's weakness at low ones.
constexpr Weights head{1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585};
constexpr Weights dullness{1, -2, 1, -1.99004745483398, 0.99007225036621};
} // namespace

void Loudness::Hear(std::span<const float> samples)
{
    for (size_t i = 0; i + 1 < samples.size(); i += 2)
    {
        for (size_t ear = 0; ear < 2; ++ear)
        {
            const double heard =
                dullness(_ears[ear].Second, head(_ears[ear].First, static_cast<double>(samples[i + ear])));
            _power += heard * heard;
        }
        if (++_heard < tenth)
            continue;
        _powers.push_back(_power / tenth);
        _power = _heard = 0;
    }
}

float Loudness::Whole() const
{
    std::vector<double> blocks; // of 0.4 s each
    for (size_t i = 0; i + 4 <= _powers.size(); ++i)
        blocks.push_back((_powers[i] + _powers[i + 1] + _powers[i + 2] + _powers[i + 3]) / 4);
    const auto meanAbove = [&](float least)
    {
        double sum = 0;
        int count = 0;
        for (double block : blocks)
            if (inLufs(block) > least)
                sum += block, ++count;
        return inLufs(sum / std::max(count, 1));
    };
    return meanAbove(meanAbove(-70) - 10);
}

float Loudness::Between(double from, double to) const
{
    const size_t end = std::min(_powers.size(), static_cast<size_t>(std::max(0.0, std::round(to * 10))));
    const size_t begin = std::min(end, static_cast<size_t>(std::max(0.0, std::round(from * 10))));
    double sum = 0;
    for (size_t i = begin; i < end; ++i)
        sum += _powers[i];
    return inLufs(sum / static_cast<double>(std::max<size_t>(end - begin, 1)));
}

} // namespace tarnwick
