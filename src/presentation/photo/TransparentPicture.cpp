#include "presentation/photo/TransparentPicture.h"
#include "engine/base/Maths.h"

namespace tarnwick
{

std::vector<Colour32> WithoutBackground(std::span<const Colour32> onWhite, std::span<const Colour32> onBlack)
{
    const auto part = [](float value) { return static_cast<uint8_t>(std::lrint(Clamp01(value) * 255)); };
    std::vector<Colour32> picture(std::min(onWhite.size(), onBlack.size()));
    for (size_t i = 0; i < picture.size(); ++i)
    {
        const Colour32 black = onBlack[i];
        const float alpha = (static_cast<float>(black.R) - static_cast<float>(onWhite[i].R)) / 255 + 1;
        const auto own = [&](uint8_t value) { return part(static_cast<float>(value) / 255 / alpha); };
        picture[i] = std::abs(alpha) < 0.01f ? Colour32{0, 0, 0, part(alpha)}
                                             : Colour32{own(black.R), own(black.G), own(black.B), part(alpha)};
    }
    return picture;
}

} // namespace tarnwick
