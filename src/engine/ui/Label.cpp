#include "engine/ui/Label.h"
#include "engine/ui/Painter.h"
#include "engine/ui/TextLayout.h"
#include "engine/world/App.h"

namespace tarnwick
{

Label::Label() = default;
Label::~Label() = default;

void Label::Describe(TypeOf<Label>& type)
{
    type.Base<Graphic>();
    type.Field("Text", &Label::Text);
    type.Field("Font", &Label::Font);
    type.Field("Size", &Label::Size).Range(1, 1000);
    type.Field("LargestSize", &Label::LargestSize).AtLeast(0);
    type.Field("SmallestSize", &Label::SmallestSize).AtLeast(1);
    type.Field("Align", &Label::Align);
    type.Field("Wraps", &Label::Wraps);
    type.Field("Markup", &Label::Markup);
    type.Field("LineSpacing", &Label::LineSpacing);
    type.Field("OutlineColour", &Label::OutlineColour);
    type.Field("Outline", &Label::Outline).AtLeast(0);
    type.Method("SetText", &Label::SetText);
}

const std::shared_ptr<Font>& Label::font() const
{
    if (Font)
        return Font;
    if (!_default)
    {
        _default = App::Current().Resources.Load<tarnwick::Font>("ui/fonts/Text");
        if (!_default)
            _default = std::make_shared<tarnwick::Font>(std::vector<std::filesystem::path>());
    }
    return _default;
}

TextStyle Label::style(float width) const
{
    const bool isCentred = AcrossOf(Align) == 0.5f;
    return {font().get(), Size, width, LineSpacing, Markup, isCentred};
}

const TextLayout& Label::layout(std::unique_ptr<TextLayout>& kept, const TextStyle& style) const
{
    if (!kept || kept->Style != style || kept->Text != Text)
        kept = std::make_unique<TextLayout>(Text, style);
    return *kept;
}

const TextLayout& Label::shown(const Rect& area) const
{
    TextStyle wanted = style(Wraps ? std::max(area.Width, 1.0f) : 0);
    if (LargestSize > 0)
    {
        std::array<float, 4> to{area.Width, area.Height, LargestSize, SmallestSize};
        if (_fitted == 0 || _fittedText != Text || _fittedTo != to || _fittedFont != wanted.Font)
        {
            // The largest whole size that fits.
            int low = static_cast<int>(SmallestSize), high = std::max(low, static_cast<int>(LargestSize));
            while (low < high)
            {
                int middle = (low + high + 1) / 2;
                wanted.Size = static_cast<float>(middle);
                TextLayout tried(Text, wanted);
                if (!tried.CutsAWord && tried.Width <= area.Width + 0.01f && tried.Height <= area.Height + 0.01f)
                    low = middle;
                else
                    high = middle - 1;
            }
            _fitted = static_cast<float>(low), _fittedText = Text, _fittedTo = to, _fittedFont = wanted.Font;
        }
        wanted.Size = _fitted;
    }
    return layout(_shown, wanted);
}

float Label::PreferredLength(int axis) const
{
    if (axis == 0 || !Wraps)
    {
        const TextLayout& free = layout(_free, style(0));
        return axis == 0 ? free.Width : free.Height;
    }
    const Rectangle* frame = Frame();
    return layout(_shown, style(frame ? std::max(frame->Width(), 1.0f) : 0)).Height;
}

int Label::LineCount() const { return static_cast<int>(shown(Frame()->Area()).Lines.size()); }

Rect Label::TextArea() const
{
    const Rect area = Frame()->Area();
    const TextLayout& text = shown(area);
    return {area.X + (area.Width - text.Width) * AcrossOf(Align), top(text, area) - text.Height, text.Width,
            text.Height};
}

float Label::ShownSize() const { return shown(Frame()->Area()).Style.Size; }

bool Label::CutsAWord() const { return shown(Frame()->Area()).CutsAWord; }

float Label::lineStart(const TextLayout& layout, int line, const Rect& area) const
{
    return area.X + (area.Width - layout.Lines[static_cast<size_t>(line)].Width) * AcrossOf(Align);
}

float Label::top(const TextLayout& layout, const Rect& area) const
{
    return area.Y + area.Height - (area.Height - layout.Height) * DownOf(Align);
}

float Label::LineHeight() const { return (font()->Ascent() + font()->Descent()) * Size; }

Vector2 Label::PlaceOf(int character) const
{
    Rect area = Frame()->Area();
    const TextLayout& layout = shown(area);
    for (size_t i = 0; i < layout.Lines.size(); ++i)
    {
        const TextLayout::Line& line = layout.Lines[i];
        float x = 0;
        bool isLast = i + 1 == layout.Lines.size();
        for (int l = line.First; l < line.First + line.Count; ++l)
        {
            const TextLayout::Letter& letter = layout.Letters[static_cast<size_t>(l)];
            if (letter.Index >= character)
                return {lineStart(layout, static_cast<int>(i), area) + letter.X, top(layout, area) - line.BaseLine};
            x = letter.X + letter.Advance;
        }
        if (isLast)
            return {lineStart(layout, static_cast<int>(i), area) + x, top(layout, area) - line.BaseLine};
    }
    return {};
}

int Label::CharacterAt(Vector2 place) const
{
    Rect area = Frame()->Area();
    const TextLayout& layout = shown(area);
    size_t at = 0;
    while (at + 1 < layout.Lines.size() && top(layout, area) - place.Y > layout.Lines[at + 1].Top)
        ++at;
    const TextLayout::Line& line = layout.Lines[at];
    float x = place.X - lineStart(layout, static_cast<int>(at), area);
    int after = 0;
    for (int l = line.First; l < line.First + line.Count; ++l)
    {
        const TextLayout::Letter& letter = layout.Letters[static_cast<size_t>(l)];
        if (x < letter.X + letter.Advance / 2 || letter.Character == '\n')
            return letter.Index;
        after = letter.Index + 1;
    }
    return after;
}

void Label::Draw(Painter& painter, const Rect& area)
{
    if (Text.empty())
        return;
    const TextLayout& layout = shown(area);
    float down = top(layout, area);
    // The whole outline is drawn below all letters.
    for (int pass = Outline > 0 ? 0 : 1; pass < 2; ++pass)
        for (size_t i = 0; i < layout.Lines.size(); ++i)
        {
            const TextLayout::Line& line = layout.Lines[i];
            float start = lineStart(layout, static_cast<int>(i), area);
            for (int l = line.First; l < line.First + line.Count; ++l)
            {
                const TextLayout::Letter& letter = layout.Letters[static_cast<size_t>(l)];
                if (letter.Character <= ' ')
                    continue;
                Vector2 pen(start + letter.X, down - line.BaseLine);
                if (pass == 0)
                    painter.Letter(font(), letter.Shape, letter.Size, pen,
                                   OutlineColour.WithAlpha(OutlineColour.A * Tint.A), Outline);
                else
                    painter.Letter(font(), letter.Shape, letter.Size, pen,
                                   letter.Tint ? letter.Tint->WithAlpha(letter.Tint->A * Tint.A) : Tint);
            }
        }
}

} // namespace tarnwick
