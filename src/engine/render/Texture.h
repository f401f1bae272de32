#pragma once
#include "engine/base/Colour.h"
#include "engine/describe/Asset.h"
#include <filesystem>
#include <span>
#include <vector>

namespace tarnwick
{

/// A picture that was read from a file (.png, .jpg, .tga), created from pixels in code, or drawn by a camera. Its
/// pixels can be read without a window.
class Texture : public Asset
{
public:
    /// Creates a texture from pixels, row by row from the top. Without any, it is transparent.
    static std::shared_ptr<Texture> Make(int width, int height, const Colour32* pixels = nullptr);
    /// Creates a texture for a camera to draw into (Camera::Target). Its pixels exist only on the graphics side; use
    /// Renderer::ReadPixels to get them.
    static std::shared_ptr<Texture> MakeTarget(int width, int height);
    /// Returns null if the file is not a picture. Pixels are unpacked only when they are first needed, because most
    /// pictures in the game's data are never shown. If the file is damaged further on, the picture is transparent.
    static std::shared_ptr<Texture> Read(const std::filesystem::path& file);
    /// Does the same with a file's bytes, which may come from an untrusted source. The pixels are unpacked at once.
    static std::shared_ptr<Texture> Decode(std::span<const uint8_t> bytes);
    /// Returns the pixels of a file's bytes, transparent if they are damaged. Can be called from any thread.
    static std::vector<Colour32> Unpack(std::span<const uint8_t> bytes, int width, int height);

    int Width() const { return _width; }
    int Height() const { return _height; }
    bool IsTarget() const { return _isTarget; }
    /// Empty for targets.
    const std::vector<Colour32>& Pixels() const;
    /// The bytes of the file that it was read from, or null if the picture was changed since. They are all that is
    /// needed for drawing.
    const std::shared_ptr<const std::vector<uint8_t>>& Packed() const { return _packed; }
    /// Transparent outside the picture.
    Colour32 Pixel(int x, int y) const;
    /// Replaces the whole picture. The size may change.
    void SetPixels(int width, int height, const Colour32* pixels);
    /// Changes the size of a target. Its picture is lost.
    void Resize(int width, int height);
    /// Throws std::runtime_error if the file cannot be written.
    void WritePng(const std::filesystem::path& file) const;

    enum class Filter
    {
        Nearest,
        Smooth
    };
    /// Must be set before the texture is first drawn.
    Filter Filtering = Filter::Smooth;
    /// What coordinates outside 0..1 show: if true, the picture repeats; otherwise, its edge continues.
    bool Repeats = true;

    /// Incremented with every change of the content.
    int Version() const { return _version; }
    /// Data of the renderer.
    std::shared_ptr<void> OnGpu;

private:
    int _width = 0, _height = 0;
    /// For a packed picture, empty until the pixels are first needed.
    mutable std::vector<Colour32> _pixels;
    std::shared_ptr<const std::vector<uint8_t>> _packed;
    bool _isTarget = false;
    int _version = 1;
};

} // namespace tarnwick
