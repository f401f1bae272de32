#pragma once
#include "engine/base/Colour.h"
#include "engine/describe/Asset.h"
#include <filesystem>
#include <span>
#include <vector>

namespace tarnwick
{

/// A picture: read from a file (.png, .jpg, .tga), made of pixels in code, or drawn by a camera. Its pixels stay
/// readable without a window.
class Texture : public Asset
{
public:
    /// Pixels row by row from the top; without any it is clear.
    static std::shared_ptr<Texture> Make(int width, int height, const Colour32* pixels = nullptr);
    /// One that a camera draws into (Camera::Target). Its pixels are on the graphics side only; Renderer::ReadPixels
    /// fetches them.
    static std::shared_ptr<Texture> MakeTarget(int width, int height);
    /// Null when the file is no picture. Its pixels are unpacked when somebody first asks for them: most pictures that
    /// the game's data name are not seen. What is damaged further on shows as clear.
    static std::shared_ptr<Texture> Read(const std::filesystem::path& file);
    /// The same from a file's bytes, which may come from anywhere.
    static std::shared_ptr<Texture> Decode(std::span<const uint8_t> bytes);
    /// The pixels of a file's bytes, clear where they are damaged. Any thread may ask.
    static std::vector<Colour32> Unpack(std::span<const uint8_t> bytes, int width, int height);

    int Width() const { return _width; }
    int Height() const { return _height; }
    bool IsTarget() const { return _isTarget; }
    /// Empty for targets.
    const std::vector<Colour32>& Pixels() const;
    /// The file that it was read from, while it still looks like that; else null. Drawing needs no more of it.
    const std::shared_ptr<const std::vector<uint8_t>>& Packed() const { return _packed; }
    /// Clear outside.
    Colour32 Pixel(int x, int y) const;
    /// Replaces the whole picture, of the same or another size.
    void SetPixels(int width, int height, const Colour32* pixels);
    /// A target gets another size; what was drawn is lost.
    void Resize(int width, int height);
    /// Throws std::runtime_error when it cannot be written.
    void WritePng(const std::filesystem::path& file) const;

    enum class Filter
    {
        Nearest,
        Smooth
    };
    /// Set before it is first drawn.
    Filter Filtering = Filter::Smooth;
    /// What coordinates beyond 0..1 show: the picture again, or its edge.
    bool Repeats = true;

    /// Changes with every change of its content.
    int Version() const { return _version; }
    /// The renderer's own copy.
    std::shared_ptr<void> OnGpu;

private:
    int _width = 0, _height = 0;
    /// Of a packed one, none before somebody asks for them.
    mutable std::vector<Colour32> _pixels;
    std::shared_ptr<const std::vector<uint8_t>> _packed;
    bool _isTarget = false;
    int _version = 1;
};

} // namespace tarnwick
