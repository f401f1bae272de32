/*
 * Turns a string into positioned letters and lines. The constructor runs read, which consumes
 * markup and measures letters, then breakLines, which assigns positions and lines, and for
 * balanced text balance, which repeats breakLines with other widths. That works because breakLines
 * resets lines, size and CutsAWord each time and leaves the letters in place apart from their X.
 * endLine completes the current line and opens the next.
 */
#include "engine/ui/TextLayout.h"
#include "engine/base/Text.h"

namespace tarnwick
{

namespace
{
bool isSpace(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000; }
/// Scripts without spaces can break between any two characters.
bool isIdeographic(char32_t c)
{
    return (c >= 0x2E80 && c < 0xA4D0) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFE30 && c < 0xFE50) ||
           (c >= 0xFF00 && c < 0xFFF0) || (c >= 0x20000 && c < 0x40000);
}
bool mayNotBegin(char32_t c)
{
    return std::u32string_view(U"、。，．・：；？！゛゜ヽヾゝゞ々ー）］｝〕〉》」』】”’…‥ぁぃぅぇぉっゃゅょゎァィゥェォ"
                               U"ッャュョヮヵヶ%,.:;?!)]}")
               .find(c) != std::u32string_view::npos;
}
bool mayNotEnd(char32_t c)
{
    return std::u32string_view(U"（［｛〔〈《「『【“‘([{").find(c) != std::u32string_view::npos;
}
bool mayBreakBetween(char32_t left, char32_t right)
{
    if (isSpace(right))
        return false; // spaces may extend over the edge
    if (isSpace(left) || left == '-')
        return true;
    // One ideographic neighbour is enough, so a line may also break between a Latin word and a
    // kanji. Closing marks stay with the character before them, opening brackets with the one
    // after.
    return (isIdeographic(left) || isIdeographic(right)) && !mayNotBegin(right) && !mayNotEnd(left);
}
} // namespace

std::optional<Colour> ColourNamed(std::string_view name)
{
    // Removes one pair of matching quotes. A lone quote is its own front and back, hence the
    // length check.
    if (name.size() > 1 && (name.front() == '"' || name.front() == '\'') && name.back() == name.front())
        name = name.substr(1, name.size() - 2);
    Colour colour;
    if (!name.empty() && name[0] == '#')
        return Colour::FromHex(name, colour) ? std::optional(colour) : std::nullopt;
    static constexpr std::pair<std::string_view, uint32_t> names[] = {
        {"white", 0xFFFFFF},     {"black", 0x000000},  {"red", 0xFF0000},     {"green", 0x008000},
        {"lime", 0x00FF00},      {"blue", 0x0000FF},   {"yellow", 0xFFFF00},  {"orange", 0xFFA500},
        {"cyan", 0x00FFFF},      {"aqua", 0x00FFFF},   {"magenta", 0xFF00FF}, {"fuchsia", 0xFF00FF},
        {"purple", 0x800080},    {"grey", 0x808080},   {"gray", 0x808080},    {"silver", 0xC0C0C0},
        {"brown", 0xA52A2A},     {"maroon", 0x800000}, {"navy", 0x000080},    {"darkblue", 0x0000A0},
        {"lightblue", 0xADD8E6}, {"teal", 0x008080},   {"olive", 0x808000}};
    for (const auto& [known, rgb] : names)
        if (EqualIgnoringCase(known, name))
            return Colour(Colour32{static_cast<uint8_t>(rgb >> 16), static_cast<uint8_t>(rgb >> 8),
                                   static_cast<uint8_t>(rgb), 255});
    return {};
}

TextLayout::TextLayout(std::string text, const TextStyle& style) : Text(std::move(text)), Style(style)
{
    read();
    breakLines(Style.Width);
    // If a word is already cut at the full width, a narrower one cannot mend it.
    if (Style.Balanced && Lines.size() > 1 && !CutsAWord)
        balance();
}

void TextLayout::read()
{
    std::u32string characters = ToCodePoints(Text);
    std::vector<Span> colours, sizes;
    Letters.reserve(characters.size());
    for (size_t i = 0; i < characters.size(); ++i)
    {
        char32_t c = characters[i];
        // Makes a Windows line ending count as one break. Index still counts the skipped
        // character.
        if (c == '\r')
            continue;
        // The closing bracket must be fewer than 40 characters away, so a stray opening bracket in
        // a sentence remains text.
        if (size_t end;
            c == '<' && Style.Markup && (end = characters.find('>', i)) != std::u32string::npos && end - i < 40)
        {
            std::string tag = FromCodePoints(std::u32string_view(characters).substr(i + 1, end - i - 1));
            bool known = true;
            if (std::optional<Colour> colour;
                tag.starts_with("color=") && (colour = ColourNamed(std::string_view(tag).substr(6))))
                colours.push_back({0, colour});
            else if (std::optional<float> size;
                     tag.starts_with("size=") && (size = ToFloat(std::string_view(tag).substr(5))) && *size > 0)
                sizes.push_back({*size, {}});
            else if (tag == "/color" && !colours.empty())
                colours.pop_back();
            else if (tag == "/size" && !sizes.empty())
                sizes.pop_back();
            else
                known = false; // unknown tags are shown as text
            if (known)
            {
                i = end;
                continue;
            }
        }
        float size = sizes.empty() ? Style.Size : sizes.back().Size;
        // Tab and line break borrow the shape of a space: a tab is four times as wide, a line
        // break has no width but stays a letter for breakLines to find.
        const Font::Letter& shape = Style.Font->Find(c == '\t' || c == '\n' ? U' ' : c);
        float advance = c == '\n' ? 0 : shape.Advance * size * (c == '\t' ? 4 : 1);
        Letters.push_back(
            {shape, c, static_cast<int>(i), 0, advance, size, colours.empty() ? std::nullopt : colours.back().Tint});
    }
}

/// Uses the narrowest width that needs no additional lines.
void TextLayout::balance()
{
    const size_t lines = Lines.size();
    float tooNarrow = 0, enough = Width;
    // Halves the range until it is at most a quarter of the font size, 6 units at size 24. If 100
    // of 200 is too narrow and 150 fits, the search goes on between 100 and 150.
    while (enough - tooNarrow > Style.Size / 4)
    {
        const float middle = (tooNarrow + enough) / 2;
        breakLines(middle);
        (Lines.size() > lines || CutsAWord ? tooNarrow : enough) = middle;
    }
    // The last width tried may have been too narrow, so the lines are broken once more.
    breakLines(enough);
}

void TextLayout::breakLines(float width)
{
    constexpr float tolerance = 0.01f; // so that a label exactly as wide as its text keeps it on one line
    Width = Height = 0;
    CutsAWord = false;
    // One line is open throughout. endLine always adds another, and the surplus one is removed at
    // the end, so even empty text has one line.
    Lines.assign(1, {});
    int breakAt = -1; // the last place in this line where the next line may begin
    float x = 0;
    for (int i = 0; i < static_cast<int>(Letters.size()); ++i)
    {
        Letter& letter = Letters[static_cast<size_t>(i)];
        int first = Lines.back().First;
        if (i > first)
        {
            const Letter& before = Letters[static_cast<size_t>(i) - 1];
            x += Style.Font->Kerning(before.Shape, letter.Shape) * letter.Size;
            if (mayBreakBetween(before.Character, letter.Character))
                breakAt = i;
        }
        // Requiring i > first puts at least one letter on each line; otherwise a letter wider than
        // the line would repeat forever.
        if (width > 0 && i > first && !isSpace(letter.Character) && letter.Character != '\n' &&
            x + letter.Advance > width + tolerance)
        {
            // Goes back to the last possible break, or cuts here if there is none. With letters 10
            // wide and a width of 40, "ab cd" overflows at d, and c and d are laid out again on
            // the next line.
            int next = breakAt > first ? breakAt : i;
            CutsAWord |= breakAt <= first;
            endLine(next);
            i = next - 1;
            x = 0, breakAt = -1;
            continue;
        }
        letter.X = x;
        x += letter.Advance;
        if (letter.Character == '\n')
        {
            // The line break belongs to the line that it ends; at the end of the text it leaves an
            // empty last line.
            endLine(i + 1);
            x = 0, breakAt = -1;
        }
    }
    endLine(static_cast<int>(Letters.size()));
    Lines.pop_back();
}

void TextLayout::endLine(int end)
{
    Line& line = Lines.back();
    line.Count = end - line.First;
    // An empty line takes the style's size, as it has no letters to give it a height.
    float size = line.Count > 0 ? 0 : Style.Size;
    for (int i = line.First; i < end; ++i)
    {
        const Letter& letter = Letters[static_cast<size_t>(i)];
        size = std::max(size, letter.Size);
        if (!isSpace(letter.Character))
            line.Width = letter.X + letter.Advance;
    }
    line.Top = Height;
    line.Height = (Style.Font->Ascent() + Style.Font->Descent()) * size;
    line.BaseLine = Height + Style.Font->Ascent() * size;
    Width = std::max(Width, line.Width);
    Height += line.Height * Style.LineSpacing;
    // Has to come last, since growing the vector may invalidate the reference to the current line.
    Lines.push_back({end});
}

} // namespace tarnwick
