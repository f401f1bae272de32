#pragma once
#include "engine/ui/Alignment.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Sized.h"

namespace tarnwick
{

class Font;
class TextLayout;
struct TextStyle;

/// Text on a rectangle. Markup changes spans of it: <color=red>, <color=#FF8000>, <size=30>, closed by </color> and
/// </size>.
class Label final : public Graphic, public Sized
{
public:
    std::string Text;
    /// None: the interface's own, ui/fonts/Text.
    std::shared_ptr<tarnwick::Font> Font;
    float Size = 24;
    /// Above zero the text grows and shrinks to fill its rectangle, between these two.
    float LargestSize = 0;
    float SmallestSize = 10;
    Alignment Align = Alignment::MiddleCentre;
    /// Breaks lines at the rectangle's width.
    bool Wraps = true;
    /// Off for names that people gave themselves.
    bool Markup = true;
    float LineSpacing = 1;
    Colour OutlineColour{0, 0, 0, 1};
    /// How far the outline reaches beyond the letters; 0 for none.
    float Outline = 0;

    Label();
    ~Label() override;
    static void Describe(TypeOf<Label>& type);

    void SetText(std::string text) { Text = std::move(text); }
    /// Right at once after any change.
    float PreferredWidth() const { return PreferredLength(0); }
    float PreferredHeight() const { return PreferredLength(1); }
    int LineCount() const;
    /// What its letters take up as they are shown, seen from the pivot. It may reach beyond the rectangle.
    Rect TextArea() const;
    float ShownSize() const;
    /// A word is longer than a whole line.
    bool CutsAWord() const;

    /// Of the pen before the character with that number (code points, markup counted), from the pivot, on the base
    /// line; and the way back.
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
    /// Of a line's left end and the text's top, in `area`.
    float lineStart(const TextLayout& layout, int line, const Rect& area) const;
    float top(const TextLayout& layout, const Rect& area) const;
    mutable std::unique_ptr<TextLayout> _shown, _free;
    mutable std::shared_ptr<tarnwick::Font> _default;
    mutable float _fitted = 0; // the size found for _fittedTo
    mutable std::string _fittedText;
    mutable std::array<float, 4> _fittedTo{};
    mutable const tarnwick::Font* _fittedFont = nullptr;
};

} // namespace tarnwick
