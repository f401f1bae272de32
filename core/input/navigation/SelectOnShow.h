#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

/// Brings the controller's focus to a panel when that is shown, and back when it is hidden.
class SelectOnShow : public Component
{
public:
    Ref<Object> DefaultSelectObject;
    bool SelectPreviousOnHide = true;
    /// Real seconds; without any it takes two frames.
    float DelaySelectionBy = 0;

    static void Describe(TypeOf<SelectOnShow>& type);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    Ref<Object> _previouslySelectedObject;
};

} // namespace tarnwick
