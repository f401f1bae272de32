#pragma once
#include "engine/ui/Alignment.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Sized.h"

namespace tarnwick
{

class Font;
class TextLayout;
struct TextStyle;

/// Text on a rectangle. Markup changes parts of it: <color=red>, <color=#FF8000>, <size=30>, closed by </color> and
/// </size>.
class Label final : public Graphic, public Sized
{
public:
    std::string Text;
    /// Null for the default font, ui/fonts/Text.
    std::shared_ptr<tarnwick::Font> Font;
    float Size = 24;
    /// If above zero, the text size is chosen between these two so that the text fills its rectangle.
    float LargestSize = 0;
    float SmallestSize = 10;
    Alignment Align = Alignment::MiddleCentre;
    /// Breaks lines at the rectangle's width.
    bool Wraps = true;
    /// Turn it off for names that players chose themselves.
    bool Markup = true;
    float LineSpacing = 1;
    Colour OutlineColour{0, 0, 0, 1};
    /// How far the outline extends beyond the letters; 0 for no outline.
    float Outline = 0;

    Label();
    ~Label() override;
    static void Describe(TypeOf<Label>& type);

    void SetText(std::string text) { Text = std::move(text); }
    /// Correct immediately after any change.
    float PreferredWidth() const { return PreferredLength(0); }
    float PreferredHeight() const { return PreferredLength(1); }
    int LineCount() const;
    /// The area that the letters cover as shown, relative to the pivot. It may extend beyond the rectangle.
    Rect TextArea() const;
    float ShownSize() const;
    /// True if a word is longer than a whole line and had to be split.
    bool CutsAWord() const;

    /// Returns the pen position before the character with this index, relative to the pivot and on the base line.
    /// Indices count code points, including markup. CharacterAt does the reverse.
    Vector2 PlaceOf(int character) const;
    int CharacterAt(Vector2 place) const;
    float LineHeight() const;

    float PreferredLength(int axis) const override;
    void Draw(Painter& painter, const Rect& area) override;

private:
    const std::shared_ptr<tarnwick::Font>& font() const;
    TextStyle style(float width) const;
    const TextLayout& layout(std::unique_ptr<TextLayout>& kept, const TextStyle& style) const;
    const TextLayout& shown(const Rect& area) const;
    /// The left end of a line, and the top of the text, in `area`.
    float lineStart(const TextLayout& layout, int line, const Rect& area) const;
    float top(const TextLayout& layout, const Rect& area) const;
    mutable std::unique_ptr<TextLayout> _shown, _free;
    mutable std::shared_ptr<tarnwick::Font> _default;
    mutable float _fitted = 0; // the size that was found for _fittedTo
    mutable std::string _fittedText;
    mutable std::array<float, 4> _fittedTo{};
    mutable const tarnwick::Font* _fittedFont = nullptr;
};

} // namespace tarnwick
