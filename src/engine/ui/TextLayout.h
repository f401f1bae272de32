#pragma once
#include "engine/base/Colour.h"
#include "engine/ui/Font.h"
#include <optional>

namespace tarnwick
{

/// How text is broken into lines and arranged.
struct TextStyle
{
    const tarnwick::Font* Font = nullptr;
    float Size = 24;
    /// The width at which lines break; 0 for no line breaks.
    float Width = 0;
    float LineSpacing = 1;
    bool Markup = true;
    /// If true, broken lines get about the same length, instead of full lines and a last one with a word or two.
    bool Balanced = false;
    bool operator==(const TextStyle&) const = default;
};

/// Text split into lines and letters. Positions count from the upper left corner, y down.
class TextLayout
{
public:
    TextLayout(std::string text, const TextStyle& style);

    struct Letter
    {
        Font::Letter Shape;
        char32_t Character;
        /// The index of the character in the text, including markup.
        int Index;
        /// The pen position, from the beginning of the line.
        float X;
        float Advance;
        float Size;
        std::optional<Colour> Tint;
    };
    struct Line
    {
        int First = 0, Count = 0;
        /// Without trailing spaces.
        float Width = 0;
        float Top = 0, BaseLine = 0, Height = 0;
    };
    const std::string Text;
    const TextStyle Style;
    std::vector<Letter> Letters;
    std::vector<Line> Lines; // at least one
    float Width = 0, Height = 0;
    /// True if a word was longer than a whole line and had to be split.
    bool CutsAWord = false;

private:
    struct Span
    {
        float Size;
        std::optional<Colour> Tint;
    };
    void read();
    void breakLines(float width);
    void balance();
    void endLine(int end);
};

/// Parses "red", "#FF8000" and the like. Returns null if it is not a colour.
std::optional<Colour> ColourNamed(std::string_view name);

} // namespace tarnwick
