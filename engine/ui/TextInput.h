#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/world/BoundCall.h"

namespace tarnwick
{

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
    Ref<Label> Shown;
    /// Seen while nothing is typed.
    Ref<Label> Hint;
    TextKind Kind = TextKind::Free;
    /// 0 for any number of characters.
    int Longest = 0;
    bool SeveralLines = false;
    /// Asked for every character typed or pasted: the text so far, the place it goes to, the character. Answers what
    /// goes in; 0 drops it.
    std::function<char32_t(const std::string& text, int place, char32_t character)> Filter;
    std::vector<BoundCall> OnChanged, OnEndEdit;
    Signal<const std::string&> Changed;
    /// The focus has left it, or the player has confirmed.
    Signal<const std::string&> EndEdit;

    static void Describe(TypeOf<TextInput>& type);

    const std::string& Text() const { return _text; }
    /// Raises the change event, inside the call, when it differs.
    void SetText(const std::string& text);
    /// While it is, hot keys should rest.
    bool IsTyping() const { return _typing; }
    /// Selects it and begins to type.
    void Activate();
    void Deactivate();

    void OnFrame() override;
    void OnDisabled() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnSubmit() override;
    void OnDeselected() override { Deactivate(); }
    bool OnCancel() override;
    bool OnMove(Direction) override { return _typing; }

private:
    friend class Interface;
    void type(const std::string& characters);
    enum class Edit
    {
        Left,
        Right,
        Home,
        End,
        Backspace,
        Delete,
        SelectAll,
        Copy,
        Cut,
        Paste,
        Confirm
    };
    void edit(Edit what, bool extendsSelection);
    void replaceSelection(std::u32string_view with);
    char32_t accept(const std::u32string& text, int place, char32_t character) const;
    void show();

    std::string _text, _before;
    int _caret = 0, _anchor = 0; // code points; between them lies the selection
    bool _typing = false;
    double _blinkFrom = 0;
};

} // namespace tarnwick
