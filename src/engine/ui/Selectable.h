#pragma once
#include "engine/ui/FocusReceiver.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/PointerReceiver.h"

namespace tarnwick
{

/// How a control's picture is tinted in each of its states.
struct ControlColours
{
    Colour Normal{1, 1, 1, 1};
    Colour Highlighted{1, 1, 1, 1};
    Colour Pressed{0.7f, 0.7f, 0.7f, 1};
    Colour Selected{1, 1, 1, 1};
    Colour Disabled{0.5f, 0.5f, 0.5f, 0.5f};
    /// Seconds to fade from one colour to the next.
    float Fade = 0.08f;

    static void Describe(TypeOf<ControlColours>& type);
};

enum class NavigationMode
{
    Automatic,
    None,
    Horizontal,
    Vertical,
    Explicit
};

/// The base of all controls. It can have the focus, and it looks different while it is touched, selected or disabled.
class Selectable : public Component, public PointerReceiver, public FocusReceiver
{
public:
    /// If false, it takes neither pointer nor focus. See IsInteractable.
    bool Interactable = true;
    ControlColours Colours;
    /// The graphic that is tinted by the states. Null for the first graphic of its own object.
    Ref<Graphic> Face;
    /// These graphics fade while the control is disabled.
    std::vector<Ref<Graphic>> Content;
    /// Shown only while the control has the focus and the focus was moved by keys or a controller.
    Ref<Graphic> FocusFrame;

    /// If true and nothing has the focus, the first press of an arrow key or a controller selects this control.
    bool TakesFirstFocus = false;
    /// Where the focus goes from here. An explicitly set neighbour applies in every mode except None.
    NavigationMode Navigation = NavigationMode::Automatic;
    Ref<Selectable> Above, Below, LeftOf, RightOf;
    Ref<Selectable>& Neighbour(Direction direction);

    static void Describe(TypeOf<Selectable>& type);

    /// True if it is enabled itself, no group above is disabled, and no Cover is in front of it.
    bool IsInteractable() const;
    bool IsSelected() const;
    bool IsPressed() const { return _pressed > 0; }
    void Select();
    /// The next control in this direction, as the focus would move, or null.
    Found<Selectable> FindTowards(Direction direction) const;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnPointerEnter(const PointerEvent&) override { ++_over; }
    void OnPointerExit(const PointerEvent&) override { _over = std::max(0, _over - 1); }
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent&) override { _pressed = std::max(0, _pressed - 1); }

private:
    friend class Interface;
    enum class State
    {
        Unknown,
        Normal,
        Highlighted,
        Pressed,
        Selected,
        Disabled
    };
    void refreshState(bool groupsInteractable);
    int _pressed = 0, _over = 0;
    State _state = State::Unknown;
    Colour _shown;
};

} // namespace tarnwick
