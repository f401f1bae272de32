#include "engine/render/Texture.h"
#include "engine/base/Files.h"
#include "engine/render/PictureSize.h"
#include <stdexcept>
#include <utility>
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wsign-compare"
#define STB_IMAGE_STATIC
#define STB_IMAGE_IMPLEMENTATION
#define STBI_MAX_DIMENSIONS 4096 // pictures may come from strangers, and a few bytes can unpack to gigabytes
#include <stb/stb_image.h>
#define STB_IMAGE_WRITE_STATIC
#define STB_IMAGE_WRITE_IMPLEMENTATION
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

namespace tarnwick
{

std::shared_ptr<Texture> Texture::Make(int width, int height, const Colour32* pixels)
{
    auto texture = std::make_shared<Texture>();
    texture->SetPixels(width, height, pixels);
    return texture;
}

std::shared_ptr<Texture> Texture::MakeTarget(int width, int height)
{
    auto texture = std::make_shared<Texture>();
    texture->_isTarget = true;
    texture->Repeats = false;
    texture->Resize(width, height);
    return texture;
}

std::shared_ptr<Texture> Texture::Read(const std::filesystem::path& file)
{
    std::error_code missing;
    if (!std::filesystem::is_regular_file(file, missing))
        return nullptr;
    Bytes bytes = Files::ReadBytes(file.string());
    auto texture = std::make_shared<Texture>();
    int channels = 0;
    if (!stbi_info_from_memory(bytes.data(), static_cast<int>(bytes.size()), &texture->_width, &texture->_height,
                               &channels))
        return nullptr;
    texture->_packed = std::make_shared<const Bytes>(std::move(bytes));
    return texture;
}

const std::vector<Colour32>& Texture::Pixels() const
{
    if (_packed && _pixels.empty())
        _pixels = Unpack(*_packed, _width, _height);
    return _pixels;
}

std::vector<Colour32> Texture::Unpack(std::span<const uint8_t> bytes, int width, int height)
{
    std::vector<Colour32> pixels(static_cast<size_t>(width) * static_cast<size_t>(height));
    int across = 0, down = 0, channels = 0;
    stbi_uc* data = stbi_load_from_memory(bytes.data(), static_cast<int>(bytes.size()), &across, &down, &channels, 4);
    if (data && across == width && down == height)
        std::copy_n(reinterpret_cast<const Colour32*>(data), pixels.size(), pixels.data());
    stbi_image_free(data);
    return pixels;
}

std::shared_ptr<Texture> Texture::Decode(std::span<const uint8_t> bytes)
{
    int width = 0, height = 0, channels = 0;
    stbi_uc* data = stbi_load_from_memory(bytes.data(), static_cast<int>(bytes.size()), &width, &height, &channels, 4);
    if (!data)
        return nullptr;
    std::shared_ptr<Texture> texture = Make(width, height, reinterpret_cast<const Colour32*>(data));
    stbi_image_free(data);
    return texture;
}

bool IsPictureWithin(int longestSide, std::span<const uint8_t> bytes)
{
    int width = 0, height = 0, channels = 0;
    return stbi_info_from_memory(bytes.data(), static_cast<int>(bytes.size()), &width, &height, &channels) &&
           std::max(width, height) <= longestSide;
}

Colour32 Texture::Pixel(int x, int y) const
{
    const std::vector<Colour32>& pixels = Pixels();
    if (x < 0 || y < 0 || x >= _width || y >= _height || pixels.empty())
        return {};
    return pixels[static_cast<size_t>(y) * static_cast<size_t>(_width) + static_cast<size_t>(x)];
}

void Texture::SetPixels(int width, int height, const Colour32* pixels)
{
    if (width < 1 || height < 1)
        throw std::invalid_argument("a picture needs a width and a height");
    size_t count = static_cast<size_t>(width) * static_cast<size_t>(height);
    _packed = nullptr;
    _width = width, _height = height;
    if (pixels)
        _pixels.assign(pixels, pixels + count);
    else
        _pixels.assign(count, Colour32());
    ++_version;
}

void Texture::Resize(int width, int height)
{
    if (_isTarget)
        _width = std::max(1, width), _height = std::max(1, height), ++_version;
    else
        SetPixels(width, height, nullptr);
}

void Texture::WritePng(const std::filesystem::path& file) const
{
    const std::vector<Colour32>& pixels = Pixels();
    Bytes png;
    const auto append = [](void* to, void* bytes, int count)
    {
        const auto* first = static_cast<const uint8_t*>(bytes);
        static_cast<Bytes*>(to)->insert(static_cast<Bytes*>(to)->end(), first, first + count);
    };
    if (pixels.empty() || !stbi_write_png_to_func(append, &png, _width, _height, 4, pixels.data(), _width * 4))
        throw std::runtime_error("cannot write a picture to " + file.string());
    Files::WriteBytes(file.string(), png); // the library would not notice a full disk
}

} // namespace tarnwick
