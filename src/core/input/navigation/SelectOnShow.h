#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

/// Moves the controller's focus to a panel when the panel is shown, and back when it is hidden.
class SelectOnShow : public Component
{
public:
    Ref<Object> DefaultSelectObject;
    bool SelectPreviousOnHide = true;
    /// In real seconds. 0 means a delay of two frames.
    float DelaySelectionBy = 0;

    static void Describe(TypeOf<SelectOnShow>& type);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    Ref<Object> _previouslySelectedObject;
};

} // namespace tarnwick
