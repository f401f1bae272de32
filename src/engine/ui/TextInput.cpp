/*
 * Edits a string through keys and pointer while the field is in typing mode. Activate starts that
 * mode, and Deactivate, confirm or OnCancel end it; in between, read takes keystrokes and turns
 * them into caret moves or edits. Edits run through write, change and SetText, which stores the
 * text, refreshes the label and then raises the change events. Caret and anchor count code points
 * while the text is stored as an encoded string, so the methods convert it before they index or
 * measure. TextCaret draws from that same caret and anchor.
 */
#include "engine/ui/TextInput.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/input/Window.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Painter.h"

namespace tarnwick
{

namespace
{
/// The text that was last cut or copied. Used if there is no window that shares the clipboard with other programs.
struct Clipboard
{
    std::u32string Text;
};
void copyText(const std::u32string& text)
{
    // Kept even if a window takes the text too; copiedText falls back on it when there is no
    // window.
    App::Current().Kept<Clipboard>().Text = text;
    if (auto* window = App::Current().Find<Window>())
        window->SetClipboard(FromCodePoints(text));
}
std::u32string copiedText()
{
    auto* window = App::Current().Find<Window>();
    return window ? ToCodePoints(window->Clipboard()) : App::Current().Kept<Clipboard>().Text;
}
// Control characters such as a line break separate words too. "a-b" is one word, "3.5" is two.
bool isWordPart(char32_t c) { return c > ' ' && c != '.' && c != ','; }
} // namespace

/// Draws the caret and the selection over a text input's label.
class TextCaret final : public Graphic
{
public:
    Ref<TextInput> Owner;
    static void Describe(TypeOf<TextCaret>& type) { type.Base<Graphic>(); }

    void Draw(Painter& painter, const Rect&) override
    {
        if (!Owner || !Owner->_isTyping || !Owner->Shown)
            return;
        const Label& label = *Owner->Shown;
        // 22% of the line height lies below the point that PlaceOf returns: at a height of 30, the
        // bar starts 6.6 below it and ends 23.4 above.
        float height = label.LineHeight(), below = height * 0.22f;
        Vector2 from = label.PlaceOf(Owner->begin()), to = label.PlaceOf(Owner->end()),
                caret = label.PlaceOf(Owner->_caret);
        if (Owner->begin() != Owner->end())
        {
            Colour mark = Owner->CaretColour.WithAlpha(0.35f);
            Rect area = label.Frame()->Area();
            // Places on the same line share their Y, so one bar is enough. Otherwise the first
            // line is marked to the right edge, the last from the left edge, and those between in
            // full.
            if (from.Y == to.Y)
                painter.Area({from.X, from.Y - below, to.X - from.X, height}, mark);
            else
            {
                painter.Area({from.X, from.Y - below, area.X + area.Width - from.X, height}, mark);
                // Y decreases downwards. Stopping half a height early leaves the last line to the
                // bar below: with height 20, from 100 to 40, the loop marks 80 and 60.
                for (float y = from.Y - height; y > to.Y + height / 2; y -= height)
                    painter.Area({area.X, y - below, area.Width, height}, mark);
                painter.Area({area.X, to.Y - below, to.X - area.X, height}, mark);
            }
        }
        // Visible for the first 0.6 of each second, counted from the last move, so the caret shows
        // at once after a key.
        if (std::fmod(Time().UnscaledNow - Owner->_caretMoved, 1.0) < 0.6)
            painter.Area({caret.X - 1, caret.Y - below, 2, height}, Owner->CaretColour);
    }
};

void TextInput::Describe(TypeOf<TextInput>& type)
{
    type.Base<Selectable>();
    type.Field("Text", &TextInput::_text);
    type.Field("Shown", &TextInput::Shown);
    type.Field("Hint", &TextInput::Hint);
    type.Field("Kind", &TextInput::Kind);
    type.Field("Longest", &TextInput::Longest).AtLeast(0);
    type.Field("SeveralLines", &TextInput::SeveralLines);
    type.Field("CaretColour", &TextInput::CaretColour);
    type.Field("OnChanged", &TextInput::OnChanged);
    type.Field("OnEndEdit", &TextInput::OnEndEdit);
    type.Field("OnConfirmed", &TextInput::OnConfirmed);
    type.Method("Activate", &TextInput::Activate);
    type.Method("SetText", &TextInput::SetText);
}

void TextInput::OnEnabled()
{
    Selectable::OnEnabled();
    // Runs once, as _drawn stays set: enabling the field again must not add a second caret, nor
    // take a scrolled position for _home.
    if (Shown && !_drawn)
    {
        Shown->Markup = false;
        Shown->Wraps = SeveralLines;
        Shown->TakesPointer = false;
        _home = Shown->Frame() ? Shown->Frame()->AnchoredPosition().X : 0;
        auto& caret = Shown->Self().Add<TextCaret>();
        caret.TakesPointer = false;
        caret.Owner = this;
        _drawn = caret;
    }
    show();
}

void TextInput::OnDisabled()
{
    // Ends typing first, so that WantsText is reset and the end events are raised even if the
    // field is disabled in the middle of an edit.
    Deactivate();
    Selectable::OnDisabled();
}

void TextInput::show()
{
    if (Hint)
        Hint->FadeTo(Colour(1, 1, 1, _text.empty() ? 1.0f : 0.0f), 0);
    if (!Shown)
        return;
    // One bullet per code point, not per byte, so that caret positions fit the label in either
    // case.
    Shown->Text =
        Kind == TextKind::Password ? Join(std::vector<std::string>(ToCodePoints(_text).size(), "•"), "") : _text;
    Rectangle* frame = Shown->Frame();
    const Rectangle* window = Shown->Self().Parent() ? Shown->Self().Parent()->Find<Rectangle>() : nullptr;
    if (SeveralLines || !frame || !window)
        return;
    // Keeps the caret visible.
    LayoutReading reading;
    float room = frame->Width(), caret = Shown->PlaceOf(_isTyping ? _caret : 0).X - frame->Area().X;
    // The lower limit brings in a caret beyond the right edge, the upper one a caret beyond the
    // left. With room 100 and the caret at 130, a shift of 0 becomes 30; if the caret then goes to
    // 20, the shift falls to 20.
    _shift = std::clamp(_shift, std::max(0.0f, caret - room), std::max(0.0f, caret));
    frame->SetAnchoredPosition({_home - _shift, frame->AnchoredPosition().Y});
}

void TextInput::SetText(const std::string& text)
{
    if (text == _text)
        return;
    std::u32string characters = ToCodePoints(text);
    _text = text;
    // Drops the selection and keeps the caret inside the new text: at 8, with five characters
    // left, it goes to 5.
    _caret = _anchor = std::min(_caret, static_cast<int>(characters.size()));
    show();
    CallAll(OnChanged, Node::Of(_text));
    Changed(_text);
}

void TextInput::setTyping(bool isTyping)
{
    // The one place that sets _isTyping, so that the flag in Input cannot differ from it.
    _isTyping = isTyping;
    if (auto* input = App::Current().Find<Input>())
        input->WantsText = isTyping;
}

void TextInput::Activate()
{
    // A second call while typing would overwrite _before, and with it the text that OnCancel
    // restores.
    if (_isTyping || !IsInteractable())
        return;
    // Comes before setTyping: if another field is deselected by this, its Deactivate clears
    // WantsText, which must not undo the new value.
    Select();
    setTyping(true);
    _before = _text;
    // Selects the whole text, so the first typed character replaces it.
    _anchor = 0;
    _caret = static_cast<int>(ToCodePoints(_text).size());
    _caretMoved = Time().UnscaledNow;
    if (auto* interface = App::Current().Find<Interface>())
        interface->_typing = this;
    show();
}

void TextInput::Deactivate()
{
    // Losing the focus, disabling and confirming can follow each other; only the first of them
    // raises the end events.
    if (!_isTyping)
        return;
    setTyping(false);
    _shift = 0;
    show();
    // A copy, so that both events report the same text even if a handler changes the field.
    std::string text = _text;
    CallAll(OnEndEdit, Node::Of(text));
    EndEdit(text);
}

void TextInput::confirm()
{
    Deactivate();
    // Reads _text again, so a correction made by an OnEndEdit handler is what gets confirmed.
    CallAll(OnConfirmed, Node::Of(_text));
}

// --- Editing ---

char32_t TextInput::accepted(const std::u32string& text, int place, char32_t c) const
{
    if (c == '\n' ? !SeveralLines : c < ' ' || c == 127)
        return 0;
    // A minus is accepted only at the very front and only once: it turns "12" into "-12", and a
    // second one is dropped.
    bool isDigit = c >= '0' && c <= '9', isSign = c == '-' && place == 0 && text.find('-') == std::u32string::npos;
    switch (Kind)
    {
    case TextKind::WholeNumber:
        if (!isDigit && !isSign)
            return 0;
        break;
    case TextKind::Decimal:
        // Makes "1,5" into "1.5". The test below then sees the converted character, so a second
        // separator of either sort is refused.
        if (c == ',')
            c = '.';
        if (!isDigit && !isSign && !(c == '.' && text.find('.') == std::u32string::npos))
            return 0;
        break;
    case TextKind::LettersAndDigits:
        if (!isDigit && !(c >= 'a' && c <= 'z') && !(c >= 'A' && c <= 'Z'))
            return 0;
        break;
    case TextKind::Free:
    case TextKind::Password:
        break;
    }
    // The filter comes last and sees the converted character. What it returns is inserted without
    // another check.
    return Filter ? Filter(FromCodePoints(text), place, c) : c;
}

void TextInput::change(const std::u32string& text, int caret)
{
    // Set before SetText, so that its redraw and the change handlers already find the new caret.
    _caret = _anchor = caret;
    _caretMoved = Time().UnscaledNow;
    std::string changed = FromCodePoints(text);
    // Happens when all characters were refused or the selection was replaced by the same text: no
    // event is raised.
    if (changed == _text)
        return show();
    SetText(changed);
}

// Replaces the selection, whose removal makes room under Longest. Each character is checked
// against the text including those inserted before it, so pasting "1.2.3" into a decimal field
// gives "1.23". Empty input only deletes.
void TextInput::write(std::u32string_view characters)
{
    std::u32string text = ToCodePoints(_text);
    int place = begin();
    text.erase(static_cast<size_t>(place), static_cast<size_t>(end() - place));
    for (char32_t character : characters)
        if (Longest == 0 || static_cast<int>(text.size()) < Longest)
            if (char32_t c = accepted(text, place, character))
                text.insert(static_cast<size_t>(place++), 1, c);
    change(text, place);
}

void TextInput::moveTo(int place, bool selects)
{
    _caret = std::clamp(place, 0, static_cast<int>(ToCodePoints(_text).size()));
    // With selects, the anchor stays behind and the selection grows or shrinks with the caret.
    if (!selects)
        _anchor = _caret;
    _caretMoved = Time().UnscaledNow;
    show();
}

void TextInput::read(Input& input)
{
    // Checked before each stroke because Return or Escape may end typing; later strokes then stay
    // in the queue.
    while (_isTyping)
    {
        const std::optional<Keystroke> stroke = input.TakeKeystroke();
        // What follows the tab key is meant for the field that the screen selects next.
        if (!stroke || stroke->Key == Key::Tab)
            return;
        read(*stroke, input);
    }
}

void TextInput::read(const Keystroke& stroke, const Input& input)
{
    const bool shift = input.IsHeld(Key::LeftShift) || input.IsHeld(Key::RightShift);
    const bool command = input.IsHeld(Key::LeftControl) || input.IsHeld(Key::RightControl) ||
                         input.IsHeld(Key::LeftCommand) || input.IsHeld(Key::RightCommand);
    const std::u32string text = ToCodePoints(_text);
    const int length = static_cast<int>(text.size());
    const bool hasSelection = _caret != _anchor;
    // Skips separators, then one word. In "one, two", going left from 8 stops at 5 and then at 0;
    // going right from 0 stops at 3 and then at 8.
    auto wordEnd = [&](int way)
    {
        int at = _caret;
        auto character = [&] { return text[static_cast<size_t>(way < 0 ? at - 1 : at)]; };
        auto inside = [&] { return way < 0 ? at > 0 : at < length; };
        while (inside() && !isWordPart(character()))
            at += way;
        while (inside() && isWordPart(character()))
            at += way;
        return at;
    };
    // Up passes 1 because Y grows upwards in label space.
    auto moveToLine = [&](float way)
    {
        if (SeveralLines && Shown)
            moveTo(
                Shown->CharacterAt(Shown->PlaceOf(_caret) + Vector2(0, way * Shown->LineHeight() * Shown->LineSpacing)),
                shift);
    };
    // Without a selection, it makes one by moving the anchor, and write removes it. Backspace at 0
    // is clamped to an empty selection and deletes nothing.
    auto erase = [&](int way)
    {
        if (_caret == _anchor)
            _anchor = std::clamp(command ? wordEnd(way) : _caret + way, 0, length);
        write({});
    };
    switch (stroke.Key)
    {
    case Key::None:
        if (!command && !stroke.Text.empty())
            write(ToCodePoints(stroke.Text));
        break;
    case Key::Left:
        // A plain arrow key collapses a selection to its edge instead of going one further. moveTo
        // clamps, so -1 at the start is harmless.
        moveTo(command ? wordEnd(-1) : hasSelection && !shift ? begin() : _caret - 1, shift);
        break;
    case Key::Right:
        moveTo(command ? wordEnd(1) : hasSelection && !shift ? end() : _caret + 1, shift);
        break;
    case Key::Up:
        moveToLine(1);
        break;
    case Key::Down:
        moveToLine(-1);
        break;
    case Key::Home:
        moveTo(0, shift);
        break;
    case Key::End:
        moveTo(length, shift);
        break;
    case Key::Backspace:
        erase(-1);
        break;
    case Key::Delete:
        erase(1);
        break;
    case Key::A:
        if (command)
            _anchor = 0, _caret = length;
        break;
    case Key::C:
    case Key::X:
        // For a password, both keys do nothing: cutting does not delete it either.
        if (command && hasSelection && Kind != TextKind::Password)
        {
            copyText(text.substr(static_cast<size_t>(begin()), static_cast<size_t>(end() - begin())));
            if (stroke.Key == Key::X)
                write({});
        }
        break;
    case Key::V:
        if (command)
            write(copiedText());
        break;
    case Key::Return:
    case Key::PadEnter:
        if (SeveralLines && !command)
            write(U"\n");
        else
            confirm();
        break;
    case Key::Escape:
    case Key::Back:
        OnCancel();
        break;
    default:
        break;
    }
}

bool TextInput::OnCancel()
{
    if (!_isTyping)
        return false;
    // Restored before typing ends, so that the end events report the old text.
    SetText(_before);
    Deactivate();
    return true;
}

// --- Pointer ---

int TextInput::placeAt(Vector2 screenPoint) const
{
    const Rectangle* frame = Shown ? Shown->Frame() : nullptr;
    std::optional<Vector2> point = frame ? frame->FromScreen(screenPoint) : std::nullopt;
    return point ? Shown->CharacterAt(*point) : 0;
}

void TextInput::OnPointerDown(const PointerEvent& event)
{
    Selectable::OnPointerDown(event);
    // Only places the caret in a field that is already typing. The click that activates it selects
    // everything instead.
    if (_isTyping && event.Button == 0)
        moveTo(placeAt(event.Position), false);
}

void TextInput::OnPointerClick(const PointerEvent& event)
{
    if (event.Button == 0 && !_isTyping)
        Activate();
}

void TextInput::OnDrag(const PointerEvent& event)
{
    // The anchor stays where the press put it, so dragging selects from there.
    if (_isTyping)
        moveTo(placeAt(event.Position), true);
}

} // namespace tarnwick
