#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/world/BoundCall.h"

namespace tarnwick
{

class Input;
struct Keystroke;

enum class TextKind
{
    Free,
    WholeNumber,
    Decimal,
    LettersAndDigits,
    Password
};

/// A text field with one line or several.
class TextInput final : public Selectable, public DragReceiver
{
public:
    /// Shows the typed text, inside its parent's rectangle.
    Ref<Label> Shown;
    /// Shown while the text is empty.
    Ref<Label> Hint;
    TextKind Kind = TextKind::Free;
    /// The maximum number of characters; 0 for no limit.
    int Longest = 0;
    bool SeveralLines = false;
    Colour CaretColour{1, 1, 1, 1};
    /// Called for every character that is typed or pasted, with the text so far, the position and the character.
    /// Returns the character to insert, or 0 to drop it.
    std::function<char32_t(const std::string& text, int place, char32_t character)> Filter;
    std::vector<BoundCall> OnChanged, OnEndEdit;
    /// Called after OnEndEdit if the player has confirmed the text.
    std::vector<BoundCall> OnConfirmed;
    Signal<const std::string&> Changed;
    /// Raised when the field loses the focus or the player confirms the text.
    Signal<const std::string&> EndEdit;

    static void Describe(TypeOf<TextInput>& type);

    const std::string& Text() const { return _text; }
    /// Also updates how the existing text is shown.
    void SetKind(TextKind kind)
    {
        Kind = kind;
        show();
    }
    /// Raises the change event before it returns, if the text differs.
    void SetText(const std::string& text);
    /// While true, hot keys should be ignored.
    bool IsTyping() const { return _isTyping; }
    /// Selects the field and begins typing.
    void Activate();
    void Deactivate();

    void OnEnabled() override;
    void OnDisabled() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    bool DragsAtOnce() const override { return _isTyping; }
    void OnSubmit() override { _isTyping ? confirm() : Activate(); }
    /// Ends typing and restores the text from before.
    bool OnCancel() override;
    void OnDeselected() override { Deactivate(); }

private:
    friend class Interface;
    friend class TextCaret;
    void setTyping(bool isTyping);
    void read(Input& input);
    void read(const Keystroke& stroke, const Input& input);
    void confirm();
    void write(std::u32string_view characters);
    void moveTo(int place, bool selects);
    void change(const std::u32string& text, int caret);
    char32_t accepted(const std::u32string& text, int place, char32_t character) const;
    int placeAt(Vector2 screenPoint) const;
    int begin() const { return std::min(_caret, _anchor); }
    int end() const { return std::max(_caret, _anchor); }
    void show();

    std::string _text, _before;
    int _caret = 0, _anchor = 0; // positions between characters; the text between the two is selected
    bool _isTyping = false;
    double _caretMoved = 0;
    float _home = 0, _shift = 0; // of the shown label, if the text is longer than its frame
    Ref<Component> _drawn;
};

} // namespace tarnwick
