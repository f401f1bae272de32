#pragma once
#include "engine/ui/Selectable.h"
#include "engine/world/BoundCall.h"

namespace tarnwick
{

/// A control that does something when it is clicked, tapped or submitted.
class Button final : public Selectable
{
public:
    /// Methods named in data. They are called before the listeners of Clicked.
    std::vector<BoundCall> OnClick;
    Signal<> Clicked;

    static void Describe(TypeOf<Button>& type);
    /// Does the same as a click. Does nothing while the button is not interactable.
    void Click();

    void OnPointerClick(const PointerEvent& event) override;
    void OnSubmit() override { Click(); }
};

} // namespace tarnwick
