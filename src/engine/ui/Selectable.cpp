/*
 * Counts the pointers that are over a control or pressing it, and turns these counts, the focus
 * and the disabled state into one tint. OnEnabled enters the control in the list that the
 * Interface keeps, and OnDisabled takes it out again. FindTowards searches that list for the
 * control that the focus would reach next. Whether a control reacts at all is asked afresh through
 * IsInteractable on each use and is not stored.
 */
#include "engine/ui/Selectable.h"
#include "engine/ui/ClipArea.h"
#include "engine/ui/Cover.h"
#include "engine/ui/Interface.h"

namespace tarnwick
{

void ControlColours::Describe(TypeOf<ControlColours>& type)
{
    type.Field("Normal", &ControlColours::Normal);
    type.Field("Highlighted", &ControlColours::Highlighted);
    type.Field("Pressed", &ControlColours::Pressed);
    type.Field("Selected", &ControlColours::Selected);
    type.Field("Disabled", &ControlColours::Disabled);
    type.Field("Fade", &ControlColours::Fade).AtLeast(0);
}

void Selectable::Describe(TypeOf<Selectable>& type)
{
    type.Field("Interactable", &Selectable::Interactable);
    type.Field("Colours", &Selectable::Colours);
    type.Field("Face", &Selectable::Face);
    type.Field("Content", &Selectable::Content);
    type.Field("FocusFrame", &Selectable::FocusFrame);
    type.Field("TakesFirstFocus", &Selectable::TakesFirstFocus);
    type.Field("Navigation", &Selectable::Navigation);
    type.Field("Above", &Selectable::Above);
    type.Field("Below", &Selectable::Below);
    type.Field("LeftOf", &Selectable::LeftOf);
    type.Field("RightOf", &Selectable::RightOf);
    type.Method("Select", &Selectable::Select);
}

bool Selectable::IsInteractable() const
{
    // The state is not the same as the look: refreshState tests only Interactable and the groups,
    // so a control behind a Cover refuses input without being tinted as disabled.
    return Interactable && IsActiveAndEnabled() && GroupState::Of(Self()).Interactable && !Cover::Covers(Self());
}

bool Selectable::IsSelected() const
{
    auto* interface = App::Current().Find<Interface>();
    return interface && interface->Selected() == &Self();
}

void Selectable::Select()
{
    if (auto* interface = App::Current().Find<Interface>())
        interface->Select(&Self());
}

void Selectable::OnEnabled()
{
    if (auto* interface = App::Current().Find<Interface>())
        interface->_selectables.push_back(this);
    // Unknown makes the next refreshState apply its colour at once, so a control that has just
    // appeared does not fade in from an old tint.
    _state = State::Unknown;
}

void Selectable::OnDisabled()
{
    // Both counts restart from zero, even if a pointer is still down. An exit or release that
    // arrives later cannot make them negative, because its handler stops at zero.
    _pressed = _over = 0;
    auto* interface = App::Current().Find<Interface>();
    if (!interface)
        return;
    // The list holds plain pointers, so an entry must not outlive the time in which the control is
    // enabled.
    std::erase(interface->_selectables, this);
    if (IsSelected())
        interface->Select(nullptr);
}

void Selectable::OnPointerDown(const PointerEvent& event)
{
    // Each button counts, and also a press on a control that is not interactable, so that every
    // release finds its press. After two presses and one release, the control is still pressed.
    // Only button 0 moves the focus.
    ++_pressed;
    if (event.Button == 0 && Navigation != NavigationMode::None && IsInteractable())
        Select();
}

void Selectable::refreshState(bool groupsInteractable)
{
    auto& interface = App::Current().Get<Interface>();
    const bool isSelected = interface.Selected() == &Self();
    // A control that was selected while the interface shows no focus keeps its normal or
    // highlighted look.
    bool hasFocus = isSelected && interface.ShowsFocus();
    // A resting mouse must not highlight a second control beside the one that the keys have selected.
    const bool isPointedAt = _over > 0 && (isSelected || !interface.ShowsFocus());
    // The first match wins, so a disabled control never looks pressed, and a press hides the tint
    // of the focus.
    State state = !Interactable || !groupsInteractable ? State::Disabled
                  : _pressed > 0                       ? State::Pressed
                  : hasFocus                           ? State::Selected
                  : isPointedAt                        ? State::Highlighted
                                                       : State::Normal;
    const Colour& colour = state == State::Disabled      ? Colours.Disabled
                           : state == State::Pressed     ? Colours.Pressed
                           : state == State::Selected    ? Colours.Selected
                           : state == State::Highlighted ? Colours.Highlighted
                                                         : Colours.Normal;
    // The colour is compared too, so that a change to Colours is shown even if the state stays the
    // same.
    if (state == _state && colour == _shown)
        return;
    float seconds = _state == State::Unknown ? 0 : Colours.Fade;
    _state = state, _shown = colour;
    if (Graphic* face = Face ? Face.Get() : static_cast<Graphic*>(Find<Graphic>()))
        face->FadeTo(colour, seconds);
    // The content is dimmed at once, without a fade, and takes only the alpha of the disabled
    // colour: 0.5 by default.
    for (const Ref<Graphic>& part : Content)
        if (part)
            part->_dimming = state == State::Disabled ? Colours.Disabled.A : 1;
    // The frame follows the focus and not the state, so a press leaves it visible. Its hidden
    // colour is white without alpha, so only the opacity changes during the fade.
    if (FocusFrame)
        FocusFrame->FadeTo(hasFocus ? Colour::White() : Colour(1, 1, 1, 0), seconds);
}

// --- Navigation ---

Ref<Selectable>& Selectable::Neighbour(Direction direction)
{
    switch (direction)
    {
    case Direction::Left:
        return LeftOf;
    case Direction::Right:
        return RightOf;
    case Direction::Up:
        return Above;
    default:
        return Below;
    }
}

Found<Selectable> Selectable::FindTowards(Direction direction) const
{
    if (Navigation == NavigationMode::None)
        return {};
    // The cast only reuses Neighbour, and nothing is written. A neighbour that cannot be used now
    // is passed over, and the search below takes its place if the mode allows one.
    if (Selectable* neighbour = const_cast<Selectable*>(this)->Neighbour(direction);
        neighbour && neighbour->IsInteractable())
        return neighbour;
    bool isAcross = direction == Direction::Left || direction == Direction::Right;
    const Rectangle* frame = Find<Rectangle>();
    auto* interface = App::Current().Find<Interface>();
    // Horizontal searches only to the left and right, Vertical only up and down, and Explicit not
    // at all.
    if (Navigation == NavigationMode::Explicit ||
        Navigation == (isAcross ? NavigationMode::Vertical : NavigationMode::Horizontal) || !frame || !interface)
        return {};
    // Finds the nearest control in this direction. A sideways offset counts as extra distance.
    LayoutReading reading;
    Rect own = frame->OnScreen();
    // Y grows downwards on the screen, so up is -1 here.
    Vector2 way(direction == Direction::Left    ? -1.0f
                : direction == Direction::Right ? 1.0f
                                                : 0.0f,
                direction == Direction::Up     ? -1.0f
                : direction == Direction::Down ? 1.0f
                                               : 0.0f);
    Selectable* best = nullptr;
    float bestCost = 0;
    for (Selectable* other : interface->Selectables())
    {
        const Rectangle* its = other->Find<Rectangle>();
        if (other == this || !its || other->Navigation == NavigationMode::None || !other->IsInteractable())
            continue;
        Rect there = its->OnScreen();
        // A row that is scrolled out of sight can only be reached from within its list.
        const ClipArea* list = other->FindAbove<ClipArea>();
        if (list && !Self().IsBelow(list->Self()) &&
            !list->Find<Rectangle>()->OnScreen().Contains({there.X + there.Width / 2, there.Y + there.Height / 2}))
            continue;
        Vector2 between(there.X + there.Width / 2 - own.X - own.Width / 2,
                        there.Y + there.Height / 2 - own.Y - own.Height / 2);
        float ahead = Dot(between, way);
        // The other centre must lie ahead by more than 45% of this control's own length in that
        // direction. With a width of 100, a centre 40 to the right is skipped.
        if (ahead <= (isAcross ? own.Width : own.Height) * 0.45f)
            continue; // beside this control, not in that direction
        // The sideways gap between the two; zero if they overlap.
        float aside = isAcross ? std::max({0.0f, there.Y - own.Y - own.Height, own.Y - there.Y - there.Height})
                               : std::max({0.0f, there.X - own.X - own.Width, own.X - there.X - there.Width});
        // The free space between the facing edges: with centres 150 apart and two widths of 100,
        // it is 50.
        float gap = std::max(0.0f, ahead - (isAcross ? there.Width + own.Width : there.Height + own.Height) / 2);
        float drift = std::abs(isAcross ? between.Y : between.X);
        // With a gap of 50, aside 20 and drift 30, the cost is 50 + 80 + 6 = 136, so a control
        // straight ahead with a gap of 120 wins. The small weight of drift decides between
        // controls that overlap sideways. At equal cost, the earlier one in the list stays.
        float cost = gap + aside * 4 + drift * 0.2f;
        if (!best || cost < bestCost)
            best = other, bestCost = cost;
    }
    return best;
}

} // namespace tarnwick
