#include "engine/ui/Button.h"

namespace tarnwick
{

void Button::Describe(TypeOf<Button>& type)
{
    type.Base<Selectable>();
    type.Field("OnClick", &Button::OnClick);
    type.Method("Click", &Button::Click);
}

void Button::Click()
{
    if (!IsInteractable())
        return;
    CallAll(OnClick);
    Clicked();
}

void Button::OnPointerClick(const PointerEvent& event)
{
    if (event.Button == 0)
        Click();
}

} // namespace tarnwick
