#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/world/BoundCall.h"

namespace tarnwick
{

class Input;

enum class TextKind
{
    Free,
    WholeNumber,
    Decimal,
    LettersAndDigits,
    Password
};

/// A line, or several, that the player types.
class TextInput final : public Selectable, public DragReceiver
{
public:
    /// Shows what is typed, inside its parent's rectangle.
    Ref<Label> Shown;
    /// Seen while nothing is typed.
    Ref<Label> Hint;
    TextKind Kind = TextKind::Free;
    /// 0 for any number of characters.
    int Longest = 0;
    bool SeveralLines = false;
    Colour CaretColour{1, 1, 1, 1};
    /// Asked for every character typed or pasted: the text so far, the place it goes to, the character. Answers what
    /// goes in; 0 drops it.
    std::function<char32_t(const std::string& text, int place, char32_t character)> Filter;
    std::vector<BoundCall> OnChanged, OnEndEdit;
    Signal<const std::string&> Changed;
    /// The focus has left it, or the player has confirmed.
    Signal<const std::string&> EndEdit;

    static void Describe(TypeOf<TextInput>& type);

    const std::string& Text() const { return _text; }
    /// What is there already is shown that way, too.
    void SetKind(TextKind kind)
    {
        Kind = kind;
        show();
    }
    /// Raises the change event, inside the call, when it differs.
    void SetText(const std::string& text);
    /// While it is, hot keys should rest.
    bool IsTyping() const { return _isTyping; }
    /// Selects it and begins to type.
    void Activate();
    void Deactivate();

    void OnEnabled() override;
    void OnDisabled() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    bool DragsAtOnce() const override { return _isTyping; }
    void OnSubmit() override { _isTyping ? Deactivate() : Activate(); }
    /// Ends typing with the text that it began with.
    bool OnCancel() override;
    void OnDeselected() override { Deactivate(); }

private:
    friend class Interface;
    friend class TextCaret;
    void read(Input& input);
    void write(std::u32string_view characters);
    void moveTo(int place, bool selects);
    void change(const std::u32string& text, int caret);
    char32_t accepted(const std::u32string& text, int place, char32_t character) const;
    int placeAt(Vector2 screenPoint) const;
    int begin() const { return std::min(_caret, _anchor); }
    int end() const { return std::max(_caret, _anchor); }
    void show();

    std::string _text, _before;
    int _caret = 0, _anchor = 0; // between characters; what lies between the two is selected
    bool _isTyping = false;
    double _caretMoved = 0;
    float _home = 0, _shift = 0; // of the shown label, where the text is longer than its frame
    Ref<Component> _drawn;
};

} // namespace tarnwick
