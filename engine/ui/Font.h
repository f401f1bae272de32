#pragma once
#include "engine/base/Colour.h"
#include "engine/describe/Asset.h"
#include <filesystem>
#include <memory>
#include <vector>

namespace tarnwick
{

class App;

/// Letters for labels: a list of font files, each filling in what those before it lack. Read from "ui/fonts/Text.font":
/// { "Files": ["Play-Regular.ttf", "DroidSansFallbackFull.ttf"] }
class Font : public Asset
{
public:
    Font();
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
    /// How much closer or further apart two neighbours stand.
    float Kerning(const Letter& left, const Letter& right) const;
    float Ascent() const;
    float Descent() const;
    float LineHeight() const;

    /// A letter drawn with so many pixels a font size; `outline` pixels wider all around.
    struct Picture
    {
        int Width = 0, Height = 0;
        /// Of its left upper corner, from the pen on the base line; y up.
        int Left = 0, Top = 0;
        std::vector<uint8_t> Cover;
    };
    Picture Paint(const Letter& letter, float pixels, float outline = 0) const;

private:
    struct Faces;
    std::unique_ptr<Faces> _faces;
};

} // namespace tarnwick
