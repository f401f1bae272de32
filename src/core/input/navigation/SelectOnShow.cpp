/*
 * Requests focus for a default object when enabled and for the earlier target when disabled. Both
 * requests go through the input manager's delayed selection.
 */
#include "core/input/navigation/SelectOnShow.h"

#include "core/input/InputManager.h"

namespace tarnwick
{

void SelectOnShow::Describe(TypeOf<SelectOnShow>& type)
{
    type.Field("DefaultSelectObject", &SelectOnShow::DefaultSelectObject);
    type.Field("SelectPreviousOnHide", &SelectOnShow::SelectPreviousOnHide);
    type.Field("DelaySelectionBy", &SelectOnShow::DelaySelectionBy);
}

void SelectOnShow::OnEnabled()
{
    InputManager* input = InputManager::Instance();
    if (!DefaultSelectObject || !input)
        return;
    // This must be read before the target is cleared below, or there would be nothing to go back
    // to.
    if (SelectPreviousOnHide)
        _previouslySelectedObject = input->GetControllerSelectTarget();
    input->UnselectControllerTarget();
    if (DelaySelectionBy > 0)
        input->SetControllerSelectTargetDelayedByTime(DefaultSelectObject, DelaySelectionBy);
    else
        input->SetControllerSelectTargetDelayed(DefaultSelectObject);
}

void SelectOnShow::OnDisabled()
{
    // Taking the value out empties the field, so a target remembered from one showing cannot be
    // restored after a later one that stored none.
    const Ref<Object> previous = std::exchange(_previouslySelectedObject, nullptr);
    if (InputManager* input = InputManager::Instance(); input && previous && input->IsActiveAndEnabled())
        input->SetControllerSelectTargetDelayed(previous);
}

} // namespace tarnwick
