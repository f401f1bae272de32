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
    /// Seconds from one to the next.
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

/// What can have the focus and looks different when it is touched, chosen or off: the base of all controls.
class Selectable : public Component, public PointerReceiver, public FocusReceiver
{
public:
    /// Off: takes neither pointer nor focus. See IsInteractable.
    bool Interactable = true;
    ControlColours Colours;
    /// Tinted by the states; none: the first graphic of its own object.
    Ref<Graphic> Face;
    /// Fades while it is off.
    std::vector<Ref<Graphic>> Content;
    /// Shown only while it has the focus and keys or a controller move that.
    Ref<Graphic> FocusFrame;

    /// While nothing has the focus, the first push of an arrow key or a controller brings it here.
    bool TakesFirstFocus = false;
    /// Where the focus goes from here. A neighbour that is set counts in every mode but None.
    NavigationMode Navigation = NavigationMode::Automatic;
    Ref<Selectable> Above, Below, LeftOf, RightOf;
    Ref<Selectable>& Neighbour(Direction direction);

    static void Describe(TypeOf<Selectable>& type);

    /// Itself on, no group above switched off, and behind no Cover.
    bool IsInteractable() const;
    bool IsSelected() const;
    bool IsPressed() const { return _pressed > 0; }
    void Select();
    /// The next one that way, as the focus would go; or none.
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
