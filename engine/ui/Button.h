#pragma once
#include "engine/ui/Selectable.h"
#include "engine/world/BoundCall.h"

namespace tarnwick
{

/// Does something when it is clicked, tapped or submitted.
class Button final : public Selectable
{
public:
    /// Methods named in data, then listeners in code.
    std::vector<BoundCall> OnClick;
    Signal<> Clicked;

    static void Describe(TypeOf<Button>& type);
    /// As if it were clicked; does nothing while it is not interactable.
    void Click();

    void OnPointerClick(const PointerEvent& event) override;
    void OnSubmit() override { Click(); }
};

} // namespace tarnwick
