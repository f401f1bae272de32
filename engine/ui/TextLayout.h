#pragma once
#include "engine/base/Colour.h"
#include "engine/ui/Font.h"
#include <optional>

namespace tarnwick
{

/// How a text is broken into lines and set.
struct TextStyle
{
    const tarnwick::Font* Font = nullptr;
    float Size = 24;
    /// Lines break there; 0 for never.
    float Width = 0;
    float LineSpacing = 1;
    bool Markup = true;
    /// Lines that are broken get about equally long, in place of full ones and a last with a word or two.
    bool Balanced = false;
    bool operator==(const TextStyle&) const = default;
};

/// Text cut into lines and letters. Places count from the upper left corner, y down.
class TextLayout
{
public:
    TextLayout(std::string text, const TextStyle& style);

    struct Letter
    {
        Font::Letter Shape;
        char32_t Character;
        /// Which character of the text it is, markup counted.
        int Index;
        /// Of the pen, from the beginning of its line.
        float X;
        float Advance;
        float Size;
        std::optional<Colour> Tint;
    };
    struct Line
    {
        int First = 0, Count = 0;
        /// Without the spaces at its end.
        float Width = 0;
        float Top = 0, BaseLine = 0, Height = 0;
    };
    const std::string Text;
    const TextStyle Style;
    std::vector<Letter> Letters;
    std::vector<Line> Lines; // one at least
    float Width = 0, Height = 0;
    /// A word was longer than a whole line.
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

/// "red", "#FF8000" and the like; none for what is no colour.
std::optional<Colour> ColourNamed(std::string_view name);

} // namespace tarnwick
