#pragma once
#include "engine/describe/Asset.h"
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace tarnwick
{

class App;

/// Letters for labels: a list of font files, each filling in what those before it lack. Read from "ui/fonts/Text.font":
/// { "Files": ["Play-Regular.ttf", "DroidSansFallbackFull.ttf"] }
class Font : public Asset
{
public:
    Font(const std::vector<std::filesystem::path>& files);
    ~Font() override;
    static std::shared_ptr<Font> Load(App& app, const std::filesystem::path& file);

    /// One letter. Lengths are parts of the font size.
    struct Letter
    {
        float Advance = 0;
        uint32_t Glyph = 0;
        uint8_t File = 0;
    };
    const Letter& Find(char32_t character) const;
    /// How much further apart two neighbours stand than their advances say.
    float Kerning(const Letter& left, const Letter& right) const;
    /// Above and below the base line, both above zero.
    float Ascent() const { return _ascent; }
    float Descent() const { return _descent; }

    /// A letter drawn with so many pixels a font size; with an outline, its whole shape that much wider all around.
    struct Picture
    {
        int Width = 0, Height = 0;
        /// Of its upper left corner, from the pen on the base line; y up.
        int Left = 0, Top = 0;
        std::vector<uint8_t> Cover;
    };
    Picture Paint(const Letter& letter, float pixels, float outline = 0) const;

private:
    struct Faces;
    std::unique_ptr<Faces> _faces;
    float _ascent = 0.9f, _descent = 0.25f;
};

} // namespace tarnwick
