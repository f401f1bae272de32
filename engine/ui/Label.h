#pragma once
#include "engine/ui/Alignment.h"
#include "engine/ui/Font.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Sized.h"

namespace tarnwick
{

class TextLayout;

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

    /// Of the pen before the character with that number (code points, markup included), from the pivot; and the way
    /// back.
    Vector2 PlaceOf(int character) const;
    int CharacterAt(Vector2 place) const;

    float PreferredLength(int axis) const override;
    void Draw(Painter& painter, const Rect& area) override;

private:
    const TextLayout& laidOut(const Rect& area) const;
    const tarnwick::Font* font() const;
    mutable std::unique_ptr<TextLayout> _layout, _free;
};

} // namespace tarnwick
