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

/// The letters for labels: a list of font files, each of which supplies the characters that the files before it lack.
/// Read from "ui/fonts/Text.font": { "Files": ["Play-Regular.ttf", "DroidSansFallbackFull.ttf"] }
class Font : public Asset
{
public:
    Font(const std::vector<std::filesystem::path>& files);
    ~Font() override;
    static std::shared_ptr<Font> Load(App& app, const std::filesystem::path& file);

    /// Shown in place of characters that no file has.
    static constexpr char32_t Unknown = 0xFFFD;

    /// One letter. Lengths are fractions of the font size. Without a glyph, it is invisible.
    struct Letter
    {
        float Advance = 0;
        uint32_t Glyph = 0;
        uint8_t File = 0;
    };
    const Letter& Find(char32_t character) const;
    /// The distance to add between two neighbouring letters, on top of their advances.
    float Kerning(const Letter& left, const Letter& right) const;
    /// The extent above and below the base line. Both are positive.
    float Ascent() const { return _ascent; }
    float Descent() const { return _descent; }

    /// A letter painted at `pixels` per font size. With an outline, it is the whole shape, widened by that many pixels
    /// on all sides.
    struct Picture
    {
        int Width = 0, Height = 0;
        /// Offset from the pen on the base line to the upper left corner; y up.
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
