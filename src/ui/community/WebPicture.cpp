/*
 * Downloads pictures, decodes them on a helper thread and shares each one among those who ask for
 * its address. Of returns a picture that may still be loading; the web answer then either ends it
 * or passes the file to unpack. Users must wait for IsOver before they read Sprite, because the
 * helper thread writes the sprite without a lock.
 */
#include "ui/community/WebPicture.h"
#include "engine/base/Worker.h"
#include "engine/render/PictureSize.h"
#include "engine/render/Texture.h"
#include "engine/ui/Sprite.h"
#include "engine/web/Web.h"
#include "engine/world/App.h"
#include <map>

namespace tarnwick
{

namespace
{
struct PicturesInUse
{
    // Weak, so that a picture is freed when its last user lets go of it.
    std::map<std::string, std::weak_ptr<WebPicture>> ByAddress;
};

/// Scales the picture down. Each pixel is the mean of the pixels that it replaces.
std::shared_ptr<Texture> madeSmaller(const Texture& picture, int parts)
{
    const int width = std::max(1, picture.Width() / parts), height = std::max(1, picture.Height() / parts);
    std::vector<Colour32> pixels;
    pixels.reserve(static_cast<size_t>(width) * static_cast<size_t>(height));
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
        {
            int sum[4] = {};
            for (int i = 0; i < parts * parts; ++i)
            {
                // With parts = 2, the new pixel (3, 1) is the mean of the old pixels from (6, 2)
                // to (7, 3).
                const Colour32 pixel = picture.Pixel(x * parts + i % parts, y * parts + i / parts);
                sum[0] += pixel.R, sum[1] += pixel.G, sum[2] += pixel.B, sum[3] += pixel.A;
            }
            const auto mean = [&](int channel) { return static_cast<uint8_t>(sum[channel] / (parts * parts)); };
            pixels.push_back({mean(0), mean(1), mean(2), mean(3)});
        }
    return Texture::Make(width, height, pixels.data());
}
} // namespace

std::shared_ptr<const WebPicture> WebPicture::Of(const std::string& address)
{
    auto& inUse = App::Current().Kept<PicturesInUse>().ByAddress;
    if (std::shared_ptr<WebPicture> known = inUse[address].lock())
        return known;
    std::erase_if(inUse, [](const auto& one) { return one.second.expired(); });
    const auto picture = std::make_shared<WebPicture>();
    // Entered before the download starts, so that a second request for the address joins this one.
    inUse[address] = picture;
    const auto onFile = [picture](const WebAnswer& answer)
    {
        if (answer.Error.empty())
            Worker::Helper().DoSoon([picture, file = answer.Body] { picture->unpack(file); });
        else
            picture->_isOver = true;
    };
    App::Current().Get<Web>().Get(WebRequest{.Url = address, .LargestAnswer = LargestFile},
                                  Callback<const WebAnswer&>(onFile));
    return picture;
}

void WebPicture::unpack(const std::string& file)
{
    const std::span bytes(reinterpret_cast<const uint8_t*>(file.data()), file.size());
    if (IsPictureWithin(LongestSide, bytes))
        if (std::shared_ptr<Texture> picture = Texture::Decode(bytes))
        {
            const int longest = std::max(picture->Width(), picture->Height());
            // Rounds up: a longest side of 641 gives 1280 / 640 = 2 parts, while 640 gives 1279 /
            // 640 = 1 and stays as it is.
            if (const int parts = (longest + LongestSideShown - 1) / LongestSideShown; parts > 1)
                picture = madeSmaller(*picture, parts);
            picture->Repeats = false;
            _sprite = tarnwick::Sprite::Of(picture);
        }
    // Comes last, also for a file that was refused, since it tells other threads that the sprite
    // is final.
    _isOver = true;
}

} // namespace tarnwick
