#pragma once
#include "engine/ui/Selectable.h"
#include "engine/world/BoundCall.h"

namespace tarnwick
{

/// A control that is on or off.
class Toggle final : public Selectable
{
public:
    /// Shown while it is on.
    Ref<Graphic> Mark;
    /// Moves to the right end of its parent while the toggle is on, like the knob of a switch.
    Ref<Rectangle> Knob;
    std::vector<BoundCall> OnChanged;
    Signal<bool> Changed;

    static void Describe(TypeOf<Toggle>& type);
    bool IsOn() const { return _on; }
    /// Raises the change event before it returns, if the value differs.
    void SetOn(bool on);

    void OnEnabled() override;
    void OnFrame() override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnSubmit() override;

private:
    void show();
    bool _on = false;
    float _shown = 0; // animated from 0 to 1
};

} // namespace tarnwick
