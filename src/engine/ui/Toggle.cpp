/*
 * Switches a value at once and raises its events, while OnFrame lets _shown catch up to fade the
 * mark and slide the knob.
 */
#include "engine/ui/Toggle.h"
#include "engine/world/App.h"

namespace tarnwick
{

void Toggle::Describe(TypeOf<Toggle>& type)
{
    type.Base<Selectable>();
    type.Field("IsOn", &Toggle::_on);
    type.Field("Mark", &Toggle::Mark);
    type.Field("Knob", &Toggle::Knob);
    type.Field("OnChanged", &Toggle::OnChanged);
    type.Method("SetOn", &Toggle::SetOn);
}

void Toggle::SetOn(bool on)
{
    if (_on == on)
        return;
    _on = on;
    CallAll(OnChanged, Node::Of(on));
    Changed(on);
}

void Toggle::OnEnabled()
{
    Selectable::OnEnabled();
    // Starts in the final state, so enabling plays no animation.
    _shown = _on ? 1.0f : 0.0f;
    show();
}

void Toggle::OnFrame()
{
    float wanted = _on ? 1.0f : 0.0f;
    if (_shown == wanted)
        return;
    // Takes a tenth of a second from end to end, even if game time is scaled.
    _shown = MoveTowards(_shown, wanted, Time().UnscaledDelta * 10);
    show();
}

void Toggle::show()
{
    if (Mark)
        Mark->FadeTo(Colour(1, 1, 1, _shown), 0);
    if (Knob)
    {
        // Eases both ends: 0.25 becomes about 0.16, while 0.5 stays.
        float eased = _shown * _shown * (3 - 2 * _shown);
        Vector2 anchor(eased, Knob->AnchorMin().Y);
        Knob->SetAnchor(anchor);
        // The pivot moves with the anchor, which keeps the knob inside its parent at both ends.
        Knob->SetPivot({eased, Knob->Pivot().Y});
    }
}

void Toggle::OnPointerClick(const PointerEvent& event)
{
    if (event.Button == 0)
        OnSubmit();
}

void Toggle::OnSubmit()
{
    if (IsInteractable())
        SetOn(!_on);
}

} // namespace tarnwick
